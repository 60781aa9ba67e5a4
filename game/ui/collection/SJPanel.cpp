#include "game/ui/collection/SJPanel.h"

#include "engine/assets/Fields.h"
#include "engine/scene/PartOf.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/TutorialCues.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/ui/collection/Collected.h"
#include "game/ui/collection/JiyiOriginPanel.h"
#include "game/ui/collection/ShoujiRewardPanel.h"
#include "game/ui/lobby/LobbyWindow.h"

namespace duskvale {

// --- A story

void PartPanel::Describe(engine::Fields& fields) {
    fields("level", level)("parts", parts);
}

void PartPanel::Init(bool isShown) {
    isOpen = isShown;
    object().SetActive(isShown);
    int partNo = 0;
    for (const auto& slot : parts->children()) {
        const JiYiPartCfg* part = JiYiCfgManager::GetCfg(level, ++partNo);
        if (!part) continue;
        engine::PartOf<engine::Image>(*slot, "picture").sprite = RM::GetSprite(part->res);
        Extends::AddClick(
            *slot, [this, slot = slot.get(), id = part->id] { OnClick(*slot, id); }, false);
    }
    Refresh();
}

void PartPanel::Open() {
    constexpr float fade = 0.5f;
    if (isOpen) return;
    isOpen = true;
    object().SetActive(true);
    Tweens().Stop(object());
    object().SetAlpha(0);
    Tweens().Fade(object(), 1, fade);
    Refresh();
}

void PartPanel::Close() {
    constexpr float fade = 0.5f;
    if (!isOpen) return;
    isOpen = false;
    Tweens().Stop(object());
    object().SetAlpha(1);
    Tweens().Fade(object(), 0, fade).OnEnd([this] { object().SetActive(false); });
}

void PartPanel::Refresh() {
    constexpr float missing = 0.45f;
    int partNo = 0;
    for (const auto& slot : parts->children()) {
        const JiYiPartCfg* part = JiYiCfgManager::GetCfg(level, ++partNo);
        const bool isOwned = part && UserJiYiPartData::CheckState(part->id);
        if (auto* button = slot->Get<UIButton>()) isOwned ? button->ResetColor() : button->SetGray();
        engine::PartOf(*slot, "picture").SetAlpha(isOwned ? 1 : missing);
        engine::PartOf(*slot, "glow").SetActive(isOwned);
        engine::PartOf(*slot, "unknown").SetActive(!isOwned);
    }
}

void PartPanel::OnClick(engine::Object& slot, int fragment) {
    const JiYiPartCfg* part = JiYiCfgManager::GetCfg(fragment);
    if (!part) return;
    PlaySound(SoundConfig::Effect::pageRoll);
    const bool isOwned = UserJiYiPartData::CheckState(fragment);
    const std::string text = isOwned ? part->remark : "来源: " + part->originRemark;
    if (!text.empty()) TalkBox::CardTalk(slot.ToWorld({0, slot.size().y * 0.3f}), text);
}

// --- Its tab

void ZhangjieBtn::Describe(engine::Fields& fields) {
    fields("select", select);
}

void ZhangjieBtn::Init(PartPanel& story, bool isSelected) {
    panel = &story;
    panel->Init(isSelected);
    select->SetActive(isSelected);
}

void ZhangjieBtn::Show() {
    select->SetActive(true);
    panel->Open();
}

void ZhangjieBtn::Hide() {
    select->SetActive(false);
    panel->Close();
}

// --- The window

void SJPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("left", left)("right", right)("originBtn", originBtn)("rewardBtn", rewardBtn);
    parts = object().GetAllBelow<PartPanel>();
    tabs = object().GetAllBelow<ZhangjieBtn>();
}

void SJPanel::OnCreated() {
    LeaveWith(*closeBtn, *this, [] { UIM::Switch<LobbyWindow>(); });
    left->SetClick([this] { TurnTo(select - 1); });
    right->SetClick([this] { TurnTo(select + 1); });
    originBtn->SetClick([this] {
        TalkBox::Close();
        UIM::Open<JiyiOriginPanel>([group = parts[select]->level](JiyiOriginPanel& list) { list.OpenOrigin(group); });
    });
    rewardBtn->SetClick([] {
        TalkBox::Close();
        UIM::Open<ShoujiRewardPanel>([](ShoujiRewardPanel& panel) { panel.OpenJiYiReward(); });
    });
    for (std::size_t page = 0; page < parts.size(); ++page) {
        tabs.at(page)->Init(*parts[page], page == select);
        Extends::AddClick(tabs[page]->object(), [this, page] { TurnTo(page); });
    }
    RefreshBtnState();
}

void SJPanel::OnOpen() {
    Listen<FragmentsChanged>([this] { RefreshPart(); });
    Listen<CollectRewardsChanged>([this] { RefreshRewardRed(); });
    PlaySound(SoundConfig::Effect::pageRoll);
    RefreshPart();
    EM::Send(TutorialCues::CollectionOpened);
}

void SJPanel::OnClosed() {
    TalkBox::Close();
}

void SJPanel::RefreshPart() {
    parts[select]->Refresh();
    RefreshRewardRed();
}

void SJPanel::RefreshRewardRed() {
    rewardBtn->SetNew(HasNewReward(CollectionCfg::Fragments));
}

void SJPanel::RefreshBtnState() {
    left->object().SetActive(select > 0);
    right->object().SetActive(select + 1 < parts.size());
}

void SJPanel::TurnTo(std::size_t page) {
    if (page >= parts.size() || page == select) return;
    TalkBox::Close();
    PlaySound(SoundConfig::Effect::pageRoll);
    tabs[select]->Hide();
    select = page;
    tabs[select]->Show();
    RefreshBtnState();
}

}  // namespace duskvale

#include "game/ui/lobby/NameSelectPanel.h"

#include <random>
#include <set>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/data/config/CfgManager.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/Platform.h"
#include "game/protocol/Requests.h"
#include "game/ui/shell/MainUI.h"

namespace duskvale {

using engine::Ease;

namespace {

constexpr float quick = 0.2f;  // seconds of every movement here

int RandomName() {
    static std::minstd_rand random{std::random_device{}()};
    const auto count = CfgManager::GetNames().size();
    return count == 0 ? 0 : static_cast<int>(random() % count) + 1;
}

}  // namespace

// --- One part of a name

void NameSelectItem::Describe(engine::Fields& fields) {
    fields("text", text);
}

std::string NameSelectItem::Name() const {
    return CfgManager::GetName(std::vector<int>{_id});
}

void NameSelectItem::SetId(int id) {
    _id = id;
    if (id == 0) return ShowText();
    _tweener.Kill();
    _tweener = Tweens().Fade(*text, 0, quick).SetEase(Ease::OutCubic).OnEnd([this] { ShowText(); });
}

void NameSelectItem::ShowText() {
    Show(true);
    _tweener.Kill();
    text->SetText(Name());
    _tweener = Tweens().Fade(*text, 1, quick).SetEase(Ease::OutCubic);
}

void NameSelectItem::Show(bool visible) {
    Tweens().Scale(object(), visible ? 1 : 0, quick);
}

// --- The window

void NameSelectPanel::Describe(engine::Fields& fields) {
    fields("prefix", prefix)("suffix", suffix)("selectBorder", selectBorder)("refreshIcon", refreshIcon);
    fields("refreshBtn", refreshBtn)("backBtn", backBtn)("sureBtn", sureBtn);
    engine::Ref<engine::Object> choice;
    fields("items", choice);
    items = choice->GetAllBelow<NameSelectItem>();
}

void NameSelectPanel::OnCreated() {
    for (NameSelectItem* item : items) item->object().Get<UIButton>()->SetClick([this, item] { SelectName(*item); });
    for (const auto& slot : {prefix, suffix}) slot->object().Get<UIButton>()->SetClick([this, slot] { Select(*slot); });
    refreshBtn->SetClick([this] { ClickRefresh(); });
    LeaveWith(*backBtn, *this, [this] { Close(false); });
    sureBtn->SetClick([this] { Close(true); });
    EM::Add<UserInfoChanged>(this, [this] { UserInfoChange(); });
}

void NameSelectPanel::OnOpen() {
    _old = UserInfoData::Instance ? UserInfoData::Instance->names : std::array<int, 2>{};
    prefix->SetId(_old[0]);
    suffix->SetId(_old[1]);
    Select(*prefix);
    Refill();
    RefreshSure();
    isFirst = _old[0] <= 0 && _old[1] <= 0;
    backBtn->object().SetActive(!isFirst);
}

void NameSelectPanel::Refill() {
    std::set<int> offered;  // each word once, as far as there are enough
    for (NameSelectItem* item : items) {
        int word = RandomName();
        while (offered.size() < CfgManager::GetNames().size() && !offered.insert(word).second) word = RandomName();
        item->SetId(word);
    }
}

void NameSelectPanel::Select(NameSelectItem& slot) {
    _nowSelected = slot;
    selectBorder->SetWorldPosition(slot.object().worldPosition());
}

void NameSelectPanel::SelectName(NameSelectItem& item) {
    if (_nowSelected->Id() > 0) {
        // What the slot held goes back to the choice.
        for (NameSelectItem* other : items) {
            if (other->Id() != _nowSelected->Id()) continue;
            other->Show(true);
            break;
        }
    }
    item.Show(false);
    _nowSelected->SetId(item.Id());
    if (_nowSelected == prefix && suffix->Id() <= 0) Select(*suffix);
    RefreshSure();
}

void NameSelectPanel::RefreshSure() {
    sureBtn->Disable(prefix->Id() <= 0 || suffix->Id() <= 0);
}

void NameSelectPanel::ClickRefresh() {
    Tweens().Rotate(*refreshIcon, -180, quick).OnEnd([this] {
        refreshIcon->SetRotation(180);
        Tweens().Rotate(*refreshIcon, 0, quick);
    });
    Refill();
}

void NameSelectPanel::Close(bool needSave) {
    const std::array<int, 2> chosen = {prefix->Id(), suffix->Id()};
    if (needSave && (chosen[0] <= 0 || chosen[1] <= 0)) return GameTips::Open("请确定名称组合");
    if (!needSave || chosen == _old) return UIM::Close(*this);
    // The window stays until the server has taken the name.
    SendEventLogic::Ask(Requests::UpdateNickname{std::to_string(chosen[0]) + "_" + std::to_string(chosen[1])});
    if (isFirst && Platform::Now) Platform::Now->LoginRole(prefix->Name() + suffix->Name(), 1);
}

void NameSelectPanel::UserInfoChange() {
    if (isOpen && UserInfoData::Instance && UserInfoData::Instance->names != _old) UIM::Close(*this);
}

void NameSelectPanel::OnClosed() {
    if (MainUI* shell = UIM::Get<MainUI>(); shell && isFirst) shell->OpenStart();
}

}  // namespace duskvale

#include "game/ui/collection/Book.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/board/effects/ObjLayerUtils.h"
#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/Tabs.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/ui/collection/CrystalBookPanel.h"
#include "game/ui/lobby/LobbyWindow.h"

namespace duskvale {

using engine::Ease;

namespace {

// A number that depends on how strong it is when it is met is still 0 here.
std::string SkillOf(const MonsterVo& monster) {
    ColorTexts pieces = MonsterManager::CreateMonster(monster.id)->GetSkillRemark_ZH_CN();
    for (ColorText& piece : pieces)
        if (piece.IsNum && piece.Val == "0") piece.Val = "若干";
    return LangTools::TransformRemark(pieces, RemarkTextColor::Text, false);
}

}  // namespace

// --- A monster in the list

void BookItemCell::Describe(engine::Fields& fields) {
    fields("border", border)("pic", pic)("titleBg", titleBg)("title", title);
}

void BookItemCell::OnLoaded() {
    uiButton = object().Get<UIButton>();
    uiButton->SetClick([this] {
        if (!UserMonsterData::CheckUnlock(monster->id)) return GameTips::Open("还没有遇见过");
        if (Book* book = UIM::Get<Book>()) book->ShowDescribe(*this);
    });
}

void BookItemCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto* shown = data.As<MonsterVo>();
    if (!shown) return;
    SetData(*shown);
    constexpr float first = 0.1f, next = 0.02f, fade = 0.25f;
    Tweens().Stop(object());
    object().SetAlpha(0);
    Tweens().Fade(object(), 1, fade).SetDelay(first + next * static_cast<float>(std::max(index, 0)));
}

void BookItemCell::SetData(const MonsterVo& shown) {
    constexpr engine::Color shadow{0.1f, 0.08f, 0.14f, 1};
    monster = &shown;
    const bool isMet = UserMonsterData::CheckUnlock(shown.id);
    border->sprite = RM::GetSprite(BaseMonster::GetMonsterBorder(shown.bossType));
    pic->sprite = RM::GetSprite(shown.res);
    pic->color = isMet ? engine::Color{} : shadow;
    titleBg->SetActive(isMet);
    title->SetText(isMet ? LangTools::GetLocalString(shown.nameKey) : "");
    isMet ? uiButton->ResetColor() : uiButton->SetGray();
}

// --- A monster seen from near

void BookItemDescribe::Describe(engine::Fields& fields) {
    fields("mask", mask)("content", content)("targetPos", targetPos)("image", image)("border", border);
    fields("title", title)("skill", skill)("remark", remark);
}

void BookItemDescribe::OnLoaded() {
    Extends::AddClick(
        *mask, [this] { Close(); }, false)
        .leadsBack = true;
    Reset();
}

void BookItemDescribe::Reset() {
    Tweens().Stop(*content);
    mask->SetActive(false);
    content->SetActive(false);
    if (_nowCell) _nowCell->object().SetAlpha(1);
    _nowCell = {};
    canOperate = true;
}

void BookItemDescribe::Open(BookItemCell& cell) {
    if (!canOperate || _nowCell) return;
    _nowCell = cell;
    const MonsterVo& monster = *cell.monster;
    Tweens().Stop(cell.object());  // it may still fade in
    cell.object().SetAlpha(0);
    image->sprite = RM::GetSprite(monster.res);
    border->sprite = RM::GetSprite(BaseMonster::GetMonsterBorder(monster.bossType) + "_cardinfo");
    title->SetText(LangTools::GetLocalString(monster.nameKey));
    skill->SetText(SkillOf(monster));
    remark->SetText(monster.remark);
    mask->SetActive(true);
    content->SetActive(true);
    content->SetScale(1);
    content->SetWorldPosition(cell.object().worldPosition());
    PlaySound(SoundConfig::Effect::cardUnfold);
    Fly(targetPos->worldPosition(), targetPos->scale(), {});
}

void BookItemDescribe::Close() {
    if (!canOperate || !_nowCell) return;
    PlaySound(SoundConfig::Effect::cardMove);
    Fly(_nowCell->object().worldPosition(), {1, 1}, [this] { Reset(); });
}

void BookItemDescribe::Fly(engine::Vec2 place, engine::Vec2 scale, std::function<void()> done) {
    constexpr float flight = 0.3f;
    canOperate = false;
    Tweens().Scale(*content, scale, flight).SetEase(Ease::OutQuart);
    Tweens().MoveWorld(*content, place, flight).SetEase(Ease::OutQuart).OnEnd([this, done = std::move(done)] {
        canOperate = true;
        if (done) done();
    });
}

// --- The book

void Book::Describe(engine::Fields& fields) {
    fields("buttonBack", buttonBack)("formulaBtn", formulaBtn)("scroll", scroll)("scroll", view);
    fields("describe", describe)("normalTab", controller[0])("bossTab", controller[1]);
}

void Book::OnCreated() {
    LeaveWith(*buttonBack, *this, [] { UIM::Switch<LobbyWindow>(); });
    formulaBtn->SetClick([] { UIM::Open<CrystalBookPanel>(); });
    OnTab(controller, [this](std::size_t tab) { SetList(static_cast<int>(tab)); });
    for (const auto& [id, monster] : CardTables::AllMonsters()) {
        if (monster.cardHiddenMode != 1) monsters[monster.bossType == MonsterType::Boss].push_back(&monster);
    }
    for (Monsters& list : monsters) std::ranges::sort(list, {}, &MonsterVo::id);
}

void Book::OnOpen() {
    ObjLayerUtils::ResetLayer();
    describe->Reset();
    currentIndex = -1;
    PlaySound(SoundConfig::Effect::book);
    controller[0]->Set(true);
    SetList(0);
}

void Book::SetList(int tab) {
    if (tab == currentIndex) return;
    currentIndex = tab;
    Monsters& list = monsters[static_cast<std::size_t>(tab)];
    // Those whom the player has met since the last look follow the others whom he knows.
    std::ranges::stable_partition(list, [](const MonsterVo* each) { return UserMonsterData::CheckUnlock(each->id); });
    std::vector<ScrollData> shown;
    for (const MonsterVo* monster : list) {
        if (monster->cardHiddenMode == 0 || UserMonsterData::CheckUnlock(monster->id)) shown.emplace_back(monster);
    }
    scroll->ClearData();
    scroll->AddDataList(shown);
    view->JumpToStart();
}

void Book::ShowDescribe(BookItemCell& cell) {
    view->Stop();  // or the cell might come to show another monster
    describe->Open(cell);
}

}  // namespace duskvale

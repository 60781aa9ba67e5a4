/*
 * Shows the buffs of the endless run as lines of text. Each opening asks the run's data afresh,
 * wraps the strings as ScrollData and hands them to the scroll list, whose cells unwrap them in
 * RefreshData.
 */
#include "game/ui/endless/QianghuaShuxingPanel.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/data/TutorialCues.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/UIM.h"
#include "game/rules/modes/EndLessMapData.h"

namespace duskvale {

void QianghuaShuxingCell::Describe(engine::Fields& fields) {
    fields("remark", remark);
}

void QianghuaShuxingCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    // An entry that holds no string leaves the cell's text as it was.
    if (const auto* text = data.As<std::string>()) remark->SetText(*text);
}

void QianghuaShuxingPanel::Describe(engine::Fields& fields) {
    fields("scroll", scroll)("noneYet", noneYet)("closeBtn", closeBtn);
}

void QianghuaShuxingPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
}

void QianghuaShuxingPanel::OnOpen() {
    std::vector<ScrollData> lines;
    for (std::string& text : EndLessMapData::Instance()->GetBuffs()) lines.push_back(ScrollData::Of(std::move(text)));
    noneYet->SetActive(lines.empty());
    // The window can be opened again and again, so the lines of the last opening must go before
    // new ones are added.
    scroll->ClearData();
    scroll->AddDataList(lines);
    scroll->object().Get<engine::ScrollView>()->JumpToStart();
    // Sent last, so that whoever waits for this cue finds the list filled.
    EM::Send(TutorialCues::GainedBuffsOpened);
}

}  // namespace duskvale

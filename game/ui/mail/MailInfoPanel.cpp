#include "game/ui/mail/MailInfoPanel.h"

#include <utility>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/RewardItem.h"
#include "game/ui/mail/MailManager.h"

namespace duskvale {

std::string MailInfoPanel::DateText(const DateTime& time) {
    std::string text = time.ToString().substr(0, 16);
    text[10] = ' ';
    return text;
}

void MailInfoPanel::Describe(engine::Fields& fields) {
    fields("closeBtn", closeBtn)("rewardBtn", rewardBtn)("delBtn", delBtn)("titleText", titleText);
    fields("contentText", contentText)("timeText", timeText)("letter", letter)("fujian", fujian)("rewarded", rewarded);
    items = object().GetAllBelow<RewardItem>();
}

void MailInfoPanel::OnCreated() {
    CloseWith(*closeBtn, *this);
    rewardBtn->SetClick([this] { Reward(); });
    delBtn->SetClick([this] { Del(); });
}

void MailInfoPanel::OnOpen() {
    Listen<MailMsg>([this] { Refresh(); });
}

void MailInfoPanel::OpenSuccess(std::shared_ptr<MailInfo> mail) {
    _data = std::move(mail);
    Refresh();
    letter->JumpToStart();
}

void MailInfoPanel::Refresh() {
    if (!_data) return;
    titleText->SetText(_data->title);
    timeText->SetText(DateText(_data->createTime));
    contentText->SetText(_data->content);
    engine::Object& text = contentText->object();
    text.SetSize({text.size().x, contentText->PreferredHeight(text.size().x)});

    const auto& goods = _data->GetRewards();
    fujian->SetActive(_data->HasGoods());
    rewardBtn->object().SetActive(_data->HasGift());
    rewarded->SetActive(_data->HasGoods() && !_data->HasGift());
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->object().SetActive(i < goods.size());
        if (i < goods.size()) items[i]->SetData(GameGoods::Create(goods[i]));
    }
}

void MailInfoPanel::Reward() {
    if (_data->HasGift()) SendEventLogic::Ask(Requests::GetMailGoods{{_data->id}});
}

void MailInfoPanel::Del() {
    if (_data->status != MailInfo::Done) return GameTips::Open("物品还未领取，请领取后再删除");
    SendEventLogic::Ask(Requests::DelMail{{_data->id}});
}

}  // namespace duskvale

#include "tools/balance/Errands.h"

#include <algorithm>
#include <string>
#include <vector>

#include "game/data/config/CollectionCfgManager.h"
#include "game/protocol/AdRewardType.h"
#include "game/protocol/Requests.h"
#include "server/Catalogue.h"
#include "tools/balance/Account.h"

namespace duskvale::balance {

using engine::Json;
using server::Block;

namespace {

void WatchAd(Account& account) {
    Requests::AdReward ad;
    ad.texts["busNo"] = std::to_string(account.now);
    ad.texts["type"] = std::to_string(static_cast<int>(AdRewardType::ZuanShi));
    account.Ask(ad);
}

void LookOverDeck(Account& account) {
    account.Ask(engine::FromJson<Requests::EditCardSet>(account.Data().Get(Block::CardSets, 1)));
}

void OpenLetters(Account& account) {
    account.Ask(Requests::GetMailList());
    Requests::GetMailGoods request;
    for (const auto& [letter, state] : account.Data().All(Block::Mail).items())
        request.mailIds.push_back(std::stoi(letter));
    account.Ask(request);
}

template <class Record>
std::vector<Record> Sorted(const Json& records, int Record::*by) {
    std::vector<Record> sorted;
    for (const Json& record : records) sorted.push_back(engine::FromJson<Record>(record));
    std::stable_sort(sorted.begin(), sorted.end(), [by](const Record& a, const Record& b) { return a.*by > b.*by; });
    return sorted;
}

}  // namespace

void TakeRewards(Account& account) {
    account.Ask(Requests::GetSoulReward());
    WatchAd(account);
    LookOverDeck(account);
    OpenLetters(account);
    for (const auto& [id, milestone] : account.catalogue.Table<CollectionCfg>())
        if (account.Data().Number(Block::Collection, id) == 0) account.Ask(Requests::CollectReward{{id}});
    // The server refuses those that are not done.
    for (const char* list : {"loginTask", "dayTask", "weekTask"}) {
        for (const TaskItemVo& task : account.catalogue.Tasks(list)) {
            Requests::ReceiveTaskReward request;
            request.taskType = list;
            request.taskId = task.id;
            account.Ask(request);
        }
    }
    account.Ask(Requests::ReceiveActiveReward());
}

int TendRunes(Account& account) {
    const std::vector<UserRuneVo> runes = Sorted(account.Data().All(Block::Runes), &UserRuneVo::quality);
    std::size_t next = 0;
    for (const UserRoleDataVo& role : Sorted(account.Data().All(Block::Roles), &UserRoleDataVo::lv)) {
        for (int slot = 0; slot < role.slotCount && next < runes.size(); ++slot)
            account.Ask(Requests::FuWenEquip{role.roleId, runes[next++].id, slot});
    }
    Requests::FuWenHuiShou others;
    for (; next < runes.size(); ++next) others.itemIds.push_back(runes[next].id);
    if (!others.itemIds.empty()) account.Ask(others);

    int stars = 0;
    for (UserRuneVo rune : Sorted(account.Data().All(Block::Runes), &UserRuneVo::quality)) {
        for (; account.CanPay(account.catalogue.PriceOf(server::Upgrade::Rune, rune.quality, rune.star)); ++rune.star) {
            account.Ask(Requests::FuWenUpgrade{rune.id});
            ++stars;
        }
    }
    return stars;
}

}  // namespace duskvale::balance

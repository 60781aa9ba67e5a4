#include "tools/balance/Errands.h"

#include <algorithm>
#include <string>
#include <vector>

#include "game/protocol/AdRewardType.h"
#include "game/protocol/Requests.h"
#include "server/Catalogue.h"
#include "tools/balance/Account.h"

namespace duskvale::balance {

using engine::Json;
using server::Block;
using server::IntOf;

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

std::vector<Json> Sorted(const Json& records, const char* by) {
    std::vector<Json> sorted;
    for (const Json& record : records) sorted.push_back(record);
    std::stable_sort(sorted.begin(), sorted.end(),
                     [by](const Json& a, const Json& b) { return IntOf(a, by) > IntOf(b, by); });
    return sorted;
}

}  // namespace

void TakeRewards(Account& account) {
    account.Ask(Requests::GetSoulReward());
    WatchAd(account);
    LookOverDeck(account);
    OpenLetters(account);
    for (const Json& milestone : account.catalogue.Table("shouji")) {
        const int id = IntOf(milestone, "id");
        if (account.Data().Number(Block::Collection, id) == 0) account.Ask(Requests::CollectReward{{id}});
    }
    // The server refuses those that are not done.
    for (const char* list : {"loginTask", "dayTask", "weekTask"}) {
        for (const Json& task : account.catalogue.Table("taskConfig")[list]) {
            Requests::ReceiveTaskReward request;
            request.taskType = list;
            request.taskId = IntOf(task, "id");
            account.Ask(request);
        }
    }
    account.Ask(Requests::ReceiveActiveReward());
}

int TendRunes(Account& account) {
    const std::vector<Json> runes = Sorted(account.Data().All(Block::Runes), "quality");
    std::size_t next = 0;
    for (const Json& role : Sorted(account.Data().All(Block::Roles), "lv")) {
        for (int slot = 0; slot < IntOf(role, "ss") && next < runes.size(); ++slot)
            account.Ask(Requests::FuWenEquip{IntOf(role, "roleId"), IntOf(runes[next++], "id"), slot});
    }
    Requests::FuWenHuiShou others;
    for (; next < runes.size(); ++next) others.itemIds.push_back(IntOf(runes[next], "id"));
    if (!others.itemIds.empty()) account.Ask(others);

    int stars = 0;
    for (const Json& rune : Sorted(account.Data().All(Block::Runes), "quality")) {
        const int quality = IntOf(rune, "quality");
        for (int star = IntOf(rune, "star"); account.CanPay(account.catalogue.Cost("fuWenUpgrade", quality, star));
             ++star, ++stars)
            account.Ask(Requests::FuWenUpgrade{IntOf(rune, "id")});
    }
    return stars;
}

}  // namespace duskvale::balance

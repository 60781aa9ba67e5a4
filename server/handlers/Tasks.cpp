#include "server/handlers/Tasks.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "game/data/config/CardVo.h"
#include "game/data/config/RoleVo.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Counters.h"
#include "game/protocol/ModeGates.h"
#include "game/protocol/Requests.h"
#include "game/protocol/TaskTarget.h"
#include "game/protocol/records/TaskRecords.h"
#include "server/Calendar.h"
#include "server/Call.h"
#include "server/Catalogue.h"
#include "server/Chapters.h"
#include "server/Rewards.h"
#include "server/handlers/Mail.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

namespace Codes = Constants::ReceiveEventCode;

// The lists of "taskConfig", which are also the keys of Block::Tasks.
constexpr const char *dayTask = "dayTask", *weekTask = "weekTask", *loginTask = "loginTask", *supply = "activeTask";

struct List {
    const char* name;
    int code;
};
constexpr List lists[] = {{dayTask, Codes::DayTaskStatusChange},
                          {weekTask, Codes::WeekTaskStatusChange},
                          {loginTask, Codes::LoginTaskStatusChange}};

const char* CounterOf(TaskTarget target) {
    switch (target) {
        case TaskTarget::EndlessRun:
            return Counters::Runs[static_cast<int>(GameMode::EndLess)];
        case TaskTarget::DailyChallenge:
            return Counters::Runs[static_cast<int>(GameMode::DailyChallenge)];
        case TaskTarget::ChapterRun:
            return Counters::Runs[static_cast<int>(GameMode::Level)];
        case TaskTarget::Ad:
            return Counters::Ads;
        case TaskTarget::DeckEdit:
            return Counters::DeckEdits;
        case TaskTarget::SoulHarvest:
            return Counters::SoulHarvests;
        case TaskTarget::Activity:
            return Counters::Activity;
        case TaskTarget::Summon:
            return Counters::Summons;
        case TaskTarget::Purchase:
            return Counters::Purchases;
        case TaskTarget::RuneUpgrade:
            return Counters::RuneUpgrades;
        case TaskTarget::Upgrade:
            return Counters::Upgrades;
        case TaskTarget::LoginDay:
            break;
    }
    return "";
}

TaskTarget TargetOf(const TaskItemVo& task) {
    return static_cast<TaskTarget>(task.targetType);
}

// Nobody is sent into a mode that is still closed to him.
bool IsGiven(const Player& player, const TaskItemVo& task) {
    const TaskTarget target = TargetOf(task);
    const ModeGate* gate = target == TaskTarget::EndlessRun       ? ModeGate::Of(GameMode::EndLess)
                           : target == TaskTarget::DailyChallenge ? ModeGate::Of(GameMode::DailyChallenge)
                                                                  : nullptr;
    return !gate || gate->isOpen(ChapterRecord(player, gate->chapter));
}

// Since the list's period began.
int Counted(const Call& call, const char* list, const char* counter) {
    const Json& base = MemberOf(call.player->Get(Block::Tasks, list), "base");
    return IntOf(call.player->All(Block::Counters), counter) - IntOf(base, counter);
}

bool IsTaken(const Player& player, const char* list, int task) {
    const Json& taken = MemberOf(player.Get(Block::Tasks, list), "taken");
    return std::find(taken.begin(), taken.end(), task) != taken.end();
}

TaskStatusVo StatusOf(const Call& call, const char* list, const TaskItemVo& task) {
    TaskStatusVo status;
    status.userId = call.player->Id();
    status.taskId = task.id;
    status.targetType = task.targetType;
    status.targetValue = task.targetValue;
    status.completeValue = TargetOf(task) == TaskTarget::LoginDay ? IntOf(call.player->Get(Block::Tasks, list), "days")
                                                                  : Counted(call, list, CounterOf(TargetOf(task)));
    status.status = IsTaken(*call.player, list, status.taskId);
    return status;
}

// All of the list, or those that follow the counter.
void Send(Call& call, const List& list, const char* counter = nullptr) {
    std::vector<TaskStatusVo> statuses;
    for (const TaskItemVo& task : call.catalogue.Tasks(list.name)) {
        const bool isMeant = !counter || std::strcmp(CounterOf(TargetOf(task)), counter) == 0;
        if (isMeant && IsGiven(*call.player, task)) statuses.push_back(StatusOf(call, list.name, task));
    }
    if (!statuses.empty()) call.reply.Add(list.code, engine::ToJson(statuses));
}

void SendSupply(Call& call) {
    if (call.catalogue.Tasks(supply).empty()) return;
    const Json& held = call.player->Get(Block::Tasks, supply);
    call.reply.Add(Codes::UserActiveRewardChange, {{"cfgActiveId", IntOf(held, "period")},
                                                   {"point", Counted(call, supply, Counters::Activity)},
                                                   {"receivePoint", IntOf(held, "taken")},
                                                   {"superiorStatus", IntOf(held, "isOpen")},
                                                   {"superiorReceivePoint", IntOf(held, "betterTaken")}});
}

// ---- Periods -------------------------------------------------------------------------------------------------------

enum class Turn { None, Back, New };

// By how much each counter has grown since then, if it has.
Json Growth(const Json& counters, const Json& since) {
    Json growth = Json::object();
    for (const auto& [name, count] : counters.items())
        if (const int more = count.get<int>() - IntOf(since, name.c_str())) growth[name] = more;
    return growth;
}

// Of all cards and roles, also of those that the player is still to find.
int UpgradesLeft(const Call& call) {
    int left = 0;
    const auto add = [&](Upgrade kind, int id, int step) {
        while (call.catalogue.PriceOf(kind, id, step++)) ++left;
    };
    const Player& player = *call.player;
    for (const auto& [id, card] : call.catalogue.Table<CardVo>())
        add(Upgrade::Card, id, player.Number(Block::Cards, id));
    for (const auto& [id, role] : call.catalogue.Table<RoleVo>())
        add(Upgrade::Role, id, std::max(0, IntOf(player.Get(Block::Roles, id), "lv") - 1));
    return left;
}

// What counts as done when a list begins: upgrades are asked of those who have everything at its height, too.
Json Spared(const Call& call, const char* name) {
    int asked = 0;
    for (const TaskItemVo& task : call.catalogue.Tasks(name))
        if (TargetOf(task) == TaskTarget::Upgrade) asked = std::max(asked, task.targetValue);
    return {{Counters::Upgrades, std::max(0, asked - UpgradesLeft(call))}};
}

// Every period has a list of its own, which begins once, whatever the clock does: one that was ahead for a while finds
// the earlier list as it was left, and gives nothing twice.
Turn Begin(Call& call, const char* name, int period) {
    constexpr const char *begunKey = "begun", *othersKey = "others", *baseKey = "base";
    constexpr std::size_t mostBegun = 100, mostOthers = 5;
    const int before = IntOf(call.player->Get(Block::Tasks, name), "period");
    if (before == period) return Turn::None;
    const Json& counters = call.player->All(Block::Counters);
    Json list = call.player->Get(Block::Tasks, name);
    const Json& held = MemberOf(list, begunKey);
    std::set<int> begun(held.begin(), held.end());
    auto others = engine::FromJson<std::map<int, Json>>(MemberOf(list, othersKey));
    const bool isKnown = others.contains(period);
    if (!isKnown) {
        if (begun.size() >= mostBegun && period < *begun.begin()) return Turn::None;
        if (!begun.insert(period).second) return Turn::None;
        if (begun.size() > mostBegun) begun.erase(begun.begin());
    }
    if (!list.is_null()) {
        list.erase(begunKey);
        list.erase(othersKey);
        // While it waits, this holds what was done: what follows belongs to another.
        list[baseKey] = Growth(counters, list[baseKey]);
        others[before] = std::move(list);
    }

    Json next = isKnown ? others.extract(period).mapped() : Json{{"period", period}, {baseKey, Spared(call, name)}};
    next[baseKey] = Growth(counters, MemberOf(next, baseKey));
    if (others.size() > mostOthers) {
        // The clock comes back to those that are near.
        const auto first = others.begin(), last = std::prev(others.end());
        const auto farthest = period - first->first > last->first - period ? first : last;
        // One of which nothing was taken may begin anew.
        if (!farthest->second.contains("taken") && !farthest->second.contains("isOpen")) begun.erase(farthest->first);
        others.erase(farthest);
    }
    next[begunKey] = begun;
    next[othersKey] = engine::ToJson(others);
    call.player->Set(Block::Tasks, name, std::move(next));
    return isKnown ? Turn::Back : Turn::New;
}

// The row of days begins again once all its rewards are taken.
void AddLoginDay(Call& call) {
    Json held = call.player->Get(Block::Tasks, loginTask);
    const auto& days = call.catalogue.Tasks(loginTask);
    if (std::all_of(days.begin(), days.end(),
                    [&](const TaskItemVo& day) { return IsTaken(*call.player, loginTask, day.id); }))
        held = nullptr;
    held["days"] = IntOf(held, "days") + 1;
    call.player->Set(Block::Tasks, loginTask, held);
}

// ---- Rewards -------------------------------------------------------------------------------------------------------

// The same goods of several steps become one reward.
void Collect(std::vector<RewardItemVo>& rewards, const RewardItemVo& item) {
    for (RewardItemVo& reward : rewards) {
        if (reward.type != item.type || reward.id != item.id) continue;
        reward.num += item.num;
        return;
    }
    rewards.push_back(item);
}

}  // namespace

bool BeginTasks(Call& call) {
    const Turn day = Begin(call, dayTask, DayOf(call.now));
    if (day == Turn::New) {
        AddLoginDay(call);
        SendDayPrizes(call);
    }
    const Turn week = Begin(call, weekTask, WeekOf(call.now));
    const Turn month = Begin(call, supply, MonthOf(call.now));
    return day != Turn::None || week != Turn::None || month != Turn::None;
}

void SendTasks(Call& call) {
    for (const List& list : lists) Send(call, list);
    SendSupply(call);
}

void SendTasksOf(Call& call, const char* counter) {
    for (const List& list : lists) Send(call, list, counter);
    if (std::strcmp(counter, Counters::Activity) == 0) SendSupply(call);
}

void OpenSupplyPass(Call& call) {
    Json held = call.player->Get(Block::Tasks, supply);
    held["isOpen"] = 1;
    call.player->Set(Block::Tasks, supply, held);
    SendSupply(call);
}

// ---- Answers -------------------------------------------------------------------------------------------------------

void Answer(Call& call, const Requests::RefreshTaskData&) {
    SendTasks(call);
}

void Answer(Call& call, const Requests::GetUserSupplyRewardData&) {
    SendSupply(call);
}

void Answer(Call& call, const Requests::ReceiveTaskReward& request) {
    const auto list = std::find_if(std::begin(lists), std::end(lists),
                                   [&](const List& each) { return request.taskType == each.name; });
    if (list == std::end(lists)) throw BadRequest("任务不存在");
    const auto& tasks = call.catalogue.Tasks(list->name);
    const auto task =
        std::find_if(tasks.begin(), tasks.end(), [&](const TaskItemVo& each) { return each.id == request.taskId; });
    if (task == tasks.end()) throw BadRequest("任务不存在");

    const TaskStatusVo status = StatusOf(call, list->name, *task);
    if (status.HasReward()) {
        Json held = call.player->Get(Block::Tasks, list->name);
        held["taken"].push_back(request.taskId);
        call.player->Set(Block::Tasks, list->name, held);
        Give(call, Written(task->rewards));
    } else if (status.status) {
        // The game may have missed that it has the reward.
        call.player->SendStale(call.reply, SaveDataVersion());
    } else {
        // Its day was over when the player reached for it.
        call.reply.Fail(0, Constants::ReplyStatus::Refused, "任务尚未完成");
    }
    SendTasks(call);
}

// Everything that the player has reached, on each row that is open to him.
void Answer(Call& call, const Requests::ReceiveActiveReward&) {
    Json held = call.player->Get(Block::Tasks, supply);
    const int points = Counted(call, supply, Counters::Activity);
    const int taken = IntOf(held, "taken"), betterTaken = IntOf(held, "betterTaken");
    const bool isOpen = IntOf(held, "isOpen") != 0;
    std::vector<RewardItemVo> rewards;
    for (const TaskItemVo& step : call.catalogue.Tasks(supply)) {
        const int need = step.targetValue;
        if (need > points) continue;
        for (std::size_t i = 0; i < step.rewards.size(); ++i) {
            const bool isDue = i == 0 ? need > taken : isOpen && need > betterTaken;
            if (isDue) Collect(rewards, step.rewards[i]);
        }
        held["taken"] = std::max(IntOf(held, "taken"), need);
        if (isOpen) held["betterTaken"] = std::max(IntOf(held, "betterTaken"), need);
    }
    if (rewards.empty()) {
        // The answer to an earlier claim was lost.
        call.player->SendStale(call.reply, SaveDataVersion());
    } else {
        call.player->Set(Block::Tasks, supply, held);
        Give(call, Written(rewards));
    }
    SendSupply(call);
}

}  // namespace duskvale::server

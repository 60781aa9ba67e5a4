#include "game/data/stores/UserMonsterData.h"

#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/framework/text/FlagText.h"

namespace duskvale {

namespace {

const ResetWithPlayer reset(UserMonsterData::BossCount, UserMonsterData::NormalCount);
constexpr int Soul = 1;
constexpr int Met = 2;
}  // namespace

bool UserMonsterData::CheckUnlock(int monsterId) {
    return Instance && MarkOf(Instance->unlockMonster, monsterId) == 1;
}

int UserMonsterData::GetSoul(int monsterId) {
    return Instance ? MarkOf(Instance->_nowSoul, monsterId) : 0;
}

void UserMonsterData::UpdateAll(const std::string& flags, int version) {
    std::vector<int> states = FlagText::Read(flags, 2);
    states.resize(RoomForIds(CardTables::AllMonsters()));
    UserMonsterData& store = Loaded();
    store._nowSoul.clear();
    store.unlockMonster.clear();
    for (int state : states) {
        store._nowSoul.push_back(state & Soul ? 1 : 0);
        store.unlockMonster.push_back(state & Met ? 1 : 0);
    }
    ResetSoulCount();
    store.Changed<SoulsChanged>(version);
}

void UserMonsterData::Update(const std::vector<std::vector<int>>& changes, int version) {
    UserMonsterData& store = Loaded();
    store.MakeRoom();
    for (const std::vector<int>& change : changes) {
        if (change.size() < 2) {
            engine::Log::Error("数据长度不正确");
            continue;
        }
        int* soul = PlaceOf(store._nowSoul, change[0]);
        int* met = PlaceOf(store.unlockMonster, change[0]);
        if (!soul || !met) continue;
        *met = change[1] & Met ? 1 : 0;
        if (*soul == 0) *soul = change[1] & Soul ? 1 : 0;
    }
    ResetSoulCount();
    store.Changed<SoulsChanged>(version);
}

void UserMonsterData::AddSoul(int monsterId) {
    const MonsterVo* monster = CardTables::GetMonster(monsterId);
    if (!monster || !monster->hasSoul) return;
    ++(monster->bossType == MonsterType::Boss ? BossCount : NormalCount);
    if (int* soul = PlaceOf(Loaded()._nowSoul, monsterId)) *soul = 1;
}

void UserMonsterData::ResetSoulCount() {
    BossCount = NormalCount = 0;
    for (const auto& [id, monster] : CardTables::AllMonsters()) {
        if (GetSoul(id) > 0) ++(monster.bossType == MonsterType::Boss ? BossCount : NormalCount);
    }
}

void UserMonsterData::MakeRoom() {
    const std::size_t room = RoomForIds(CardTables::AllMonsters());
    if (_nowSoul.size() < room) _nowSoul.resize(room);
    if (unlockMonster.size() < room) unlockMonster.resize(room);
}

void UserMonsterData::LoadSuc() {
    MakeRoom();
    PlayerStore::LoadSuc();
    ResetSoulCount();
}

void UserMonsterData::Members(engine::JsonMembers& json) {
    json("_nowSoul", _nowSoul);
    json("unlockMonster", unlockMonster);
    json("version", version);
}

}  // namespace duskvale

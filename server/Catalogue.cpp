#include "server/Catalogue.h"

#include <algorithm>

#include "game/data/config/CardVo.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/Cfgm.h"
#include "game/data/config/CollectionCfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/config/MonsterVo.h"
#include "game/data/config/RoleVo.h"
#include "game/framework/base/Tools.h"
#include "game/framework/text/Des.h"
#include "game/protocol/LotteryCfg.h"
#include "game/protocol/records/RankRecords.h"

namespace duskvale::server {
namespace {

ServerRules ReadRules(const engine::Json& rules) {
    try {
        return engine::FromJson<ServerRules>(rules);
    } catch (const std::exception& error) {
        throw std::runtime_error(std::string("the server's rules: ") + error.what());
    }
}

}  // namespace

Catalogue::Catalogue(engine::Json givenTables, const engine::Json& givenRules)
    : tables(std::move(givenTables)), rules(ReadRules(givenRules)), tablesVersion(Des::Md5(tables.dump())) {}

std::string Catalogue::Bundle(int matchPort) const {
    static constexpr const char* here = "127.0.0.1";
    engine::Json sent = tables;
    engine::Json& hosts = sent["host"] = engine::Json::array();
    // An operator's own row leads players from elsewhere to the matches. The shipped one would lead them astray.
    for (const engine::Json& host : tables.value("host", engine::Json::array()))
        if (host.value("serverType", 0) == CfgHost::Pvp && host.value("ip", here) != here) hosts.push_back(host);
    if (hosts.empty()) hosts.push_back({{"ip", here}, {"port", matchPort}, {"serverType", CfgHost::Pvp}});
    return Tools::EncodeStringData(sent, true);
}

template <class Made>
const Made& Catalogue::Read(const char* table, Made (*make)(const engine::Json&)) const {
    const std::lock_guard lock(mutex);
    std::shared_ptr<const void>& held = made[table];
    if (!held) {
        const auto found = tables.find(table);
        held = std::make_shared<const Made>(found == tables.end() ? Made() : make(*found));
    }
    return *static_cast<const Made*>(held.get());
}

template <class Record>
constexpr const char* nameOf = nullptr;

template <class Record>
const OrderedMap<int, Record>& Catalogue::Table() const {
    return Read<OrderedMap<int, Record>>(nameOf<Record>, [](const engine::Json& table) {
        OrderedMap<int, Record> rows;
        for (Record& row : engine::FromJson<std::vector<Record>>(table)) {
            const int id = row.Id();
            rows.insert_or_assign(id, std::move(row));
        }
        return rows;
    });
}

#define TABLE(Record, name)                      \
    template <>                                  \
    constexpr const char* nameOf<Record> = name; \
    template const OrderedMap<int, Record>& Catalogue::Table<Record>() const
TABLE(AchieveCfg, "achieve");
TABLE(CardVo, "card");
TABLE(ChapterInfoCfg, "chapterCfg");
TABLE(CollectionCfg, "shouji");
TABLE(DailyChallengeCfg, "challengeCfg");
TABLE(GoodsCfg, "goods");
TABLE(JiYiPartCfg, "jiyi");
TABLE(LotteryCfg, "lottery");
TABLE(MallGoodVo, "mallConfig");
TABLE(MallLvCfg, "mallLv");
TABLE(MonsterVo, "monster");
TABLE(NameCfg, "names");
TABLE(RivalVo, "rivals");
TABLE(RoleVo, "role");
TABLE(RuneCfg, "fuwen");

const ChapterNodeVo* Catalogue::Node(int chapter, int node) const {
    return At(Row<ChapterInfoCfg>(chapter).nodes, node - 1);
}

const OrderedMap<int, int>* Catalogue::PriceOf(Upgrade kind, int id, int step) const {
    using Prices = OrderedMap<int, std::vector<OrderedMap<int, int>>>;
    const char* table = kind == Upgrade::Role ? "roleUpgrade" : kind == Upgrade::Card ? "cardUpgrade" : "fuWenUpgrade";
    const auto* steps = Read<Prices>(table).Get(id);
    return steps ? At(*steps, step) : nullptr;
}

const std::vector<TaskItemVo>& Catalogue::Tasks(const std::string& list) const {
    using Lists = std::map<std::string, std::vector<TaskItemVo>>;
    static const std::vector<TaskItemVo> none;
    const Lists& lists = Read<Lists>("taskConfig");
    const auto found = lists.find(list);
    return found == lists.end() ? none : found->second;
}

const engine::Json& Catalogue::SentOffers() const {
    static const engine::Json none;
    const auto offers = tables.find("mallConfig");
    return offers == tables.end() ? none : *offers;
}

int Catalogue::GoodsId(GoodsType type, int subType) const {
    for (const auto& [id, goods] : Table<GoodsCfg>())
        if (goods.goodsType == type && goods.subType == subType) return id;
    return 0;
}

}  // namespace duskvale::server

#include "tools/pack/Dealt.h"

#include "game/data/config/LevelConfig.h"

namespace duskvale::pack {
namespace {

using engine::Json;

template <class Visit>
void EachObject(const Json& json, const Visit& visit) {
    if (json.is_object()) visit(json);
    if (!json.is_structured()) return;
    for (const Json& member : json) EachObject(member, visit);
}

int Number(const Json& object, const char* member) {
    const auto found = object.find(member);
    return found != object.end() && found->is_number_integer() ? found->get<int>() : 0;
}

}  // namespace

Dealt Dealt::By(const std::map<std::string, Json>& tables) {
    Dealt dealt;
    for (const char* table : {"chapterCfg", "mapCardCfg", "mapStoreCfg", "challengeCfg"}) {
        EachObject(tables.at(table), [&](const Json& object) {
            dealt.cards.insert(Number(object, "cardId"));
            if (!object.contains("dataType")) return;
            const int type = Number(object, "dataType"), id = Number(object, "dataId");
            if (type == RandomNode::Monster) dealt.monsters.insert(id);
            if (type == RandomNode::Card) dealt.cards.insert(id);
        });
    }
    for (const Json& plan : tables.at("plan")) {
        auto& kind = Number(plan, "planType") == 0 ? dealt.monsters : dealt.cards;
        EachObject(plan, [&](const Json& object) { kind.insert(Number(object, "cardId")); });
    }
    EachObject(tables.at("monster"), [&](const Json& object) {
        const auto grown = object.find("growId");
        if (grown == object.end() || !grown->is_array()) return;
        for (const Json& id : *grown) dealt.monsters.insert(id.get<int>());
    });
    return dealt;
}

}  // namespace duskvale::pack

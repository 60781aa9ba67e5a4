#include "server/Chapters.h"

#include "server/Catalogue.h"
#include "server/Player.h"

namespace duskvale::server {
namespace {

using engine::Json;

constexpr int nightmare = 1;

Json ChapterRecord(const Player& player, int chapter) {
    const Json& record = player.Get(Block::Chapters, chapter);
    if (!record.is_null()) return record;
    return {{"i", chapter},          {"um", 0}, {"un", 0}, {"sp", Json::array()}, {"sa", Json::array()}, {"el", 0},
            {"nodes", Json::array()}};
}

bool IsNode(const Json& record, const NodeKey& key) {
    return IntOf(record, "nodeNo") == key.node && IntOf(record, "difficult") == key.difficulty;
}

// Opens the first node of a difficulty once everything before it is done.
void OpenFirstNode(Player& player, const Catalogue& catalogue, int chapter, int difficulty) {
    if (IntOf(catalogue.Row("chapterCfg", chapter), "state") <= difficulty) return;
    Json record = ChapterRecord(player, chapter);
    if (IntOf(record, "um") != difficulty || IntOf(record, "un") != 0) return;
    // A difficulty above the first also needs the same difficulty of the chapter before.
    const bool previousDone = chapter == 1 || IntOf(ChapterRecord(player, chapter - 1), "um") > difficulty;
    if (difficulty >= nightmare && !previousDone) return;
    record["un"] = 1;
    player.Set(Block::Chapters, chapter, record);
}

}  // namespace

bool IsNodeOpen(const Player& player, const NodeKey& key) {
    const Json record = ChapterRecord(player, key.chapter);
    const int mode = IntOf(record, "um");
    return key.difficulty < mode || (key.difficulty == mode && key.node <= IntOf(record, "un"));
}

bool IsNodeCleared(const Player& player, const NodeKey& key) {
    return IsNodeOpen(player, {key.chapter, key.node + 1, key.difficulty});
}

Json NodeRecord(const Player& player, const NodeKey& key) {
    const Json chapter = ChapterRecord(player, key.chapter);
    for (const Json& record : MemberOf(chapter, "nodes")) {
        if (IsNode(record, key)) return record;
    }
    return {{"nodeNo", key.node}, {"difficult", key.difficulty}, {"rewardState", 0}, {"roleId", 0}, {"cardSet", 0}};
}

void SetNodeRecord(Player& player, const NodeKey& key, const Json& record) {
    Json chapter = ChapterRecord(player, key.chapter);
    Json& nodes = chapter["nodes"];
    for (Json& held : nodes) {
        if (!IsNode(held, key)) continue;
        held = record;
        player.Set(Block::Chapters, key.chapter, chapter);
        return;
    }
    nodes.push_back(record);
    player.Set(Block::Chapters, key.chapter, chapter);
}

void ClearNode(Player& player, const Catalogue& catalogue, const NodeKey& key) {
    Json record = ChapterRecord(player, key.chapter);
    if (IntOf(record, "um") != key.difficulty || IntOf(record, "un") != key.node) return;
    if (!catalogue.Node(key.chapter, key.node + 1).is_null()) {
        record["un"] = key.node + 1;
        player.Set(Block::Chapters, key.chapter, record);
        return;
    }
    record["um"] = key.difficulty + 1;
    record["un"] = 0;
    player.Set(Block::Chapters, key.chapter, record);
    OpenFirstNode(player, catalogue, key.chapter, key.difficulty + 1);
    OpenFirstNode(player, catalogue, key.chapter + 1, key.difficulty);
}

}  // namespace duskvale::server

#include "game/rules/run/BaseCardGenerator.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/FirstDeal.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/ValueIn.h"

namespace duskvale {
namespace {

using Counts = BaseCardGenerator::Counts;
using Except = BaseCardGenerator::Except;

bool Contains(const Except& ids, int id) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
}

int NodeCount(const RandomNode& node, const Counts& counts) {
    if (node.nodes.empty()) return ValueIn(counts, node.cardId);
    int sum = 0;
    for (const RandomNode& member : node.nodes) sum += ValueIn(counts, member.cardId);
    return sum;
}

std::vector<const RandomNode*> NodesWithout(const std::vector<RandomNode>& nodes, const Except& exceptIds) {
    std::vector<const RandomNode*> left;
    for (const RandomNode& node : nodes) {
        if (!Contains(exceptIds, node.cardId)) left.push_back(&node);
    }
    return left;
}

void ReportNothingToDraw() {
    engine::Log::Error("没有找到可随机的节点");
}

// One step of a level's list of ids.
void AddId(std::vector<int>& ids, int id) {
    if (id != 0 && !Contains(ids, id)) ids.push_back(id);
}

void AddIds(std::vector<int>& ids, const std::vector<RandomNode>& nodes) {
    for (const RandomNode& node : nodes) {
        AddId(ids, node.cardId);
        AddIds(ids, node.nodes);
    }
}

}  // namespace

void BaseCardGenerator::NewGame(TinyMT32Random& random, const std::vector<int>& cardIds) {
    _random = &random;
    _vo = GetNowLevelConfig();
    deck = DeckQueue(cardIds, random.seed);
}

void BaseCardGenerator::NewLv() {
    _vo = GetNowLevelConfig();
}

std::vector<CardPtr> BaseCardGenerator::InitMap() {
    return FirstDeal(*this, _vo, *_random).Deal();
}

void BaseCardGenerator::CountBoard(Counts* cardCount, Counts* monsterCount) {
    for (const auto& row : Run().data) {
        for (const CardPtr& card : row) {
            if (!card || card->isDead || card->IsRole()) continue;
            Counts* counts = card->IsMonster() ? monsterCount : cardCount;
            if (counts) ++(*counts)[card->Id()];
        }
    }
}

bool BaseCardGenerator::CheckCount(const RandomNode& node, const Counts& cardCount, const Counts& monsterCount) const {
    if (node.max <= 0) return true;
    switch (node.type) {
        case RandomNode::Monster:
            return NodeCount(node, monsterCount) < node.max;
        case RandomNode::Card:
            return NodeCount(node, cardCount) < node.max;
        case RandomNode::DeckCard: {
            int sum = 0;
            for (int id : deck.CardIds()) sum += ValueIn(cardCount, id);
            return sum < node.max;
        }
        default:
            return true;
    }
}

std::vector<const RandomNode*> BaseCardGenerator::Eligible(const Counts& cardCount, const Counts& monsterCount) const {
    std::vector<const RandomNode*> nodes;
    for (const auto* list : {&_vo.monsterNodes, &_vo.cardNodes}) {
        for (const RandomNode& node : *list) {
            if (CheckCount(node, cardCount, monsterCount)) nodes.push_back(&node);
        }
    }
    return nodes;
}

CardPtr BaseCardGenerator::GetNodeData(const RandomNode& node, const Except& exceptIds) {
    if (node.type == RandomNode::DeckCard) return GetNextUserCard(RoleCard::Me->userId, exceptIds);
    if (node.type != RandomNode::Monster && node.type != RandomNode::Card) return nullptr;
    int id = node.cardId;
    if (!node.nodes.empty()) {
        const RandomNode* member = RandomTools::ChoiceByScore(NodesWithout(node.nodes, exceptIds), _random);
        if (!member) return nullptr;
        id = member->cardId;
    }
    if (node.type == RandomNode::Monster) return CardFactory::CreateMonster(id, node.cardLv);
    return CardFactory::CreateCard(id, node.cardLv != 0 ? node.cardLv : Run().GetCardLv(id));
}

CardPtr BaseCardGenerator::Draw(const std::vector<const RandomNode*>& nodes, Counts& cardCount, Counts& monsterCount) {
    const RandomNode* node = RandomTools::ChoiceByScore(nodes, _random);
    CardPtr card = node ? GetNodeData(*node) : nullptr;
    if (card) ++(card->IsMonster() ? monsterCount : cardCount)[card->Id()];
    return card;
}

CardPtr BaseCardGenerator::GetNextToMap(Counts& cardCount, Counts& monsterCount) {
    return Draw(Eligible(cardCount, monsterCount), cardCount, monsterCount);
}

std::vector<CardPtr> BaseCardGenerator::GetNextToMap(int count) {
    Counts cardCount, monsterCount;
    CountBoard(&cardCount, &monsterCount);
    std::vector<CardPtr> cards;
    for (int i = 0; i < count; ++i) cards.push_back(GetNextToMap(cardCount, monsterCount));
    return cards;
}

CardPtr BaseCardGenerator::GetNextToMap() {
    return GetNextToMap(1).front();
}

MonsterPtr BaseCardGenerator::GetNextMonster(const Except& exceptIds) {
    const std::vector<MonsterPtr> monsters = GetNextMonster(1, exceptIds);
    return monsters.empty() ? nullptr : monsters.front();
}

std::vector<MonsterPtr> BaseCardGenerator::GetNextMonster(int count, const Except& exceptIds, Counts* nowMonsterCount) {
    std::vector<const RandomNode*> nodes = NodesWithout(_vo.monsterNodes, exceptIds);
    if (nodes.empty()) return {};
    Counts board;
    if (!nowMonsterCount) CountBoard(nullptr, nowMonsterCount = &board);

    std::vector<MonsterPtr> monsters;
    for (int i = 0; i < count; ++i) {
        std::erase_if(nodes, [&](const RandomNode* node) {
            return node->max > 0 && NodeCount(*node, *nowMonsterCount) >= node->max;
        });
        // The level has as many of each as it may.
        if (nodes.empty()) break;
        const RandomNode* node = RandomTools::ChoiceByScore(nodes, _random);
        if (!node) break;
        // A group's members are not counted as such: its limit holds between draws, not within one.
        ++(*nowMonsterCount)[node->cardId];
        if (auto monster = std::dynamic_pointer_cast<BaseMonster>(GetNodeData(*node, exceptIds))) {
            monsters.push_back(std::move(monster));
        }
    }
    return monsters;
}

std::vector<NormalCardPtr> BaseCardGenerator::GetNextCard(int count, const Except& exceptIds, Counts* cardCount) {
    std::vector<const RandomNode*> nodes = NodesWithout(_vo.cardNodes, exceptIds);
    Counts board;
    if (!cardCount) CountBoard(cardCount = &board, nullptr);

    std::vector<NormalCardPtr> cards;
    for (int i = 0; i < count; ++i) {
        std::erase_if(nodes, [&](const RandomNode* node) { return !CheckCount(*node, *cardCount, {}); });
        if (nodes.empty()) ReportNothingToDraw();
        const RandomNode* node = RandomTools::ChoiceByScore(nodes, _random);
        if (!node) break;
        if (auto card = std::dynamic_pointer_cast<NormalCard>(GetNodeData(*node, exceptIds))) {
            ++(*cardCount)[card->Id()];
            cards.push_back(std::move(card));
        }
    }
    return cards;
}

NormalCardPtr BaseCardGenerator::GetNextUserCard(int userId, const Except& exceptIds) {
    // The other player's deck is not known here: the card only stands for one.
    constexpr int hiddenLevel = 5;
    if (!RoleCard::Me || RoleCard::Me->userId != userId) return CardFactory::CreateCard(CardIds::BingYu, hiddenLevel);
    const int id = deck.Next(exceptIds);
    return id == 0 ? nullptr : CardFactory::CreateCard(id, Run().GetDeckCardLv(id));
}

NormalCardPtr BaseCardGenerator::RandomInAllCard(CardType cardType, int subType, bool forHandCard) {
    std::vector<int> ids;
    for (const auto& [id, card] : CardTables::AllCards()) {
        if (card.evaluate != 0 && (!forHandCard || card.canInHand) &&
            (cardType == CardType::None || card.cardType == cardType) && (subType == -1 || card.subType == subType)) {
            ids.push_back(id);
        }
    }
    if (ids.empty()) {
        engine::Log::Error("没有找到指定类型的卡片:" + std::to_string(static_cast<int>(cardType)) + "," +
                           std::to_string(subType) + "," + (forHandCard ? "True" : "False"));
        return nullptr;
    }
    const int id = RandomTools::RandomOne(ids, _random);
    return CardFactory::CreateCard(id, Run().GetCardLv(id));
}

CardPtr BaseCardGenerator::RandomInGroup(int groupId, const Except& exceptIds) {
    const RandomPlanCfg* plan = CfgManager::GetPlan(groupId);
    if (!plan) {
        engine::Log::Error("没有找到随机分组配置：" + std::to_string(groupId));
        return nullptr;
    }
    RandomNode group;
    group.type = plan->planType != 0 ? RandomNode::Card : RandomNode::Monster;
    group.nodes = plan->GetRandomNode();
    return group.nodes.empty() ? nullptr : GetNodeData(group, exceptIds);
}

CardPtr BaseCardGenerator::RandomData(const CardGenCfg& cardGenCfg, int userId, const Except& exceptIds,
                                      bool forHandCard) {
    switch (cardGenCfg.randomType) {
        case 0:
            return GetNextMonster(exceptIds);
        case 1:
            return CardFactory::CreateMonster(cardGenCfg.id, 1);
        case 2: {
            if (forHandCard) return GetNextUserCard(userId, exceptIds);
            const std::vector<NormalCardPtr> cards = GetNextCard(1, exceptIds);
            return cards.empty() ? nullptr : cards.front();
        }
        case 3:
            return CardFactory::CreateCard(cardGenCfg.id, 0);
        case 4:
            return RandomInGroup(cardGenCfg.id, exceptIds);
        default:
            return forHandCard ? GetNextUserCard(userId, exceptIds) : GetNextToMap();
    }
}

std::vector<int> BaseCardGenerator::DrawStore() {
    const StoreCfgVo store = GetNowStore();
    std::vector<int> drawn;
    for (int site = 0; site < storeSites; ++site) {
        const std::vector<RandomNode> nodes = store.GetSiteNodes(site);
        // Not the run's generator: the store differs between two plays of the same seed.
        const RandomNode* node = RandomTools::ChoiceByScore(nodes);
        drawn.push_back(node ? static_cast<int>(node - nodes.data()) : -1);
    }
    return drawn;
}

std::vector<NormalCardPtr> BaseCardGenerator::GetStoreCard(const std::vector<int>& drawn) {
    const StoreCfgVo store = GetNowStore();
    std::vector<NormalCardPtr> offers;
    for (int site = 0; site < storeSites; ++site) {
        const std::vector<RandomNode> nodes = store.GetSiteNodes(site);
        const auto place = static_cast<std::size_t>(drawn.at(static_cast<std::size_t>(site)));
        // An offer may be one card or a group to draw from. What the run draws next must not tell them apart.
        TinyMT32Random next = *_random;
        next.NextUInt();
        offers.push_back(place < nodes.size() ? std::dynamic_pointer_cast<NormalCard>(GetNodeData(nodes[place]))
                                              : nullptr);
        *_random = next;
    }
    return offers;
}

void BaseCardGenerator::CollectIds(const LvConfigVo& cfg, std::vector<int>& monsters, std::vector<int>& cards) {
    AddIds(monsters, cfg.monsterNodes);
    AddIds(cards, cfg.cardNodes);
    for (const FixedNode& node : cfg.mustNodes) {
        if (node.dataId <= 0) continue;
        if (node.dataType == static_cast<int>(CardDataType::Monster)) AddId(monsters, node.dataId);
        if (node.dataType == static_cast<int>(CardDataType::Card)) AddId(cards, node.dataId);
    }
}

std::vector<int> BaseCardGenerator::GetMonsterCards() {
    std::vector<int> monsters, cards;
    CollectIds(GetNowLevelConfig(), monsters, cards);
    return monsters;
}

std::vector<int> BaseCardGenerator::GetCards() {
    std::vector<int> monsters, cards;
    CollectIds(GetNowLevelConfig(), monsters, cards);
    return cards;
}

}  // namespace duskvale

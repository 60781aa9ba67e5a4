#pragma once
#include <algorithm>
#include <cstddef>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "game/data/config/LevelConfig.h"
#include "game/framework/base/TinyMT32Random.h"

namespace duskvale {

// The random choices of the game. How many draws each makes, and in which order, is part of the rules: a run can be
// replayed, and both sides of a match must draw the same. Without a generator a shared one is used that nobody
// replays.
class RandomTools {
  public:
    static int Next(int max, TinyMT32Random* random = nullptr) { return Of(random).Next(max); }
    static int Next(int min, int max, TinyMT32Random* random = nullptr) { return Of(random).Next(min, max); }
    static float NextFloat(TinyMT32Random* random = nullptr) { return Of(random).NextFloat(); }
    static double NextDouble(TinyMT32Random* random = nullptr) { return Of(random).NextDouble(); }

    // One node by weight. A single node is taken without a draw, whatever it weighs. Null when nothing weighs.
    template <class Node>
    static const Node* ChoiceByScore(const std::vector<Node>& nodes, TinyMT32Random* random = nullptr) {
        const int index = ChooseIndex(
            nodes.size(), [&](std::size_t i) { return nodes[i].score; }, random);
        return index < 0 ? nullptr : &nodes[static_cast<std::size_t>(index)];
    }
    template <class Node>
    static const Node* ChoiceByScore(const std::vector<const Node*>& nodes, TinyMT32Random* random = nullptr) {
        const int index = ChooseIndex(
            nodes.size(), [&](std::size_t i) { return nodes[i]->score; }, random);
        return index < 0 ? nullptr : nodes[static_cast<std::size_t>(index)];
    }
    // Up to `count` picks; each lowers the weight of its node by `scoreSub`.
    template <class Node>
    static std::vector<Node> ChoiceMultiByScore(std::vector<Node> nodes, int count, int scoreSub,
                                                TinyMT32Random* random = nullptr) {
        std::vector<Node> picks;
        for (int i = 0; i < count; ++i) {
            const Node* node = ChoiceByScore(nodes, random);
            if (!node) break;
            picks.push_back(*node);
            if (count > 1 && scoreSub > 0) {
                Node& held = nodes[static_cast<std::size_t>(node - nodes.data())];
                held.score = std::max(0, held.score - scoreSub);
            }
        }
        return picks;
    }
    // A node with score -k must come k times; the rest is chosen by weight.
    template <class Node>
    static std::vector<Node> RandomInMustGroup(const std::vector<Node>& nodes, int count,
                                               TinyMT32Random* random = nullptr) {
        std::vector<Node> must, weighted;
        for (const Node& node : nodes) {
            if (node.score > 0) weighted.push_back(node);
            for (int i = node.score; i < 0; ++i) must.push_back(node);
        }
        const int mustCount = static_cast<int>(must.size());
        if (mustCount > count) return Sampling(must, count, random);
        for (Node& node : ChoiceMultiByScore(std::move(weighted), count - mustCount, 0, random)) {
            must.push_back(std::move(node));
        }
        return must;
    }

    // The type's default value when there is nothing to choose from; else always one draw.
    template <class T>
    static T RandomOne(const std::vector<T>& items, TinyMT32Random* random = nullptr) {
        return items.empty() ? T{} : items[static_cast<std::size_t>(Next(static_cast<int>(items.size()), random))];
    }

    // Up to `count` different items. Taking all of them keeps their order and draws nothing; taking one draws once.
    // The last item is favoured when all but one are taken; seeded runs count on it.
    template <class T>
    static std::vector<T> Sampling(const std::vector<T>& items, int count, TinyMT32Random* random = nullptr) {
        const int length = static_cast<int>(items.size());
        count = std::min(count, length);
        if (count <= 0) return {};
        if (count == 1) return {RandomOne(items, random)};
        std::vector<T> result(items.begin(), items.begin() + count);
        for (int i = count; i < length; ++i) {
            const int slot = Next(i, random);
            if (slot < count) result[static_cast<std::size_t>(slot)] = items[static_cast<std::size_t>(i)];
        }
        return result;
    }

    // One draw an item.
    template <class T>
    static void Shuffle(std::vector<T>& items, TinyMT32Random* random = nullptr) {
        const int length = static_cast<int>(items.size());
        for (int i = 0; i < length; ++i) {
            const int other = Next(i, length, random);
            std::swap(items[static_cast<std::size_t>(i)], items[static_cast<std::size_t>(other)]);
        }
    }

    // Spreads an amount over pools as evenly as they can take it. Only a rest smaller than the number of pools left is
    // drawn.
    static std::vector<int> DistributeHurt(int sum, const std::vector<int>& pools, TinyMT32Random* random = nullptr);

  private:
    static TinyMT32Random& Of(TinyMT32Random* random);
    template <class Score>
    static int ChooseIndex(std::size_t size, Score score, TinyMT32Random* random) {
        if (size == 0) return -1;
        if (size == 1) return 0;
        int total = 0;
        for (std::size_t i = 0; i < size; ++i) total += std::max(0, score(i));
        if (total == 0) {
            ReportNoWeight();
            return -1;
        }
        int rest = Next(total, random);
        for (std::size_t i = 0; i < size; ++i) {
            const int weight = score(i);
            if (weight <= 0) continue;
            if (weight > rest) return static_cast<int>(i);
            rest -= weight;
        }
        return -1;
    }
    static void ReportNoWeight();
};

}  // namespace duskvale

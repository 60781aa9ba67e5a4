#pragma once
#include <memory>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace duskvale {

// What a read of an attribute answers: a number itself (0 when absent), anything else by pointer (null when absent).
template <class T>
using AttributeValue = std::conditional_t<std::is_arithmetic_v<T>, T, const T*>;

// The per-level numbers and settings of one kind of card, monster or role. The table holds them as a JSON text
// {name: [value at level 1, value at level 2, ...]}. A level past the end reads the last value, a level below 1 the
// first. Each attribute is converted once, on its first read, and is always read with the same type.
//
// T is int, double, float, std::string, std::vector<std::string>, std::vector<int>, std::vector<CardType>, or one of
// the records of AttributeValues.h or a vector of them.
class LevelAttributes {
  public:
    // Reads the whole array of an attribute; throws when it does not convert, having logged what and where.
    template <class T>
    AttributeValue<T> Get(const std::string& name, int level) const;
    // The list under a name: empty when there is none.
    template <class T>
    const std::vector<T>& List(const std::string& name, int level) const {
        static const std::vector<T> none;
        const std::vector<T>* list = Get<std::vector<T>>(name, level);
        return list ? *list : none;
    }

    std::string text;
    // The record's class and id: the key of its parsed text.
    std::string owner;
    // Shown in errors.
    std::string ownerName;

  private:
    // Shared by copies, since they hold the same text.
    std::shared_ptr<std::unordered_map<std::string, std::shared_ptr<void>>> typed =
        std::make_shared<std::unordered_map<std::string, std::shared_ptr<void>>>();
};

}  // namespace duskvale

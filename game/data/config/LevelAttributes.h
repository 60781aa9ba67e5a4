#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace duskvale {

// What a read of an attribute answers: a number itself (0 when absent), anything else by pointer (null when absent).
template <class T>
using AttributeValue = std::conditional_t<std::is_arithmetic_v<T>, T, const T*>;

// The per-level numbers and settings of one kind of card, monster or role. The table holds them as a JSON text
// {name: [value at level 1, value at level 2, ...]}. A level past the end reads the last value, a level below 1 the
// first. Each attribute is converted on its first read and then kept, so that play reads freely.
//
// T is int, double, float, std::string, std::vector<std::string>, std::vector<int>, std::vector<CardType>, or one of
// the records of AttributeValues.h or a vector of them.
class LevelAttributes {
  public:
    // Throws when the attribute does not convert, having logged what and where.
    template <class T>
    AttributeValue<T> Get(std::string_view name, int level) const;
    // The list under a name: empty when there is none.
    template <class T>
    const std::vector<T>& List(std::string_view name, int level) const {
        static const std::vector<T> none;
        const std::vector<T>* list = Get<std::vector<T>>(name, level);
        return list ? *list : none;
    }

    std::string text;
    // The record's class and id: the key of its parsed text.
    std::string owner;
    // Named in errors; without a name they are left to the caller.
    std::string ownerName;

  private:
    struct Typed {
        std::string name;
        const std::type_info* type;
        std::shared_ptr<void> values;
    };
    // Shared by copies, since they hold the same text. A kind has few attributes: a walk beats a map.
    std::shared_ptr<std::vector<Typed>> typed = std::make_shared<std::vector<Typed>>();
};

}  // namespace duskvale

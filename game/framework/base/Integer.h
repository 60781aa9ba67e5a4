#pragma once
#include <concepts>
#include <cstdint>
#include <functional>
#include <limits>
#include <string>

#include "engine/base/JsonFwd.h"

namespace duskvale {

// A number of play: a 32-bit integer whose arithmetic never fails. It wraps, and dividing by zero gives 0.
// Comparisons are those of the plain integer.
class Integer {
  public:
    constexpr Integer() = default;
    // Only a plain int converts by itself: a fraction or a wide number must be cut knowingly.
    template <std::same_as<std::int32_t> T>
    constexpr Integer(T value) : value(value) {}

    constexpr operator std::int32_t() const { return value; }
    constexpr std::int32_t IntValue() const { return value; }
    std::string ToString() const { return std::to_string(value); }

    constexpr Integer operator-() const { return -value; }
    constexpr Integer& operator+=(Integer other) { return *this = value + other.value; }
    constexpr Integer& operator-=(Integer other) { return *this = value - other.value; }
    constexpr Integer& operator*=(Integer other) { return *this = value * other.value; }
    constexpr Integer& operator/=(Integer other) { return *this = Divide(value, other.value); }
    constexpr Integer& operator%=(Integer other) { return *this = Remainder(value, other.value); }
    constexpr Integer& operator++() { return *this += 1; }
    constexpr Integer& operator--() { return *this -= 1; }
    constexpr Integer operator++(int) {
        Integer old = *this;
        ++*this;
        return old;
    }
    constexpr Integer operator--(int) {
        Integer old = *this;
        --*this;
        return old;
    }

    friend void to_json(engine::Json& out, Integer number);
    // Also from a text; null is 0. Throws for a fraction and for what does not fit.
    friend void from_json(const engine::Json& in, Integer& number);

  private:
    static constexpr std::int32_t Divide(std::int32_t a, std::int32_t b) {
        return b == 0 ? 0 : b == -1 ? -a : a / b;  // the smallest value by -1 wraps, where the machine would trap
    }
    static constexpr std::int32_t Remainder(std::int32_t a, std::int32_t b) { return b == 0 ? a : b == -1 ? 0 : a % b; }

    std::int32_t value = 0;
};

// Two Integers, or one and a plain int: exact matches, so that they win over the plain operators.
template <class A, class B>
concept IntegerOperands = (std::same_as<A, Integer> && (std::same_as<B, Integer> || std::same_as<B, std::int32_t>)) ||
                          (std::same_as<A, std::int32_t> && std::same_as<B, Integer>);

template <class A, class B>
requires IntegerOperands<A, B>
constexpr Integer operator+(A a, B b) {
    return Integer(a) += b;
}
template <class A, class B>
requires IntegerOperands<A, B>
constexpr Integer operator-(A a, B b) {
    return Integer(a) -= b;
}
template <class A, class B>
requires IntegerOperands<A, B>
constexpr Integer operator*(A a, B b) {
    return Integer(a) *= b;
}
template <class A, class B>
requires IntegerOperands<A, B>
constexpr Integer operator/(A a, B b) {
    return Integer(a) /= b;
}
template <class A, class B>
requires IntegerOperands<A, B>
constexpr Integer operator%(A a, B b) {
    return Integer(a) %= b;
}

struct IntegerTool {
    template <class Sequence>
    static constexpr std::int32_t Sum(const Sequence& source) {
        Integer sum;
        for (Integer value : source) sum += value;
        return sum;
    }
};

}  // namespace duskvale

template <>
struct std::hash<duskvale::Integer> {
    std::size_t operator()(duskvale::Integer value) const noexcept { return std::hash<std::int32_t>()(value); }
};

#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace ombrik {

// The arithmetic that the game needs and C++ does otherwise, or leaves undefined.

// To the nearest integer, halves to the even one: 2.5 gives 2, 3.5 gives 4.
inline double Round(double value) { return std::nearbyint(value); }
inline float Round(float value) { return std::nearbyint(value); }
// To so many decimals (up to 15), halves to even.
double Round(double value, int decimals);

// Drops the fraction. What is too large or too small becomes the last value of the type, not-a-number 0.
template <std::integral T>
constexpr T Saturate(double value) {
    using Limits = std::numeric_limits<T>;
    if (!(value == value)) return 0;
    if (value <= static_cast<double>(Limits::min())) return Limits::min();
    if (value >= static_cast<double>(Limits::max())) return Limits::max();
    return static_cast<T>(value);
}
constexpr int ToInt(double value) { return Saturate<int>(value); }
constexpr std::int64_t ToInt64(double value) { return Saturate<std::int64_t>(value); }
inline int RoundToInt(double value) { return ToInt(Round(value)); }
inline int FloorToInt(double value) { return ToInt(std::floor(value)); }
inline int CeilToInt(double value) { return ToInt(std::ceil(value)); }

// Whole numbers that begin again at the other end when they run over.
template <std::signed_integral T>
constexpr T WrappingAdd(T a, std::type_identity_t<T> b) {
    using Bits = std::make_unsigned_t<T>;
    return static_cast<T>(static_cast<Bits>(a) + static_cast<Bits>(b));
}
template <std::signed_integral T>
constexpr T WrappingSubtract(T a, std::type_identity_t<T> b) {
    using Bits = std::make_unsigned_t<T>;
    return static_cast<T>(static_cast<Bits>(a) - static_cast<Bits>(b));
}
template <std::signed_integral T>
constexpr T WrappingMultiply(T a, std::type_identity_t<T> b) {
    using Bits = std::make_unsigned_t<T>;
    return static_cast<T>(static_cast<Bits>(a) * static_cast<Bits>(b));
}

// Gives `minimum` when the bounds are in the wrong order, where std::clamp is undefined.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> minimum, std::type_identity_t<T> maximum) {
    return value < minimum || maximum < minimum ? minimum : maximum < value ? maximum : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }

// Texts of numbers are the same in every language: "-1234.5". The shortest that gives the same number again,
// with an exponent when it is very large or small: "1E+15", "1E-06".
std::string NumberToText(double value);
std::string NumberToText(float value);

// The whole text has to be one number; blanks around it, a sign and leading zeros are allowed. Nothing when
// it is none or does not fit.
std::optional<int> ParseInt(std::string_view text);
std::optional<std::int64_t> ParseInt64(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

}  // namespace ombrik

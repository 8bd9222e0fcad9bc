#pragma once

#include <span>
#include <string>
#include <string_view>

namespace ombrik {

// Amounts as players read them: 1550 is "1.5K". They are cut, so that nobody sees more than they have.
namespace NumberExtension {

std::string FormatNumber(double number, int decimals, std::span<const std::string> suffixes);
std::string FormatNumber(double number, int decimals = 1);
// The suffixes as one text: ".K.M".
std::string FormatNumber(double number, std::string_view suffixes, int decimals = 1);
inline std::string Format(double number, int decimals = 1) { return FormatNumber(number, decimals); }
// Prices are rounded up instead, so that a purse that lacks a coin reads less: 1501 is "1.6K".
std::string FormatPrice(double price);
// Whether players read a smaller number: 16,310 is no less than 16,390, since both are "16.3K".
inline bool ReadsLess(double number, double other) {
    return number < other && Format(number) != Format(other);
}

}  // namespace NumberExtension
}  // namespace ombrik

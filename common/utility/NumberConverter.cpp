/*
 * Shortens amounts by working on their decimal digits as text, so the size of a number is no
 * limit. The overload for doubles floors the value and prints it without an exponent, then hands
 * the digits to the text overload, which cuts them and adds the letter. Damage goes the same way
 * once it is too long to show in full.
 */
#include "common/utility/NumberConverter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace ombrik {
namespace {

// One letter for each group of three digits, from the thousands on.
constexpr std::string_view MagnitudeSuffixes = "KMBTQABCDEFGHIJKLMNOPRSZY";

char MagnitudeSuffix(std::size_t group) {
    // Groups past the end of the table all share 'X'.
    return group >= 1 && group <= MagnitudeSuffixes.size() ? MagnitudeSuffixes[group - 1] : 'X';
}

}  // namespace

std::string NumberConverter::ReturnIdleMoneyString(double value, int decimalLength,
                                                   std::string_view cashString, bool removeDecimalsIfZero) {
    return ReturnIdleMoneyString(std::string_view(fmt::format("{:.0f}", std::floor(value))), decimalLength,
                                 cashString, removeDecimalsIfZero);
}

std::string NumberConverter::ReturnIdleMoneyString(std::string_view digits, int decimalLength,
                                                   std::string_view cashString, bool removeDecimalsIfZero) {
    std::string text(cashString);
    if (digits.size() <= 3) return text.append(digits);

    // One to three digits stay before the point. 12345 has 5, so (5 - 1) % 3 + 1 = 2 gives "12",
    // and (5 - 1) / 3 = 1 gives K.
    const std::size_t wholeLength = (digits.size() - 1) % 3 + 1;
    // The last digit is never shown as a decimal.
    std::string_view decimals = digits.substr(wholeLength, digits.size() - 1 - wholeLength);
    // A negative length counts as 0; as an unsigned count it would let all the decimals through.
    decimals = decimals.substr(0, std::max(decimalLength, 0));
    // With zeros only, find_last_not_of gives npos, and npos + 1 wraps to 0, which empties the
    // decimals and so drops the point too.
    if (removeDecimalsIfZero) decimals = decimals.substr(0, decimals.find_last_not_of('0') + 1);

    text.append(digits.substr(0, wholeLength));
    if (!decimals.empty()) text.append(".").append(decimals);
    return text += MagnitudeSuffix((digits.size() - 1) / 3);
}

std::string NumberConverter::ReturnDamageString(double value) {
    const std::string whole = fmt::format("{:.0f}", std::nearbyint(value));
    return whole.size() < 7 ? whole : ReturnIdleMoneyString(value, 0);
}

}  // namespace ombrik

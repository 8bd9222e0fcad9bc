/*
 * Shortens amounts and prices for display by dividing them by thousands and adding a suffix;
 * amounts are cut and prices rounded up.
 */
#include "items/NumberExtension.h"

#include <cmath>

#include "platform/data/Format.h"
#include "platform/data/Split.h"

namespace ombrik::NumberExtension {

namespace {

// B, K and M each stand for two powers of a thousand.
const std::vector<std::string>& BuiltIn() {
    static const auto suffixes = Split(".K.M.B.T.Q.A.B.C.D.E.F.G.H.I.J.K.L.M.N.O.P.R.S.Z.Y.X", '.');
    return suffixes;
}

}  // namespace

std::string FormatNumber(double number, int decimals, std::span<const std::string> suffixes) {
    std::size_t suffix = 0;
    // 1,550,000 is divided twice to 1.55 and takes suffix 2, M. At the last suffix the division
    // stops and the number stays large: with ".K", 2,500,000 reads "2,500K".
    while (number >= 1000 && suffix + 1 < suffixes.size()) {
        number /= 1000;
        ++suffix;
    }
    std::string pattern = "{0:#,##0";
    if (decimals < 1) {
        number = std::floor(number);
    } else {
        const double power = std::pow(10, decimals);
        // Cuts 1.55 to 1.5 with one decimal. This also keeps 999,999 at "999.9K", where rounding
        // would give "1,000K".
        number = std::floor(power * number) / power;
        pattern += '.' + std::string(decimals, '#');
    }
    return ombrik::Format(pattern + "}", number) + (suffixes.empty() ? std::string() : suffixes[suffix]);
}

std::string FormatNumber(double number, int decimals) { return FormatNumber(number, decimals, BuiltIn()); }

std::string FormatNumber(double number, std::string_view suffixes, int decimals) {
    return FormatNumber(number, decimals, Split(suffixes, '.'));
}

std::string FormatPrice(double price) {
    double step = 1;  // of the last digit that is shown
    // The first thousand gives a step of 100, each further one multiplies it by 1000, which leaves
    // one decimal. 1501 has the step 100 and becomes 1600; 1,234,567 has 100,000 and becomes
    // 1,300,000.
    for (double left = price; left >= 1000; left /= 1000) step *= step == 1 ? 100 : 1000;
    return Format(step == 1 ? price : std::ceil(price / step) * step);
}

}  // namespace ombrik::NumberExtension

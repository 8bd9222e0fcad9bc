#pragma once

#include <string>
#include <string_view>

namespace ombrik {

// Short texts for large amounts: 12345 is "12.34K". The digits are cut off, never rounded up, so that nobody
// sees more than he has.
class NumberConverter {
public:
    // `cashString` stands before the number. `removeDecimalsIfZero` shortens "1.50K" to "1.5K" and "1.00K" to
    // "1K". For amounts of 0 and more.
    static std::string ReturnIdleMoneyString(double value, int decimalLength,
                                             std::string_view cashString = {},
                                             bool removeDecimalsIfZero = false);
    // The same for the decimal digits of an amount of any size.
    static std::string ReturnIdleMoneyString(std::string_view digits, int decimalLength,
                                             std::string_view cashString = {},
                                             bool removeDecimalsIfZero = false);

    // Whole numbers up to six digits in full, longer ones short.
    static std::string ReturnDamageString(double value);
};

}  // namespace ombrik

/*
 * Builds the text for the value 12 from a table of formatters and compares it with the exact
 * markup, which fixes the nesting of color, size, brackets and sprite.
 */
#include "common/utility/TextFormatter.h"

#include <gtest/gtest.h>

namespace ombrik {
namespace {

TEST(TextFormatterTest, DecoratesAValue) {
    // Opaque green appears as eight hex digits in the expected tag; the last case shows that a
    // color of zeros removes it again.
    const Color green{0, 1, 0, 1};
    const struct {
        TextFormatter Formatter;
        std::string Expected;
    } cases[] = {
        {TextFormatter::New("{0}"), "12"},
        {TextFormatter::New("Power {0}!", false, "{0:0.0}%"), "Power 12.0%!"},
        {TextFormatter::New("{0}").SetSign(OperatorSign::Plus).SetColor(green).SetSize(100).SetBrackets(),
         "<color=#00FF00FF><size=100%>(+12)</size></color>"},
        {TextFormatter::New("{0}").SetSign(OperatorSign::Multiply).SetSprite(SpriteOption::Suffix, 3),
         "x12<sprite=3>"},
        {TextFormatter::New("{0}").SetColor(green).SetSprite(SpriteOption::Prefix, 0).SetColor({0, 0, 0, 0}),
         "<sprite=0>12"},
    };
    for (const auto& [formatter, expected] : cases) EXPECT_EQ(formatter.Build(12), expected);
}

}  // namespace
}  // namespace ombrik

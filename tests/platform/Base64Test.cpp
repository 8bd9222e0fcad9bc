/*
 * Checks that bytes survive a round trip through base64, and that malformed text raises a
 * FormatError.
 */
#include "platform/data/Base64.h"

#include <gtest/gtest.h>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

TEST(Base64Test, EncodesAndDecodesEveryLengthAndByte) {
    EXPECT_EQ(EncodeBase64("\xFB\xEF\xFF key:"), "++//IGtleTo=");
    EXPECT_EQ(DecodeBase64("--__IGtleTo"), "\xFB\xEF\xFF key:");
    std::string bytes;
    // Tries lengths 0 to 259; char(i) starts over after 255, so each byte value occurs.
    for (int i = 0; i < 260; ++i) {
        EXPECT_EQ(DecodeBase64(EncodeBase64(bytes)), bytes);
        bytes += char(i);
    }
}

TEST(Base64Test, RefusesOtherTexts) {
    for (const char* text : {"ab cd", "a", "abcde", "a=bc", "\xC3\xA4"}) {
        EXPECT_THROW(DecodeBase64(text), FormatError) << text;
    }
}

}  // namespace
}  // namespace ombrik

/*
 * Checks what the platform reports about the device and the small services around it: language and
 * region, opening addresses, identifiers, hashes and the clipboard. The language test works by
 * changing ICU's default locale, which the whole process shares, so it puts the old one back at
 * the end. The address test tells acceptance from refusal by the error in the log.
 */
#include "platform/system/Device.h"

#include <gmock/gmock.h>
#include <unicode/locid.h>

#include "platform/core/Log.h"

namespace ombrik {
namespace {

TEST(DeviceTest, ReadsLanguageAndRegionFromTheUsersSettings) {
    struct Case {
        const char* Locale;
        const char* Language;
        const char* Region;
        const char* DecimalSeparator;
    };
    const icu::Locale before = icu::Locale::getDefault();
    UErrorCode status = U_ZERO_ERROR;
    // The region is found behind a script, as in zh_Hant_TW, and is empty when the locale has
    // none. en_US_POSIX, ICU's name for the plain C locale, counts as having no region, although
    // US stands in it.
    for (const Case& test : {Case{"de_AT", "de", "AT", ","}, Case{"zh_Hant_TW", "zh", "TW", "."},
                             Case{"fr", "fr", "", ","}, Case{"en_US_POSIX", "en", "", "."}}) {
        icu::Locale::setDefault(icu::Locale(test.Locale), status);
        EXPECT_EQ(Device::Language(), test.Language) << test.Locale;
        EXPECT_EQ(Device::Region(), test.Region) << test.Locale;
        EXPECT_EQ(Device::DecimalSeparator(), test.DecimalSeparator) << test.Locale;
    }
    icu::Locale::setDefault(before, status);
}

TEST(DeviceTest, OpensOnlyWebPagesAndLetters) {
    for (const char* address :
         {"file:///etc/passwd", "xdg-open", "javascript:alert(1)", "--help", "http:", ""}) {
        LogCapture log;
        EXPECT_FALSE(Device::OpenAddress(address));
        EXPECT_TRUE(log.Contains(LogLevel::Error, "Only web pages and letters")) << address;
    }
    // The result of the call is ignored; what counts is that no error is logged. Capital letters
    // in the scheme are accepted.
    for (const char* address :
         {"HTTPS://example.org/?a=$(reboot)", "http://example.org", "mailto:a@example.org"}) {
        LogCapture log;
        Device::OpenAddress(address);
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty()) << address;
    }
}

TEST(DeviceTest, MakesIdentifiersAndHashes) {
    const std::string uuid = Device::NewUuid();
    // This is the form of a random UUID: the third group starts with the version, 4, and the
    // fourth with 8, 9, a or b for the variant.
    EXPECT_THAT(uuid,
                testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_NE(Device::NewUuid(), uuid);
    EXPECT_EQ(Sha256Hex("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Sha256Hex(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
}

TEST(DeviceTest, KeepsTheClipboardWithoutAWindow) {
    Device::SetClipboard("copied ü");
    EXPECT_EQ(Device::Clipboard(), "copied ü");
}

}  // namespace
}  // namespace ombrik

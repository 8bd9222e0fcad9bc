/*
 * Fixes how text and loosely typed JSON values turn into numbers and strings. Text that isn't a
 * number throws if the caller gave no default. The dictionary readers return the default when a
 * key is missing or its value doesn't fit.
 */
#include <gmock/gmock.h>

#include "common/utility/DictionaryObjectExtensions.h"
#include "common/utility/StringExtensions.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/data/Json.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

TEST(StringExtensionsTest, ReadsNumbersOrTheDefault) {
    LogCapture log;
    EXPECT_EQ(StringExtensions::ToInt(" 42 "), 42);
    EXPECT_EQ(StringExtensions::ToInt("4.2", 3), 3);
    EXPECT_THROW(StringExtensions::ToInt("4.2"), FormatError);
    EXPECT_FLOAT_EQ(StringExtensions::ToFloat("-1.5e2"), -150);
    EXPECT_THROW(StringExtensions::ToFloat("1,5"), FormatError);
    EXPECT_DOUBLE_EQ(StringExtensions::ToDouble("0.1"), 0.1);
    EXPECT_THROW(StringExtensions::ToDouble(""), FormatError);
    // The list must match exactly and in order: 4.2 is converted twice above but may appear only
    // once, and the empty text leaves two spaces in the last message.
    EXPECT_THAT(
        log.Messages(LogLevel::Error),
        ElementsAre("Cannot convert 4.2 to int", "Cannot convert 1,5 to float", "Cannot convert  to double"));
}

TEST(DictionaryObjectExtensionsTest, ReadsWhateverTypeTheAuthorChose) {
    const Json map =
        Json::Parse(R"({"int": 7, "double": 3.9, "text": "12", "word": "abc", "none": null, "yes": true})");
    // For an int the fraction is cut off, so 3.9 gives 3, and numeric text is parsed. A bool has a
    // text but no number, and null counts as missing.
    const struct {
        std::string_view Key;
        int Int;
        float Float;
        std::string Text;
    } cases[] = {{"int", 7, 7, "7"},      {"double", 3, 3.9f, "3.9"}, {"text", 12, 12, "12"},
                 {"word", -1, -1, "abc"}, {"none", -1, -1, "-"},      {"yes", -1, -1, "True"},
                 {"missing", -1, -1, "-"}};
    for (const auto& [key, asInt, asFloat, asText] : cases) {
        EXPECT_EQ(DictionaryObjectExtensions::GetInt(map, key, -1), asInt) << key;
        EXPECT_EQ(DictionaryObjectExtensions::GetFloat(map, key, -1), asFloat) << key;
        EXPECT_EQ(DictionaryObjectExtensions::GetString(map, key, "-"), asText) << key;
    }
}

TEST(DictionaryObjectExtensionsTest, TakesTheLowHalfOfALongIntegerAndObjectsOnlyAsDictionaries) {
    const Json map = Json::Parse(R"({"long": 4294967301, "inner": {"a": 1}})");
    // 4294967301 is 2^32 + 5, so the low 32 bits are 5.
    EXPECT_EQ(DictionaryObjectExtensions::GetInt(map, "long", 0), 5);
    EXPECT_EQ(DictionaryObjectExtensions::GetDictionary(map, "inner", {}).At("a"), Json(1));
    // A number isn't a dictionary, so the default comes back, here the map itself.
    EXPECT_EQ(DictionaryObjectExtensions::GetDictionary(map, "long", map), map);
}

}  // namespace
}  // namespace ombrik

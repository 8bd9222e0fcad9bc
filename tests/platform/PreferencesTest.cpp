/*
 * Checks that stored settings survive a reload, damage to their file and impossible numbers, and
 * that protected values lie in a file of their own. The tests write through the API or straight
 * into the JSON file, then call Reload, which drops what is in memory and reads the file again.
 * Only what was flushed before can come back.
 */
#include "platform/system/Preferences.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <limits>

#include "platform/core/Log.h"
#include "platform/system/Files.h"
#include "platform/system/ProtectedStore.h"

namespace ombrik {
namespace {

TEST(PreferencesTest, KeepsTypedValuesUnderAnyKeyAcrossRuns) {
    // Holds what a JSON text must escape, and a byte that is not valid UTF-8. It serves as key and
    // as value.
    const std::string oddKey = "a \"key\" / with\n\\ \xff and ü";
    Preferences::SetInt("count", std::numeric_limits<int>::min());
    Preferences::SetFloat("volume", 0.1f);
    Preferences::SetFloat("whole", 1);
    // JSON has no number for infinity, so this needs a form of its own in the file.
    Preferences::SetFloat("for ever", std::numeric_limits<float>::infinity());
    Preferences::SetText(oddKey, oddKey);
    // A stored 0 or empty text is a value and must not be taken for a missing one, which would
    // give the default.
    Preferences::SetInt("off", 0);
    Preferences::SetText("empty", "");
    Preferences::SetInt("gone", 0);
    Preferences::Flush();
    // The key is already in the file by now, so the second Flush has to take it out again.
    Preferences::Delete("gone");
    Preferences::Flush();
    Preferences::SetInt("never flushed", 1);
    Preferences::Reload();

    EXPECT_EQ(Preferences::GetInt("count", 5), std::numeric_limits<int>::min());
    EXPECT_EQ(Preferences::GetFloat("volume", 5), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("whole", 5), 1);
    EXPECT_EQ(Preferences::GetFloat("for ever", 5), std::numeric_limits<float>::infinity());
    EXPECT_EQ(Preferences::GetInt("off", 1), 0);
    EXPECT_EQ(Preferences::GetText("empty", "none"), "");
    EXPECT_EQ(Preferences::GetText(oddKey), oddKey);
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_FALSE(Preferences::Has("never flushed"));

    // Reading a value as another type returns the default. Setting it as another type replaces it.
    EXPECT_EQ(Preferences::GetInt("whole", 5), 5);
    EXPECT_EQ(Preferences::GetText("count", "none"), "none");
    Preferences::SetText("count", "many");
    EXPECT_EQ(Preferences::GetInt("count", 5), 5);
    Preferences::DeleteAll();
    EXPECT_FALSE(Preferences::Has("count"));
}

// A damaged character costs the value in its line, or two values if it joins lines. The damaged file is kept.
TEST(PreferencesTest, ADamagedValueTakesNoOtherAlong) {
    Preferences::SetInt("level", 3);
    Preferences::SetInt("wins", 4);
    Preferences::SetInt("runs", 5);
    Preferences::SetFloat("volume", 1);
    // The comma and the brace would mislead a repair that splits the text at such signs without
    // regard to quotes.
    Preferences::SetText("id", "a, {b");
    Preferences::Flush();
    const LogCapture log;
    const std::string whole = *Files::Read("preferences.json");
    for (std::size_t i = 0; i < whole.size(); ++i) {
        // Each round starts from the whole text, so there is never more than one damaged
        // character.
        std::string text = whole;
        text[i] = '#';
        Files::Write("preferences.json", text);
        Preferences::Reload();
        const int readable = (Preferences::GetInt("level") == 3) + (Preferences::GetInt("wins") == 4) +
                             (Preferences::GetInt("runs") == 5) + (Preferences::GetFloat("volume") == 1) +
                             (Preferences::GetText("id") == "a, {b");
        // Damage may cost two of the five values at most, wherever it falls, even in the braces or
        // in the name of a type.
        EXPECT_GE(readable, 3) << text;
    }
    EXPECT_TRUE(Files::Exists("preferences.damaged-1.json"));
}

TEST(PreferencesTest, NumbersThatCantBeAreNone) {
    Files::Write("preferences.json", R"({"int":{"count":99999999999},"float":{"volume":"NaN"},"text":{}})");
    Preferences::Reload();
    // A number too large for an int is held at the largest int, while a float that isn't a number
    // counts as missing and gives the default.
    EXPECT_EQ(Preferences::GetInt("count"), std::numeric_limits<int>::max());
    EXPECT_EQ(Preferences::GetFloat("volume", 0.5f), 0.5f);
}

TEST(PreferencesTest, TokensLieInAFileThatOnlyTheUserCanRead) {
    EXPECT_EQ(ProtectedStore::Get("token"), std::nullopt);
    ProtectedStore::Set("token", "abc");
    ProtectedStore::Set("other", "");
    EXPECT_EQ(ProtectedStore::Get("token"), "abc");

    // The word struct is needed, because stat is also the name of the function.
    struct stat status {};
    stat((Files::DataFolder() / "protected.json").c_str(), &status);
    // The mask strips the file type from the mode. What is left must be read and write for the
    // owner and nothing for others.
    EXPECT_EQ(status.st_mode & 0777, 0600u);

    ProtectedStore::Delete("token");
    EXPECT_EQ(ProtectedStore::Get("token"), std::nullopt);
    // An empty value is still a value, unlike a missing one, and deleting its neighbour leaves it
    // alone.
    EXPECT_EQ(ProtectedStore::Get("other"), "");
}

}  // namespace
}  // namespace ombrik

/*
 * Checks values kept in the preferences, local values restored from JSON, and a cache in front of
 * a function. Stored values are often read back through a second object with another default, so
 * that a default can't pass for what was stored. The flag in the constructor decides whether
 * reading and assigning write at once or leave it to Save.
 */
#include "persistence/local/SavedValue.h"

#include <gtest/gtest.h>

#include <limits>

#include "common/spare/CachedValue.h"
#include "persistence/local/LocalValues.h"
#include "platform/system/Preferences.h"

namespace ombrik {
namespace {

// The first read of eager finds no key, so it stores the default 7 and reports one change; the
// second read reports none.
TEST(SavedValueTest, WritesWhatItReadsFirstWhenItSavesOnChange) {
    int changes = 0;
    SavedInt eager("eager", 7, true, [&] { ++changes; });
    SavedInt lazy("lazy", 7, false);
    EXPECT_FALSE(Preferences::Has("eager"));
    EXPECT_EQ(eager + lazy, 14);
    EXPECT_EQ(eager.Value(), 7);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Preferences::GetInt("eager"), 7);
    EXPECT_FALSE(Preferences::Has("lazy"));

    eager = 7;
    EXPECT_EQ(changes, 2) << "told of each assignment";
    lazy = 8;
    lazy.Save();
    EXPECT_EQ(SavedInt("lazy", 0, false).Value(), 8);
}

TEST(SavedValueTest, SavingAnUnreadValueKeepsIt) {
    Preferences::SetInt("key", 5);
    // Nothing has read the 5 yet, so Save mustn't put the default 0 in its place.
    SavedInt("key", 0, false).Save();
    EXPECT_EQ(Preferences::GetInt("key"), 5);
}

TEST(SavedValueTest, KeepsEachTypeInItsForm) {
    SavedBool("bool", false, true) = true;
    SavedFloat("float", 0, true) = 0.1f;
    SavedString("string", "", true) = "1;2";
    // The extra tick is the last digit of the stored text, so a coarser form would lose it.
    const DateTime date = DateTime(2024, 5, 1, 12, 30) + TimeSpan::FromTicks(1);
    SavedDateTime("date", DateTime(), true) = date;

    EXPECT_EQ(Preferences::GetInt("bool"), 1);
    EXPECT_EQ(Preferences::GetText("date"), "133590402000000001");
    EXPECT_TRUE(SavedBool("bool", false, false).Value());
    EXPECT_EQ(SavedFloat("float", 0, false).Value(), 0.1f);
    EXPECT_EQ(SavedString("string", "", false).Value(), "1;2");
    EXPECT_EQ(SavedDateTime("date", DateTime(), false).Value(), date);

    Preferences::SetText("date", "yesterday");
    EXPECT_EQ(SavedDateTime("date", DateTime::UnixEpoch(), false).Value(), DateTime::UnixEpoch());
}

TEST(LocalValuesTest, ADamagedOneTakesNoOtherAlong) {
    // The large number is cut to the int range, "x" counts as missing and gives the default 7, and
    // "NaN" becomes 0 rather than the default 5.
    LocalValues::Restore(R"({"Ints":{"large":99999999999,"none":"x","good":3},"Floats":{"odd":"NaN"}})");
    EXPECT_EQ(LocalValues::GetInt("large"), std::numeric_limits<int>::max());
    EXPECT_EQ(LocalValues::GetInt("none", 7), 7);
    EXPECT_EQ(LocalValues::GetInt("good"), 3);
    EXPECT_EQ(LocalValues::GetFloat("odd", 5), 0);
}

TEST(CachedValueTest, AsksOnceUntilItIsInvalidated) {
    int asked = 0;
    CachedValue<int> value([&] { return ++asked; });
    // Copied before the first read: what value caches later doesn't make the copy valid.
    CachedValue<int> copy = value;
    EXPECT_EQ(value.Value(), 1);
    EXPECT_EQ(value.Value(), 1);
    EXPECT_FALSE(copy.IsValid());
    value.Invalidate();
    EXPECT_EQ(value.Value(), 2);
    EXPECT_TRUE(value.IsValid());
    EXPECT_THROW(CachedValue<int>(nullptr), InvalidArgumentError);
}

}  // namespace
}  // namespace ombrik

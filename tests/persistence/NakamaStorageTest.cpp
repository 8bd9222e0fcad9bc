/*
 * Checks the journal in which a device keeps its records: that it survives damage, is found again
 * without the device's id, and reports a save only once it is written. Most tests fill one
 * storage, commit it, and load a second one from the same folder.
 */
#include "persistence/NakamaStorage.h"

#include <gmock/gmock.h>

#include <fstream>

#include "platform/core/Log.h"

namespace ombrik {
namespace {

const std::vector<std::string> Keys{"Purse", "Road"};
const std::string JournalPath = "NakamaLocal_device/Journal.json";

std::vector<std::optional<std::string>> TextsOf(const NakamaStorage& storage) {
    return {storage.Get("Purse").Text, storage.Get("Road").Text, storage.Get(JournalFile::LocalSave).Text};
}

// As a worn memory does it. The mirror files still hold everything.
TEST(NakamaStorageTest, NoSingleBitOfTheJournalCostsAnything) {
    NakamaStorage first("device");
    first.Load(Keys);
    first.User = "anna";
    first.Change("Purse", R"({"Coins":100,"Gears":[{"Id":7,"Level":3},{"Id":12,"Level":1}]})", 1000);
    first.Change("Road", R"({"Steps":7})", 1000);
    first.Change(JournalFile::LocalSave, R"({"music":{"value":0.5}})", 0);
    ASSERT_TRUE(first.CommitNow());
    const auto saved = TextsOf(first);
    const std::string whole = *Files::Read(JournalPath);
    const LogCapture log;
    for (std::size_t bit = 0; bit < whole.size() * 8; ++bit) {
        std::string text = whole;
        // Turns one bit over: for bit 10 that is byte 1 with the mask 4. The temporary stream
        // below closes at the end of its line, so the next storage reads the whole text.
        text[bit / 8] = static_cast<char>(text[bit / 8] ^ 1 << bit % 8);
        std::ofstream(Files::DataFolder() / JournalPath) << text;
        NakamaStorage next("device");
        next.Load(Keys);
        ASSERT_EQ(TextsOf(next), saved) << text;
        // The name may be lost, but it must never come back as a different one.
        ASSERT_TRUE(next.User == "anna" || next.User.empty()) << text;
        Files::Delete("NakamaLocal_device/Journal.damaged-1.json");  // each further one would take longer
    }
}

TEST(NakamaStorageTest, WhoHasLostTheIdOfHisDeviceGoesOnWithWhatHePlayedLast) {
    for (const auto& [device, time] : {std::pair("old", 2000), {"last", 3000}, {"oldest", 1000}}) {
        NakamaStorage storage(device);
        storage.Load(Keys);
        storage.Change("Purse", R"({"Coins":100})", time);
        ASSERT_TRUE(storage.CommitNow());
    }
    // The largest time counts, not the order of writing, in which "oldest" came last.
    EXPECT_EQ(JournalFile::FindDevice(), "last");
}

TEST(NakamaStorageTest, WhatAnOlderVersionKeptBesideTheJournalIsFound) {
    NakamaStorage older("device");
    older.Load(Keys);
    older.Change("Purse", R"({"Coins":100})", 1000);
    ASSERT_TRUE(older.CommitNow());
    // Lies outside the device's folder, and the journal written above has no such entry.
    Files::Write(JournalFile::LocalSave, R"({"music":{"value":0.5}})");
    NakamaStorage storage("device");
    storage.Load(Keys);
    EXPECT_EQ(storage.Get(JournalFile::LocalSave).Text, R"({"music":{"value":0.5}})");
}

// Else the store would close a purchase that no file holds.
TEST(NakamaStorageTest, NothingCountsAsSavedUntilItCanBeWritten) {
    NakamaStorage storage("device");
    storage.Load(Keys);
    Files::MakeFolder(JournalPath);  // in the place of the file
    const LogCapture log;
    storage.Change("Purse", R"({"Coins":100})", 1000);
    EXPECT_FALSE(storage.CommitNow());
    // The second try must fail too: a failed commit may not drop the change or count it as done.
    EXPECT_FALSE(storage.CommitNow());
    Files::DeleteFolder(JournalPath);
    EXPECT_TRUE(storage.CommitNow());
    EXPECT_TRUE(Files::Exists(JournalPath));
}

}  // namespace
}  // namespace ombrik

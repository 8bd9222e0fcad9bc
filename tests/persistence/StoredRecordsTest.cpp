/*
 * Reads the records in StoredRecords.json and writes them again, to show that saved text survives
 * the round trip unchanged. DataManager, filled by OmbrikDataConfigurator, supplies the keys and
 * creates the records, while the save of this device has a test of its own. The last test feeds in
 * damaged numbers and checks both the mended text and the warnings.
 */
#include <gmock/gmock.h>

#include "persistence/DataManager.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalGameSave.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/records/RecordBounds.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Files.h"
#include "start/OmbrikDataConfigurator.h"

namespace ombrik {
namespace {

// StoredRecords.json contains each record with all members set, in the form of players' saves, which must
// stay readable for ever. Add new members to it, but never change a line: that would lose saves.
class StoredRecordsTest : public testing::Test {
protected:
    template <class Record>
    static void ExpectText(const Record& record, const Type& type, const Json& stored) {
        // Fails if the file lacks a member: this form only leaves out members without a value.
        EXPECT_EQ(JsonWriter({.EnumsAsNames = false}).Write(record).ToText(), stored.ToText());
        // A new member without a value would be missing from both texts, and they would still be
        // equal. This check demands it in the file.
        for (const Member& member : type.Members()) EXPECT_TRUE(stored.Find(member.Name)) << member.Name;
    }

    // The path starts at the assets' folder. The result is dereferenced at once, so the file must
    // exist.
    const Json file =
        Json::Parse(*Files::Read(Assets::Folder() + "/../tests/persistence/StoredRecords.json"));
    LogCapture log;
};

TEST_F(StoredRecordsTest, ComeBackAsTheyWere) {
    const auto data = std::make_shared<DataManager>(Assets::Load<NakamaServer>("persistence/NakamaServer"));
    OmbrikDataConfigurator().InstallData(*data);
    // The one record more in the file is LocalGameSave, which is not among the manager's keys.
    EXPECT_EQ(data->Keys().size() + 1, file.AsObject().size());
    for (std::size_t i = 0; i < data->Keys().size(); ++i) {
        const auto& [key, stored] = file.AsObject().at(i);
        SCOPED_TRACE(key);
        // Stops here, as the text would otherwise be read as a record of another type.
        ASSERT_EQ(data->Keys()[i], key) << "StoredRecords.json has the records in the order of "
                                           "OmbrikDataConfigurator.cpp, and then that of this device";
        const auto record = data->CreateFromRawData(key, stored.ToText());
        // WriteRecord leaves out some members that are 0, as the gear's Lv in the last test, so
        // only values that are set can be compared here.
        EXPECT_EQ(WriteRecord(*record), stored.ToText());
        ExpectText(*record, record->GetType(), stored);
    }
    EXPECT_THAT(log.Entries(), testing::IsEmpty());  // all values are valid
}

TEST_F(StoredRecordsTest, OfThisDeviceComeBackAsTheyWere) {
    const Json& stored = file.At("LocalGameSave");
    // A copy, because KeepWithinBounds changes what it is given. An empty answer means that
    // nothing had to be changed.
    Json kept = stored;
    EXPECT_EQ(KeepWithinBounds("LocalGameSave", kept), "");
    EXPECT_EQ(kept.ToText(), stored.ToText());
    ExpectText(ReadJson<LocalGameSave>(stored.ToText()), LocalGameSave::StaticType(), stored);
}

// Reads the text into a new record and writes it again. Damaged values must not make ReadRecord
// fail: they are mended, and a warning tells of it.
template <class Record>
std::string Reread(const std::string& text) {
    Record record;
    EXPECT_TRUE(ReadRecord(record, text).empty()) << text;
    return WriteRecord(record);
}

// There is only one warning for each record, no matter how many values are wrong.
TEST_F(StoredRecordsTest, DamagedNumbersComeIntoTheirBounds) {
    // Exp and Lv become 0 and are left out, Rk is cut to 32767 and x to 1000000000. That makes
    // four values: the warning names the first and counts 3 more.
    EXPECT_EQ(
        Reread<GearData>(
            R"({"Gears":[{"Exp":"NaN","Id":21,"R":1,"Lv":-5,"Rk":99999999999}],"GearInts":{"x":2147483647}})"),
        R"({"Gears":[{"Id":21,"R":1,"Rk":32767}],"Decks":[],"Perks":[],"GearInts":{"x":1000000000},)"
        R"("GearStrings":{},"GemGearSeed":-1,"LastShownCustomGearGemGearLevel":-1})");
    EXPECT_EQ(Reread<IapOfferSave>(R"({"Offers":{"RANK_PYRAMID_1":{"ClaimedAmount":-1}}})"),
              R"({"Offers":{"RANK_PYRAMID_1":{}}})");
    EXPECT_EQ(Reread<ChapterSave>(R"({"ChapterRewardsPending":-1,"ChapterRewardsClaimed":3})"),
              R"({"ChapterRewardsClaimed":3})");
    // Infinity becomes the upper bound, 1E+15, while the valid 7.5 stays.
    EXPECT_EQ(
        Reread<CurrencySave>(
            R"({"Currencies":{"Diamonds":{"Amount":"Infinity"},"GreenCoins":{"Amount":7.5},"BossGem":{"HasBeenCollected":true}}})"),
        R"({"CurrencyValues":{},"ScriptableCurrency":{},"CurrencyRewardsEvents":{},)"
        R"("Currencies":{"Diamonds":{"Amount":1E+15},"GreenCoins":{"Amount":7.5},"BossGem":{"HasBeenCollected":true}}})");
    // The warnings come in the order of the calls above, one for each record.
    EXPECT_THAT(
        log.Messages(LogLevel::Warning),
        testing::ElementsAre("GearData: Exp is \"NaN\", and counts as 0; 3 more can't be right either",
                             "IapOfferSave: ClaimedAmount is -1, and counts as 0",
                             "ChapterSave: ChapterRewardsPending is -1, and counts as 0",
                             "CurrencySave: Amount is \"Infinity\", and counts as 1000000000000000"));
}

}  // namespace
}  // namespace ombrik

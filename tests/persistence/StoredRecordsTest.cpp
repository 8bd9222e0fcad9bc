#include <gtest/gtest.h>

#include "persistence/DataManager.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalGameSave.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Files.h"
#include "start/OmbrikDataConfigurator.h"

namespace ombrik {
namespace {

// The file holds a text of each record in which every member is set. Players' saves look like this: what stands there
// has to be readable for ever. A new member is added to it; a changed line is a lost save.
class StoredRecordsTest : public testing::Test {
protected:
    template <class Record>
    static void ExpectText(const Record& record, const Type& type, const Json& stored) {
        // Whatever is missing in the file shows here: this form leaves nothing out but what is none.
        EXPECT_EQ(JsonWriter({.EnumsAsNames = false}).Write(record).ToText(), stored.ToText());
        for (const Member& member : type.Members()) EXPECT_TRUE(stored.Find(member.Name)) << member.Name;
    }

    const Json file =
        Json::Parse(*Files::Read(Assets::Folder() + "/../tests/persistence/StoredRecords.json"));
};

TEST_F(StoredRecordsTest, ComeBackAsTheyWere) {
    const auto data = std::make_shared<DataManager>(Assets::Load<NakamaServer>("persistence/NakamaServer"));
    OmbrikDataConfigurator().InstallData(*data);
    EXPECT_EQ(data->Keys().size(), 32u);
    for (std::size_t i = 0; i < data->Keys().size(); ++i) {
        const auto& [key, stored] = file.AsObject().at(i);
        SCOPED_TRACE(key);
        ASSERT_EQ(data->Keys()[i], key);
        const auto record = data->CreateFromRawData(key, stored.ToText());
        EXPECT_EQ(WriteRecord(*record), stored.ToText());
        ExpectText(*record, record->GetType(), stored);
    }
}

TEST_F(StoredRecordsTest, OfThisDeviceComeBackAsTheyWere) {
    const Json& stored = file.At("LocalGameSave");
    ExpectText(ReadJson<LocalGameSave>(stored.ToText()), LocalGameSave::StaticType(), stored);
}

}  // namespace
}  // namespace ombrik

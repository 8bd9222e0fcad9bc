#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <regex>

#include "persistence/JournalFile.h"
#include "persistence/RecordText.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

// Whoever changes a record has to save it: a killed game loses all other changes. So each test that starts the game fails if
// it ends with a record that the disk has otherwise. One that changes a record by itself saves it, too.

namespace ombrik {
namespace {

// Without lists and entries that hold nothing yet: looking for them makes them.
std::string Content(std::string text) {
    static const std::regex nothing(R"(,|"[^"]*":(\[\]|\{("\$type":"\w*")?\}))");
    for (std::size_t before = 0; before != text.size();) {
        before = text.size();
        text = std::regex_replace(text, nothing, "");
    }
    return text;
}

constexpr std::array SetByTests = {"GameParams", "GameVariables", "TutorialData"};  // without being saved

// Goes with the game, just before its records.
class SaveWatch : public Component {
    DESCRIBED_CLASS(SaveWatch, Component)

public:
    Ref<NakamaServer> Server;

    void OnDestroyed() override {
        const auto manager = NakamaManager::Instance();
        const auto& data = manager->Data();
        if (!data->IsLoaded() || !manager->SavePendingDataNow()) return;
        const auto journal = JournalFile(Server->DeviceId()).Read();
        ASSERT_TRUE(journal);
        for (const Type* type : Type::DerivedFrom(ServerBaseData::StaticType())) {
            const auto record = data->GetData(*type);
            if (!record || std::ranges::count(SetByTests, type->Name()) > 0) continue;
            const auto asRead = [&](const std::string& text) {
                return Content(WriteRecord(*data->CreateFromRawData(record->Key(), text)));
            };
            EXPECT_EQ(asRead(*journal->Records.at(record->Key()).Text), asRead(WriteRecord(*record)))
                << "Somebody has changed " << record->Key() << ", but not saved it.";
        }
        const auto saved = data->LocalFile();
        const auto service = GetSaveGameService();
        if (!saved || !service) return;
        service->SaveLocalData();
        EXPECT_EQ(Content(*saved), Content(*data->LocalFile())) << "Somebody has forgotten SaveLocalData.";
    }
};
DESCRIBE(SaveWatch)

const FrameHook hook(FramePhase::Animation, 99, [] {
    static Ref<SaveWatch> watch;
    const auto manager = NakamaManager::Instance();
    if (!manager || !manager->Data() || !manager->Data()->IsLoaded()) return;
    // What waits to be saved would take along what somebody changes meanwhile.
    if (Clock::FrameCount() % 8 == 0) manager->SavePendingDataNow();
    if (watch) return;
    const auto object = SceneObject::Create("SaveWatch");
    object->MoveToScene(manager->Owner()->GetScene());
    watch = object->AddComponent<SaveWatch>();
    watch->Server = Assets::Load<NakamaServer>("persistence/NakamaServer");
});

}  // namespace
}  // namespace ombrik

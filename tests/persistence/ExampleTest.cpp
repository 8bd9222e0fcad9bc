/*
 * Clicks through the example's screens and checks the values kept and the label shown. A second
 * test uses the same save system inside the game, where its records haven't been added.
 */
#include "start/example/ExampleScreens.h"

#include "persistence/session/NakamaManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "start/example/ExampleSaveSystem.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using NakamaExample::ExampleSaveSystem;

TEST(ExampleTest, ItsButtonsChangeWhatIsKept) {
    Scenes::Load("SaveExample");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("SaveExample") != nullptr; }));
    const auto canvas = ExampleMainCanvas::Instance();
    const auto click = [&](const char* button) { EventSystem::Click(canvas->Owner()->Find(button)); };
    canvas->NotConnectedScreen->OnLoadClicked();
    ASSERT_TRUE(StepUntil([&] { return canvas->ConnectedScreen->Owner()->IsActive(); }));

    click("ConnectedScreen/Column/Level/More");
    click("ConnectedScreen/Column/Level/More");
    click("ConnectedScreen/Column/Level/Less");
    // The level goes up twice and down once, which leaves 1. The other value is already 0 and must
    // not fall below it.
    click("ConnectedScreen/Column/Soft/Less");
    EXPECT_EQ(ExampleSaveSystem::GetCurrentLevel(), 1);
    EXPECT_EQ(ExampleSaveSystem::GetCurrentSoft(), 0);
    // The label is read only after a step, which gives it time to follow the value.
    Engine::Step(0.1);
    EXPECT_EQ(
        canvas->Owner()->Find("ConnectedScreen/Column/Level/LevelText")->GetComponent<Text>()->GetText(),
        "Level 1");
}

class ExampleInTheGameTest : public GameTest {};

TEST_F(ExampleInTheGameTest, SaysThatItsRecordsAreNotInstalled) {
    // The value has no record to go to, so reading gives 0 instead of 3, and the log has to say
    // why.
    ExampleSaveSystem::SetCurrentLevel(3);
    EXPECT_EQ(ExampleSaveSystem::GetCurrentLevel(), 0);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "check CloudDataConfig file"));
}

}  // namespace
}  // namespace ombrik

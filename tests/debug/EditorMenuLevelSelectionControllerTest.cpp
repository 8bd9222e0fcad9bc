/*
 * Types level numbers into the developers' level picker and checks which chapter and level the
 * saved data then point to. The picker is built from a JSON text, whose fields refer to components
 * by name.
 */
#include "debug/tools/EditorMenuLevelSelectionController.h"

#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/ui/controls/TextInput.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class LevelSelectionTest : public GameTest {};

TEST_F(LevelSelectionTest, GoesOnAtTheLevelThatWasTyped) {
    AccessProcess::Trust();
    const auto picker = MakeObject(R"({
        "EditorMenuLevelSelectionController": {"levelIndexInputField": "TextInput", "selectLevelButton": "Button"},
        "RectTransform": {}, "TextInput": {"textLabel": "label"}, "Button": {},
        "children": [{"name": "label", "RectTransform": {}, "Text": {}}]
    })");
    const auto input = picker->GetComponent<TextInput>();
    const auto controller = picker->GetComponent<EditorMenuLevelSelectionController>();
    // Levels are typed from 1, so 0 is refused like text that is no number.
    for (const char* text : {"x", "", "0"}) {
        input->SetText(text);
        EXPECT_THROW(controller->GoToLevel(), FormatError) << text;
    }
    // With 10 levels in the first chapter, 13 is typed: the third level of the second chapter.
    // Counted from 0, that is level 12 overall, chapter 1 and level 2.
    const int before = static_cast<int>(CurrentChaptersProgression()->Chapters[0]->Levels.size());
    input->SetText(std::to_string(before + 3));
    controller->GoToLevel();
    EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking, before + 2);
    EXPECT_EQ(GetData<GameParams>()->SceneOn, 1);
    EXPECT_EQ(GetData<GameVariables>()->Level, 2);
    EXPECT_TRUE(StepUntil([&] { return !picker; })) << "the scene is loaded again";
}

}  // namespace
}  // namespace ombrik

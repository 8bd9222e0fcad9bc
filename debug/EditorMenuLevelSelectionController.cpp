/*
 * Lets a developer jump to a level typed into a text field. A click on the button writes the
 * chosen level into the saved run data, stores it and restarts the game context.
 */
#include "debug/EditorMenuLevelSelectionController.h"

#include <tuple>

#include "common/utility/StringExtensions.h"
#include "framework/BaseGameContext.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/ui/Button.h"
#include "platform/ui/TextInput.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"

namespace ombrik {

DESCRIBE(EditorMenuLevelSelectionController, _levelIndexInputField, _selectLevelButton)

void EditorMenuLevelSelectionController::OnFirstFrame() {
    _selectLevelButton->Clicked.Add(this, &EditorMenuLevelSelectionController::GoToLevel);
}

void EditorMenuLevelSelectionController::GoToLevel() {
    // The field counts from 1 and the code from 0, so "1" gives level 0. Text that is no number
    // raises a FormatError here, before anything is changed.
    const int level = StringExtensions::ToInt(_levelIndexInputField->GetText()) - 1;
    const auto params = GetData<GameParams>();
    const auto variables = GetData<GameVariables>();
    params->AnalyticsTracking = level;
    params->NumFails = 0;
    // One lookup turns the running level number into a chapter and a level, which go into two
    // different records, so both must be saved below.
    std::tie(params->SceneOn, variables->Level) =
        CurrentChaptersProgression()->RetrieveChapterAndLevelFrom(level);
    variables->FirstTutorial = true;
    params->Save();
    variables->Save();
    // Sets the normal speed whatever the time scale was before, ahead of the restart.
    Clock::SetTimeScale(1);
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
}

}  // namespace ombrik

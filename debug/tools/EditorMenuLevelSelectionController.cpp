/*
 * Sends the game to a level typed in as one number that runs through the whole campaign. The
 * number is split into chapter, level and round, saved, and followed by a restart.
 */
#include "debug/tools/EditorMenuLevelSelectionController.h"

#include <tuple>

#include "debug/menu/ToolReport.h"
#include "framework/BaseGameContext.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(EditorMenuLevelSelectionController, _levelIndexInputField, _selectLevelButton, Close)

void EditorMenuLevelSelectionController::OnFirstFrame() {
    _selectLevelButton->Clicked.Add(
        this, [this] { ToolReport::Run("Set Precise Level", [this] { GoToLevel(); }); });
}

void EditorMenuLevelSelectionController::GoToLevel() {
    if (!AccessProcess::IsGranted()) return;
    // Typed "7" becomes 6, as levels count from 0 inside. Text that is no number counts as 0 and
    // becomes -1, which is refused below like a typed 0.
    const int level = ParseInt(_levelIndexInputField->GetText()).value_or(0) - 1;
    if (level < 0) throw FormatError("Levels are numbers from 1 on.");
    const auto campaign = CurrentChaptersProgression();
    const auto params = GetData<GameParams>();
    const auto variables = GetData<GameVariables>();
    params->AnalyticsTracking = level;
    params->NumFails = 0;
    std::tie(params->SceneOn, variables->Level) = campaign->RetrieveChapterAndLevelFrom(level);
    // Needs SceneOn from the line above. The result is 0, the first round, when the chapter value
    // equals SceneOn.
    params->OverScene = campaign->RetrieveChapterValue(level) - params->SceneOn;
    variables->FirstTutorial = true;
    params->Save();
    variables->Save();
    Clock::SetTimeScale(1);
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
}

}  // namespace ombrik

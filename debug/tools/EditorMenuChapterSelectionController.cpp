/*
 * Lists the campaign's chapters as buttons, then the levels of the chapter pressed, and restarts
 * the game at the level chosen. Both lists share one parent object, which SetTab empties and
 * refills. currentIndex tells them apart: -1 means chapters, any other value the chapter whose
 * levels are shown, which the level buttons rely on.
 */
#include "debug/tools/EditorMenuChapterSelectionController.h"

#include "common/localization/Localization.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(ButtonListener)
DESCRIBE(EditorMenuChapterSelectionController, displayButton, spawnTransform, OnBackPressed)

void EditorMenuChapterSelectionController::SetTab(int index) {
    for (const auto& button : spawnTransform->Children()) Destroy(&*button);
    const auto campaign = CurrentChaptersProgression();
    // An index without a chapter, such as -1, finds nothing and so leads to the list of chapters.
    const auto chapter = campaign->TryGetChapterSettings(index);
    currentIndex = chapter ? index : -1;
    if (chapter) {
        // Levels count from 0 inside but from 1 on the buttons: "LEVEL 1" passes 0.
        for (int level = 0; level < chapter->LevelCount(); ++level)
            AddButton(Format("LEVEL {0}", level + 1), level,
                      &EditorMenuChapterSelectionController::OnChapterButtonPressed);
        return;
    }
    for (int i = 0; i < campaign->TotalChapters(); ++i)
        AddButton(Localization::GetTranslation(campaign->Chapters[i]->DisplayNameLocalizationKey), i,
                  &EditorMenuChapterSelectionController::SetTab);
}

void EditorMenuChapterSelectionController::AddButton(
    const std::string& text, int index, void (EditorMenuChapterSelectionController::*pressed)(int)) {
    const auto button = Instantiate(displayButton, spawnTransform);
    button->SetActive(true);
    button->GetComponentInChildren<Text>(true)->SetText(text);
    const auto listener = button->AddComponent<ButtonListener>();
    listener->ChapterIndex = index;
    listener->OnChapterButtonPressed.Add(this, pressed);
}

// Goes one step back: from levels to chapters, and from chapters to closing the menu.
void EditorMenuChapterSelectionController::OnBackPressed() {
    if (currentIndex == -1)
        Owner()->SetActive(false);
    else
        SetTab(-1);
}

void EditorMenuChapterSelectionController::OnChapterButtonPressed(int level) {
    if (!AccessProcess::IsGranted()) return;
    const auto campaign = CurrentChaptersProgression();
    const auto params = GetData<GameParams>();
    const auto variables = GetData<GameVariables>();
    params->OverScene = 0;  // the first round of the campaign
    params->SceneOn = currentIndex;
    // This index runs through the whole campaign, while SceneOn and Level are the chapter and the
    // level within it.
    params->AnalyticsTracking = campaign->GetIndexForChapter(currentIndex, level);
    variables->Level = level;
    variables->FirstTutorial = true;
    // Both records are stored before the reload is requested below, so the choice is in them by
    // then.
    params->Save();
    variables->Save();
    NakamaManager::Instance()->SavePendingData().Forget();
    // Undoes a changed game speed, which would otherwise carry over.
    Clock::SetTimeScale(1);
    NakamaManager::Instance()->ReloadGame();
}

}  // namespace ombrik

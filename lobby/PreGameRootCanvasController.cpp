#include "lobby/PreGameRootCanvasController.h"

#include "common/haptics/HapticService.h"
#include "common/localization/Localization.h"
#include "framework/NotificationService.h"
#include "framework/OmbrikContext.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ContextVariables.h"
#include "modes/GameplayService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/flow/GameStateManager.h"
#include "run/generation/ChaptersProgressionSettings.h"

namespace ombrik {

DESCRIBE(PreGameRootCanvasController, _chapterNameText, _missionProgressText, _progressBar, OnStartPressed)

namespace {

std::shared_ptr<IMode> Campaign() {
    return BaseGameContext::Get<GameplayService>()->GetMode(GameplayMode::Default);
}
float PartOfChapter(const IMode& mode, int level) {
    return static_cast<float>(level) / static_cast<float>(std::max(1, mode.GetTotalLevels()));
}
bool HasJustWon() {
    return GetData<GameVariables>()->LastCombatState == static_cast<int>(GameState::WinGame);
}

}  // namespace

void PreGameRootCanvasController::ShowMission() {
    const auto mode = Campaign();
    const auto chapter = mode->GetChapterSettings();
    if (!chapter) return;
    const int world =
        GetOmbrikContext()->CurrentChaptersProgression()->RetrieveChapterValue(mode->GetProgressionLevel());
    _chapterNameText->SetText(
        Format("{0}. {1}", world + 1, Localization::GetTranslation(chapter->DisplayNameLocalizationKey)));
    const int level = mode->GetChapterLevel();
    _missionProgressText->SetText(
        Format(Localization::GetTranslation("l_mission"), level + 1, mode->GetTotalLevels()));
    const int won = HasJustWon() && level > 0 ? level - 1 : level;
    _progressBar->SetProgress(PartOfChapter(*mode, won));
    _progressBar->SetBackgroundProgress(PartOfChapter(*mode, won + 1));
}

void PreGameRootCanvasController::UpdateMainMissionPanel() {
    const auto mode = Campaign();
    const int level = mode->GetChapterLevel();
    if (!HasJustWon() || level == 0) return;
    _progressBar->AnimateFillTo(PartOfChapter(*mode, level - 1), PartOfChapter(*mode, level));
    _progressBar->AnimateFillBackgroundTo(PartOfChapter(*mode, level), PartOfChapter(*mode, level + 1));
}

void PreGameRootCanvasController::OnStartPressed() {
    if (GameStateManager::Instance()->CurrentGameState() != GameState::Pregame) return;
    HapticService::Play(HapticIntensity::Soft);
    OnPlayButtonPressed.Raise();
    GetNotificationService()->Notify(ContextVariables::MAIN_MENU_FIGHT_BUTTON_CLICKED);
}

}  // namespace ombrik

/*
 * Shows how far the player is in the current chapter, and lets the bar grow after a victory.
 * Initialize must come first: it stores the mode from which the other methods read chapter and
 * level, and connects the bar, the chest button and language changes. The bar works in two steps:
 * SetProgressBarInternal sets the starting state, and a later call of SetProgressBar animates it
 * to the present one. Both rely on HasJustWon, so they agree on where the animation begins.
 */
#include "lobby/MainMissionPanel.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "framework/widgets/UIProgressBar.h"
#include "framework/widgets/UISocketFollower.h"
#include "lobby/rewards/ChestRewardPopup.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "run/rules/IMode.h"

namespace ombrik {

DESCRIBE(MainMissionPanel, _chapterNameText, _progressBar, _missionProgressText, _chestButton,
         _rewardPanelSockerFollower)

namespace {

bool HasJustWon() {
    return GetData<GameVariables>()->LastCombatState == static_cast<int>(GameState::WinGame);
}

}  // namespace

void MainMissionPanel::Initialize(std::shared_ptr<IMode> mode) {
    _mode = std::move(mode);
    _progressBar->ValueChanged.Add(this, &MainMissionPanel::UpdateRewardSocketFollower);
    _chestButton->Clicked.Add(this, &MainMissionPanel::OnChestButtonClicked);
    Localization::LanguageChanged().Add(this, &MainMissionPanel::ShowTexts);
    ShowTexts();
    SetProgressBarInternal();
}

void MainMissionPanel::ShowTexts() {
    const auto chapter = _mode->GetChapterSettings();
    if (!chapter) return;
    // The chapter value counts from 0, hence the + 1 in the text below.
    const int world = CurrentChaptersProgression()->RetrieveChapterValue(_mode->GetProgressionLevel());
    _chapterNameText->SetText(Format("{0}. {1}{2}", world + 1,
                                     Localization::GetTranslation(chapter->DisplayNameLocalizationKey),
                                     RoundText()));
    _missionProgressText->SetText(Format(Localization::GetTranslation("l_mission"),
                                         _mode->GetChapterLevel() + 1, _mode->GetTotalLevels()));
}

// In later rounds levels are harder, and pay more than the last time.
std::string MainMissionPanel::RoundText() const {
    // Progression levels run on through the rounds: with 40 levels in total, level 39 still gives
    // an empty text, and level 40 is the first to get the note.
    if (_mode->GetProgressionLevel() < CurrentChaptersProgression()->TotalLevels()) return {};
    return "\n<size=56%>" + Localization::GetTranslation("l_mission_again") + "</size>";
}

float MainMissionPanel::PartOfChapter(int level) const {
    // A mode that reports 0 levels is divided by 1 instead.
    return static_cast<float>(level) / static_cast<float>(std::max(1, _mode->GetTotalLevels()));
}

// After a victory the bar begins with the old progress, except in the first level of a chapter.
void MainMissionPanel::SetProgressBarInternal() {
    const int level = _mode->GetChapterLevel();
    // At level 3 of 10, a win gives a fill of 0.2 and a background of 0.3; without one they are
    // 0.3 and 0.4.
    const int shown = HasJustWon() ? std::max(0, level - 1) : level;
    _progressBar->SetProgress(PartOfChapter(shown));
    _progressBar->SetBackgroundProgress(PartOfChapter(shown + 1));
}

void MainMissionPanel::SetProgressBar() {
    if (!_mode || !HasJustWon()) return;
    const int level = _mode->GetChapterLevel();
    // There is no earlier level in this chapter to fill from, so the bar keeps what
    // SetProgressBarInternal gave it.
    if (level == 0) return;
    _progressBar->AnimateFillTo(PartOfChapter(level - 1), PartOfChapter(level));
    _progressBar->AnimateFillBackgroundTo(PartOfChapter(level), PartOfChapter(level + 1));
}

void MainMissionPanel::OnChestButtonClicked() {
    Popup::New<ChestRewardPopup>().SetBackdrop(BackdropUsage::TriggerEvent);
}

void MainMissionPanel::UpdateRewardSocketFollower(float) { _rewardPanelSockerFollower->FollowSocket(); }

}  // namespace ombrik

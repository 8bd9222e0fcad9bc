/*
 * Draws the level progress of a boss as a text and a bar, whose background runs one level ahead of
 * the fill. The result of the last boss fight decides whether the bar is set at once, animated or
 * left alone. Changes of the bar's value also move the socket follower.
 */
#include "lobby/bosses/BossMissionPanel.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "framework/widgets/UIProgressBar.h"
#include "framework/widgets/UISocketFollower.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(BossMissionPanel, _progressBar, _socketFollower, _missionProgressText)

void BossMissionPanel::OnCreated() { _progressBar->ValueChanged.Add(this, &BossMissionPanel::FollowSocket); }

void BossMissionPanel::FollowSocket(float) { _socketFollower->FollowSocket(); }

void BossMissionPanel::RefreshPanel(bool isVisible, const std::string& text, int currentLevel, int levelCount,
                                    bool isMaxed) {
    _missionProgressText->SetEnabled(isVisible);
    _progressBar->Owner()->SetActive(isVisible);
    if (!isVisible) return;
    _missionProgressText->SetText(text);
    const auto part = [&](int level) {
        // Negative levels count as 0, and the divisor is at least 1, so an empty tier doesn't
        // divide by zero. Level 2 of 5 gives 0.4.
        return static_cast<float>(std::max(0, level)) / static_cast<float>(std::max(1, levelCount));
    };
    const int last = GetData<GameVariables>()->LastBossCombatState;
    if (isMaxed) {
        _progressBar->SetProgress(1);
        _progressBar->SetBackgroundProgress(1);
    } else if (last == static_cast<int>(GameState::WinGame)) {
        // After a win, currentLevel already includes it, so the bar starts one level back. At
        // level 2 of 5 the fill runs from 0.2 to 0.4 and the background from 0.4 to 0.6.
        _progressBar->SetProgress(part(currentLevel - 1));
        _progressBar->SetBackgroundProgress(part(currentLevel));
        _progressBar->AnimateFillTo(part(currentLevel - 1), part(currentLevel));
        _progressBar->AnimateFillBackgroundTo(part(currentLevel), part(currentLevel + 1));
    } else if (last < 0 || last == static_cast<int>(GameState::FailGame)) {
        _progressBar->SetProgress(part(currentLevel));
        _progressBar->SetBackgroundProgress(part(currentLevel + 1));
    } else {
        // Any other recorded state leaves the bar and the follower as they are.
        return;
    }
    // Places the follower even if setting the progress raised no change.
    FollowSocket(0);
}

}  // namespace ombrik

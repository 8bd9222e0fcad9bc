#pragma once

#include <functional>

#include "framework/screens/Screen.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class Animator;
class BossBattleDisplayController;
class BossMissionSO;
class BossPreGameEnvironmentUpdater;
class CanvasGroup;

// The pages of the bosses, one at a time. They have no tray: the back button leads to the choice of bosses.
class BossBattleCanvasController : public Screen {
    DESCRIBED_CLASS(BossBattleCanvasController, Screen)

public:
    void SetBossMission(const BossMissionSO& mission);  // call it before the screen opens
    void SetOnBossBattleStartedCallback(std::function<void()> callback);
    void OnRightPressed() { Turn(1); }
    void OnLeftPressed() { Turn(-1); }
    void OnReturnButtonPressedCallback();
    void Show();

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void Turn(int by);

    Ref<BossBattleDisplayController> _bossBattleDisplay;
    Ref<SceneObject> _rightArrowRoot, _leftArrowRoot, _leaderboardButton;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Animator> _animator;
    Ref<BossPreGameEnvironmentUpdater> _bossPreGameEnvironmentUpdater;
    int _displayOn = 0;
    Tween _change;
};

}  // namespace ombrik

#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class CanvasGroup;
class RewardedADButtonController;
class Text;

// Limits how often a day players can double the rewards of a run, and shows how often they still can. It
// doesn't stand on the button itself, because it hides its own object when there is no limit.
class ABTestingMultiplyRewardRVDailyController : public Component {
    DESCRIBED_CLASS(ABTestingMultiplyRewardRVDailyController, Component)

public:
    void OnFirstFrame() override;
    void Update() override;

private:
    void RefreshText();
    void OnRewardedADCompleted(bool);

    Ref<RewardedADButtonController> _rewardButton;
    Ref<Text> _rewardMultiplyReminderText;
    std::string _rewardMultiplyLocalizationKey = "double_reward_count_remainder";
    std::string _rewardMultiplyTimerLocalizationKey = "l_reward_multiplayer_timer";
    Ref<CanvasGroup> _canvasGroup;  // of the button
    Ref<SceneObject> _unvalaibleState;
    bool _refreshText = false;  // shows the time until the next day
};

}  // namespace ombrik

#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class CanvasGroup;
class RewardedADButtonController;
class Text;

// Lets players double what a run pays only so often a day, and tells them how often they still may. It stands beside the button
// that it watches, since it hides its own object where the limit doesn't count.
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
    bool _refreshText = false;  // the time until tomorrow
};

}  // namespace ombrik

#include <algorithm>
#include <string>

#include "commerce/ads/RewardedADButtonController.h"
#include "common/config/EconomyVariants.h"
#include "common/localization/Localization.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Text.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

namespace {

// There is no limit before the second level, nor in modes that don't have one.
bool IsLimited() {
    const auto params = GetData<GameParams>();
    if (params->Chapter() == 1 && GetData<GameVariables>()->Level <= 1) return false;
    return CurrentMode()->TryGetModuleOfType<IRewardModeModule>()->IsMultipleRewardRvDailyActivated();
}

}  // namespace

// Limits how often a day players can double the rewards of a run, and shows how often they still can. It
// doesn't stand on the button itself, because it hides its own object when there is no limit.
class ABTestingMultiplyRewardRVDailyController : public Component {
    DESCRIBED_CLASS(ABTestingMultiplyRewardRVDailyController, Component)

public:
    void OnFirstFrame() override {
        const auto variant = GetRemoteConfiguration<ABTestingMultiplyRewardRVDaily>();
        if (!variant->Enable || !IsLimited()) {
            _rewardMultiplyReminderText->Owner()->SetActive(false);
            if (variant->Enable) Owner()->SetActive(false);
            return SetEnabled(false);
        }
        const auto saves = GetSaveGameService();
        saves->ResetMultiplyRewardRVDailyCount();
        _refreshText = saves->RVValues.ABTestingMultiplyRewardRVDailyCount >= variant->MaxMultiplyRewardCount;
        _unvalaibleState->SetActive(_refreshText);
        if (_refreshText)
            _canvasGroup->SetInteractable(false);
        else
            _rewardButton->OnRewardedADCompleted->Add(
                this, &ABTestingMultiplyRewardRVDailyController::OnRewardedADCompleted);
        RefreshText();
    }
    void Update() override {
        if (_refreshText) RefreshText();
    }

private:
    void RefreshText() {
        if (!_refreshText) {
            const int left =
                GetRemoteConfiguration<ABTestingMultiplyRewardRVDaily>()->MaxMultiplyRewardCount -
                GetSaveGameService()->RVValues.ABTestingMultiplyRewardRVDailyCount;
            return _rewardMultiplyReminderText->SetText(
                Format(Localization::GetTranslation(_rewardMultiplyLocalizationKey), std::max(left, 0)));
        }
        const DateTime now = Realtime::UtcNow();
        const TimeSpan rest = now.Date() + TimeSpan::FromDays(1) - TimeSpan::FromSeconds(1) - now;
        const int seconds = std::max(static_cast<int>(rest.TotalSeconds()), 0);
        _rewardMultiplyReminderText->SetText(
            Format(Localization::GetTranslation(_rewardMultiplyTimerLocalizationKey),
                   Format("{0:D2}:{1:D2}:{2:D2}", seconds / 3600, seconds / 60 % 60, seconds % 60)));
    }
    // Also counts a video that wasn't watched to its end.
    void OnRewardedADCompleted(bool) {
        auto& values = GetSaveGameService()->RVValues;
        values.IncrementMultiplyRewardRVDailyCount();
        values.SetLastMultiplyRewardTime(Realtime::UtcNow());
        RefreshText();
    }

    Ref<RewardedADButtonController> _rewardButton;
    Ref<Text> _rewardMultiplyReminderText;
    std::string _rewardMultiplyLocalizationKey = "double_reward_count_remainder";
    std::string _rewardMultiplyTimerLocalizationKey = "l_reward_multiplayer_timer";
    Ref<CanvasGroup> _canvasGroup;  // of the button
    Ref<SceneObject> _unvalaibleState;
    bool _refreshText = false;  // shows the time until the next day
};
DESCRIBE(ABTestingMultiplyRewardRVDailyController, _rewardButton, _rewardMultiplyReminderText,
         _rewardMultiplyLocalizationKey, _rewardMultiplyTimerLocalizationKey, _canvasGroup, _unvalaibleState)

}  // namespace ombrik

/*
 * Keeps the lobby's pass button in step with the season. OnCreated subscribes to phase changes and
 * runs Refresh, which shows or hides the button and picks up the current pass; the events of that
 * pass then update the notification pill. Unlocking the feature is tried when the button newly
 * appears, and when it is enabled before a run.
 */
#include "common/GameState.h"
#include "common/config/MainBattlePassRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/flight/TabAttractors.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "progression/battlepass/ABattlePass.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/locks/FeatureLocker.h"

namespace ombrik {

// The lobby's button for the season's pass. Hidden while there is no season.
class BattlePassOpener : public Component {
    DESCRIBED_CLASS(BattlePassOpener, Component)

public:
    void OnCreated() override {
        // A press does nothing while access is denied or no pass is known.
        _accessButton->Clicked.Add(this, [this](bool isAllowed) {
            if (isAllowed && _battlePass) _battlePass->OpenHubPopup();
        });
        // Only a locker that goes by level takes its threshold from the remote configuration;
        // another kind is left as it is.
        if (const auto level = _featureLocker.As<LevelFeatureLocker>())
            level->SetUnlockLevel(GetRemoteConfiguration<MainBattlePassRemoteConfig>()->UnlockLevel);
        GetBattlePassService()->OnPhaseChanged.Add(this, &BattlePassOpener::Refresh);
        Refresh();
    }
    // The season may have become known while another page was open.
    void OnEnabled() override {
        if (GamePhase::Current() == GameState::Pregame) UnlockIfDue();
    }

private:
    void Refresh() {
        const auto service = GetBattlePassService();
        // Has to be read before SetActive, or an appearance could not be told from a button that
        // was there already.
        const bool wasShown = Owner()->IsActive();
        const bool isShown = service->GetPhase(BattlePassService::MAIN_BP_ID) != BattlePassPhase::Inactive;
        Owner()->SetActive(isShown);
        // Subscribes only when the pass is another object, so that repeated phase changes don't
        // add the same handlers again.
        if (const auto pass = service->Get(BattlePassService::MAIN_BP_ID); pass != _battlePass) {
            _battlePass = pass;
            if (pass) {
                pass->OnRewardsClaimed.Add(this, &BattlePassOpener::RefreshPill);
                pass->OnProgressChanged.Add(this, &BattlePassOpener::RefreshPill);
            }
        }
        // During a run the home page is hidden, and presents what has opened when the player comes back.
        const bool hasAppeared =
            std::exchange(_initialized, true) && !wasShown && Owner()->IsActiveInHierarchy();
        // The exchange stands first in the condition, so it runs each time. It gives false on the
        // first Refresh, so a button that is shown from the start doesn't count as having
        // appeared.
        if (hasAppeared) UnlockIfDue();
        RefreshPill();
    }
    // The condition for unlocking is checked only if the feature is neither unlocked nor
    // accessible yet, so repeated calls don't unlock it again.
    void UnlockIfDue() const {
        if (!_featureLocker->IsUnlocked() && !_featureLocker->HasAccess() && _featureLocker->CheckUnlock())
            _featureLocker->TryUnlock();
    }
    // Without a pass the pill is hidden.
    void RefreshPill() { _notificationPill->SetActive(_battlePass && _battlePass->HasUnclaimedRewards()); }

    Ref<AccessControlButton> _accessButton;
    Ref<SceneObject> _notificationPill;
    Ref<FeatureLocker> _featureLocker;
    Ref<ABattlePass> _battlePass;
    // False until the first Refresh has run.
    bool _initialized = false;
};
DESCRIBE(BattlePassOpener, _accessButton, _notificationPill, _featureLocker)

// The season's experience flies to this button.
class BattlePassOpenerAttractor : public TabElementAttractorBase {
    DESCRIBED_CLASS(BattlePassOpenerAttractor, TabElementAttractorBase)
    std::vector<ItemNames> GetTargetedItems() const override { return {ItemNames::BattlePassXP}; }
};
DESCRIBE(BattlePassOpenerAttractor)

}  // namespace ombrik

#include "progression/battlepass/views/BattlePassOpener.h"

#include "common/config/MainBattlePassRemoteConfig.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/widgets/AccessControlButton.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/locks/FeatureLocker.h"

namespace ombrik {

DESCRIBE(BattlePassOpener, _accessButton, _notificationPill, _featureLocker)
DESCRIBE(BattlePassOpenerAttractor)

void BattlePassOpener::OnCreated() {
    _accessButton->Clicked.Add(this, [this](bool isAllowed) {
        if (isAllowed && _battlePass) _battlePass->OpenHubPopup();
    });
    if (const auto level = _featureLocker.As<LevelFeatureLocker>())
        level->SetUnlockLevel(GetRemoteConfiguration<MainBattlePassRemoteConfig>()->UnlockLevel);
    GetBattlePassService()->OnPhaseChanged.Add(this, &BattlePassOpener::Refresh);
    Refresh();
}

void BattlePassOpener::Refresh() {
    const auto service = GetBattlePassService();
    const bool wasShown = Owner()->IsActive();
    const bool isShown = service->GetPhase(BattlePassService::MAIN_BP_ID) != BattlePassPhase::Inactive;
    Owner()->SetActive(isShown);
    if (const auto pass = service->Get(BattlePassService::MAIN_BP_ID); pass != _battlePass) {
        _battlePass = pass;
        if (pass) {
            pass->OnRewardsClaimed.Add(this, &BattlePassOpener::RefreshPill);
            pass->OnProgressChanged.Add(this, &BattlePassOpener::RefreshPill);
        }
    }
    // During a run the home page is hidden, and presents what has opened when the player comes back.
    const bool hasAppeared = std::exchange(_initialized, true) && !wasShown && Owner()->IsActiveInHierarchy();
    if (hasAppeared && !_featureLocker->IsUnlocked() && !_featureLocker->HasAccess() &&
        _featureLocker->CheckUnlock())
        _featureLocker->TryUnlock();
    RefreshPill();
}

void BattlePassOpener::RefreshPill() {
    _notificationPill->SetActive(_battlePass && _battlePass->HasUnclaimedRewards());
}

}  // namespace ombrik

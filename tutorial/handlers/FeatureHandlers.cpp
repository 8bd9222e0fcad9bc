#include "tutorial/handlers/FeatureHandlers.h"

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/GameStateManager.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/LiveOpsManager.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/BlessingData.h"
#include "platform/data/Describe.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"

namespace ombrik {

DESCRIBE(PlayAfterFeatureUnlock, _featureLockId, _levelMinimumRequired, _level, _conditionType)
DESCRIBE(FirstTimeBlessingHandler, _blessingType, _specificLevel)
DESCRIBE(ChainedOfferHandler)
DESCRIBE(MainBattlePassInfoHandler)
DESCRIBE(DailyChestHandler)
DESCRIBE(DailyChestUnlockedHandler)

void PlayAfterFeatureUnlock::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    const auto features = GetFeatureUnlockerService();
    if (features->IsUnlocked(_featureLockId)) return _launch();
    _unlock = features->onFeatureUnlock.Add([this](const std::string& lockId) { OnFeatureUnlocked(lockId); });
}

void PlayAfterFeatureUnlock::OnFeatureUnlocked(const std::string& lockId) const {
    if (lockId != _featureLockId) return;
    if (!_levelMinimumRequired || HoldsLevelCondition(_conditionType, _level)) _launch();
}

void FirstTimeBlessingHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    _phase =
        GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) { OnStateChanged(state); });
}

void FirstTimeBlessingHandler::OnStateChanged(GameState state) const {
    if (state != GameState::Store || !GetBlessingsService()->GetBlessingData(_blessingType).IsActive())
        return;
    if (_specificLevel < 0 || PlayerLevel() == _specificLevel) _launch();
}

void ChainedOfferHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    _popup = GetLiveOpsManager()->OnLiveOpsPopupShown.Add([this](const Ref<OmbrikFeaturePopUp>& popup) {
        if (popup.As<ChainedOfferPopup>()) _launch();
    });
}

void MainBattlePassInfoHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    _popup = MainBattlePassHubPopup::Opened().Add([this] {
        _popup = {};
        _launch();
    });
}

void DailyChestHandler::Initialize(Callback launch, Callback, Callback dispose) {
    const bool isDue = GetDailyChestService()->IsFeatureEnableAndIsUnlockLevel() &&
                       !GetFeatureUnlockerService()->IsUnlocked(DailyChestService::FEATURE_LOCK_ID);
    isDue ? launch() : dispose();
}

void DailyChestUnlockedHandler::Initialize(Callback launch, Callback, Callback dispose) {
    const auto chests = GetDailyChestService();
    chests->IsFeatureEnabled() && !chests->IsFeatureEnableAndIsUnlockLevel() ? launch() : dispose();
}

}  // namespace ombrik

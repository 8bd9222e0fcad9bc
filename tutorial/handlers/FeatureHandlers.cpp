/*
 * Decides when the lessons about feature unlocks, blessings, offers, the season's pass and daily
 * chests begin. Four handlers pass the callbacks to their base class, subscribe to an event in
 * Initialize and call _launch from it; the two for daily chests decide at once with the callbacks
 * they are given. A subscription lives in a ScopedConnection member that Dispose empties. The
 * event callbacks capture this, so the connection must not outlive the handler.
 */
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
#include "tutorial/handlers/LevelHandlers.h"

namespace ombrik {

// Begins when that lock is unlocked. If it is unlocked already, the level doesn't matter.
class PlayAfterFeatureUnlock : public ATutorialHandler {
    DESCRIBED_CLASS(PlayAfterFeatureUnlock, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        const auto features = GetFeatureUnlockerService();
        // Returns without a subscription, because the unlock that the event would report has
        // already happened.
        if (features->IsUnlocked(_featureLockId)) return _launch();
        _unlock = features->onFeatureUnlock.Add([this](const std::string& lockId) {
            if (lockId != _featureLockId) return;
            // The level is read at the moment of the unlock. With GreaterOrEqual and _level 5, an
            // unlock at level 4 starts nothing.
            if (!_levelMinimumRequired || HoldsLevelCondition(_conditionType, _level)) _launch();
        });
    }

    void Dispose() override { _unlock = {}; }

private:
    std::string _featureLockId;
    // If false, _level and _conditionType are ignored.
    bool _levelMinimumRequired = false;
    int _level = 0;
    LevelConditionType _conditionType = LevelConditionType::Equal;
    ScopedConnection _unlock;
};
DESCRIBE(PlayAfterFeatureUnlock, _featureLockId, _levelMinimumRequired, _level, _conditionType)

// Begins in each shop of a run while that blessing is active.
class FirstTimeBlessingHandler : public ATutorialHandler {
    DESCRIBED_CLASS(FirstTimeBlessingHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        // This reacts to a change into the shop, not to a shop that is open already. The
        // subscription stays after a launch, so a later shop can launch again.
        _phase = GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) {
            if (state != GameState::Store ||
                !GetBlessingsService()->GetBlessingData(_blessingType).IsActive())
                return;
            // With -1 the level isn't compared, with 3 it has to be 3, and 0 stands for level 0
            // itself.
            if (_specificLevel < 0 || PlayerLevel() == _specificLevel) _launch();
        });
    }

    void Dispose() override { _phase = {}; }

private:
    BlessingType _blessingType{};
    int _specificLevel = -1;  // below 0: any
    ScopedConnection _phase;
};
DESCRIBE(FirstTimeBlessingHandler, _blessingType, _specificLevel)

// Begins when the player opens a chain of offers.
class ChainedOfferHandler : public ATutorialHandler {
    DESCRIBED_CLASS(ChainedOfferHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        _popup = GetLiveOpsManager()->OnLiveOpsPopupShown.Add([this](const Ref<OmbrikFeaturePopUp>& popup) {
            // The event is for feature popups in general, and the cast picks out a chain of
            // offers.
            if (popup.As<ChainedOfferPopup>()) _launch();
        });
    }

    void Dispose() override { _popup = {}; }

private:
    ScopedConnection _popup;
};
DESCRIBE(ChainedOfferHandler)

// Begins when the player opens the season's pass.
class MainBattlePassInfoHandler : public ATutorialHandler {
    DESCRIBED_CLASS(MainBattlePassInfoHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        _popup = MainBattlePassHubPopup::Opened().Add([this] {
            // Ends the subscription before launching, so a second opening doesn't launch again.
            _popup = {};
            _launch();
        });
    }

    void Dispose() override { _popup = {}; }

private:
    ScopedConnection _popup;
};
DESCRIBE(MainBattlePassInfoHandler)

// Begins at the level that gives the first daily chest.
class DailyChestHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(DailyChestHandler, Described)

public:
    void Initialize(Callback launch, Callback, Callback dispose) override {
        // The lesson is due while the level check holds and the feature's lock is still closed.
        // Otherwise the handler gives up at once.
        const bool isDue = GetDailyChestService()->IsFeatureEnableAndIsUnlockLevel() &&
                           !GetFeatureUnlockerService()->IsUnlocked(DailyChestService::FEATURE_LOCK_ID);
        isDue ? launch() : dispose();
    }
};
DESCRIBE(DailyChestHandler)

// Begins when daily chests are unlocked.
class DailyChestUnlockedHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(DailyChestUnlockedHandler, Described)

public:
    void Initialize(Callback launch, Callback, Callback dispose) override {
        const auto chests = GetDailyChestService();
        // DailyChestHandler needs the second check to be true and this one needs it to be false,
        // so in the same state the two can't both launch.
        chests->IsFeatureEnabled() && !chests->IsFeatureEnableAndIsUnlockLevel() ? launch() : dispose();
    }
};
DESCRIBE(DailyChestUnlockedHandler)

}  // namespace ombrik

/*
 * Holds the start conditions of tutorial lessons, with one class per kind of trigger: level and
 * phase, last result, remote configuration, feature unlock, blessing, popup and daily chest.
 * Initialize receives three callbacks and either decides at once or subscribes to an event that
 * decides later. _launch begins the lesson, _dispose gives it up, and _cancel answers an exit from
 * the game. Subscriptions sit in ScopedConnection members that Dispose clears; their lambdas
 * capture this, so they have to end no later than the handler. The daily chest handlers subscribe
 * to nothing and use the callbacks straight from their parameters.
 */
#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/GameStateManager.h"
#include "board/production/ProductionVariants.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/LiveOpsManager.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/BlessingData.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/TextCase.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

// Compares the number of levels that the player has reached with the number in content.
DESCRIBED_ENUM(LevelConditionType, Equal, GreaterOrEqual, StrictlyGreater)

namespace {

bool HoldsLevelCondition(LevelConditionType condition, int level) {
    // A player at level 2 passes Equal and GreaterOrEqual for a level of 2; at level 1 none of the
    // three holds.
    switch (condition) {
        case LevelConditionType::Equal:
            return PlayerLevel() == level;
        case LevelConditionType::GreaterOrEqual:
            return PlayerLevel() >= level;
        case LevelConditionType::StrictlyGreater:
            return PlayerLevel() > level;
    }
    // Reached for a value outside the enum, which counts as not fulfilled.
    return false;
}

}  // namespace

// Base of handlers that wait for a phase of the game. If the player leaves that phase, the lesson begins again the
// next time.
class APhaseHandler : public ATutorialHandler {
    DESCRIBED_CLASS(APhaseHandler, ATutorialHandler)

public:
    void Dispose() override {
        // Cuts both ways back into this handler: the wait for a phase and the exit notice. An
        // override has to call this version as well.
        _phase = {};
        _exit = {};
    }

protected:
    // Calls Decide when the game is in that phase: at once, or later.
    void DecideIn(GameState state) {
        // The event reports changes, so without this check a handler that starts during the phase
        // would wait for the next entry.
        if (GamePhase::Current() == state) return Decide();
        _phase = GameStateManager::Instance()->OnStateChanged.Add([this, state](GameState now) {
            if (now != state) return;
            // The wait is over before Decide runs, which gives one decision per DecideIn.
            _phase = {};
            Decide();
        });
    }

    void CancelOnExit() {
        // Decide doesn't drop this subscription, so it also covers an exit while the lesson runs.
        _exit = GetNotificationService()->Subscribe(NotificationMeta::GameExit,
                                                    [this](const NotificationEventData&) { _cancel(); });
    }

    // An override has to read the level again, as it may have changed since Initialize.
    virtual void Decide() = 0;

private:
    ScopedConnection _phase, _exit;
};
DESCRIBE(APhaseHandler)

// Begins in the first level, if the player has the variant that content names.
class FtueLevel1RedesignHandler : public APhaseHandler {
    DESCRIBED_CLASS(FtueLevel1RedesignHandler, APhaseHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        const auto redesign = GetRemoteConfiguration<ABTestingFTUELevel1Redesign>();
        // Both must hold: the redesign is on, and the player's variant equals _variant, where "a"
        // matches "A".
        const bool isPlayed = redesign->Enable && EqualIgnoringCase(redesign->Variant, _variant);
        // A lower level passes, since it may rise before Pregame. With _level 1, a player at 2 is
        // turned away here, while one at 0 is judged in Decide.
        if (!isPlayed || PlayerLevel() > _level) return _dispose();
        // Subscribes to the exit first, because DecideIn may reach _launch or _dispose before it
        // returns.
        CancelOnExit();
        DecideIn(GameState::Pregame);
    }

private:
    void Decide() override { PlayerLevel() == _level ? _launch() : _dispose(); }

    int _level = 0;
    std::string _variant;
};
DESCRIBE(FtueLevel1RedesignHandler, _level, _variant)

class PlayLevelTutorialHandler : public APhaseHandler {
    DESCRIBED_CLASS(PlayLevelTutorialHandler, APhaseHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        // With the flag set, this lesson gives way to the redesign whatever its variant.
        if (_disableForFtueLevel1Redesign && GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable)
            return _dispose();
        if (IsTooLate()) return _dispose();
        if (_listenToGameExit) CancelOnExit();
        DecideIn(_triggerGameState);
    }

private:
    // Whether the lesson can't begin during this stay in the lobby: for `Equal` the level may still come, the
    // other conditions have to hold now.
    bool IsTooLate() const {
        // For _level 4, a player at 3 can go on waiting under Equal, but under StrictlyGreater
        // even one at 4 is dropped now.
        if (_conditionType == LevelConditionType::Equal) return PlayerLevel() > _level;
        return !HoldsLevelCondition(_conditionType, _level);
    }

    // If the player is still below an Equal level when the phase comes, the lesson is given up
    // without waiting for another phase.
    void Decide() override { HoldsLevelCondition(_conditionType, _level) ? _launch() : _dispose(); }

    LevelConditionType _conditionType = LevelConditionType::Equal;
    GameState _triggerGameState = GameState::Pregame;
    int _level = 0;
    bool _listenToGameExit = true;
    bool _disableForFtueLevel1Redesign = false;
};
DESCRIBE(PlayLevelTutorialHandler, _conditionType, _triggerGameState, _level, _listenToGameExit,
         _disableForFtueLevel1Redesign)

// Begins after a run with the result that content names.
class PlayAfterFinishingMission : public ATutorialHandler {
    DESCRIBED_CLASS(PlayAfterFinishingMission, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        HasFinished() ? _launch() : _dispose();
    }

private:
    bool HasFinished() const {
        // Tests the level as it is now. After a victory that has raised it from 6 to 7, Equal
        // needs _level 7 to match.
        if (!HoldsLevelCondition(_conditionType, _level)) return false;
        const auto hasEnded = [](int level, bool isWon) {
            const auto& results = GetData<TutorialData>()->MissionResults;
            // The key holds the level's number, such as LastMissionResult_6. A missing entry gives
            // false for a win and for a loss alike. In the step from 6 to 7, the call for 7 may
            // find no entry, and the one for 6 finds the victory.
            const auto last = results.find(Format("LastMissionResult_{0}", level));
            return last != results.end() && last->second == isWon;
        };
        // After a victory the result is stored first, and then the level increases.
        return hasEnded(PlayerLevel(), _shouldWin) || (_shouldWin && hasEnded(PlayerLevel() - 1, true));
    }

    LevelConditionType _conditionType = LevelConditionType::Equal;
    int _level = 0;
    // If false, just the current level's result is looked up, not the one before.
    bool _shouldWin = true;
};
DESCRIBE(PlayAfterFinishingMission, _conditionType, _level, _shouldWin)

// Begins where gears far from a spinner produce less.
class PowerLossHandler : public ATutorialHandler {
    DESCRIBED_CLASS(PowerLossHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        const bool isOff =
            _disableForSkeletonFTUX && GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled;
        const bool isKnown = GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula;
        // Needs the formula in use, and either the flag off or that first-time experience
        // disabled.
        isKnown && !isOff ? _launch() : _dispose();
    }

private:
    bool _disableForSkeletonFTUX = true;
};
DESCRIBE(PowerLossHandler, _disableForSkeletonFTUX)

// Begins when that lock is unlocked. If it is unlocked already, the level doesn't matter.
class PlayAfterFeatureUnlock : public ATutorialHandler {
    DESCRIBED_CLASS(PlayAfterFeatureUnlock, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        ATutorialHandler::Initialize(launch, cancel, dispose);
        const auto features = GetFeatureUnlockerService();
        // The event tells of new unlocks, so one from the past has to be handled here.
        if (features->IsUnlocked(_featureLockId)) return _launch();
        _unlock = features->onFeatureUnlock.Add([this](const std::string& lockId) {
            if (lockId != _featureLockId) return;
            // If the level doesn't fit, the handler neither launches nor disposes, and the
            // subscription stays.
            if (!_levelMinimumRequired || HoldsLevelCondition(_conditionType, _level)) _launch();
        });
    }

    void Dispose() override { _unlock = {}; }

private:
    std::string _featureLockId;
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
        // Kept after a launch, which lets the lesson begin again in a later shop. It reacts to
        // entering the shop, not to being there.
        _phase = GameStateManager::Instance()->OnStateChanged.Add([this](GameState state) {
            if (state != GameState::Store ||
                !GetBlessingsService()->GetBlessingData(_blessingType).IsActive())
                return;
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
            // Other feature popups fail the cast and are ignored. The connection stays, so opening
            // a chain again launches again.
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
            // In contrast to ChainedOfferHandler, this one launches once per Initialize.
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
        // The level check alone isn't enough: if the lock is open already, the lesson is given up.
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
        // Launches if the feature is on but the combined check fails, a case in which
        // DailyChestHandler disposes.
        chests->IsFeatureEnabled() && !chests->IsFeatureEnableAndIsUnlockLevel() ? launch() : dispose();
    }
};
DESCRIBE(DailyChestUnlockedHandler)

}  // namespace ombrik

/*
 * Decides when lessons tied to the player's level, a phase of the game, a run's result or a remote
 * configuration begin. Initialize first hands the callbacks to the base class, and calls _dispose
 * if the lesson can't come. Phase handlers go on to DecideIn, which calls the virtual Decide once
 * the game is in the wanted phase; the others settle it within Initialize. The level is read anew
 * at each check, so it can differ between Initialize and Decide.
 */
#include "tutorial/handlers/LevelHandlers.h"

#include "battlefield/stage/GameStateManager.h"
#include "board/production/ProductionVariants.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/TextCase.h"

namespace ombrik {

DESCRIBE(APhaseHandler)
DESCRIBE(FtueLevel1RedesignHandler, _level, _variant)
DESCRIBE(PlayLevelTutorialHandler, _conditionType, _triggerGameState, _level, _listenToGameExit,
         _disableForFtueLevel1Redesign)
DESCRIBE(PlayAfterFinishingMission, _conditionType, _level, _shouldWin)
DESCRIBE(PowerLossHandler, _disableForSkeletonFTUX)

bool HoldsLevelCondition(LevelConditionType condition, int level) {
    // For level 5, a player at 5 fulfils Equal and GreaterOrEqual, a player at 6 GreaterOrEqual
    // and StrictlyGreater.
    switch (condition) {
        case LevelConditionType::Equal:
            return PlayerLevel() == level;
        case LevelConditionType::GreaterOrEqual:
            return PlayerLevel() >= level;
        case LevelConditionType::StrictlyGreater:
            return PlayerLevel() > level;
    }
    return false;
}

// Phases

void APhaseHandler::DecideIn(GameState state) {
    if (GamePhase::Current() == state) return Decide();
    _phase = GameStateManager::Instance()->OnStateChanged.Add([this, state](GameState now) {
        if (now != state) return;
        // Ended before Decide, so that coming back to the phase doesn't decide a second time.
        _phase = {};
        Decide();
    });
}

void APhaseHandler::CancelOnExit() {
    // Still in force after Decide, so an exit during the lesson cancels it too, until Dispose.
    _exit = GetNotificationService()->Subscribe(NotificationMeta::GameExit,
                                                [this](const NotificationEventData&) { _cancel(); });
}

void APhaseHandler::Dispose() {
    _phase = {};
    _exit = {};
}

void FtueLevel1RedesignHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    const auto redesign = GetRemoteConfiguration<ABTestingFTUELevel1Redesign>();
    const bool isPlayed = redesign->Enable && EqualIgnoringCase(redesign->Variant, _variant);
    if (!isPlayed || PlayerLevel() > _level) return _dispose();
    // This comes before DecideIn, which may launch or dispose at once. Afterwards, it would
    // subscribe for a handler that has already decided.
    CancelOnExit();
    DecideIn(GameState::Pregame);
}

void FtueLevel1RedesignHandler::Decide() { PlayerLevel() == _level ? _launch() : _dispose(); }

void PlayLevelTutorialHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    // This applies to each variant of the redesign, as just Enable is read.
    if (_disableForFtueLevel1Redesign && GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable)
        return _dispose();
    if (IsTooLate()) return _dispose();
    if (_listenToGameExit) CancelOnExit();
    DecideIn(_triggerGameState);
}

// Whether the lesson can't begin during this stay in the lobby: for `Equal` the level may still come, the
// other conditions have to hold now.
bool PlayLevelTutorialHandler::IsTooLate() const {
    // With _level 3, a player at 2 can wait if the condition is Equal, but is turned away for
    // GreaterOrEqual.
    if (_conditionType == LevelConditionType::Equal) return PlayerLevel() > _level;
    return !HoldsLevelCondition(_conditionType, _level);
}

void PlayLevelTutorialHandler::Decide() {
    HoldsLevelCondition(_conditionType, _level) ? _launch() : _dispose();
}

// Handlers that decide at once

void PlayAfterFinishingMission::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    HasFinished() ? _launch() : _dispose();
}

bool PlayAfterFinishingMission::HasFinished() const {
    if (!HoldsLevelCondition(_conditionType, _level)) return false;
    // A level without a stored result counts as neither won nor lost. After a win in level 4 the
    // player is at 5: the lookup for 5 may find nothing, but the one for 4 finds the win.
    const auto hasEnded = [](int level, bool isWon) {
        const auto& results = GetData<TutorialData>()->MissionResults;
        const auto last = results.find(Format("LastMissionResult_{0}", level));
        return last != results.end() && last->second == isWon;
    };
    // After a victory the result is stored first, and then the level increases.
    return hasEnded(PlayerLevel(), _shouldWin) || (_shouldWin && hasEnded(PlayerLevel() - 1, true));
}

void PowerLossHandler::Initialize(Callback launch, Callback cancel, Callback dispose) {
    ATutorialHandler::Initialize(launch, cancel, dispose);
    const bool isOff =
        _disableForSkeletonFTUX && GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled;
    const bool isKnown = GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula;
    isKnown && !isOff ? _launch() : _dispose();
}

}  // namespace ombrik

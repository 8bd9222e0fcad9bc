#pragma once

#include <string>

#include "common/GameState.h"
#include "platform/core/Event.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

// Compares the number of levels that the player has reached with the number in content.
DESCRIBED_ENUM(LevelConditionType, Equal, GreaterOrEqual, StrictlyGreater)
// False for an unknown condition.
bool HoldsLevelCondition(LevelConditionType condition, int level);

// Base of handlers that wait for a phase of the game. If the
// player leaves that phase, the lesson begins again the next time.
class APhaseHandler : public ATutorialHandler {
    DESCRIBED_CLASS(APhaseHandler, ATutorialHandler)

public:
    void Dispose() override;

protected:
    // Calls Decide when the game is in that phase: at once, or later.
    void DecideIn(GameState state);
    void CancelOnExit();
    virtual void Decide() = 0;

private:
    ScopedConnection _phase, _exit;
};

// Begins in the first level, if the player has the variant that content names.
class FtueLevel1RedesignHandler : public APhaseHandler {
    DESCRIBED_CLASS(FtueLevel1RedesignHandler, APhaseHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;

private:
    void Decide() override;

    int _level = 0;
    std::string _variant;
};

class PlayLevelTutorialHandler : public APhaseHandler {
    DESCRIBED_CLASS(PlayLevelTutorialHandler, APhaseHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;

private:
    bool IsTooLate() const;
    void Decide() override;

    LevelConditionType _conditionType = LevelConditionType::Equal;
    GameState _triggerGameState = GameState::Pregame;
    int _level = 0;
    bool _listenToGameExit = true;
    bool _disableForFtueLevel1Redesign = false;
};

// Begins after a run with the result that content names.
class PlayAfterFinishingMission : public ATutorialHandler {
    DESCRIBED_CLASS(PlayAfterFinishingMission, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;

private:
    bool HasFinished() const;

    LevelConditionType _conditionType = LevelConditionType::Equal;
    int _level = 0;
    bool _shouldWin = true;
};

// Begins where gears far from a spinner produce less.
class PowerLossHandler : public ATutorialHandler {
    DESCRIBED_CLASS(PowerLossHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;

private:
    bool _disableForSkeletonFTUX = true;
};

}  // namespace ombrik

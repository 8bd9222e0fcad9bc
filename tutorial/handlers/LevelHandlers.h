#pragma once

#include <string>

#include "common/GameState.h"
#include "platform/core/Event.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

// How the levels that the player has reached compare with the one that content names.
DESCRIBED_ENUM(LevelConditionType, Equal, GreaterOrEqual, StrictlyGreater)
// False for a condition without a name.
bool HoldsLevelCondition(LevelConditionType condition, int level);

// Base of those that wait for a phase of the game. Whoever leaves it begins the lesson anew the next time.
class APhaseHandler : public ATutorialHandler {
    DESCRIBED_CLASS(APhaseHandler, ATutorialHandler)

public:
    void Dispose() override;

protected:
    // Calls Decide in that phase: at once, or when it comes.
    void DecideIn(GameState state);
    void CancelOnExit();
    virtual void Decide() = 0;

private:
    ScopedConnection _phase, _exit;
};

// For the first level in the tested form that content names.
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

// After a run that ended as content says.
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

// Where gears far from a spinner do less.
class PowerLossHandler : public ATutorialHandler {
    DESCRIBED_CLASS(PowerLossHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;

private:
    bool _disableForSkeletonFTUX = true;
};

}  // namespace ombrik

#pragma once

#include <string>

#include "common/names/BlessingType.h"
#include "tutorial/handlers/LevelHandlers.h"

namespace ombrik {

// Once that lock is open, whatever the level when it is open already.
class PlayAfterFeatureUnlock : public ATutorialHandler {
    DESCRIBED_CLASS(PlayAfterFeatureUnlock, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
    void Dispose() override { _unlock = {}; }

private:
    void OnFeatureUnlocked(const std::string& lockId) const;

    std::string _featureLockId;
    bool _levelMinimumRequired = false;
    int _level = 0;
    LevelConditionType _conditionType = LevelConditionType::Equal;
    ScopedConnection _unlock;
};

// In each shop of a run in which that blessing is at work.
class FirstTimeBlessingHandler : public ATutorialHandler {
    DESCRIBED_CLASS(FirstTimeBlessingHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
    void Dispose() override { _phase = {}; }

private:
    void OnStateChanged(GameState state) const;

    BlessingType _blessingType{};
    int _specificLevel = -1;  // below 0: any
    ScopedConnection _phase;
};

// When the player opens a chain of offers.
class ChainedOfferHandler : public ATutorialHandler {
    DESCRIBED_CLASS(ChainedOfferHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
    void Dispose() override { _popup = {}; }

private:
    ScopedConnection _popup;
};

// When the player opens the season's pass.
class MainBattlePassInfoHandler : public ATutorialHandler {
    DESCRIBED_CLASS(MainBattlePassInfoHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
    void Dispose() override { _popup = {}; }

private:
    ScopedConnection _popup;
};

// At the level whose victory brings the first chest of the day.
class DailyChestHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(DailyChestHandler, Described)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

// Once there are chests of the day.
class DailyChestUnlockedHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(DailyChestUnlockedHandler, Described)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

}  // namespace ombrik

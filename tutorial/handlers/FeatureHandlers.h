#pragma once

#include <string>

#include "common/names/BlessingType.h"
#include "tutorial/handlers/LevelHandlers.h"

namespace ombrik {

// Begins when that lock is unlocked. If it is unlocked already, the level doesn't matter.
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

// Begins in each shop of a run while that blessing is active.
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

// Begins when the player opens a chain of offers.
class ChainedOfferHandler : public ATutorialHandler {
    DESCRIBED_CLASS(ChainedOfferHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
    void Dispose() override { _popup = {}; }

private:
    ScopedConnection _popup;
};

// Begins when the player opens the season's pass.
class MainBattlePassInfoHandler : public ATutorialHandler {
    DESCRIBED_CLASS(MainBattlePassInfoHandler, ATutorialHandler)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
    void Dispose() override { _popup = {}; }

private:
    ScopedConnection _popup;
};

// Begins at the level that gives the first daily chest.
class DailyChestHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(DailyChestHandler, Described)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

// Begins when daily chests are unlocked.
class DailyChestUnlockedHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(DailyChestUnlockedHandler, Described)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override;
};

}  // namespace ombrik

#pragma once

#include <string>
#include <tuple>

#include "platform/content/Asset.h"
#include "platform/core/Event.h"

namespace ombrik {

struct UnlockableUpgradableData;

// A definition that can be unlocked, levelled and evolved. Its progress is saved under its ID.
class ScriptableUnlockableUpgradable : public Asset {
    DESCRIBED_CLASS(ScriptableUnlockableUpgradable, Asset)

public:
    bool IsUnlocked() const;
    int GetNumberOfUpgrades() const;
    int GetStartingLevel() const;
    void SetStartingLevel(int level);
    void Unlock();
    bool HasEvolved() const;
    bool IsMaxLevel() const;
    // False if there is no further step; then nothing changes.
    bool TryIncrementLevelFree();
    virtual bool TryEvolveFree();
    std::tuple<int, int, int> GetEvolutionProgress() const { return {GetNumberOfUpgrades(), EvolveLevel, 0}; }
    int GetNumStars() const { return 0; }

    std::string ID;
    bool UnlockedByDefault = false;
    int EvolveLevel = 5;
    int StartingLevel = 0;  // as authored; code asks for the saved one
    static constexpr int StarValues[] = {10, 20};

    Event<Ref<ScriptableUnlockableUpgradable>> OnLevelChanged;
    Event<Ref<ScriptableUnlockableUpgradable>> OnEvolved;
    Event<Ref<ScriptableUnlockableUpgradable>> OnUnlocked;

private:
    UnlockableUpgradableData& Saved() const;
    void Save() const;
};

}  // namespace ombrik

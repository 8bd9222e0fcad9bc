/*
 * Keeps the progress of an item in a saved record found by its ID, and changes it through
 * unlocking, levelling and evolving. Each change is written to the record, saved, and only then
 * announced, so listeners find the new state already stored. The record holds upgrades on top of a
 * starting level, not the total.
 */
#include "items/definitions/ScriptableUnlockableUpgradable.h"

#include "items/balancing/StaticTroopDataProvider.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableUnlockableUpgradable, ID, UnlockedByDefault, EvolveLevel, StartingLevel)

UnlockableUpgradableData& ScriptableUnlockableUpgradable::Saved() const {
    // Even a plain query can create the record, if the ID has none yet.
    return GetData<UnlockableUpgradables>()->GetOrCreateUnlockableUpgradableData(ID);
}

void ScriptableUnlockableUpgradable::Save() const { GetData<UnlockableUpgradables>()->Save(); }

bool ScriptableUnlockableUpgradable::IsUnlocked() const { return UnlockedByDefault || Saved().IsUnlocked; }
int ScriptableUnlockableUpgradable::GetNumberOfUpgrades() const { return Saved().Level; }
int ScriptableUnlockableUpgradable::GetStartingLevel() const { return Saved().StartingLevel; }
bool ScriptableUnlockableUpgradable::HasEvolved() const { return Saved().Evolved; }

void ScriptableUnlockableUpgradable::SetStartingLevel(int level) {
    Saved().StartingLevel = level;
    Save();
}

void ScriptableUnlockableUpgradable::Unlock() {
    Saved().IsUnlocked = true;
    Save();
    OnUnlocked.Raise(this);
}

bool ScriptableUnlockableUpgradable::IsMaxLevel() const {
    const UnlockableUpgradableData& saved = Saved();
    // Either limit is enough. With a LevelCount of 20, a start at 18 and an EvolveLevel of 5, two
    // upgrades reach the maximum.
    return saved.Level + saved.StartingLevel >= StaticTroopDataProvider::LevelCount ||
           saved.Level >= EvolveLevel;
}

bool ScriptableUnlockableUpgradable::TryIncrementLevelFree() {
    if (IsMaxLevel()) return false;
    Saved().IncrementLevel();
    Save();
    OnLevelChanged.Raise(this);
    return true;
}

bool ScriptableUnlockableUpgradable::TryEvolveFree() {
    // Evolving happens once, and only from the maximum level.
    if (HasEvolved() || !IsMaxLevel()) return false;
    Saved().Evolved = true;
    Save();
    OnEvolved.Raise(this);
    return true;
}

}  // namespace ombrik

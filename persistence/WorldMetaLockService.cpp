/*
 * Keeps unlock entries in the player's MetaSave, found by their key. Unlocking marks the entry,
 * saves the record and only then raises the event, so that listeners already see the new state.
 */
#include "persistence/WorldMetaLockService.h"

#include <algorithm>

#include "persistence/PlayerLevel.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(WorldMetaLockService, _nakamaManager)

std::optional<UnlockDetail> WorldMetaLockService::TryGetUnlockDetail(const std::string& key) const {
    const auto save = _nakamaManager->GetData<MetaSave>();
    if (!save) return std::nullopt;
    const auto found = std::ranges::find(save->UnlockDetails, key, &UnlockDetail::Key);
    return found == save->UnlockDetails.end() ? std::nullopt : std::optional(*found);
}

bool WorldMetaLockService::IsUnlocked(const std::string& key) const {
    const auto detail = TryGetUnlockDetail(key);
    return detail && detail->IsUnlocked;
}

void WorldMetaLockService::Unlock(const std::string& key) {
    if (IsUnlocked(key)) return;
    const auto save = _nakamaManager->GetData<MetaSave>();
    auto found = std::ranges::find(save->UnlockDetails, key, &UnlockDetail::Key);
    if (found == save->UnlockDetails.end()) {
        // A new entry notes the level at this moment. The insertion invalidates the old iterator,
        // so the returned one replaces it.
        found = save->UnlockDetails.insert(found, {.Key = key, .UnlockLevel = PlayerLevel()});
    }
    found->IsUnlocked = true;
    save->Save();
    // Passes a copy: a listener may unlock another key, which can move the entries.
    OnItemUnlocked.Raise(UnlockDetail(*found));
}

}  // namespace ombrik

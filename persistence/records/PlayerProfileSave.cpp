/*
 * Keeps an unlocked and an unseen list of ids for each kind of profile item. ListsOf turns a type
 * into its pair of lists, through which the methods that take a type work. A change is made in
 * memory first, then saved, then announced by an event.
 */
#include "persistence/records/PlayerProfileSave.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PlayerProfileSave, unlockedAvatarIds, unlockedFrameIds, unlockedBadgeIds, unseenAvatarIds,
         unseenFrameIds, unseenBadgeIds, hasCompletedInitialSync)

namespace {

// A null list contains nothing, so questions about an unknown type are answered with false.
bool Contains(const std::vector<std::string>* list, const std::string& id) {
    return list && std::ranges::find(*list, id) != list->end();
}

void AddOnce(std::vector<std::string>& list, const std::string& id) {
    if (!Contains(&list, id)) list.push_back(id);
}

}  // namespace

PlayerProfileSave::Lists PlayerProfileSave::ListsOf(PlayerProfileItemType type) const {
    // The cast lets const questions and changing methods share one mapping. The const callers just
    // read through the pointers.
    auto& self = const_cast<PlayerProfileSave&>(*this);
    switch (type) {
        case PlayerProfileItemType::Avatar:
            return {&self.unlockedAvatarIds, &self.unseenAvatarIds};
        case PlayerProfileItemType::Frame:
            return {&self.unlockedFrameIds, &self.unseenFrameIds};
        case PlayerProfileItemType::Badge:
            return {&self.unlockedBadgeIds, &self.unseenBadgeIds};
    }
    // Reached by a value outside the enum, such as one cast from a number; both pointers are then
    // null.
    return {};
}

void PlayerProfileSave::UnlockItem(const std::string& id, PlayerProfileItemType type) {
    const auto [unlocked, unseen] = ListsOf(type);
    if (!unlocked) {
        Log::Error("Unknown item type " + std::to_string(static_cast<int>(type)));
        return;
    }
    // Unlocking an owned item again adds no duplicate, but makes it unseen again if it had been
    // looked at.
    AddOnce(*unlocked, id);
    AddOnce(*unseen, id);
    Save();
    OnItemUnlocked.Raise();
}

bool PlayerProfileSave::IsItemUnlocked(const std::string& id, PlayerProfileItemType type) const {
    return Contains(ListsOf(type).Unlocked, id);
}

bool PlayerProfileSave::IsItemUnseen(const std::string& id, PlayerProfileItemType type) const {
    return Contains(ListsOf(type).Unseen, id);
}

bool PlayerProfileSave::HasUnseenItems() const {
    return !unseenAvatarIds.empty() || !unseenFrameIds.empty() || !unseenBadgeIds.empty();
}

void PlayerProfileSave::MarkAsSeen(const std::string& id, PlayerProfileItemType type) {
    List* unseen = ListsOf(type).Unseen;
    // The erase returns how many ids it removed; with 0 there is neither a save nor an event.
    if (!unseen || !std::erase(*unseen, id)) return;
    Save();
    OnItemSeen.Raise();
}

void PlayerProfileSave::MarkAllAsSeen() {
    if (!HasUnseenItems()) return;
    for (List* list : {&unseenAvatarIds, &unseenFrameIds, &unseenBadgeIds}) list->clear();
    Save();
    OnItemSeen.Raise();
}

void PlayerProfileSave::MarkInitialSyncComplete() {
    hasCompletedInitialSync = true;
    Save();
}

}  // namespace ombrik

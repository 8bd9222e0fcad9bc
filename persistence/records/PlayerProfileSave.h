/*
 * Declares the save of the player's profile items, with events for listeners that show them. The
 * lists are public, and the Notify methods raise an event without changing or saving anything.
 */
#pragma once

#include <string>
#include <vector>

#include "persistence/ServerBaseData.h"
#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(PlayerProfileItemType, Avatar, Frame, Badge)

// The avatars, frames and badges that the player owns, and those that he hasn't looked at.
class PlayerProfileSave : public ServerBaseData {
    DESCRIBED_CLASS(PlayerProfileSave, ServerBaseData)

public:
    void UnlockItem(const std::string& id, PlayerProfileItemType type);
    bool IsItemUnlocked(const std::string& id, PlayerProfileItemType type) const;
    bool IsItemUnseen(const std::string& id, PlayerProfileItemType type) const;
    bool HasUnseenItems() const;
    void MarkAsSeen(const std::string& id, PlayerProfileItemType type);
    void MarkAllAsSeen();
    void MarkInitialSyncComplete();
    void NotifyItemUnlocked() { OnItemUnlocked.Raise(); }
    void NotifyItemSeen() { OnItemSeen.Raise(); }

    // UnlockItem raises this after saving, so listeners already find the id in both lists.
    Event<> OnItemUnlocked;
    Event<> OnItemSeen;

    // An unlocked id stays here when it is seen; MarkAsSeen and MarkAllAsSeen take it from the
    // unseen lists alone.
    std::vector<std::string> unlockedAvatarIds;
    std::vector<std::string> unlockedFrameIds;
    std::vector<std::string> unlockedBadgeIds;
    std::vector<std::string> unseenAvatarIds;
    std::vector<std::string> unseenFrameIds;
    std::vector<std::string> unseenBadgeIds;
    bool hasCompletedInitialSync = false;

private:
    using List = std::vector<std::string>;
    // Both pointers are set or both are null, so testing one is enough. They point into the save
    // itself and must not outlive it.
    struct Lists {
        List* Unlocked = nullptr;
        List* Unseen = nullptr;
    };
    Lists ListsOf(PlayerProfileItemType type) const;  // empty for an unknown type
};

}  // namespace ombrik

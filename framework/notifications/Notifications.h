#pragma once

#include "framework/notifications/NotificationEvent.h"

namespace ombrik {

// The events of the bus. Behind or above each stands what its payload carries.

// What happens in a battle.
struct NotificationGameplay {
    static inline const NotificationEvent WaveStarted{"GameStarted"};  // "wave"
    static inline const NotificationEvent GameEnded{"GameEnded"};
    static inline const NotificationEvent GameWon{"GameWon"};    // "isBossLevel" (bool)
    static inline const NotificationEvent GameLost{"GameLost"};  // "isBossLevel" (bool)
    static inline const NotificationEvent GameQuit{"GameQuit"};
    static inline const NotificationEvent TookDamage{"TookDamage"};  // "amount" (int)
    // "isBossLevel" (bool), "isMiniBoss" (bool), "type" (troop category)
    static inline const NotificationEvent EntityKilled{"EntityKilled"};
    static inline const NotificationEvent EntitySpawned{"EntitySpawned"};  // "type" (int)
    // "amount" (int), "type" (currency id, or item name for run coins)
    static inline const NotificationEvent CollectableEarned{"CollectableEarned"};
    // "amount" (int), "type" (int)
    static inline const NotificationEvent CollectableSpent{"CollectableSpent"};
    static inline const NotificationEvent GearMerged{"GearMerged"};
    static inline const NotificationEvent GearPlaced{"GearPlaced"};
    static inline const NotificationEvent GearUnlocked{"GearUnlocked"};
    static inline const NotificationEvent ShopReRolled{"ShopReRolled"};
    static inline const NotificationEvent StarEarned{"StarEarned"};
    static inline const NotificationEvent WaveFinished{"WaveFinished"};  // "status" (CompletionStatus)
    static inline const NotificationEvent ShopClosed{"ShopClosed"};
    static inline const NotificationEvent ShopOpened{"ShopOpened"};
    static inline const NotificationEvent TransitionStarted{"TransitionStarted"};
    static inline const NotificationEvent Revive{"Revive"};
    // "allSpawnersLow" (bool)
    static inline const NotificationEvent LowProductionStateChanged{"LowProductionStateChanged"};
};

// What happens around the battles.
struct NotificationMeta {
    static inline const NotificationEvent AppLaunched{"AppLaunched"};
    static inline const NotificationEvent AppPaused{"AppPaused"};
    static inline const NotificationEvent AppFocused{"AppFocused"};
    static inline const NotificationEvent AppClosed{"AppClosed"};
    static inline const NotificationEvent GameStarted{"GameStarted"};
    static inline const NotificationEvent GameExit{"GameExit"};
    static inline const NotificationEvent RVWatched{"RVWatched"};
    static inline const NotificationEvent BoughtSkillTreeUpgrade{"BoughtSkillTreeUpgrade"};
    static inline const NotificationEvent FreebieClaimed{"FreebieClaimed"};
    // "amount" (int), "id" (text), "rewards" (list of reward data)
    static inline const NotificationEvent GearSummoned{"GearSummoned"};
    static inline const NotificationEvent NewGearUnlocked{"GearUnlocked"};  // "gearId" (int)
    static inline const NotificationEvent ActivateBlessing{"ActivateBlessing"};
    static inline const NotificationEvent DeactivateBlessing{"DeactivateBlessing"};
    static inline const NotificationEvent MissionCompleted{"MissionCompleted"};
    static inline const NotificationEvent GearLevelUp{"GearLevelUp"};  // "type" (int)
    static inline const NotificationEvent GearRankUp{"GearRankUp"};
    static inline const NotificationEvent GearSacrifice{"GearSacrifice"};  // "gearsFed" (list of gears)
    static inline const NotificationEvent ChestOpen{"ChestOpen"};          // "chestType" (int)
};

}  // namespace ombrik

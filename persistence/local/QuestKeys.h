#pragma once

#include <string_view>

// How the LocalValues of quests are called. They belong to the account, all other values to the device, so
// LocalValues::ChangeAccount exchanges `All` of them.
namespace ombrik::questKeys {

// Behind the id of a quest or a track.
inline constexpr const char *ProgressKey = "_CURRENT_PROGRESS", *ClaimedKey = "_IS_CLAIMED",
                            *NotifiedKey = "_HAS_BEEN_NOTIFIED", *IndexKey = "_POOL_INDEX",
                            *XPKey = "_CURRENT_XP", *StartDateKey = "_START_DATE",
                            *ActiveListKey = "_ACTIVE_LIST", *MilestonesKey = "_CLAIMED_MILESTONES";
// Whole names.
inline constexpr const char *QuestsLastTimeOpenedKey = "Quests_lastTime_launched",
                            *QuestsSystemUnlockedKey = "QUESTS_SYSTEM_UNLOCKED";
inline constexpr std::string_view All[] = {ProgressKey,
                                           ClaimedKey,
                                           NotifiedKey,
                                           IndexKey,
                                           XPKey,
                                           StartDateKey,
                                           ActiveListKey,
                                           MilestonesKey,
                                           QuestsLastTimeOpenedKey,
                                           QuestsSystemUnlockedKey};

}  // namespace ombrik::questKeys

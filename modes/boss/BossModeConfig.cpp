#include "modes/boss/BossModeConfig.h"

#include <algorithm>

#include "items/ItemService.h"
#include "items/RaritySO.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"

namespace ombrik {

DESCRIBE(BossRewardData, (Item, "item"), (Amount, "amount"), (WinOnly, "win_only"), (Rarity, "rarity"))
DESCRIBE(BossLevel, (Level, "level"), (NumberOfFights, "number_fights"), TicketCost, TicketRestore)
DESCRIBE(BossInfo, (Name, "name"), (LockedDuration, "lockedDuration"),
         (NbLevelsPerHardcoreMode, "nbLevelsPerMode"), (Levels, "levels"), (Rewards, "rewards"),
         NextChapterUnlockLevel)
DESCRIBE(BossesConfig, BossInfo, MaxTicketCapping, InitialAmountOfTickets, FreeTicketIntervalHours,
         FreeTicketIntervalMinutes, FreeTicketIntervalSeconds, MaxHardModeLevel)

std::vector<BossRewardData> BossInfo::GetRewards(bool isWin, int levelIndex) const {
    if (levelIndex < 0 || levelIndex >= std::ssize(Rewards)) return {};
    std::vector<BossRewardData> rewards;
    std::ranges::copy_if(Rewards[levelIndex], std::back_inserter(rewards),
                         [&](const auto& reward) { return isWin || !reward.WinOnly; });
    const auto orderOf = [](const BossRewardData& reward) {
        const auto rarity = GetItemService()->Get(reward.Item)->Rarity;
        return rarity ? rarity->Order : 0;
    };
    std::ranges::stable_sort(rewards, std::greater(), orderOf);
    return rewards;
}

const BossInfo* BossesConfig::TryGetBoss(const std::string& name) const {
    const auto found = std::ranges::find_if(
        BossInfo, [&](const auto& boss) { return !name.empty() && EqualIgnoringCase(boss.Name, name); });
    return found == BossInfo.end() ? nullptr : &*found;
}

}  // namespace ombrik

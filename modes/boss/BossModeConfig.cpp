/*
 * Turns the bosses' configuration into checked values and into rewards ready to be given. Each
 * OnRead throws when its part can't be used, so code that runs later can count on known items,
 * existing levels and factors above 0. GetRewards picks, converts, merges and sorts the rewards of
 * a level, with BossRewardData's conversion doing the work for a single entry.
 */
#include "modes/boss/BossModeConfig.h"

#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "items/ItemSO.h"
#include "items/ItemService.h"
#include "items/rewards/UsefulReward.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/TextCase.h"

namespace ombrik {

DESCRIBE(BossRewardData, (Item, "item"), (Amount, "amount"), (WinOnly, "win_only"), (Rarity, "rarity"))
DESCRIBE(BossLevel, (Level, "level"), (NumberOfFights, "number_fights"), (BossHealth, "boss_health"),
         (MiniBossHealth, "mini_boss_health"), (EnemyPower, "enemy_power"), (FightPower, "fight_power"),
         (Rewards, "rewards"), TicketCost, TicketRestore)
DESCRIBE(BossInfo, (Name, "name"), (LockedDuration, "lockedDuration"),
         (NbLevelsPerHardcoreMode, "nbLevelsPerMode"), (Levels, "levels"), (Rewards, "rewards"),
         NextChapterUnlockLevel)
DESCRIBE(BossesConfig, BossInfo, MaxTicketCapping, InitialAmountOfTickets, FreeTicketIntervalHours,
         FreeTicketIntervalMinutes, FreeTicketIntervalSeconds, MaxHardModeLevel)

BossRewardData::operator IReward() const {
    // ToUseful may put another item in place, so what follows looks at reward.Item and not at
    // Item. A dummy takes the rarity written in the data, a real item its own.
    IReward reward = ToUseful({Item, Amount});
    reward.Options = ItemNamesHelper::IsDummy(reward.Item) ? RewardOptions::Rarity(Rarity)
                                                           : RewardOptions::Rarity(GetItemSo(reward)->Rarity);
    return reward;
}

void BossRewardData::OnRead() const {
    const auto& items = Assets::Load<ItemServiceSO>("items/Catalogue")->Items;
    if (std::ranges::none_of(items, [&](const auto& item) { return item->Id == Item; }))
        throw FormatError("there is no item " + NameOf(Item));
}

void BossLevel::OnRead() const {
    std::vector<float> factors = {BossHealth, MiniBossHealth, EnemyPower};
    factors.insert(factors.end(), FightPower.begin(), FightPower.end());
    // An empty FightPower is refused as well, since BossFightModeModule takes an entry from it for
    // each fight.
    if (FightPower.empty() || !std::ranges::all_of(factors, [](float factor) { return factor > 0; }))
        throw FormatError("boss_health, mini_boss_health, enemy_power and fight_power have to be above 0");
}

void BossInfo::OnRead() const {
    if (Levels.empty() || NbLevelsPerHardcoreMode < 1) throw FormatError(Name + " has no levels");
}

std::vector<IReward> BossInfo::GetRewards(bool isWin, int levelIndex) const {
    // A level without an entry gives no rewards and isn't an error: with 3 entries, index 3
    // returns an empty list.
    if (levelIndex < 0 || levelIndex >= std::ssize(Rewards)) return {};
    std::vector<IReward> rewards;
    for (const auto& data : Rewards[levelIndex]) {
        if (!isWin && data.WinOnly) continue;
        const IReward reward = data;
        // Gems in place of green coins join the others.
        const auto same = std::ranges::find(rewards, reward.Item, &IReward::Item);
        // Gems of 20 and 30 become one reward of 50; other items that occur twice stay apart.
        if (reward.Item == ItemNames::Diamonds && same != rewards.end())
            same->Amount += reward.Amount;
        else
            rewards.push_back(reward);
    }
    // Highest rarity first; items without one count as 0, and equals keep the order of the data.
    std::ranges::stable_sort(rewards, std::greater(), [](const IReward& reward) {
        const auto rarity = GetItemSo(reward)->Rarity;
        return rarity ? rarity->Order : 0;
    });
    return rewards;
}

// An empty name matches nothing. The pointer leads into BossInfo, so it's valid only as long as
// that list lives unchanged.
const BossInfo* BossesConfig::TryGetBoss(const std::string& name) const {
    const auto found = std::ranges::find_if(
        BossInfo, [&](const auto& boss) { return !name.empty() && EqualIgnoringCase(boss.Name, name); });
    return found == BossInfo.end() ? nullptr : &*found;
}

}  // namespace ombrik

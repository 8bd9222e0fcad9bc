#pragma once

#include <memory>
#include <vector>

#include "items/config/Economy.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/UpgradeInfos.h"
#include "items/prices/CurrencyPrice.h"
#include "items/rewards/Rewards.h"

namespace ombrik {

class CurrencyTransaction;
class GearService;
class MultiCurrencyTransaction;

// How gears grow: levels, ranks and power, the prices, and the experience that other gears give as food.
// Levelling up and ranking up take no price: pay before.
class GearUpgradeSystem {
public:
    GearUpgradeSystem(GearService& service, DeckbuildingInfos infos,
                      std::vector<DummiesExpValue> dummiesExpValues);

    // The level counted through all ranks.
    int GetELevel(const GearSerializer& record, const Ref<RaritySO>& rarity) const;
    int GetMaxLevel(const GearSerializer& record, const Ref<RaritySO>& rarity) const;  // of its present rank
    int GetMaxLevel(const Gear& gear) const { return GetMaxLevel(*gear.Data, gear.Rarity()); }
    int GetMaxRank(const Ref<RaritySO>& rarity) const;
    int GetMaxRank(const Gear& gear) const { return GetMaxRank(gear.Rarity()); }
    bool IsMaxRank(const Gear& gear) const { return gear.Rank() >= GetMaxRank(gear); }
    bool CanRankUp(const Gear& gear) const { return !IsMaxRank(gear); }
    bool HasRankUpConditions(const Gear& gear) const {
        return gear.Level() >= GetMaxLevel(gear) && CanRankUp(gear);
    }
    bool CanLevelUp(const Gear& gear) const { return gear.Level() < GetMaxLevel(gear); }
    bool IsMaxLevel(const Gear& gear) const { return gear.Level() == GetMaxLevel(gear); }

    double GetPower(const Ref<RaritySO>& rarity, int eLevel, int rank) const;
    double GetPower(const Gear& gear) const { return GetPower(gear.Rarity(), gear.ELevel, gear.Rank()); }
    double GetPower(const GearSerializer& record, const Ref<RaritySO>& rarity) const {
        return GetPower(rarity, GetELevel(record, rarity), record.Rank);
    }
    int GetRankUpPowerBonus(int rarityOrder, int rank) const;
    void UpdateGearStats(Gear& gear) const;

    // Experience to the next level, for gears that are fed, and to the next few, for levels that are bought. These follow
    // different curves: the length of the last rank shapes the first one, that of the present rank the other.
    float GetExpToLevelUp(const GearSerializer& record, const Ref<RaritySO>& rarity) const;
    float GetExpToLevelUp(const Gear& gear) const { return GetExpToLevelUp(*gear.Data, gear.Rarity()); }
    double GetExpToLevelUp(const Gear& gear, int levelGain) const;

    // The price in gear experience and blue coins.
    std::unique_ptr<MultiCurrencyTransaction> GetLevelupTransaction(const Gear& gear, int levelGain) const;
    // The price in blue coins of feeding a gear with that much experience. What it can't take before its next rank
    // is lost, and costs nothing.
    std::unique_ptr<CurrencyTransaction> GetLevelupTransaction(const Gear& gear, double experience) const;
    // The price in blue coins and rank tokens. Only for a gear below the last rank.
    std::unique_ptr<MultiCurrencyTransaction> GetRankupTransaction(const Gear& gear) const;

    void LevelUpGear(Gear& gear, int levelGain);
    void RankUpGear(Gear& gear) { SetGearRankAndLevel(gear, gear.Rank() + 1, 1); }
    void SetGearRank(Gear& gear, int rank) { SetGearRankAndLevel(gear, rank, 1); }
    void SetGearRankAndLevel(Gear& gear, int rank, int level);

    float GetSacrificeExp(const Gear& sacrifice, bool isSameFaction) const;
    float GetSacrificeExp(const Gear& gear, const Gear& sacrifice) const {
        return GetSacrificeExp(sacrifice, gear.Faction() == sacrifice.Faction());
    }
    // From the second rank on, the levels of its present rank don't count.
    float GetSacrificeInvestedExp(const Gear& sacrifice) const;
    // The gear's record as it would be with that much more experience.
    std::shared_ptr<GearSerializer> CreateGearSerializerWithExp(const Gear& gear, double totalExp) const;
    // Removes the gears in `food`. Duplicates in the list count once, and the gear itself is ignored.
    void FeedGear(const std::shared_ptr<Gear>& gear, const std::vector<std::shared_ptr<Gear>>& food);
    std::vector<std::shared_ptr<Gear>> GetFeedableGear() const;

    double GetGxpBreakAmount(const Gear& gear) const;
    std::vector<RewardData> Break(const std::shared_ptr<Gear>& gear, TransactionLocation location);
    bool ShouldBreakGear(const Gear& gear) const;
    // Breaks duplicates, and returns the items that were broken.
    std::vector<std::shared_ptr<Item>> BreakDuplicate(const std::vector<RewardData>& rewards);

    // Both return whether the mark changed. A gain (`change` above 0) can only set the mark, a loss only clear it.
    bool UpdateCanRankup(Gear& gear, double change = 0) const;
    bool UpdateCanLevelup(Gear& gear, double change = 0) const;

    bool CanPayLevelup(const Gear& gear) const;  // with experience cards
    bool CanPayRankup(const Gear& gear) const;   // and whether it is due

    void RefreshNotifications() { OnCurrencyChanged(0); }  // of all gears

    Event<int> onUpgrade;  // with the gear's place in the inventory
    Event<std::shared_ptr<Gear>, std::vector<std::shared_ptr<Gear>>> onFeedGear;

private:
    const UpgradeInfos& InfosOf(const Ref<RaritySO>& rarity) const;
    const RankUpgradeInfos& RankOf(const GearSerializer& record, const Ref<RaritySO>& rarity) const;
    double LevelupCoins(const Gear& gear, double experience) const;
    double GetExpToLastLevel(const Gear& gear) const;
    void OnCurrencyChanged(double change);
    void OnEquip(EquipEvent event);
    void OnUnequip(EquipEvent event);
    void TellUpgrade(const Gear& gear);
    void Eat(Gear& gear, const Gear& food);

    GearService& _service;
    DeckbuildingInfos _infos;
    std::vector<DummiesExpValue> _dummiesExpByRarity;
    std::vector<ScopedConnection> _connections;
};

}  // namespace ombrik

#pragma once

// What the player owns.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "persistence/ServerBaseData.h"
#include "persistence/records/BlessingData.h"
#include "persistence/records/CurrencySerializer.h"
#include "persistence/records/GearSerializer.h"
#include "persistence/records/PerkData.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

struct PurchasedGoods;

// A currency as it was saved before currencies had item names.
struct ScriptableCurrencyData {
    DESCRIBED_RECORD(ScriptableCurrencyData)
    double Value = 0;
    bool HasGot = false;
    bool RanOut = false;
};

class CurrencySave : public ServerBaseData {
    DESCRIBED_CLASS(CurrencySave, ServerBaseData)

public:
    // Both create a missing entry. The first one also saves it.
    CurrencySerializer& GetOrCreateData(ItemNames id);
    ScriptableCurrencyData& GetOrCreateScriptableCurrency(const std::string& id);

    void IncrementCurrencyValue(const std::string& id, double value) { CurrencyValues[id] += value; }
    double GetCurrencyValue(const std::string& id) const;  // 0 when there is none
    void DeleteCurrencyKey(const std::string& id) { CurrencyValues.erase(id); }
    std::string GetCurrencyRewardEvent(const std::string& id) const;  // empty when there is none
    void SetCurrencyRewardEvent(const std::string& id, const std::string& text) {
        CurrencyRewardsEvents[id] = text;
    }
    void DeleteCurrencyRewardKey(const std::string& id) { CurrencyRewardsEvents.erase(id); }

    // Remembers a purchase for real money in the call that grants it, so that it isn't granted again when the store repeats
    // it, and that it can be delivered again if this wallet is lost: see OwedPurchases. Saves.
    void NotePurchase(const std::string& transactionId, const std::string& productId);
    void NotePurchase(const std::string& transactionId, const std::string& productId,
                      const PurchasedGoods& goods);
    bool HasPurchase(const std::string& transactionId) const;
    // What was noted of a purchase that is delivered again; empty for a new one.
    std::optional<PurchasedGoods> OwedGoods(const std::string& transactionId) const;

    OrderedMap<std::string, double> CurrencyValues;
    OrderedMap<std::string, ScriptableCurrencyData> ScriptableCurrency;
    OrderedMap<std::string, std::string> CurrencyRewardsEvents;
    CurrencySerializers Currencies;
};

// A deck: for each slot the index of a gear in the inventory, or -1.
class DeckData : public Described {
    DESCRIBED_CLASS(DeckData, Described)

public:
    void Initialize(int slotCount);  // keeps the slots that both sizes have
    const std::vector<int>& Load() const { return Slots; }
    void Save() const;
    void Set(int slot, int inventoryIndex) { Slots.at(slot) = inventoryIndex; }
    int Get(int slot) const { return Slots.at(slot); }
    void SetSaver(std::function<void()> save) { _saveAction = std::move(save); }

    std::vector<int> Slots;

private:
    std::function<void()> _saveAction;
};

class GearData : public ServerBaseData {
    DESCRIBED_CLASS(GearData, ServerBaseData)

public:
    void Add(std::shared_ptr<GearSerializer> gear) { Gears.push_back(std::move(gear)); }
    void Remove(const GearSerializer& gear);

    std::shared_ptr<DeckData> AddDeck();
    void RemoveDeckAt(int index);
    void SetCurrentDeck(int index) { CurrentDeck = index; }
    int GetCurrentDeck() const { return CurrentDeck; }

    void SetGearInt(const std::string& id, int value) { GearInts[id] = value; }
    void IncrementGearInt(const std::string& id, int amount) { GearInts[id] += amount; }
    int GetGearInt(const std::string& id) const;  // 0 when there is none
    void SetGearBool(const std::string& id, bool isSet);

    std::vector<std::shared_ptr<GearSerializer>> Gears;
    std::vector<std::shared_ptr<DeckData>> Decks;
    std::vector<GearPerkSerializer> Perks;
    int CurrentDeck = 0;
    OrderedMap<std::string, int> GearInts;
    OrderedMap<std::string, std::string> GearStrings;
    int LastCheckLevelGearUnlock = 0;
    bool ShowHideGearsOpen = false;
    int GemGearSeed = -1;
    int FightCooldownForPremiumIncomeGear = 0;
    int LastShownCustomGearGemGearLevel = -1;
};

struct PackData {
    DESCRIBED_RECORD(PackData)
    bool IsUnlocked = false;
    int XP = 0;
    int Level = 0;
    int XPPending = 0;
};

class PacksSave : public ServerBaseData {
    DESCRIBED_CLASS(PacksSave, ServerBaseData)

public:
    PackData& GetOrCreatePackData(const std::string& id) { return Packs[id]; }
    void RemovePack(const std::string& id) { Packs.erase(id); }
    void UnlockPack(const std::string& id) { UnlockPacks.try_emplace(id, true); }
    bool IsPackUnlocked(const std::string& id) const { return UnlockPacks.contains(id); }
    void RemoveUnlockPack(const std::string& id) { UnlockPacks.erase(id); }

    std::optional<std::string> ActivePackID;
    OrderedMap<std::string, PackData> Packs;
    OrderedMap<std::string, bool> UnlockPacks;
};

struct UnlockableUpgradableData {
    DESCRIBED_RECORD(UnlockableUpgradableData)
    void IncrementLevel() { ++Level; }

    int Level = 0;
    bool IsUnlocked = false;
    bool Evolved = false;
    int StartingLevel = 0;
};

class UnlockableUpgradables : public ServerBaseData {
    DESCRIBED_CLASS(UnlockableUpgradables, ServerBaseData)

public:
    UnlockableUpgradableData& GetOrCreateUnlockableUpgradableData(const std::string& id) {
        return UnlockableUpgradablesData[id];
    }

    OrderedMap<std::string, UnlockableUpgradableData> UnlockableUpgradablesData;
};

class BlessingsData : public ServerBaseData {
    DESCRIBED_CLASS(BlessingsData, ServerBaseData)

public:
    bool UnlimitedBlessings = false;
    std::vector<std::shared_ptr<BlessingData>> Blessings{
        std::make_shared<BlessingData>(), std::make_shared<BlessingData>(), std::make_shared<BlessingData>()};
};

class SummonSave : public ServerBaseData {
    DESCRIBED_CLASS(SummonSave, ServerBaseData)

public:
    bool IsFirstClaim(int itemId) const;
    void ClaimItem(int itemId);
    void ClaimItems(const std::vector<int>& itemIds);
    void PostInit();  // adds the gears that the first levels give
    void InitializeDefaultClaimedItems();
    void AddSummonsToSave(const std::string& bannerId, int count);
    int GetSummonsFromSave(const std::string& bannerId) const;

    OrderedMap<std::string, int> BannerSave;  // number of summons, by banner
    int TotalSummons = 0;
    std::vector<int> AlreadyClaimedItems = DefaultClaimedItems();

private:
    static std::vector<int> DefaultClaimedItems();
};

class SkillTreeSave : public ServerBaseData {
    DESCRIBED_CLASS(SkillTreeSave, ServerBaseData)

public:
    int GetUpgradeIndex(int column) const { return UpgradeBought.at(column); }
    int IncrementUpgradeIndex(int column) { return ++UpgradeBought.at(column); }
    void AddBundleClaimed(const std::string& name) { BundlesClaimed.push_back(name); }
    bool BundleHasBeenClaimed(const std::string& name) const;
    void MakeMigration(const std::vector<int>& progression);

    std::vector<int> UpgradeBought{0, 0, 0};  // number of bought nodes, by column
    std::vector<std::string> BundlesClaimed;
    bool MigrationDone_6_1_1 = false;
};

}  // namespace ombrik

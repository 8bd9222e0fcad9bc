#pragma once

#include <unordered_map>

#include "actions/perks/gear/GearPerk.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/gears/Inventory.h"
#include "items/rewards/RewardSystem.h"

namespace ombrik {

class Gear;
class GearData;
class GearPerkConfig;
class GearService;
class IGearPerkUnlockCondition;
class ITransaction;
class ItemService;
class NakamaManager;
class RemoteConfigService;
struct GearPerkSerializer;
class GearSerializer;
namespace Items {
class CurrencyService;
}

struct GearPerkEvent {
    std::shared_ptr<ombrik::Gear> Gear;
    std::shared_ptr<GearPerk> Perk;
    int Slot = -1;
};

// The abilities of one gear.
struct PerkModule {
    using PerkList = std::vector<std::shared_ptr<GearPerk>>;

    PerkList EquipedPerks;   // in its slots
    PerkList SpecificPerks;  // that came with it, in a slot or not
};

// The abilities that the player owns. He puts them into the slots of his gears, where they act whenever such a gear stands
// on the board. Some come with a gear: no other one can have them, a condition may keep them locked, and they go with it.
//
// What is stored knows gears and abilities by their places, so that each removal moves the later ones.
class GearPerkService : public Service, public ISceneAwareServiceAsync, public IItemSystem {
    DESCRIBED_CLASS(GearPerkService, Service)

public:
    using PerkList = PerkModule::PerkList;

    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    Ref<GearPerkConfig> Config() const;
    const PerkList& GetAllPerks() const { return _perks.Datas(); }
    // None for a gear that the player doesn't own.
    const PerkList& GetEquipedPerks(const Gear& gear) const { return ModuleOf(gear).EquipedPerks; }
    bool IsPerkUnlocked(const std::shared_ptr<GearPerk>& perk) const;
    int RankThatUnlocks(const std::shared_ptr<GearPerk>& perk) const;  // 0 for one that needs none
    // The player may put it into a slot of this gear: unlike the own
    // ability of another one, or one that would do nothing there.
    bool IsFor(const GearPerk& perk, const Gear& gear) const;
    // All of them, one of each kind: an own ability that waits for its rank gives way to one that helps now.
    PerkList ChoiceFor(const Gear& gear) const;

    // Slots
    int GetMaxSlots(const Gear& gear) const;
    int GetUnlockedSlotAmount(const Gear& gear) const;
    static int RankOfSlot(int slot) { return slot + 1; }  // from which it can be used
    bool HasEmptySlot(const Gear& gear) const;
    int GetEmptySlot(const Gear& gear) const;  // -1 when there is none
    int GetSlotIndexOf(const GearPerk& perk) const;
    std::shared_ptr<Gear> GetGearOf(const GearPerk& perk) const;  // or null
    std::shared_ptr<GearPerk> TryGetPerkAtSlot(const Gear& gear, int slot) const;
    // Takes the gear's own ability of that kind; otherwise one that every gear may have, which then leaves
    // the gear that has it. Whatever was in this slot before leaves it.
    void EquipPerkOnGear(const std::shared_ptr<Gear>& gear, int slot, ItemNames id);
    void EquipPerkOnGear(const std::shared_ptr<Gear>& gear, int slot, const std::shared_ptr<GearPerk>& perk);
    void UnequipPerkFromGear(const std::shared_ptr<Gear>& gear, int slot);

    Types Type() const override { return Types::GEARPERK; }
    // The first one of a kind is an ability, each further one its shards.
    void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
               const RegisterRewardData& onGranted) override;

    // Levels
    int GetMaxLevel(const GearPerk& perk) const;
    bool IsMaxLevel(const GearPerk& perk) const { return perk.Level() + 1 >= GetMaxLevel(perk); }
    bool CanUpgradePerk(const GearPerk& perk) const { return !IsMaxLevel(perk); }
    bool CanUpgradeAndPayPerk(const GearPerk& perk) const;
    std::shared_ptr<ITransaction> GetUpgradeTransaction(const GearPerk& perk) const;
    void UpgradePerk(const std::shared_ptr<GearPerk>& perk);

    Event<GearPerkEvent> onEquipPerk, onUnequipPerk;
    Event<GearPerkEvent, GearPerkEvent> onSwapPerk;  // removed, added
    Event<std::shared_ptr<GearPerk>> onPerkAdded, onPerkUnlocked, onPerkUpgrade;

private:
    void Load();
    void PutInOrder(GearData& save) const;
    void TakeSpecificPerks(int gearIndex, const std::shared_ptr<Gear>& gear);
    void OnGearRemoved(int gearIndex, std::shared_ptr<Gear> gear);
    std::shared_ptr<GearPerk> AddPerk(const Ref<GearPerkSO>& definition, int gearIndex, int defaultSlot);
    void AddPerkUpgradeShard(const GearPerkSO& definition, int amount, const RegisterRewardData& onGranted);
    void SetupUnlockCondition(const std::shared_ptr<GearPerk>& perk,
                              std::shared_ptr<IGearPerkUnlockCondition> condition);
    std::shared_ptr<IGearPerkUnlockCondition> GetUnlockCondition(const std::shared_ptr<Gear>& gear,
                                                                 const std::shared_ptr<GearPerk>& perk) const;
    void UpdateCanUpgradeNotif(GearPerk& perk) const;
    void SwapPerkOnGear(const std::shared_ptr<Gear>& gear, int slot, const std::shared_ptr<GearPerk>& added,
                        const std::shared_ptr<GearPerk>& removed);
    const PerkModule& ModuleOf(const Gear& gear) const;
    GearPerkSerializer& SavedOf(const GearPerk& perk) const;

    Inject<GearService> _gearService;
    Inject<ItemService> _itemService;
    Inject<Items::CurrencyService> _currencyService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
    Inventory<GearPerk> _perks;  // as they are saved
    std::unordered_map<std::shared_ptr<GearPerk>, std::shared_ptr<IGearPerkUnlockCondition>>
        _unlockConditions;
    // Keyed by the record of the gear.
    std::unordered_map<std::shared_ptr<GearSerializer>, PerkModule> _gearPerks;
};

Ref<GearPerkService> GetGearPerkService();

}  // namespace ombrik

/*
 * Declares the service that owns the player's gears, their deck and their upgrade system, and that
 * grants gears as rewards. Other code reads the gears through Inventory() and changes them through
 * Add, Remove and Claim, which keep the save in step with the inventory. The deck and the upgrade
 * system exist only after InitializeAsync has loaded the gears for the first time; both work on
 * this service's state, so they live and end with it.
 */
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "common/IRemoteConfig.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearSystemSO.h"
#include "items/gears/GearUpgradeSystem.h"
#include "items/rewards/RewardSystem.h"

namespace ombrik {

class DataProvider;
class ItemService;
class NakamaManager;
class NotificationService;
class RemoteConfigService;
namespace Items {
class CurrencyService;
}

// Upgrade holds the upgrade tables as JSON text. When it is empty, or can't be read as valid
// tables, those of the packaged settings are used.
class DeckbuildingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(DeckbuildingConfig, IRemoteConfig)

public:
    std::string Upgrade;
};

// A narrow view of the gears for code that needs no more than the power of the deck.
class IGearSystem {
public:
    virtual ~IGearSystem() = default;
    virtual double GetTotalPower() const = 0;
};

// The player's gears and decks. All Gear objects are created anew before each scene; listeners of the
// inventory and of the decks stay connected.
class GearService : public Service,
                    public ISceneAwareServiceAsync,
                    public IItemSystem,
                    public IGearSystem,
                    public IInventoryHolder<Gear> {
    DESCRIBED_CLASS(GearService, Service)

public:
    // Below this level the slot restrictions are ignored and the deck doesn't report itself as
    // incomplete.
    static constexpr int MinLevelForDeckRestriction = 1;

    GearService();
    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    ombrik::Inventory<Gear>& Inventory() override { return _inventory; }
    // This and UpgradeSystem() dereference pointers that the first LoadGears fills, so neither may
    // be called before that.
    GearDeckbuilding& Deckbuilding() const { return *_deckbuilding; }
    GearUpgradeSystem& UpgradeSystem() const { return *_upgradeSystem; }
    void ChangeDeck(int index) { _deckbuilding->ChangeDeck(index); }

    void Add(const std::shared_ptr<Gear>& gear) { Add(std::vector{gear}); }
    void Add(const std::vector<std::shared_ptr<Gear>>& gears);
    // When the last gear of a kind is removed, the next one of that kind counts as new again.
    void Remove(std::shared_ptr<Gear> gear);
    void Remove(const std::vector<std::shared_ptr<Gear>>& gears);
    std::vector<std::shared_ptr<Gear>> Unequipped() const;

    Types Type() const override { return Types::GEAR; }
    void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
               const RegisterRewardData& onGranted) override;
    // Creates gears without adding them to the inventory.
    std::vector<RewardData> ClaimWithoutAdd(const Ref<ItemSO>& definition, double amount,
                                            Ref<RaritySO> rarity = nullptr);

    double GetTotalPower() const override { return _deckbuilding->GetTotalPower(); }
    // The mean power of the deck and of the best cards.
    double GetTopCardTotalPower(int cardCount) const;
    const std::vector<Ref<ScriptableGear>>& CoreGear() const { return Settings->CoreGears(); }

    bool IgnoreDeckSlotRestrictions() const;
    void SetIgnoreDeckSlotRestrictions(bool ignore) { _ignoreDeckSlotRestrictionsOverride = ignore; }

    Ref<GearSystemSO> Settings;
    std::vector<Ref<ScriptableGear>> GearSettings;  // every definition
    // LoadGears sets it back to false, so it has to be set again after each scene change.
    bool IgnoreDeckUpgradeRestrictions = false;
    Event<> onNotifUpdate;  // marks of gears may have changed

private:
    void LoadConfigurations();
    void LoadGears();
    void PutUnknownGearsLast(GearData& save) const;
    void RemoveEquippedDuplicates();
    Task<> EnsureMinimumGears();
    void AddMissingGears();
    void FillFirstDeck();
    Ref<ScriptableGear> DefinitionOf(int id) const;  // or null
    std::shared_ptr<Gear> NewGear(const Ref<ScriptableGear>& definition,
                                  const Ref<RaritySO>& rarity = nullptr) const;
    void UpdateNotif(Gear& gear);

    Inject<ItemService> _itemService;
    Inject<NotificationService> _notificationService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<Items::CurrencyService> _currencyService;
    Inject<NakamaManager> _nakamaManager;
    Inject<DataProvider> _dataProvider;
    // Keyed by the id as a number, the form in which saved records hold it.
    std::unordered_map<int, Ref<ScriptableGear>> _gearDictionnary;
    // Handed over when the upgrade system is created, which happens once; a later change here
    // would need a way to reach it.
    DeckbuildingInfos _infos;
    ombrik::Inventory<Gear> _inventory;
    // Declared after the inventory and therefore destroyed before it, as the deck keeps a
    // reference to this service.
    std::unique_ptr<GearDeckbuilding> _deckbuilding;
    std::unique_ptr<GearUpgradeSystem> _upgradeSystem;
    bool _ignoreDeckSlotRestrictionsOverride = false;
};

Ref<GearService> GetGearService();

}  // namespace ombrik

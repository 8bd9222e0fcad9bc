/*
 * Describes the records of what the player owns and holds their longer methods. Most methods
 * change only the fields in memory, and the caller saves afterwards; creating a currency entry is
 * the exception. Decks aren't records of their own and save through the GearData that made them.
 * Lookups that only read go through ValueOr or Contains and leave the data as it was.
 */
#include "persistence/records/ItemSaves.h"

#include <algorithm>

#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableCurrencyData, Value, HasGot, RanOut)
DESCRIBE(CurrencySave, CurrencyValues, ScriptableCurrency, CurrencyRewardsEvents, Currencies)
DESCRIBE(DeckData, Slots)
DESCRIBE(GearData, Gears, Decks, Perks, CurrentDeck, GearInts, GearStrings, LastCheckLevelGearUnlock,
         ShowHideGearsOpen, GemGearSeed, FightCooldownForPremiumIncomeGear, LastShownCustomGearGemGearLevel)
DESCRIBE(PackData, IsUnlocked, XP, Level, XPPending)
DESCRIBE(PacksSave, ActivePackID, Packs, UnlockPacks)
DESCRIBE(UnlockableUpgradableData, Level, IsUnlocked, Evolved, StartingLevel)
DESCRIBE(UnlockableUpgradables, UnlockableUpgradablesData)
DESCRIBE(BlessingsData, UnlimitedBlessings, Blessings)
DESCRIBE(SummonSave, BannerSave, TotalSummons, AlreadyClaimedItems)
DESCRIBE(SkillTreeSave, UpgradeBought, BundlesClaimed, MigrationDone_6_1_1)

namespace {

// Unlike the map's operator[], this adds no entry for an unknown id, so it also works on const
// records.
template <class Map>
auto ValueOr(const Map& map, const std::string& id, typename Map::mapped_type otherwise) {
    const auto found = map.find(id);
    return found == map.end() ? otherwise : found->second;
}

bool Contains(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

}  // namespace

CurrencySerializer& CurrencySave::GetOrCreateData(ItemNames id) {
    const auto [entry, isNew] = Currencies.try_emplace(id);
    // Only a new entry is saved here; later changes through the returned reference need their own
    // save.
    if (isNew) Save();
    return entry->second;
}

ScriptableCurrencyData& CurrencySave::GetOrCreateScriptableCurrency(const std::string& id) {
    return ScriptableCurrency[id];
}

double CurrencySave::GetCurrencyValue(const std::string& id) const { return ValueOr(CurrencyValues, id, 0); }

std::string CurrencySave::GetCurrencyRewardEvent(const std::string& id) const {
    return ValueOr(CurrencyRewardsEvents, id, {});
}

// New slots are empty: {4, 7} resized to 3 becomes {4, 7, -1}, and resized to 1 it becomes {4}.
void DeckData::Initialize(int slotCount) { Slots.resize(slotCount, -1); }

void DeckData::Save() const {
    // A deck that was given no saver ignores the call.
    if (_saveAction) _saveAction();
}

void GearData::Remove(const GearSerializer& gear) {
    // Compares the gears, not the pointers, so a gear with the same Guid is found through another
    // object too. A gear that isn't there changes nothing.
    const auto found = std::ranges::find_if(Gears, [&](const auto& each) { return *each == gear; });
    if (found != Gears.end()) Gears.erase(found);
}

std::shared_ptr<DeckData> GearData::AddDeck() {
    const auto deck = std::make_shared<DeckData>();
    // The deck calls back into this record, since it has no save of its own. Adding the deck
    // doesn't save yet.
    deck->SetSaver([record = Ref<GearData>(this)] {
        if (record) record->Save();
    });
    Decks.push_back(deck);
    return deck;
}

void GearData::RemoveDeckAt(int index) {
    // Throws for an index out of range, negative ones included, before erase could be given an
    // invalid iterator. CurrentDeck keeps its value.
    Decks.at(index);
    Decks.erase(Decks.begin() + index);
}

int GearData::GetGearInt(const std::string& id) const { return ValueOr(GearInts, id, 0); }

void GearData::SetGearBool(const std::string& id, bool isSet) {
    // True means that an entry exists. An existing number is kept, so 5 stays 5 when set to true;
    // false erases it, and GetGearInt then gives 0.
    if (isSet)
        GearInts.try_emplace(id, 1);
    else
        GearInts.erase(id);
}

bool SummonSave::IsFirstClaim(int itemId) const { return !Contains(AlreadyClaimedItems, itemId); }

void SummonSave::ClaimItem(int itemId) {
    // Keeps the list free of duplicates, so the defaults and PostInit can be applied repeatedly.
    if (IsFirstClaim(itemId)) AlreadyClaimedItems.push_back(itemId);
}

void SummonSave::ClaimItems(const std::vector<int>& itemIds) {
    for (const int id : itemIds) ClaimItem(id);
}

std::vector<int> SummonSave::DefaultClaimedItems() { return {static_cast<int>(ItemNames::GearCaveman)}; }

void SummonSave::InitializeDefaultClaimedItems() {
    for (const int item : DefaultClaimedItems()) ClaimItem(item);
}

void SummonSave::PostInit() {
    using enum ItemNames;
    const auto claim = [this](std::initializer_list<ItemNames> gears) {
        for (const ItemNames gear : gears) ClaimItem(static_cast<int>(gear));
    };
    // The two settings are independent and their gears add up. With both on, a list that holds
    // only GearCaveman grows by two here and by four below, to seven, because the second set
    // repeats GearCaveman and GearZombieBrute.
    if (GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled)
        claim({GearZombieBrute, GearFire});
    else
        claim({GearRock});
    if (GetRemoteConfiguration<ABTestingFTUE>()->Activate)
        claim({GearCaveman, GearRock, GearMissile, GearWaterExplosion, GearZombieBrute, GearMinotaur});
}

void SummonSave::AddSummonsToSave(const std::string& bannerId, int count) {
    BannerSave[bannerId] += count;
    TotalSummons += count;
}

int SummonSave::GetSummonsFromSave(const std::string& bannerId) const {
    return ValueOr(BannerSave, bannerId, 0);
}

bool SkillTreeSave::BundleHasBeenClaimed(const std::string& name) const {
    return Contains(BundlesClaimed, name);
}

void SkillTreeSave::MakeMigration(const std::vector<int>& progression) {
    // The shorter list sets the limit, so the number of columns never changes: {2, 5} over {0, 0,
    // 0} gives {2, 5, 0}, and a fourth value would be dropped.
    std::copy_n(progression.begin(), std::min(progression.size(), UpgradeBought.size()),
                UpgradeBought.begin());
}

}  // namespace ombrik

/*
 * Loads the player's gears from the save and keeps save, inventory and deck in step while gears
 * are claimed, added and removed. InitializeAsync gathers definitions and upgrade tables, then
 * LoadGears mends the save, builds a Gear over each known record and sets up deck and upgrade
 * system; it runs again before each scene. Known records stand in front of unknown ones in the
 * save, and Add takes the inventory's count as the border between them. Rewards come in through
 * Claim, which makes a gear, adds it, reports it and marks it if its kind is new.
 */
#include "items/gears/GearService.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <set>

#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardLook.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/CheatSettings.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(DeckbuildingConfig, Upgrade)
DESCRIBE(GearService, _itemService, _notificationService, _remoteConfigService, _currencyService,
         _nakamaManager, _dataProvider)

namespace {

// A damaged record may have null in place of a gear or a deck, or a deck without all of its slots.
void Mend(GearData& save, int slots) {
    for (auto& gear : save.Gears) {
        if (!gear) gear = std::make_shared<GearSerializer>();  // of no kind: it only keeps the place
    }
    for (auto& deck : save.Decks) {
        if (!deck) deck = std::make_shared<DeckData>();
        deck->Initialize(slots);
    }
}

}  // namespace

GearService::GearService() : Settings(Assets::Load<GearSystemSO>("balancing/Gears")) {}

// The order matters: LoadGears finds definitions through _gearDictionnary and hands _infos to the
// upgrade system, so both must be filled before it. The uses of the wallet come last because their
// conditions ask that upgrade system.
Task<> GearService::InitializeAsync() {
    if (_isInitialized) return Task<>::Completed();
    GearSettings = _itemService->GetAll<ScriptableGear>();
    for (const auto& gear : GearSettings) _gearDictionnary.emplace(static_cast<int>(gear->Id), gear);
    LoadConfigurations();
    LoadGears();
    // Nobody needs tokens, food or blue coins once he has a finished gear of each of his kinds: the others only become food.
    const auto isNeededWhile = [this](const std::function<bool(const Gear&)>& canGrow) {
        // canGrow is copied into the result, which outlives this call. Sets are used because
        // std::ranges::includes needs sorted input.
        return [this, canGrow] {
            std::set<ItemNames> finished, others;
            for (const auto& gear : _inventory)
                if (!gear->IsDummy()) (canGrow(*gear) ? others : finished).insert(gear->Id());
            // With finished {Rock} and others {Rock, Fire}, Fire has no finished gear, so the
            // currency is still needed; with others {Rock} it isn't. The test for empty decides
            // when there are no gears but dummies: an empty set includes an empty set, which would
            // otherwise read as not needed.
            return finished.empty() || !std::ranges::includes(finished, others);
        };
    };
    const auto canRankUp = [this](const Gear& gear) { return UpgradeSystem().CanRankUp(gear); };
    GetWallet()->SetUse(ItemNames::RankToken, isNeededWhile(canRankUp));
    const auto needsFood = isNeededWhile(
        [=, this](const Gear& gear) { return UpgradeSystem().CanLevelUp(gear) || canRankUp(gear); });
    GetWallet()->SetUse(ItemNames::BlueCoins, needsFood);
    for (const auto& item : _itemService->GetAll<ItemSO>())
        if (ItemNamesHelper::IsDummy(item->Id)) GetWallet()->SetUse(item->Id, needsFood);
    return Service::InitializeAsync();
}

// Only the gears are loaded anew here. Definitions and upgrade tables stay as InitializeAsync left
// them.
Task<> GearService::OnBeforeSceneLoadAsync(std::string sceneName) {
    LoadGears();
    return Task<>::Completed();
}

void GearService::LoadConfigurations() {
    // The packaged tables are the fallback. Remote ones replace them only after they were parsed
    // and Problem() had nothing to report, so an error on the way leaves _infos whole.
    _infos = Settings->Infos;
    if (const std::string& remote = GetRemoteConfiguration<DeckbuildingConfig>()->Upgrade; !remote.empty()) {
        try {
            auto infos = ReadJson<DeckbuildingInfos>(remote);
            if (const std::string problem = infos.Problem(); !problem.empty()) throw FormatError(problem);
            _infos = std::move(infos);
        } catch (const Error& error) {
            Log::Error(std::string("DeckbuildingConfig: Upgrade: ") + error.what() +
                       "; the packaged tables hold.");
        }
    }

    const auto cards = GetRemoteConfiguration<GearGxpUpgradeSystem>();
    const DropRange ranges[] = {{double(cards->GxpCardCommonMin), double(cards->GxpCardCommonMax)},
                                {double(cards->GxpCardUncommonMin), double(cards->GxpCardUncommonMax)},
                                {double(cards->GxpCardRareMin), double(cards->GxpCardRareMax)},
                                {double(cards->GxpCardEpicMin), double(cards->GxpCardEpicMax)},
                                {double(cards->GxpCardLegendaryMin), double(cards->GxpCardLegendaryMax)}};
    // The id is counted up once for each range, so the ids of the five cards must follow one
    // another in ItemNames in the same order as the ranges above.
    int id = static_cast<int>(ItemNames::GxpCardCommon);
    for (const DropRange& range : ranges) {
        const auto card = _itemService->TryGet(static_cast<ItemNames>(id++)).As<RewardSO>();
        const auto drop = card && !card->Drops.empty()
                              ? std::dynamic_pointer_cast<AdvancedDrop>(card->Drops.front())
                              : nullptr;
        // A card that is missing, has no drops or begins with another type of drop is passed over;
        // the id has moved on by then, so the next range still meets its own card.
        if (drop) drop->Amount = range;
    }
}

Ref<ScriptableGear> GearService::DefinitionOf(int id) const {
    const auto found = _gearDictionnary.find(id);
    return found == _gearDictionnary.end() ? nullptr : found->second;
}

// Decks and abilities refer to gears by their index. Gears that this version doesn't know stay in the save
// behind the others, and count as removed.
void GearService::PutUnknownGearsLast(GearData& save) const {
    const auto isKnown = [&](const auto& gear) { return DefinitionOf(gear->Id) != nullptr; };
    if (std::ranges::is_partitioned(save.Gears, isKnown)) return;
    // Maps each old index to the new one, or to -1 for an unknown gear. If the save holds A, X, B
    // and X is unknown, places is 0, -1, 1, and a deck with slots 2, 1, 0 gets 1, -1, 0. It has to
    // be worked out before the gears are moved.
    std::vector<int> places(save.Gears.size(), -1);
    int next = 0;
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (isKnown(save.Gears[i])) places[i] = next++;
    }
    const auto move = [&](int& place) {
        // An index outside the list becomes -1 as well, so a damaged reference ends up as an empty
        // one.
        place = place >= 0 && place < static_cast<int>(places.size()) ? places[place] : -1;
    };
    for (const auto& deck : save.Decks) std::ranges::for_each(deck->Slots, move);
    for (GearPerkSerializer& perk : save.Perks) move(perk.GearIndex);
    // Must be stable: the new indices were given out in the present order of the known gears.
    std::ranges::stable_partition(save.Gears, isKnown);
    save.Save();
}

void GearService::LoadGears() {
    // Set back at each load, so a caller's choice lasts until the next scene at most.
    IgnoreDeckUpgradeRestrictions = false;
    const auto save = GetData<GearData>();
    Mend(*save, Settings->EquipableAmount);
    PutUnknownGearsLast(*save);
    std::vector<std::shared_ptr<Gear>> gears;
    gears.reserve(save->Gears.size());
    for (const auto& record : save->Gears) {
        const auto definition = DefinitionOf(record->Id);
        // Unknown records are all at the end by now, so the first of them ends the list. Skipping
        // single ones instead would break the match between the index of a gear and that of its
        // record.
        if (!definition) break;
        const int rarities = static_cast<int>(_itemService->Settings()->Rarities.size());
        // An index past the known rarities gives null. The Gear then takes the rarity of its
        // definition and writes it to the record.
        const auto rarity = record->Rarity < rarities ? _itemService->GetRarity(record->Rarity) : nullptr;
        gears.push_back(std::make_shared<Gear>(definition, rarity, record, _dataProvider->Gears()));
    }
    _inventory.Fill(std::move(gears));
    // Made at the first load and kept for later ones. The number of unlocked slots is passed as a
    // function, so it can be asked again as the player's level rises.
    if (!_deckbuilding) {
        _deckbuilding = std::make_unique<GearDeckbuilding>(*this, Settings->EquipableAmount, [] {
            return GetRemoteConfiguration<SlotsUnlockConfig>()->GetNumberOfSlotsForCurrentLevel();
        });
    }
    _deckbuilding->Initialize();
    if (!_upgradeSystem) {
        _upgradeSystem = std::make_unique<GearUpgradeSystem>(
            *this, _infos, GetRemoteConfiguration<DummySacrificeExpConfig>()->ToDummiesExpValue());
    }
    // A new Gear has power 0 until its stats are worked out. RemoveEquippedDuplicates compares
    // powers and GetTotalPower adds them up, so both must come after this.
    for (const auto& gear : _inventory) _upgradeSystem->UpdateGearStats(*gear);
    _upgradeSystem->RefreshNotifications();
    RemoveEquippedDuplicates();
    _deckbuilding->RefreshLockedSlots();
    // Not awaited: it may have to wait many frames for the tutorials, and loading goes on without
    // it. Gears that it adds later are not in the power recorded below.
    EnsureMinimumGears().Forget();
    GetData<SharedData>()->TrySetMaxGearPower(GetTotalPower());
}

void GearService::RemoveEquippedDuplicates() {
    std::unordered_map<int, int> kept;  // slots by the kind of their gear
    for (int slot = 0; slot < _deckbuilding->CurrentDeck()->Count(); ++slot) {
        const auto gear = (*_deckbuilding->CurrentDeck())[slot].Content();
        if (!gear) continue;
        // When the kind is already there, try_emplace changes nothing and other points at the slot
        // kept so far.
        const auto [other, isFirst] = kept.try_emplace(static_cast<int>(gear->Id()), slot);
        if (isFirst) continue;
        const bool isStronger =
            gear->Power >= (*_deckbuilding->CurrentDeck())[other->second].Content()->Power;
        // If slot 1 holds a kind with power 10 and slot 3 the same kind with power 12, exchange
        // notes slot 3 as kept and returns 1, which is emptied. With equal powers the later slot
        // stays too.
        _deckbuilding->Unequip(isStronger ? std::exchange(other->second, slot) : slot);
    }
}

Task<> GearService::EnsureMinimumGears() {
    while (!TutorialHelpers::IsTutorialSystemInitialized()) co_await tasks::NextFrame();
    // Before the deck tutorial is completed nothing is granted. This is asked only after the wait
    // above, once the tutorial system is initialized.
    if (!TutorialHelpers::AreTutorialsCompleted(TutorialId::Deck)) co_return;
    AddMissingGears();
    if (CheatSettings::IsFtueDisabled()) FillFirstDeck();
}

void GearService::AddMissingGears() {
    const int required = GetRemoteConfiguration<SlotsUnlockConfig>()->GetNumberOfSlotsForCurrentLevel();
    // Gears are counted here, not kinds: two of the same kind count as two.
    const auto current = static_cast<int>(
        std::ranges::count_if(_inventory, [](const auto& gear) { return !gear->IsDummy(); }));
    if (current >= required) return;
    Log::Warning(
        Format("Not enough gears to fill the deck slots, current: {0}, required: {1}", current, required));
    std::vector<ItemNames> candidates{ItemNames::GearCaveman, ItemNames::GearMissile, ItemNames::GearRock,
                                      ItemNames::GearChompy,  ItemNames::GearFire,    ItemNames::GearFrost,
                                      ItemNames::GearPoison,  ItemNames::GearTribe};
    if (GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled) {
        candidates = {ItemNames::GearCaveman, ItemNames::GearZombieBrute, ItemNames::GearFire,
                      ItemNames::GearTribe,   ItemNames::GearChompy,      ItemNames::GearFrost};
    }
    for (const auto& gear : _inventory) std::erase(candidates, gear->Id());
    // With 5 required and 3 owned, the list is cut to its first 2 candidates. The test matters
    // because resize would lengthen a shorter list with ids that nobody chose; in that case fewer
    // gears are added than are missing.
    if (static_cast<int>(candidates.size()) > required - current) candidates.resize(required - current);
    std::vector<std::shared_ptr<Gear>> missing;
    for (const ItemNames id : candidates) missing.push_back(NewGear(_itemService->Get<ScriptableGear>(id)));
    Add(missing);
}

// If lessons are switched off, the player gets a full deck.
void GearService::FillFirstDeck() {
    constexpr const char* hasFirstDeck = "FirstDeckFilled";
    const auto save = GetData<GearData>();
    // An empty inventory returns before the flag is set, so the deck can still be filled at a
    // later load.
    if (save->GetGearInt(hasFirstDeck) || _inventory.Count() == 0) return;
    save->SetGearBool(hasFirstDeck, true);
    const auto summons = GetData<SummonSave>();
    for (const auto& gear : Unequipped()) {
        if (!gear->IsDummy()) _deckbuilding->Equip(gear);
        summons->ClaimItem(static_cast<int>(gear->Id()));  // so that it isn't new when it is summoned
    }
    save->Save();
    summons->Save();
}

// The gear is in neither save nor inventory until it is passed to Add. A null rarity means that of
// the definition.
std::shared_ptr<Gear> GearService::NewGear(const Ref<ScriptableGear>& definition,
                                           const Ref<RaritySO>& rarity) const {
    return std::make_shared<Gear>(definition, rarity, _dataProvider->Gears());
}

void GearService::Add(const std::vector<std::shared_ptr<Gear>>& gears) {
    const auto save = GetData<GearData>();
    for (const auto& gear : gears) {
        // Stats come first, so that the gear has its power when it enters the inventory.
        _upgradeSystem->UpdateGearStats(*gear);
        // Inserted after the last gear that this version knows.
        save->Gears.insert(save->Gears.begin() + _inventory.Count(), gear->Data);
        save->Save();
        // Must follow the insertion and happen for each gear in turn, since Count() is the place
        // of the next record. With 3 known gears and 1 unknown one, the new record goes to index 3
        // and the unknown one moves to 4.
        _inventory.Add(gear);
    }
}

void GearService::Remove(std::shared_ptr<Gear> gear) { Remove(std::vector{std::move(gear)}); }

void GearService::Remove(const std::vector<std::shared_ptr<Gear>>& gears) {
    const auto save = GetData<GearData>();
    for (const auto& gear : gears) save->Remove(*gear->Data);
    save->Save();
    // The inventory must be updated before isGone runs, which looks for gears of the same kind
    // among those that are left.
    _inventory.Remove(gears);
    const auto summons = GetData<SummonSave>();
    // Food is eaten up all the time: more of it is no news.
    const auto isGone = [&](int id) {
        const auto isSame = [id](const auto& gear) { return static_cast<int>(gear->Id()) == id; };
        return !ItemNamesHelper::IsDummy(static_cast<ItemNames>(id)) && std::ranges::any_of(gears, isSame) &&
               std::ranges::none_of(_inventory, isSame);
    };
    // Of two gears of a kind, removing one keeps the id in the list; removing the second drops it.
    // The save is written only if an id was dropped.
    if (std::erase_if(summons->AlreadyClaimedItems, isGone)) summons->Save();
}

std::vector<std::shared_ptr<Gear>> GearService::Unequipped() const {
    std::vector<std::shared_ptr<Gear>> unequipped;
    std::ranges::copy_if(_inventory, std::back_inserter(unequipped),
                         [](const auto& gear) { return !gear->IsEquipped; });
    return unequipped;
}

void GearService::Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                        const RegisterRewardData& onGranted) {
    // A definition that is no gear throws before anything is created or saved.
    const auto gearDefinition = definition.As<ScriptableGear>();
    if (!gearDefinition) throw NotFoundError(NameOf(definition->Id) + " is no gear.");
    const auto rarity = RarityWith(options, definition->Rarity);
    const auto rank = TryGetOption<RankOption>(options);
    for (int count = RollCount(amount); count > 0; --count) {
        const auto gear = NewGear(gearDefinition, rarity);
        // Set before Add, which works out the stats and writes the save, so that both see the
        // rank.
        if (rank) gear->Data->Rank = static_cast<std::int16_t>(rank->Rank);
        Add(gear);
        onGranted({gear, 1, options});
        UpdateNotif(*gear);
    }
    // Raised once after the whole batch, not for each gear.
    onNotifUpdate.Raise();
}

std::vector<RewardData> GearService::ClaimWithoutAdd(const Ref<ItemSO>& definition, double amount,
                                                     Ref<RaritySO> rarity) {
    std::vector<RewardData> rewards;
    // The fraction is cut off before the count is rolled, so 2.7 counts as 2. Claim passes its
    // amount on uncut.
    for (int count = RollCount(std::floor(amount)); count > 0; --count) {
        const auto gear = NewGear(definition.As<ScriptableGear>(), rarity);
        _upgradeSystem->UpdateGearStats(*gear);
        // The kind is registered as claimed here although the gear isn't in the inventory.
        UpdateNotif(*gear);
        rewards.push_back({gear, 1, {}});
    }
    onNotifUpdate.Raise();
    return rewards;
}

void GearService::UpdateNotif(Gear& gear) {
    const auto summons = GetData<SummonSave>();
    const int id = static_cast<int>(gear.Id());
    // Has to be asked before ClaimItem below registers the id. When three gears of a new kind are
    // claimed together, only the first is marked as new.
    if (summons->IsFirstClaim(id)) {
        gear.NotifTag = GearNotifTag::New;
        _notificationService->Notify(NotificationMeta::NewGearUnlocked,
                                     NotificationEventData().SetValue("gearId", id));
    }
    summons->ClaimItem(id);
    summons->Save();
}

double GearService::GetTopCardTotalPower(int cardCount) const {
    std::vector<double> powers;
    for (const auto& gear : _inventory) powers.push_back(gear->Power);
    std::ranges::sort(powers, std::greater());
    // A negative cardCount leaves no cards, so only half of the deck's power remains in the
    // result.
    if (static_cast<int>(powers.size()) > cardCount)
        powers.resize(static_cast<std::size_t>(std::max(cardCount, 0)));
    // With powers 30, 20, 10, a cardCount of 2 and a deck of 40, this is (50 + 40) * 0.5 = 45.
    // Equipped gears can count in both sums.
    return (std::accumulate(powers.begin(), powers.end(), 0.0) + GetTotalPower()) * 0.5;
}

// The override can only lift the restrictions, not impose them: below the minimum level they are
// ignored whatever it says.
bool GearService::IgnoreDeckSlotRestrictions() const {
    return _ignoreDeckSlotRestrictionsOverride || PlayerLevel() < MinLevelForDeckRestriction;
}

Ref<GearService> GetGearService() { return BaseGameContext::Get<GearService>(); }

}  // namespace ombrik

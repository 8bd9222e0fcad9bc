/*
 * Computes levels, power, prices and food experience of gears from the tables it is built with,
 * and writes growth into each gear's record. A change goes to the record first, then
 * UpdateGearStats derives ELevel and Power from it, and onUpgrade is raised once the data is
 * saved. Wallet changes and equipping lead to the same two checks, which set or clear marks in
 * NotifTag, and the service is told when one has changed. Prices are only built here, for callers
 * to show or charge.
 */
#include "items/gears/GearUpgradeSystem.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearNotifTags.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/WorldMetaLockService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

// Indexed by the Order of a rarity and used as keys of the remote bonus table, so neither the
// sequence nor the spelling can change on its own.
constexpr const char* RarityNames[] = {"common", "uncommon", "rare", "epic", "legendary"};
constexpr int AnyEntity = -1;  // the quest sub-type for any gear

void Tell(const NotificationEvent& event,
          const NotificationEventData& data = NotificationEventData().SetValue("type", AnyEntity)) {
    GetNotificationService()->Notify(event, data);
}

// The index of a rank. Ranks beyond the table use its last row, since remote tables can be shorter than what
// players have.
std::size_t RowOf(int rank, const UpgradeInfos& infos) {
    // With 5 rows, rank 2 gives index 1, rank 7 gives 4 and rank 0 gives 0. The table needs at
    // least one row, since the upper bound of clamp must not be below 1.
    return static_cast<std::size_t>(std::clamp(rank, 1, static_cast<int>(infos.RankInfos.size())) - 1);
}

// The costs of levels follow a curve. It is computed with 32-bit floats, first the base and then the power.
float CostOfLevel(const UpgradeInfos& infos, int maxLevel, int eLevel) {
    // The base is chosen so that level 1 costs the start value and level maxLevel - 1 the final
    // one. From 100 to 1600 with maxLevel 6 it is the fourth root of 16, so the levels cost 100,
    // 200, 400, 800 and 1600.
    const float base = std::pow(infos.FinalUpgradeXPCost / infos.StartUpgradeXPCost,
                                1.0f / static_cast<float>(maxLevel - 2));
    return infos.StartUpgradeXPCost * std::pow(base, static_cast<float>(eLevel - 1));
}

// Counts by rarity first, so that a meal of three common dummies and one rare one makes two
// reports, of -3 and -1. The counts are negative because the dummies are spent.
void ReportEatenDummies(const std::vector<std::shared_ptr<Gear>>& eaten) {
    std::map<int, int> dummies;
    for (const auto& each : eaten) {
        if (each->IsDummy()) ++dummies[each->Rarity()->Order];
    }
    for (const auto& [rarity, count] : dummies)
        EconomyReports::DummyTransaction(GetItemService()->GetRarity(rarity), -count,
                                         TransactionLocation::UpgradesCards);
}

}  // namespace

GearUpgradeSystem::GearUpgradeSystem(GearService& service, DeckbuildingInfos infos,
                                     std::vector<DummiesExpValue> dummiesExpValues)
    : _service(service), _infos(std::move(infos)), _dummiesExpByRarity(std::move(dummiesExpValues)) {
    // A change in any of these currencies runs the same pass over the marks. The handlers capture
    // this, so the object must stay at its address while they are connected.
    for (const ItemNames id : {ItemNames::BlueCoins, ItemNames::RankToken, ItemNames::Gxp}) {
        _connections.emplace_back(
            GetWallet()->GetOnAmountChanged(id).Add([this](double change) { OnCurrencyChanged(change); }));
    }
    _connections.emplace_back(
        service.Deckbuilding().onEquip.Add([this](EquipEvent event) { OnEquip(event); }));
    _connections.emplace_back(
        service.Deckbuilding().onUnequip.Add([this](EquipEvent event) { OnUnequip(event); }));
}

const UpgradeInfos& GearUpgradeSystem::InfosOf(const Ref<RaritySO>& rarity) const {
    return _infos.RarityUpgradeInfos.at(static_cast<std::size_t>(rarity->Order));
}

const RankUpgradeInfos& GearUpgradeSystem::RankOf(const GearSerializer& record,
                                                  const Ref<RaritySO>& rarity) const {
    const UpgradeInfos& infos = InfosOf(rarity);
    return infos.RankInfos[RowOf(record.Rank, infos)];
}

// Adds the full length of each earlier rank. With ranks of 10, 20 and 30 levels, level 4 of rank 3
// is 10 + 20 + 4 = 34.
int GearUpgradeSystem::GetELevel(const GearSerializer& record, const Ref<RaritySO>& rarity) const {
    const UpgradeInfos& infos = InfosOf(rarity);
    int level = record.Level;
    for (std::size_t row = 0; row < RowOf(record.Rank, infos); ++row) level += infos.RankInfos[row].MaxLevel;
    return level;
}

int GearUpgradeSystem::GetMaxLevel(const GearSerializer& record, const Ref<RaritySO>& rarity) const {
    return RankOf(record, rarity).MaxLevel;
}

int GearUpgradeSystem::GetMaxRank(const Ref<RaritySO>& rarity) const {
    return static_cast<int>(InfosOf(rarity).RankInfos.size());
}

// Power grows by a constant factor from StartPower at level 1 to FinalPower at the last level of
// all ranks. From 10 to 1000 over 3 levels the factor is 10, so level 2 has 100, and a rank bonus
// of 5 makes it 105. The bonus is added before rounding down.
double GearUpgradeSystem::GetPower(const Ref<RaritySO>& rarity, int eLevel, int rank) const {
    if (!rarity) return 0;
    const UpgradeInfos& infos = InfosOf(rarity);
    const float base =
        std::pow(infos.FinalPower / infos.StartPower, 1.0f / static_cast<float>(infos.TotalLevels() - 1));
    return std::floor(infos.StartPower * std::pow(base, static_cast<float>(eLevel - 1)) +
                      static_cast<float>(GetRankUpPowerBonus(rarity->Order, rank)));
}

// Sums one entry for each rank gained after the first. With bonuses of 5 and 10, rank 1 gets 0,
// rank 2 gets 5, and rank 3 or any higher one gets 15. A rarity without a name or an entry gets 0.
int GearUpgradeSystem::GetRankUpPowerBonus(int rarityOrder, int rank) const {
    if (rarityOrder < 0 || rarityOrder >= static_cast<int>(std::size(RarityNames))) return 0;
    const auto& bonuses = GetRemoteConfiguration<RankUpPowerBonusConfig>()->RankUpPowerBonus();
    const auto found = bonuses.find(RarityNames[rarityOrder]);
    if (found == bonuses.end()) return 0;
    int bonus = 0;
    for (int i = 0; i < std::min(rank - 1, static_cast<int>(found->second.size())); ++i)
        bonus += found->second[i];
    return bonus;
}

void GearUpgradeSystem::UpdateGearStats(Gear& gear) const {
    // ELevel has to be set first, because GetPower(gear) reads it.
    gear.ELevel = GetELevel(*gear.Data, gear.Rarity());
    gear.Power = GetPower(gear);
}

float GearUpgradeSystem::GetExpToLevelUp(const GearSerializer& record, const Ref<RaritySO>& rarity) const {
    const UpgradeInfos& infos = InfosOf(rarity);
    // The curve is read at the level counted through all ranks, so it goes on rising across a
    // rank-up: after a first rank of 10 levels, level 1 of the second is priced as level 11.
    return static_cast<float>(
        Round(CostOfLevel(infos, infos.RankInfos.back().MaxLevel, GetELevel(record, rarity))));
}

// Each level is rounded before it is added, so buying two at once costs the same experience as
// buying them singly. The gain isn't cut at the maximum level, so callers must keep it in range.
// ELevel must be up to date.
double GearUpgradeSystem::GetExpToLevelUp(const Gear& gear, int levelGain) const {
    const int maxLevel = GetMaxLevel(gear);
    if (gear.Level() >= maxLevel) return 0;
    double experience = 0;
    for (int level = 0; level < levelGain; ++level) {
        experience += Round(double{CostOfLevel(InfosOf(gear.Rarity()), maxLevel, gear.ELevel + level)});
    }
    return experience;
}

// The price per point of experience comes from the present rank: 250 points at 0.5 cost 125 coins.
double GearUpgradeSystem::LevelupCoins(const Gear& gear, double experience) const {
    return Round(experience * RankOf(*gear.Data, gear.Rarity()).LevelupPrice);
}

std::unique_ptr<MultiCurrencyTransaction> GearUpgradeSystem::GetLevelupTransaction(const Gear& gear,
                                                                                   int levelGain) const {
    const double experience = GetExpToLevelUp(gear, levelGain);
    return std::make_unique<MultiCurrencyTransaction>(
        std::vector{CurrencyPrice(GetWallet()->Get(ItemNames::Gxp), experience),
                    CurrencyPrice(GetWallet()->Get(ItemNames::BlueCoins), LevelupCoins(gear, experience))});
}

// Walks a copy of the record up to the last level of the rank, so the gear itself stays as it is.
// It starts below zero because experience already held counts: with 20 held and two levels of 50
// and 60 to go, 90 are needed. At the last level the result is 0.
double GearUpgradeSystem::GetExpToLastLevel(const Gear& gear) const {
    const auto record = gear.Data->Copy();
    double experience = -record->Exp;
    for (const int last = GetMaxLevel(gear); record->Level < last; ++record->Level)
        experience += GetExpToLevelUp(*record, gear.Rarity());
    return std::max(experience, 0.0);
}

std::unique_ptr<CurrencyTransaction> GearUpgradeSystem::GetLevelupTransaction(const Gear& gear,
                                                                              double experience) const {
    const double counting = std::min(experience, GetExpToLastLevel(gear));
    return std::make_unique<CurrencyTransaction>(GetWallet()->Get(ItemNames::BlueCoins),
                                                 LevelupCoins(gear, counting));
}

namespace {

// Tokens are gathered over days. So who lacks some sees how far he is, "48/120".
class RankupTransaction : public MultiCurrencyTransaction {
public:
    using MultiCurrencyTransaction::MultiCurrencyTransaction;
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override {
        // Relies on the order in which GetRankupTransaction lists the prices: coins first, tokens
        // second.
        const CurrencyPrice &coins = Price().at(0), &tokens = Price().at(1);
        const double owned = tokens.Currency->Amount();
        const std::string progress = owned < tokens.Price ? NumberExtension::Format(owned) + "/" : "";
        return coins.Currency->GetPrice(coins.Price, purchasable, notPurchasable) + Separator +
               Format("<color={0}>{1}</color>", notPurchasable.ToText(), progress) +
               tokens.Currency->GetPrice(tokens.Price, purchasable, notPurchasable);
    }
};

}  // namespace

std::unique_ptr<MultiCurrencyTransaction> GearUpgradeSystem::GetRankupTransaction(const Gear& gear) const {
    // Ranks count from 1 and rows from 0, so the present rank is the index of the next one: a gear
    // of rank 2 reads row 2, the price of rank 3. At the last rank, at() throws.
    const RankUpgradeInfos& next = InfosOf(gear.Rarity()).RankInfos.at(static_cast<std::size_t>(gear.Rank()));
    return std::make_unique<RankupTransaction>(
        std::vector{CurrencyPrice(GetWallet()->Get(ItemNames::BlueCoins), next.RankupBlueCoinsPrice),
                    CurrencyPrice(GetWallet()->Get(ItemNames::RankToken), next.RankupCharmPrice)});
}

// Compares gears by value, since it gets a reference and not the shared pointer that IndexOf
// takes. Listeners get -1 for a gear that isn't in the inventory.
void GearUpgradeSystem::TellUpgrade(const Gear& gear) {
    const auto& inventory = _service.Inventory();
    const auto found = std::ranges::find_if(inventory, [&](const auto& each) { return *each == gear; });
    onUpgrade.Raise(found == inventory.end() ? -1 : static_cast<int>(found - inventory.begin()));
}

void GearUpgradeSystem::LevelUpGear(Gear& gear, int levelGain) {
    // Bought levels start empty: experience gathered towards the next level is dropped.
    gear.Data->Exp = 0;
    gear.Data->Level = static_cast<std::int16_t>(gear.Level() + levelGain);
    UpdateGearStats(gear);
    GetData<GearData>()->Save();
    // Sent once for each level, so that listeners who count level-ups get the right number when
    // several are bought together.
    for (int level = 0; level < levelGain; ++level) Tell(NotificationMeta::GearLevelUp);
    if (gear.Level() >= GetMaxLevel(gear))
        BaseGameContext::Get<WorldMetaLockService>()->Unlock(WorldMetaLockService::RANK_OFFERS);
    // Without a change of currency, both checks may set or clear their mark. Reaching the last
    // level can set the one for ranking up and clears the one for levelling up.
    UpdateCanRankup(gear);
    UpdateCanLevelup(gear);
    TellUpgrade(gear);
}

// Rank and level must both be stored before UpdateGearStats and UpdateCanRankup, which read the
// two together. Neither value is checked against the tables here.
void GearUpgradeSystem::SetGearRankAndLevel(Gear& gear, int rank, int level) {
    gear.Data->Exp = 0;
    gear.Data->Rank = static_cast<std::int16_t>(rank);
    gear.Data->Level = static_cast<std::int16_t>(level);
    UpdateGearStats(gear);
    GetData<GearData>()->Save();
    UpdateCanRankup(gear);
    // The empty braces replace the default data, so this event carries no "type".
    Tell(NotificationMeta::GearRankUp, {});
    TellUpgrade(gear);
}

float GearUpgradeSystem::GetSacrificeExp(const Gear& sacrifice, bool isSameFaction) const {
    if (sacrifice.IsDummy()) {
        // A dummy without a faction gets the bonus with every gear. The bonus multiplies its whole
        // value: 100 at a bonus of 1.5 gives 150.
        const float bonus = isSameFaction || !sacrifice.Faction() ? _infos.SameFactionXPBonus : 1;
        const auto& values = _dummiesExpByRarity.at(static_cast<std::size_t>(sacrifice.Rarity()->Order)).Exp;
        return static_cast<float>(Round(bonus * static_cast<float>(EntryAt(values, sacrifice.Rank() - 1))));
    }
    // For real gears the bonus applies only to the invested experience, not to the base value: 50
    // + 200 * 1.5 = 350.
    const float bonus = isSameFaction ? _infos.SameFactionXPBonus : 1;
    return static_cast<float>(
        Round(InfosOf(sacrifice.Rarity()).StartSellingXPValue + GetSacrificeInvestedExp(sacrifice) * bonus));
}

float GearUpgradeSystem::GetSacrificeInvestedExp(const Gear& sacrifice) const {
    float experience = sacrifice.Exp();
    const auto addLevels = [&](int rank, int count) {
        // A blank record is enough, because the cost of a level depends only on the rank and level
        // in it and on the rarity.
        GearSerializer record;
        record.Rank = static_cast<std::int16_t>(rank);
        for (record.Level = 1; record.Level <= count; ++record.Level) {
            experience += GetExpToLevelUp(record, sacrifice.Rarity());
        }
    };
    const UpgradeInfos& infos = InfosOf(sacrifice.Rarity());
    // Pulls a rank beyond the table back to its last row, so that the loop below stays inside
    // RankInfos. With 5 rows, rank 7 counts as 5.
    const int rank = static_cast<int>(RowOf(sacrifice.Rank(), infos)) + 1;
    // A level counts by what it took to leave it, so a gear at level 4 of its first rank has paid
    // for levels 1 to 3.
    addLevels(1, (rank == 1 ? sacrifice.Level() : infos.RankInfos[0].MaxLevel) - 1);
    for (int earlier = 2; earlier < rank; ++earlier)
        addLevels(earlier, infos.RankInfos[earlier - 1].MaxLevel);
    return experience;
}

// Foretells on a copy what feeding would do, with the same steps as Eat. With 20 held, 100 more
// and costs of 50 and 60, it rises two levels and keeps 10. At the last level of the rank the rest
// is dropped, as in FeedGear.
std::shared_ptr<GearSerializer> GearUpgradeSystem::CreateGearSerializerWithExp(const Gear& gear,
                                                                               double totalExp) const {
    auto record = gear.Data->Copy();
    double experience = record->Exp + totalExp;
    const int maxLevel = GetMaxLevel(gear);
    while (record->Level < maxLevel && experience >= GetExpToLevelUp(*record, gear.Rarity())) {
        experience -= GetExpToLevelUp(*record, gear.Rarity());
        ++record->Level;
    }
    record->Exp = record->Level < maxLevel ? static_cast<float>(experience) : 0;
    return record;
}

void GearUpgradeSystem::FeedGear(const std::shared_ptr<Gear>& gear,
                                 const std::vector<std::shared_ptr<Gear>>& food) {
    // A gear at the last level of its rank eats nothing, so the food stays in the inventory.
    if (!CanLevelUp(*gear)) return;
    std::vector<std::shared_ptr<Gear>> eaten;
    for (const auto& each : food) {
        // IndexOf gives -1 for null as well, so empty pointers drop out before Eat would
        // dereference them.
        const bool isOwned = _service.Inventory().IndexOf(each) >= 0;
        if (isOwned && each != gear && std::ranges::find(eaten, each) == eaten.end()) eaten.push_back(each);
    }
    if (eaten.empty()) return;
    for (const auto& each : eaten) Eat(*gear, *each);
    Tell(NotificationMeta::GearSacrifice, NotificationEventData().SetValue("gearsFed", eaten));
    // The last level of the rank is reached, so what is left over is not carried into the next
    // rank.
    if (!CanLevelUp(*gear)) {
        BaseGameContext::Get<WorldMetaLockService>()->Unlock(WorldMetaLockService::RANK_OFFERS);
        gear->Data->Exp = 0;
    }
    _service.Remove(eaten);
    UpdateGearStats(*gear);
    UpdateCanRankup(*gear);
    GetData<GearData>()->Save();
    onFeedGear.Raise(gear, eaten);
    // Has to follow the removal, which can shift the gear's index in the inventory.
    TellUpgrade(*gear);
    // The list still holds the removed gears, so their rarity can be read here.
    ReportEatenDummies(eaten);
}

void GearUpgradeSystem::Eat(Gear& gear, const Gear& food) {
    GearSerializer& record = *gear.Data;
    record.Exp += GetSacrificeExp(gear, food);
    // One meal can give several levels, and the cost is computed anew for each. With 130 held and
    // costs of 50 and 60, two levels are gained and 20 remain. The cost comes from the record and
    // not from ELevel, which FeedGear refreshes only after the meal.
    while (CanLevelUp(gear) && record.Exp >= GetExpToLevelUp(gear)) {
        record.Exp -= GetExpToLevelUp(gear);
        ++record.Level;
        Tell(NotificationMeta::GearLevelUp);
        EconomyReports::OnLevelUp(gear.Id(), false, 0, 1, record.Level);
    }
}

std::vector<std::shared_ptr<Gear>> GearUpgradeSystem::GetFeedableGear() const {
    return _service.Unequipped();
}

// Takes a percentage of the food value: 40 percent of 250 gives 100. Passing false leaves out the
// faction bonus, except for dummies without a faction, which GetSacrificeExp grants it anyway.
double GearUpgradeSystem::GetGxpBreakAmount(const Gear& gear) const {
    const float part =
        static_cast<float>(GetRemoteConfiguration<GearGxpUpgradeSystem>()->BreakValuePct) / 100.0f;
    return Round(double{part * GetSacrificeExp(gear, false)});
}

std::vector<RewardData> GearUpgradeSystem::Break(const std::shared_ptr<Gear>& gear,
                                                 TransactionLocation location) {
    if (_service.Inventory().IndexOf(gear) < 0) return {};  // a second press
    const double amount = GetGxpBreakAmount(*gear);
    // The gear goes before the reward is claimed, so a call that comes in during the claim finds
    // nothing to break and returns an empty list.
    _service.Remove(gear);
    return GetItemService()->Reward().Claim(ItemNames::Gxp, amount, location);
}

bool GearUpgradeSystem::ShouldBreakGear(const Gear& gear) const {
    const auto config = GetRemoteConfiguration<GearGxpUpgradeSystem>();
    if (Has(gear.NotifTag, GearNotifTag::New) || !config->Activate || !gear.Rarity()) return false;
    // Indexed by the Order of the rarity. The two lowest convert whenever the system is active,
    // and the others have a remote switch each.
    const bool converts[] = {true, true, config->ConvertGxpRare, config->ConvertGxpEpic,
                             config->ConvertGxpLegendary};
    const int order = gear.Rarity()->Order;
    if (order < 0 || order >= static_cast<int>(std::size(converts)) || !converts[order]) return false;
    // Needs an owned gear with the same Id. One that is already in the inventory matches itself,
    // so for it the checks above decide.
    return std::ranges::any_of(_service.Inventory(),
                               [&](const auto& owned) { return owned->Id() == gear.Id(); });
}

std::vector<std::shared_ptr<Item>> GearUpgradeSystem::BreakDuplicate(const std::vector<RewardData>& rewards) {
    std::vector<std::shared_ptr<Item>> broken;
    for (const RewardData& reward : rewards) {
        // Gives null for rewards that aren't gears, and these are passed over.
        const auto gear = std::dynamic_pointer_cast<Gear>(reward.Item);
        if (!gear || !ShouldBreakGear(*gear)) continue;
        Break(gear, TransactionLocation::DuplicateCards);
        broken.push_back(gear);
    }
    return broken;
}

bool GearUpgradeSystem::UpdateCanRankup(Gear& gear, double change) const {
    if (gear.IsDummy()) return false;
    // Whether it is due depends on level and rank alone, not on what the wallet holds. With a
    // change of 0 the mark may go either way.
    const bool isSet = Has(gear.NotifTag, GearNotifTag::CanRankup), isDue = HasRankUpConditions(gear);
    if (isSet == isDue || (isSet ? change > 0 : change < 0)) return false;
    gear.NotifTag = isDue ? With(gear.NotifTag, GearNotifTag::CanRankup)
                          : Without(gear.NotifTag, GearNotifTag::CanRankup);
    return true;
}

// Called for each gear whenever a coin arrives, so it doesn't create a transaction.
bool GearUpgradeSystem::CanPayLevelup(const Gear& gear) const {
    const double experience = GetExpToLevelUp(gear, 1);
    return experience <= GetWallet()->GetAmount(ItemNames::Gxp) &&
           LevelupCoins(gear, experience) <= GetWallet()->GetAmount(ItemNames::BlueCoins);
}

bool GearUpgradeSystem::CanPayRankup(const Gear& gear) const {
    // The conditions must be checked first, since GetRankupTransaction throws for a gear of the
    // last rank.
    return HasRankUpConditions(gear) && GetRankupTransaction(gear)->PurchasableChecker()->IsPurchasable();
}

bool GearUpgradeSystem::UpdateCanLevelup(Gear& gear, double change) const {
    const bool isSet = Has(gear.NotifTag, GearNotifTag::CanLevelup);
    // Leaves before any cost is computed when the change can't matter: a gain can't make a payable
    // level too dear, nor a loss make one payable.
    if (isSet ? change > 0 : change < 0) return false;
    const bool isDue = CanLevelUp(gear) && CanPayLevelup(gear);
    if (isSet == isDue) return false;
    gear.NotifTag = isDue ? With(gear.NotifTag, GearNotifTag::CanLevelup)
                          : Without(gear.NotifTag, GearNotifTag::CanLevelup);
    return true;
}

void GearUpgradeSystem::OnCurrencyChanged(double change) {
    bool hasChanged = false;
    // The right side of |= is evaluated even when the flag is already true, so no gear is skipped,
    // as it would be with ||.
    for (const auto& gear : _service.Inventory()) hasChanged |= UpdateCanRankup(*gear, change);
    if (GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate) {
        // Level-up marks are renewed only for the gears in the current deck, while rank-up marks
        // cover the whole inventory.
        for (const Slot<Gear>& slot : *_service.Deckbuilding().CurrentDeck()) {
            if (!slot.IsEmpty()) hasChanged |= UpdateCanLevelup(*slot.Content(), change);
        }
    }
    if (hasChanged) _service.onNotifUpdate.Raise();
}

void GearUpgradeSystem::OnEquip(EquipEvent event) {
    // Source is an index into the inventory, and a negative one stands for no gear.
    if (event.Source < 0) return;
    Gear& gear = *_service.Inventory()[event.Source];
    bool hasChanged = UpdateCanRankup(gear);
    if (GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate) hasChanged |= UpdateCanLevelup(gear);
    if (hasChanged) _service.onNotifUpdate.Raise();
}

void GearUpgradeSystem::OnUnequip(EquipEvent event) {
    if (event.Source < 0) return;  // the slot was empty
    // Clears the whole tag, New and CanRankup included. If ranking up is still due, the next gain
    // of a watched currency or a call of RefreshNotifications sets that mark again.
    _service.Inventory()[event.Source]->NotifTag = GearNotifTag::None;
    _service.onNotifUpdate.Raise();
}

}  // namespace ombrik

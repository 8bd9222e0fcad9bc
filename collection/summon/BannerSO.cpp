/*
 * Answers what a banner costs, what it can give and whether it gets a badge, and lets remote
 * values overwrite the data behind these answers in memory. Loading checks the reward lines;
 * ApplyModifier then changes prices, weights, the pity target and cooldowns in the same objects
 * that the other methods read. Weights are the source of the chances, and percentages are derived
 * from them. Prices are lists whose order decides which one is offered.
 */
#include "collection/summon/BannerSO.h"

#include <algorithm>

#include "collection/summon/SummonTables.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/Screen.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "items/rewards/RewardLook.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "sdk_bridge/age/MinorRestrictionService.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(BannerSO, (ID, "id"), TransactionLocation, _nameLocKey, (_token, Optional), Screen,
         (ButtonArtwork, Optional), PageColor, _buttonArtworkColor, _buttonArtworkGlowColor, BannerReward,
         _summonX1Transactions, _summonX10Transactions, _bannerLinkedFeatures, _hasLimitedRV)

namespace {

// By rarity, like BannerSO::RaritiesID.
constexpr std::array GxpRaritiesID{ItemNames::GxpCardCommon, ItemNames::GxpCardUncommon,
                                   ItemNames::GxpCardRare, ItemNames::GxpCardEpic,
                                   ItemNames::GxpCardLegendary};

// The table that a line of this table refers to, or null.
Ref<RewardSO> TableOf(const std::shared_ptr<ItemDrop>& drop) {
    return drop && drop->Item ? drop->Item.As<RewardSO>() : nullptr;
}

Ref<RaritySO> RarityOf(const ItemDrop& drop) { return RarityWith(drop.Options, drop.Item->Rarity); }

// Sets the percentages, which add up to 100. They aren't rounded, because players add them up.
void ShareOut(const std::vector<std::shared_ptr<ItemDrop>>& drops) {
    // Weights of 1 and 3 become 25 and 75. With a total of 0 the shares are 0, which avoids a
    // division by zero.
    float total = 0;
    for (const auto& drop : drops) total += drop->Weight;
    for (const auto& drop : drops) drop->Percentage = total > 0 ? drop->Weight / total * 100 : 0;
}

// Writes into the first drop that fits, through the table's shared pointers, so even a const table
// changes for everyone who uses it. A rate of 0.05 becomes a weight of 5. If no drop fits, the
// table stays as it is.
void SetRate(const RewardSO& table, float rate, const char* name,
             const std::function<bool(const ItemSO&)>& isMeant) {
    const auto drop = std::ranges::find_if(
        table.Drops, [&](const auto& each) { return each && each->Item && isMeant(*each->Item); });
    if (drop != table.Drops.end())
        (*drop)->Weight = std::max(rate, 0.0f) * 100;  // a negative weight would mean that it always drops
    else
        Log::Warning(
            Format("BannerSO {0}: ApplyModifier - No drop found for rarity: {1}", table.Path(), name));
}

// The position in rates picks the rarity, so rates[2] goes to the drop whose item is of
// "rare_rarity".
void ModifyRarities(const RewardSO& table, const std::array<float, 5>& rates) {
    for (std::size_t i = 0; i < rates.size(); ++i)
        SetRate(table, rates[i], BannerSO::RaritiesID[i], [i](const ItemSO& item) {
            return item.Rarity && item.Rarity->Id == BannerSO::RaritiesID[i];
        });
}

void ModifyGxpCardRate(const RewardSO& table, const std::array<float, 5>& rates) {
    for (std::size_t i = 0; i < rates.size(); ++i)
        SetRate(table, rates[i], BannerSO::RaritiesID[i],
                [i](const ItemSO& item) { return item.Id == GxpRaritiesID[i]; });
}

}  // namespace

// A bad line stops the load with a FormatError that names both assets. GetDescription relies on
// this, as it reads an item's rarity without testing it.
void BannerSO::OnLoaded() {
    for (const auto& drop : BannerReward->Drops) {
        if (!drop || !drop->Item) continue;
        const auto refuse = [&](const char* why) {
            throw FormatError(
                Format("bannerReward: {0} in {1} {2}", drop->Item->Path(), BannerReward->Path(), why));
        };
        if (drop->Weight < 0) refuse("has a weight below 0");
        if (!drop->Item->Rarity) refuse("has no rarity");
    }
}

// What it gives

float SummonCategory::GetPercentageForDrop(const ItemDrop& drop) const {
    // Turns a share of the category into a share of the banner: 25 percent of a category that has
    // 40 percent gives 10.
    return Drops.empty() ? 0 : drop.Percentage * (Percentage / 100);
}
// Takes the first drop for all, so the figure fits the others only if their weights equal its own.
float SummonCategory::GetPercentagePerGear() const {
    return Drops.empty() ? 0 : GetPercentageForDrop(*Drops.front());
}

// A line that refers to a table becomes a category of its own, while gears that the banner lists
// itself are collected first and then grouped by rarity.
std::vector<SummonCategory> BannerSO::GetDropCategories() const {
    std::vector<SummonCategory> categories;
    std::vector<std::shared_ptr<ItemDrop>> listed;  // gears that don't belong to any table
    for (const auto& drop : BannerReward->Drops) {
        if (!std::dynamic_pointer_cast<SimpleDrop>(drop)) continue;
        // Loose gears are copied, because ShareOut later overwrites their percentages and the
        // banner keeps its own.
        if (const auto table = TableOf(drop))
            categories.push_back({RarityOf(*drop), drop->Percentage, ItemNamesHelper::IsGXP(table->Id), table,
                                  table->GetPossibleRewards(1, 100)});
        else
            listed.push_back(drop->Copy());
    }
    // If there are only loose gears and the banner's table has a rarity, they form one category of
    // 100 percent under it, whatever their own rarities are.
    if (categories.empty() && !listed.empty() && BannerReward->Rarity) {
        categories.push_back({BannerReward->Rarity, 100, false, nullptr, std::move(listed)});
    } else {
        for (const auto& drop : listed) {
            const auto rarity = RarityOf(*drop);
            // Only categories without a table are matched, so a loose gear isn't mixed into a
            // table of the same rarity.
            auto category = std::ranges::find_if(
                categories, [&](const auto& each) { return !each.Reward && each.Rarity == rarity; });
            // Inserting can move the vector's memory, so the iterator that insert returns replaces
            // the old one.
            if (category == categories.end())
                category = categories.insert(category, {rarity, 0, false, nullptr, {}});
            category->Percentage += drop->Percentage;
            category->Drops.push_back(drop);
        }
    }
    // Has to follow the sums above, which need percentages of the whole banner. Two loose gears of
    // one rarity with 3 and 1 percent, and weights in that ratio, first make a category of 4 and
    // only now become 75 and 25 inside it.
    for (const SummonCategory& category : categories) ShareOut(category.Drops);
    return categories;
}

void BannerSO::OnSummoned(int amount) const {
    for (const auto& feature : _bannerLinkedFeatures) feature->IncrementSummonsAmount(amount);
}

// Texts

std::string BannerSO::GetLocalizedName() const { return Localization::GetTranslation(_nameLocKey); }
std::string BannerSO::GetRawLocalizedName() const { return Localization::GetRawTranslation(_nameLocKey); }

std::string BannerSO::GetDescription() const {
    std::string rarities;
    for (const auto& drop : BannerReward->Drops) {
        if (!drop || !drop->Item || drop->Weight <= 0) continue;
        const auto table = TableOf(drop);
        if (table && table->Drops.empty()) continue;
        // A table is judged by its first drop, so one that starts with something other than a gear
        // adds no rarity.
        if (!(table ? table->Drops.front()->Item : drop->Item).As<ScriptableGear>()) continue;
        const std::string name = drop->Item->Rarity->ColoredLocalizedName();
        if (rarities.find(name) == std::string::npos) AddToList(rarities, name, ", ");
    }
    return Format(Localization::GetTranslation("guaranteedGear"), rarities);
}

// Prices

const std::shared_ptr<ITransaction>& BannerSO::GetFirstPurchasableTransaction(SummonType type) const {
    // The order of the list is the order of preference. If nothing can be paid, the last price
    // that may be offered is returned, so there is still one to show: with tokens before gems and
    // neither owned, an adult gets the gem price and a minor the token price. The list must not be
    // empty, because back() is the last resort.
    const auto& prices = type == SummonType::X1 ? _summonX1Transactions : _summonX10Transactions;
    const bool isMinor = BaseGameContext::Get<MinorRestrictionService>()->IsMinor();
    const auto isOffered = [&](const auto& price) { return !isMinor || !IsGemTransaction(price); };
    for (const auto& price : prices) {
        if (price->PurchasableChecker()->IsPurchasable() && isOffered(price)) return price;
    }
    const auto last = std::find_if(prices.rbegin(), prices.rend(), isOffered);
    return last != prices.rend() ? *last : prices.back();
}

bool BannerSO::HasSummonPurchasable() const {
    return std::ranges::any_of(std::array{SummonType::X1, SummonType::X10}, [this](SummonType type) {
        // Asks once more, because the returned price may be the fallback that the player can't
        // pay.
        return GetFirstPurchasableTransaction(type)->PurchasableChecker()->IsPurchasable();
    });
}

bool BannerSO::HasFreeSummonPurchasable() const {
    if (_summonX1Transactions.empty()) return false;
    // Looks at the first X1 price alone, so a free price further down the list doesn't count.
    const auto& first = _summonX1Transactions.front();
    return first->PurchasableChecker()->IsPurchasable() && Unwrap<FreeTransaction>(first);
}

bool BannerSO::IsGemTransaction(const std::shared_ptr<ITransaction>& transaction) {
    return AsGemPrice(transaction) != nullptr;
}

std::shared_ptr<ITransaction> BannerSO::GetFirstX1TimedFeature() const {
    const auto timed = std::ranges::find_if(_summonX1Transactions, [](const auto& price) {
        return dynamic_cast<const ITimedFeature*>(price.get()) != nullptr;
    });
    return timed == _summonX1Transactions.end() ? nullptr : *timed;
}

TimeLimitedRV& BannerSO::TimeLimitedRV() {
    // Created from the ID on first use and then kept, so an interval set by ModifyTimers is still
    // there for later callers.
    if (!_timeLimitedRVReference) _timeLimitedRVReference = std::make_unique<ombrik::TimeLimitedRV>(ID);
    return *_timeLimitedRVReference;
}

// What remote tables change

void BannerSO::ApplyModifier(const GachaBannerModifier& modifier) {
    // For costs, the pity target and the timers, a value of 0 or less keeps the present setting.
    // Rates differ: there, 0 is a real value that becomes the drop's weight.
    ModifySummonCost(_summonX1Transactions, modifier.SummonX1Cost);
    ModifySummonCost(_summonX10Transactions, modifier.SummonX10Cost);
    ModifyRates(modifier);
    ModifyPity(modifier.PitySystemNbSummons);
    ModifyTimers(modifier);
}

void BannerSO::ModifySummonCost(std::vector<std::shared_ptr<ITransaction>>& transactions, int cost) const {
    if (cost < 1) return;
    // Only the first matching price changes. It is replaced by a new object, so anyone who still
    // holds the old pointer keeps the old cost.
    for (auto& price : transactions) {
        if (!std::dynamic_pointer_cast<CurrencyTransaction>(price) || !IsGemTransaction(price)) continue;
        price = std::make_shared<CurrencyTransaction>(GetWallet()->Get(ItemNames::Diamonds), cost);
        return;
    }
    Log::Warning("BannerSO: ApplyModifier - No transaction found in banner " + ID);
}

// A paid summon always gives something: rates without any chance above 0 are ignored.
void BannerSO::ModifyRates(const GachaBannerModifier& modifier) const {
    // Copies the pointers, not the drops, so the test below sees the new weights. The order
    // matches the saved weights, which lets them be put back by index.
    auto drops = BannerReward->Drops;
    std::erase(drops, nullptr);
    std::vector<float> before;
    for (const auto& drop : drops) before.push_back(drop->Weight);
    ModifyRarities(*BannerReward, modifier.RarityProbabilityModifiers);
    ModifyGxpCardRate(*BannerReward, modifier.GxpCardProbabilityModifiers);
    if (std::ranges::none_of(drops, [](const auto& drop) { return drop->Weight > 0; })) {
        Log::Warning("BannerSO: ApplyModifier - No chance is left for anything in banner " + ID);
        for (std::size_t i = 0; i < drops.size(); ++i) drops[i]->Weight = before[i];
    }
    // Percentages derive from the weights and would otherwise stay at their old values.
    BannerReward->RefreshPercentage();
}

void BannerSO::ModifyPity(int summons) const {
    // Changes the first feature only, and not its counter: with 8 summons counted, lowering the
    // target from 10 to 5 makes the reward claimable at once.
    if (summons < 1) return;
    if (_bannerLinkedFeatures.empty())
        Log::Warning("BannerSO: ApplyModifier - No Linked Feature found to apply pity system");
    else
        _bannerLinkedFeatures.front()->SetTargetAmount(summons);
}

void BannerSO::ModifyTimers(const GachaBannerModifier& modifier) {
    for (const auto& price : _summonX1Transactions) {
        const auto cooldown = std::dynamic_pointer_cast<AnchoredCooldownTransactionDecorator>(price);
        if (!cooldown) continue;
        if (modifier.FreeSummonIntervalHours > 0 && Unwrap<FreeTransaction>(price))
            cooldown->ModifyCooldown(modifier.FreeSummonIntervalHours);
        else if (modifier.RVSummonIntervalHours > 0 && Unwrap<AdTransaction>(price))
            cooldown->ModifyCooldown(modifier.RVSummonIntervalHours);
    }
    if (modifier.RVSummonIntervalHours <= 0) return;
    // A positive interval turns the limited RV on even if the banner's data left it off.
    _hasLimitedRV = true;
    TimeLimitedRV().ModifyInterval(modifier.RVSummonIntervalHours);
}

// Badges

bool BannerUtility::CanTryToShowRV(BannerSO& banner) {
    // Tested first, so that this call creates no TimeLimitedRV for a banner that doesn't use one.
    if (!banner.HasLimitedRV()) return false;
    banner.TimeLimitedRV().RefreshStatus();
    return banner.TimeLimitedRV().IsAvailable() &&
           PlayerLevel() >= GetRemoteConfiguration<ABGachaTimers>()->RVApparitionLevel &&
           !banner.HasFreeSummonPurchasable() && !TutorialHelpers::IsInTutorial(TutorialId::Summon);
}

bool BannerUtility::ShouldShowNotifForBanner(BannerSO& banner) {
    const auto price = Unwrap<CurrencyTransaction>(banner.GetFirstPurchasableTransaction(SummonType::X1));
    // Minors are offered a price in tokens also when they have none.
    const bool hasToken = price && banner.Token() && price->Currency() == banner.Token() &&
                          banner.Token()->Amount() >= price->Amount();
    if (TutorialHelpers::AreMainTutorialsCompleted()) return hasToken || CanTryToShowRV(banner);
    return hasToken && TutorialHelpers::IsTutorialCompleted(TutorialId::Summon);  // he can use it by himself
}

}  // namespace ombrik

/*
 * Turns items, lists of rewards and drop tables into one number, an amount of gems, so that unlike
 * things can be compared. Both overloads of Of lead to OfOne, which tries one way of pricing after
 * another and takes the first that applies. A drop table leads back to Of for its drops, so tables
 * may nest but mustn't contain themselves. Banners and conversions are looked up again for each
 * item, so a result holds only for the configuration and the player's level at that moment.
 */
#include "tools/pricing/GemValues.h"

#include <algorithm>
#include <map>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonTables.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "items/prices/IAPTransaction.h"
#include "items/prices/TransactionSO.h"
#include "platform/content/Assets.h"
#include "run/config/BossAndRevive.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

namespace {

// The values of items that can't be bought alone. Dummies are worth the experience that they give to a gear.
const std::map<ItemNames, double> NotSoldAlone{{ItemNames::RankToken, 5}, {ItemNames::BossGem, 20}};
// A dummy that gives 64 experience is worth 64 / 32 = 2 gems, and one Gxp 1 / 32.
constexpr double ExperienceForAGem = 32;

double ExperienceOf(const ScriptableGear& dummy) {
    constexpr bool isSameFaction = true;  // players feed dummies to gears of the same faction
    return GetGearService()->UpgradeSystem().GetSacrificeExp(*dummy.AsGear(1, 1), isSameFaction);
}

std::vector<GachaBannerModifier> Banners() {
    return CSVGachaDataProvider(GetRemoteConfiguration<ABGachaBanner>()->CSV, "").GetGachaBannerModifiers();
}

// The price of the cheapest summon with that gear. Each rarity that a banner can give has the same share of its price.
double OfGear(const ScriptableGear& gear) {
    if (gear.IsDummy()) return ExperienceOf(gear) / ExperienceForAGem;
    // 0 stands for "no price yet": the first banner that fits sets the price, and only later ones
    // are compared with it.
    double price = 0;
    for (const GachaBannerModifier& banner : Banners()) {
        const auto& chances = banner.RarityProbabilityModifiers;
        const double chance = chances.at(static_cast<std::size_t>(gear.Rarity->Order));
        // Rarities with a chance of 0 take no share of the price. The check below also keeps them
        // out of the division.
        const auto rarities = chances.size() - static_cast<std::size_t>(std::ranges::count(chances, 0));
        if (chance <= 0) continue;
        // With a cost of 300, a chance of 0.1 and three possible rarities, ten summons for 3000
        // give one such gear on average, and a third of that, 1000, is its price.
        const double own = banner.SummonX1Cost / chance / static_cast<double>(rarities);
        price = price == 0 ? own : std::min(price, own);
    }
    return price;
}

// A token is worth the price of its summon in gems, or the average result of a summon that isn't sold. 0 if
// the item is no token.
double OfToken(const ItemSO& item) {
    for (const auto& banner : Assets::LoadAll<BannerSO>("summon")) {
        if (!banner->Token() || banner->Token()->Id != item.Id) continue;
        // The price of a sold banner goes before the value of its results, so the table is only
        // used if no entry has this ID.
        for (const GachaBannerModifier& sold : Banners())
            if (sold.BannerID == banner->ID) return sold.SummonX1Cost;
        return GemValues::OfTable(*banner->BannerReward);
    }
    return 0;
}

// The order of the checks matters where several fit: an item that gems can be converted to gets
// that rate, even if it is in NotSoldAlone too.
double OfOne(const Ref<ItemSO>& item) {
    if (item->Id == ItemNames::Diamonds) return 1;
    if (item->Id == ItemNames::Gxp) return 1 / ExperienceForAGem;
    if (const auto table = item.As<RewardSO>()) return GemValues::OfTable(*table);
    if (const auto gear = item.As<ScriptableGear>()) return OfGear(*gear);
    // GetAmountOut(1) is what one gem buys, so the value is its inverse: at 200 coins for a gem, a
    // coin is worth 0.005.
    if (const auto* coins = GetWallet()->GetConversion(ItemNames::Diamonds, item->Id))
        return 1 / coins->GetAmountOut(1);
    if (item->Id == ItemNames::BossModeTicket) {
        const auto shop = GetRemoteConfiguration<BossTicketShopConfig>();
        return static_cast<double>(shop->TicketPrices.at(0)) / shop->TicketsTransactions.at(0);
    }
    if (const auto found = NotSoldAlone.find(item->Id); found != NotSoldAlone.end()) return found->second;
    // OfToken answers 0 for anything but a token, which must end in the error below rather than in
    // a value of 0.
    if (const double token = OfToken(*item); token > 0) return token;
    throw NotFoundError("Nobody knows what a " + NameOf(item->Id) + " is worth.");
}

}  // namespace

double GemValues::Of(const Ref<ItemSO>& item, double amount) { return amount * OfOne(item); }

double GemValues::Of(const std::vector<RewardAmountPair>& rewards) {
    double sum = 0;
    for (const RewardAmountPair& reward : rewards) sum += Of(reward.Reward, reward.Amount);
    return sum;
}

double GemValues::OfTable(const RewardSO& table) {
    // A weighted table gives one of its drops, so weights of 1 and 3 mean chances of 0.25 and
    // 0.75. In other tables each drop has its own chance, and a weight of 0.5 is one half.
    const bool isChoice = table.DropStrategy == DropStrategy::Weighted;
    // Only positive weights compete. A negative one marks a certain drop, which counts in full and
    // takes no chance from the others.
    double weights = 0, sum = 0;
    for (const auto& drop : table.Drops)
        if (drop && drop->Weight > 0) weights += drop->Weight;
    for (const auto& drop : table.Drops) {
        if (!drop || drop->Weight == 0) continue;
        const double chance = drop->Weight < 0 ? 1 : isChoice ? drop->Weight / weights : drop->Weight;
        const DropRange range = drop->GetDropRange();
        // The middle of the range stands for the average amount: 15 for a drop of 10 to 20.
        sum += chance * Of(drop->Item, (range.Min + range.Max) / 2);
    }
    return sum;
}

// If packs sell 500 gems for $5 and 1100 for $10, then $20 are worth 2200 gems, at the rate of the
// $10 pack. Below the price of the cheapest pack the result is 0, which callers must expect. Each
// pack in the folder must be an IAPTransaction with a ClaimReward as its result.
double GemValues::OfDollars(double price) {
    double dearest = 0, rate = 0;
    for (const auto& pack : Assets::LoadAll<TransactionSO>("shop/GemPacks")) {
        const auto sale = std::dynamic_pointer_cast<IAPTransaction>(pack->Transaction);
        const double cost = Grindle::GetProduct(sale->ProductId())->UsdPrice;
        if (cost > price || cost < dearest) continue;
        dearest = cost;
        rate = std::dynamic_pointer_cast<ClaimReward>(pack->Result)->Amount() / cost;
    }
    return rate * price;
}

}  // namespace ombrik

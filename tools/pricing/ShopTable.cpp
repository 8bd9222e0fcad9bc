/*
 * Lists what the shop sells and gives away, with its value in gems at several player levels and
 * the ratio of value to price. PrintShop hands one ShopTable to a function for each kind of sale,
 * which finds the sales and passes on a price, a wanted range and a function that makes the
 * rewards. ShopTable::Print calls this function once for each level, after setting the level in
 * the shared GameParams, so rewards that depend on it must be made inside. Any ratio out of range
 * marks its row and turns the final result to false.
 */
#include "tools/pricing/ShopTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <functional>

#include "commerce/ads/AdConfigs.h"
#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/deals/DailyDealsRemoteConfig.h"
#include "commerce/deals/DailyDealsService.h"
#include "commerce/offers/OfferPackConfigService.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearSystemSO.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/IAPTransaction.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/RewardProvider.h"
#include "items/rewards/RewardSO.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Split.h"
#include "sdk_bridge/Grindle.h"
#include "tools/pricing/GemValues.h"

namespace ombrik {

namespace {

// The heading and the rows both loop over these levels, so a new one adds its columns to both.
// After a row the shared level stays at the last of them.
constexpr std::array Levels{5, 10, 25, 50};

using Rewards = std::vector<RewardAmountPair>;

// The wanted ratio of value to price.
struct Wanted {
    // A Most of 0 switches the check off, as in Anything.
    double Least = 0, Most = 0;
};
constexpr Wanted Anything{}, PlainPack{1, 1.3}, Bulk{1.1, 1.3}, Deal{1.3, 1.6}, AllDeals{1.8, 2.3},
    StoreBundle{2, 3}, Pyramid{3, 4}, StarterPack{4.5, 5.5}, StepOfAChain{1.6, 2.5}, GrandPrize{1.6, 4.5};

struct Price {
    std::string Text;
    double Gems = 0;  // 0 if it is free or costs a video
};
// Below the price of the cheapest gem pack, the amount in gems is 0, and Print shows no ratio and
// checks nothing.
Price Dollars(double price) { return {fmt::format("${:.2f}", price), GemValues::OfDollars(price)}; }
Price Gems(double price) { return {fmt::format("{} gems", price), price}; }
double PriceOf(const std::string& product) {
    const auto sold = Grindle::GetProduct(product);
    if (!sold) throw NotFoundError("The store doesn't sell " + product + ".");
    return sold->UsdPrice;
}
// The amount of a CurrencyTransaction is taken as gems, so it must be a sale for gems. What is
// neither of both kinds counts as free.
Price PriceOf(const ITransaction& sale) {
    if (const auto* store = dynamic_cast<const IAPTransaction*>(&sale))
        return Dollars(PriceOf(store->ProductId()));
    if (const auto* gems = dynamic_cast<const CurrencyTransaction*>(&sale)) return Gems(gems->Amount());
    return {"free"};
}

std::string ToText(const Rewards& rewards) {
    std::string text;
    for (const RewardAmountPair& reward : rewards)
        AddToList(text, fmt::format("{:.0f} {}", reward.Amount, NameOf(reward.Reward->Id)), ", ");
    return text;
}

// Its result starts as true and can only turn false, so one object must go through all sections to
// judge the whole shop.
class ShopTable {
public:
    // The widths must match those in Print: 28 and 10, then 7 for each value and 6 for each ratio.
    void PrintHeading(const char* text) {
        fmt::print("\n{:<28}{:>10}", text, "price");
        for (const int level : Levels) fmt::print("{:>7}", fmt::format("at {}", level));
        for (const int level : Levels) fmt::print("{:>6}", fmt::format("x{}", level));
        fmt::print("  gives\n");
    }
    // `rewards` is a function, since the result may depend on the player's level.
    void Print(const std::string& name, const Price& price, const Wanted& wanted,
               const std::function<Rewards()>& gives) {
        std::string values, factors, goods, before;
        bool isWrong = false;
        for (const int level : Levels) {
            // Must come before gives() and GemValues::Of, since amounts and values of coins can
            // both depend on the level.
            GetData<GameParams>()->AnalyticsTracking = level;
            const Rewards rewards = gives();
            const double value = GemValues::Of(rewards);
            const double factor = price.Gems > 0 ? value / price.Gems : 0;
            constexpr double rounding = 0.005;
            // One level out of range is enough to mark the row. The tolerance accepts what rounds
            // to a limit in print: with a Most of 1.3, a ratio of 1.304 passes and 1.306 doesn't.
            // Free things are never wrong.
            isWrong |= price.Gems > 0 && wanted.Most > 0 &&
                       (factor < wanted.Least - rounding || factor > wanted.Most + rounding);
            values += fmt::format("{:>7.0f}", value);
            factors += price.Gems > 0 ? fmt::format("{:>6.2f}", factor) : fmt::format("{:>6}", "");
            // exchange() stores the new text and returns that of the level before, so goods are
            // listed only where they change: 100, 100, 200 and 200 coins appear as 100 and 200.
            // Amounts that differ by less than the rounding of ToText may count as the same.
            if (const auto text = ToText(rewards); text != std::exchange(before, text))
                AddToList(goods, text, " | ");
        }
        fmt::print("{:<28}{:>10}{}{}  {}", name, price.Text, values, factors, goods);
        if (isWrong) fmt::print("  WANTED {} to {}", wanted.Least, wanted.Most);
        fmt::print("\n");
        _isAsWanted &= !isWrong;
    }
    bool IsAsWanted() const { return _isAsWanted; }

private:
    bool _isAsWanted = true;
};

Rewards ToRewards(const std::vector<std::shared_ptr<ItemDrop>>& drops) {
    Rewards rewards;
    // Takes the least amount of each range and every drop as certain, whatever its weight. So a
    // pack is judged by its minimum, unlike a table in GemValues, which counts with averages.
    for (const auto& drop : drops) rewards.push_back({drop->Item, drop->GetDropRange().Min});
    return rewards;
}

void PrintPacks(ShopTable& table, const char* folder, const Wanted& wanted) {
    table.PrintHeading(folder);
    for (const auto& sale : Assets::LoadAll<TransactionSO>(std::string("shop/") + folder)) {
        // Shows only the last part of the path. Without a slash, rfind() gives npos, and adding 1
        // wraps it to 0, which keeps the whole path.
        table.Print(sale->Path().substr(sale->Path().rfind('/') + 1), PriceOf(*sale->Transaction), wanted,
                    [&] { return ToRewards(sale->Result->GetDrops()); });
    }
}

// Each larger pack must give more for the same money.
void PrintGemPacks(ShopTable& table) {
    table.PrintHeading("GemPacks");
    for (const auto& sale : Assets::LoadAll<TransactionSO>("shop/GemPacks")) {
        const double dollars =
            PriceOf(std::dynamic_pointer_cast<IAPTransaction>(sale->Transaction)->ProductId());
        // One cent less keeps the pack itself out, so this is what its money buys at the rate of
        // the next smaller one. With 500 gems for $5 and 1100 for $10, the $10 pack is compared
        // with 1000 gems and gets a ratio of 1.1.
        const double smaller = GemValues::OfDollars(dollars - 0.01) * dollars / (dollars - 0.01);
        // Dollars() would price a pack by its own rate, so every ratio would be 1. The smallest
        // pack has nothing to be compared with, hence Anything.
        table.Print(sale->Path().substr(sale->Path().rfind('/') + 1),
                    {fmt::format("${:.2f}", dollars), smaller}, smaller > 0 ? PlainPack : Anything,
                    [&] { return ToRewards(sale->Result->GetDrops()); });
    }
}

RewardAmountPair ToReward(const DailyDealReward& reward) {
    const auto id = EnumFromName<ItemNames>(reward.Type, true);
    if (!id) throw NotFoundError("There is no item " + reward.Type + ".");
    // A dummy has no single item of its own: the rarity picks the drop that stands for it, and a
    // missing one counts as 0.
    if (*id == ItemNames::GearDummy)
        return {GearSystemSO::GetDummyDropByRarity(reward.Rarity.value_or(0)), double(reward.Amount)};
    return {GetItemService()->Get(*id), double(reward.Amount)};
}

// Includes the alternative rewards for players who lack a feature.
void PrintDeals(ShopTable& table) {
    table.PrintHeading("Deals of the day");
    constexpr double prices[] = {50, 100, 200};
    const auto service = GetDailyDealsService();
    for (int weekday = 0; weekday < 7; ++weekday) {
        const std::string day = DailyDealsService::ToDayKey(weekday);
        Rewards all;
        // The position links each price to its pack, so `prices` must keep the order of PACK_IDS.
        for (std::size_t pack = 0; pack < std::size(prices); ++pack) {
            const auto rewards = service->GetDealByDay(day, DailyDealsService::PACK_IDS[pack]);
            // Only the first reward goes into the set of three; the others replace it for some
            // players and would be counted twice. A pack without rewards throws here.
            all.push_back(ToReward(rewards.at(0)));
            // Compares addresses, not contents, to find the first reward, so the loop must go by
            // reference.
            for (const DailyDealReward& reward : rewards)
                table.Print(&reward == &rewards.front() ? day : "  or", Gems(prices[pack]), Deal,
                            [&] { return Rewards{ToReward(reward)}; });
        }
        // The three cost 350 one by one. Deals at 1.3 to 1.6 are then worth 455 to 560, which is
        // 1.8 to 2.2 times the 250 gems asked here, and so the wanted range is higher.
        table.Print("  all three", Gems(250), AllDeals, [&] { return all; });
    }
}

Wanted WantedOf(const OfferPackConfig& offer) {
    if (offer.Family == OfferFamily::StarterPack) return StarterPack;
    return offer.Family == OfferFamily::Customizable ? StoreBundle : Pyramid;
}

void PrintOffers(ShopTable& table) {
    table.PrintHeading("Offers");
    const auto offers = BaseGameContext::Get<OfferPackConfigService>();
    for (const OfferType type : offers->GetConfiguredOfferTypes()) {
        const OfferPackConfig& offer = offers->GetOfferConfig(type);
        const Price price = Dollars(PriceOf(offer.ProductKey));
        const auto& choice = offer.CustomizableOfferRewards;
        if (!choice) {
            table.Print(NameOf(type), price, WantedOf(offer), [&] {
                // The price is paid once, so the rewards of all days count together.
                Rewards all;
                for (const Rewards& day : offer.Rewards) all.insert(all.end(), day.begin(), day.end());
                return all;
            });
            continue;
        }
        // Any choice must be worth its price.
        for (const RewardAmountPair& pick : choice->SelectableRewards)
            table.Print(NameOf(type), price, WantedOf(offer), [&] {
                // Each row is a buyer who takes the same thing every time: a pick of 100 with a
                // SelectionAmount of 2 gives 200. Values grow evenly with amounts, so a mixed
                // choice lies between these rows and needs none of its own.
                return Rewards{choice->BaseReward, {pick.Reward, pick.Amount * choice->SelectionAmount}};
            });
    }
}

void PrintChains(ShopTable& table) {
    for (const auto& feature : Tesker::TeskerLive::FeatureClient()->GetActiveFeatures()) {
        const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(feature);
        // Other features, and those without this tag, aren't chains for this table.
        if (!chain || ChainedOfferUtility::GetTagValueByPrefix(chain->Tags, "AppearAt:").empty()) continue;
        table.PrintHeading(("Chain " + chain->Id).c_str());
        for (int step = 0; step < chain->TotalChainSteps(); ++step) {
            const auto sale = ChainedOfferUtility::ToITransaction(*chain->Features[step]);
            const bool isStore = dynamic_cast<const IAPTransaction*>(sale.get()) != nullptr;
            const bool isLast = step + 1 == chain->TotalChainSteps();
            // A step sold for money is judged as a bundle even if it is the last. Free steps get a
            // range too, but Print doesn't check them, as their price is 0.
            table.Print(chain->Features[step]->Id, PriceOf(*sale),
                        isStore  ? StoreBundle
                        : isLast ? GrandPrize
                                 : StepOfAChain,
                        [&] {
                            Rewards rewards;
                            for (const auto& reward : ChainedOfferUtility::GetStepRewards(*chain, step))
                                rewards.push_back(reward.Pair);
                            return rewards;
                        });
        }
    }
}

void PrintGifts(ShopTable& table) {
    // Gifts have no price in gems, so these rows only inform and can't change the result.
    table.PrintHeading("Gifts");
    for (const ItemNames id : {ItemNames::Diamonds, ItemNames::BlueCoins, ItemNames::GreenCoins})
        table.Print("every day", {"free"}, Anything, [&]() -> Rewards {
            const double gems = RewardProvider::GetFreebiesAmount(id, 0);
            // The amount is in gems and becomes coins at the rate of the level that Print has set.
            // An item without a conversion keeps the amount as it is.
            const auto* converter = GetWallet()->GetConversion(ItemNames::Diamonds, id);
            return {{GetItemService()->Get(id), converter ? converter->GetAmountOut(gems) : gems}};
        });
    const auto* surprise = GetRemoteConfiguration<RvPlacementRemoteConfig>()->GetPlacement("rotating_daily");
    for (const auto& [name, amount] : surprise->Rewards.AsObject())
        table.Print("surprise", {"video"}, Anything, [&]() -> Rewards {
            return {{GetItemService()->Get(*EnumFromName<ItemNames>(name)), amount.AsDouble()}};
        });
}

}  // namespace

// The order of the calls is that of the printed sections. The result may only be read after the
// last of them.
bool PrintShop() {
    ShopTable table;
    PrintGemPacks(table);
    PrintPacks(table, "CoinPacks", PlainPack);
    PrintPacks(table, "Bundles", StoreBundle);
    PrintPacks(table, "Bulk", Bulk);
    PrintDeals(table);
    PrintOffers(table);
    PrintChains(table);
    PrintGifts(table);
    return table.IsAsWanted();
}

}  // namespace ombrik

/*
 * Starts the game with each of four sets of broken values and checks that the mistakes are logged
 * while the shop and the daily chests go on working. For each set the loop clears the log, starts
 * the game, puts up the shop, buys coins and opens a chest, and only then compares the log. The
 * two helpers work on the game's global services, so Start has to come before them.
 */
#include "commerce/deals/DailyDealsService.h"
#include "common/names/ItemNames.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/TransactionSO.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

void BuyCoins() {
    GetWallet()->Add(ItemNames::Diamonds, 10);
    const double before = GetWallet()->GetAmount(ItemNames::BlueCoins);
    const auto pack = Assets::Load<TransactionSO>("shop/CoinPacks/Small");
    // The coins are compared straight after this call and the callback refers to locals, so the
    // transaction has to answer before it returns.
    pack->Transaction->ExecuteTransaction(
        [&](bool isPaid) {
            if (isPaid) pack->Result->OnTransactionCompleted({}, TransactionLocation::Packs);
        },
        TransactionLocation::Packs);
    EXPECT_GT(GetWallet()->GetAmount(ItemNames::BlueCoins), before);
}

// With any values the player gets each chest exactly once.
void OpenChest() {
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    const auto chests = GetDailyChestService();
    chests->Refresh();
    chests->EarnChestProgress(10, true);
    chests->ClaimChestProgress();
    const int slot = chests->GetFirstChest();
    if (slot < 0) return GetData<DailyChestSave>()->Save();  // without slots each look begins their day anew
    chests->UpgradeChestAtSlot(slot);
    // The first opening must give something and the second nothing, which shows that a slot pays
    // out once.
    EXPECT_FALSE(chests->OpenChest(slot, TransactionLocation::DailyChestOpen).empty());
    EXPECT_TRUE(chests->OpenChest(slot, TransactionLocation::DailyChestOpen).empty());
}

TEST_F(VariantTest, BrokenValuesAreNamedAndTheShopSellsTheRest) {
    const std::pair<const char*, std::vector<const char*>> cases[] = {
        {"BrokenDeals",
         {"DailyDealsRemoteConfig: sunday.pack_50: there is no item Rubies",
          "sunday.pack_50: -3 RankToken can't be sold", "sunday.pack_100: there is no rarity 99",
          "there is no day \"someday\""}},
        {"BrokenPlacements",
         {"FullScreenInterstitialRemoteConfig.conditions cannot be read: moon: expected an integer",
          "RvPlacementRemoteConfig: rotating_daily: there is no item Rubies",
          "rotating_daily: no amount of Diamonds"}},
        {"BrokenPacks",
         {"ABOfferPacks: PyramidRankCalendar: there is no day \"moonday\"",
          "'STARTER_JIRO' has invalid rewards", "'STARTER_ROBOT' is unknown"}},
        {"BrokenProgress",
         {"DailyChestConfig: SlotsRefreshTimerHours: the shortest period is an hour",
          "SlotsDefault: without slots there are no chests", "ChestCheckpointWaves: they don't ascend"}}};
    for (const auto& [file, messages] : cases) {
        SCOPED_TRACE(file);
        // Cleared before the start, since values may already be complained about while the game
        // loads.
        log.Clear();
        Start(file);
        Instantiate(Assets::Load<SceneObject>("shop/Products"));
        Play(0.5);
        BuyCoins();
        OpenChest();
        EXPECT_EQ(GetDailyDealsService()->Today().size(), 3u);
        // A message may come as a warning or as an error; only its text matters.
        for (const char* message : messages)
            EXPECT_TRUE(log.Contains(LogLevel::Warning, message) || log.Contains(LogLevel::Error, message))
                << message;
        EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    }
}

}  // namespace
}  // namespace ombrik

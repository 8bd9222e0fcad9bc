/*
 * Follows goods from their configured texts to the price on a button. Product and offer
 * definitions are parsed from remote JSON when a service is initialised and are then found by id,
 * while purchase definitions come from an asset. The bulk sale is driven by its timer, which
 * brings the next set when it completes, and by the wallet that pays its buttons. Finally a store
 * button is checked against the products for which something is given.
 */
#include "commerce/bulk/BulkSale.h"
#include "commerce/catalogues/PurchaseService.h"
#include "commerce/deals/DailyDealsRemoteConfig.h"
#include "commerce/deals/DailyDealsService.h"
#include "commerce/prices/PurchaseButton.h"
#include "commerce/spare/CatalogueConfigs.h"
#include "commerce/spare/CurrencyPurchaseIAPButtonController.h"
#include "commerce/spare/OfferService.h"
#include "commerce/spare/ProductService.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using ShopCataloguesTest = GameTest;

TEST_F(ShopCataloguesTest, KnowProductsAndOffersByTheirIds) {
    GetRemoteConfiguration<ProductRemoteConfig>()->ProductJsonConfig =
        R"({"Products": [{"Id": "gems", "ItemId": "Diamonds"}]})";
    // This is a reference to the configured text, so the later assignment changes what the next
    // service reads. The text has to be set before InitializeAsync, which parses it.
    auto& offers = GetRemoteConfiguration<OfferRemoteConfig>()->OfferJsonConfig;
    offers =
        R"({"Offers": [{"Id": "week", "OfferPurchases": [{"PurchaseId": "gems.80", "PurchaseStockAmount": 2}]}]})";
    Products::ProductService productService;
    productService.InitializeAsync().Forget();
    EXPECT_EQ(productService.GetDefinition("gems").ItemId, ItemNames::Diamonds);
    Offers::OfferService offerService;
    offerService.InitializeAsync().Forget();
    EXPECT_EQ(offerService.GetDefinition("week").OfferPurchases.at(0).PurchaseStockAmount, 2);
    EXPECT_THROW(offerService.GetDefinition("month"), NotFoundError);
    const auto config = Assets::Create<Purchases::PurchaseConfigSO>();
    config->PurchaseConfig.Purchases = {{.Id = "gems.80", .IapProductId = "com.ombrik.gems.80"}};
    const Purchases::PurchaseService purchases(config);
    EXPECT_EQ(purchases.GetDefinition("gems.80").IapProductId, "com.ombrik.gems.80");
    EXPECT_THROW(purchases.GetDefinition("gems.81"), NotFoundError);
    // Two offers with one id would make GetDefinition ambiguous, so the whole initialisation
    // fails. The failure is kept in the returned task and is therefore asked for, not caught.
    offers = R"({"Offers": [{"Id": "week"}, {"Id": "week"}]})";
    Offers::OfferService twice;
    EXPECT_TRUE(twice.InitializeAsync().IsFailed());
}

// Whoever buys one offer gets the others of its set cheaper. The next day has another set, at full price.
TEST_F(ShopCataloguesTest, TheBulkSaleGetsCheaperWithEachOfferAndChangesDaily) {
    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    gems->Add(1000 - gems->Amount());
    const auto section = Instantiate(Assets::Load<SceneObject>("shop/BulkSection"));
    section->SetActive(true);
    Engine::Step(0.1);
    // Collected anew at each call, because a bought offer drops out and the rest move up: after
    // index 1 is bought, index 1 means what was the third offer.
    const auto buttons = [&] { return section->GetComponentsInChildren<PurchaseButton>(); };
    const auto costs = [&] {
        std::string text;
        for (const auto& button : buttons())
            text += Format("{0} ",
                           std::dynamic_pointer_cast<CurrencyTransaction>(button->Transaction())->Amount());
        return text;
    };
    GetData<BulkOfferingsSave>()->ActiveOfferIndex = 2;  // the summons follow
    Timer::TryGet(BulkSaleController::TIMER_TAG)->Complete();
    ASSERT_EQ(costs(), "100 210 290 ");
    const auto summons = GetWallet()->Get(ItemNames::SpecialSummonToken);
    const double before = summons->Amount();
    // The middle offer costs 210 of the 1000 gems, which leaves 790. One purchase takes a tenth
    // off the others, 100 to 90 and 290 to 261. The second takes another tenth of the full price,
    // so 290 becomes 232.
    buttons()[1]->Purchase();
    EXPECT_EQ(gems->Amount(), 790);
    EXPECT_EQ(summons->Amount(), before + 1);
    EXPECT_EQ(costs(), "90 261 ");  // the one that was bought shows no price
    buttons()[0]->Purchase();
    EXPECT_EQ(costs(), "232 ");
    gems->Add(-gems->Amount());
    buttons()[0]->Purchase();
    EXPECT_EQ(costs(), "232 ") << "it isn't paid";

    // Completing the timer stands for the end of the day. The saved purchases must go with the old
    // set, or they would lower the prices of the new one.
    Timer::TryGet(BulkSaleController::TIMER_TAG)->Complete();
    Engine::Step(0.1);
    EXPECT_EQ(buttons().size(), 3u);
    EXPECT_TRUE(GetData<BulkOfferingsSave>()->BulkOfferingSave.empty());
    EXPECT_TRUE(Timer::TryGet(BulkSaleController::TIMER_TAG));

    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    const auto left = section->FindBelow("BulkTime")->GetComponent<Text>();
    const std::string earlier = left->GetText();
    Engine::Step(7200);
    Engine::Step(1);
    EXPECT_NE(left->GetText(), earlier);

    // What is a deal today stands above, and is cheaper.
    const auto deals = GetDailyDealsService();
    // Today's deals are overwritten before the timer brings the next set, because the set is
    // compared with them when it appears. Of its three offers one is left, at 400.
    GetRemoteConfiguration<DailyDealsRemoteConfig>()->Deals[deals->GetTodayAndRemaining().first] = {
        {"pack_50", {{"RankToken", 14}}},
        {"pack_100", {{"MysterySummonToken", 1}}},
        {"pack_200", {{"GearDummy", 1, 3}}}};
    Timer::TryGet(BulkSaleController::TIMER_TAG)->Complete();
    EXPECT_EQ(costs(), "400 ") << "neither a summon nor an epic dummy";
}

// It could take money for nothing.
TEST_F(ShopCataloguesTest, AStoreButtonSellsNoProductThatNothingGives) {
    // The product id is spliced into the object's JSON, so that both buttons differ in nothing
    // else.
    const auto canSell = [](const std::string& product) {
        return MakeObject(
                   R"({"CurrencyPurchaseIAPButtonController": {"currency": "items/Diamonds", "descriptionText": "Text", "iapProductKey": ")" +
                   product + R"("}, "children": [{"name": "Text", "rect": "9x9", "Text": {}}]})")
            ->GetComponent<CurrencyPurchaseIAPButtonController>()
            ->CanBePurchased();
    };
    EXPECT_TRUE(canSell("com.ombrik.gems.80"));
    EXPECT_FALSE(canSell("com.ombrik.gems.81"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "com.ombrik.gems.81"));
}

}  // namespace
}  // namespace ombrik

#include "commerce/bulk/BulkSale.h"
#include "commerce/catalogues/OfferService.h"
#include "commerce/catalogues/ProductService.h"
#include "commerce/catalogues/PurchaseService.h"
#include "common/config/Offers.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using ShopCataloguesTest = GameTest;

TEST_F(ShopCataloguesTest, KnowProductsAndOffersByTheirIds) {
    GetRemoteConfiguration<ProductRemoteConfig>()->ProductJsonConfig =
        R"({"Products": [{"Id": "gems", "ItemId": "Diamonds"}]})";
    auto& offers = GetRemoteConfiguration<OfferRemoteConfig>()->OfferJsonConfig;
    offers = R"({"Offers": [{"Id": "week", "OfferPurchases": [{"PurchaseId": "gems.80", "PurchaseStockAmount": 2}]}]})";
    Products::ProductService productService;
    productService.InitializeAsync().Forget();
    EXPECT_EQ(productService.GetDefinition("gems").ItemId, ItemNames::Diamonds);
    Offers::OfferService offerService;
    offerService.InitializeAsync().Forget();
    EXPECT_EQ(offerService.GetDefinition("week").OfferPurchases.at(0).PurchaseStockAmount, 2);
    EXPECT_THROW(offerService.GetDefinition("month"), NotFoundError);
    const Purchases::PurchaseService purchases;
    EXPECT_EQ(purchases.GetDefinition("gems.80").IapProductId, "com.ombrik.gems.80");
    EXPECT_THROW(purchases.GetDefinition("gems.81"), NotFoundError);
    offers = R"({"Offers": [{"Id": "week"}, {"Id": "week"}]})";
    Offers::OfferService twice;
    EXPECT_TRUE(twice.InitializeAsync().IsFailed());
}

TEST_F(ShopCataloguesTest, TheBulkSaleShowsWhatThePlayerCanPayAndChangesDaily) {
    const auto page = MakeObject(R"({"BulkSaleController": {"bulkOfferingPrefab": "Offer", "spawnTransform": "List", "timerText": "Time"},
        "children": [{"name": "List"}, {"name": "Time", "rect": "100x50", "Text": {}},
            {"name": "Offer", "BulkOfferingItem": {"yesAffordRoot": "Yes", "noAffordRoot": "No"},
             "children": [{"name": "Yes"}, {"name": "No"}]}]})");
    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    gems->Add(100 - gems->Amount());
    ScriptableBulkSaleCollection collection;
    for (const char* pack : {"Pack50", "Pack100", "Pack200"})
        collection.ShopItemData.push_back(Assets::Load<TransactionSO>(std::string("shop/DailyDeals/") + pack));
    const auto sale = page->GetComponent<BulkSaleController>();
    sale->SpawnOffering(collection);
    std::string shown;
    for (const auto& item : page->FindBelow("List")->GetComponentsInChildren<BulkOfferingItem>())
        shown += item->Owner()->FindBelow("Yes")->IsActive() ? "yes " : "no ";
    EXPECT_EQ(shown, "yes yes no ");

    StepUntil([] { return Timer::TryGet(BulkSaleController::TIMER_TAG) != nullptr; });
    Timer::TryGet(BulkSaleController::TIMER_TAG)->Complete();
    EXPECT_EQ(GetData<BulkOfferingsSave>()->ActiveOfferIndex, 1);
    EXPECT_TRUE(Timer::TryGet(BulkSaleController::TIMER_TAG));
}

}  // namespace
}  // namespace ombrik

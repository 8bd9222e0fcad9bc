// Errands with goods of the shop that cost gems or videos, or are free.

#include "commerce/CurrencyFreebieController.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/Chest.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "tools/shoppers/Shopper.h"

namespace ombrik {

namespace {

void BuyCoins(Shopper& shopper) {
    shopper.Begin("buying coins");
    shopper.Press(shopper.Any(Assets::LoadAll<TransactionSO>("shop/CoinPacks")));
}

// Rolls its content before it pays. Claim stands in the callback, so the content is only given if
// the button reports that the price of 20 was paid.
void BuyChest(Shopper& shopper) {
    // Static, so the table is loaded by the first call and kept for later ones.
    static const auto table = CSVChestProvider::Load();
    const auto settings = shopper.Any(GetItemService()->GetAll<ChestSO>());
    const Chest chest(settings, table.at(settings->Id).ToDrops(20));
    shopper.Begin("opening " + settings->Path());
    shopper.Press(std::make_unique<CurrencyTransaction>(GetWallet()->Get(ItemNames::Diamonds), 20), [&] {
        GetItemService()->Reward().Claim(chest.Content(), 1, TransactionLocation::DailyChestOpen);
    });
}

// Shows the prefab at `path` for one purchase. The section gets two frames before its buttons are
// looked up. Press returns when the button has answered or 600 frames have passed, and the section
// must last until then, so Destroy comes at the end. If there are no buttons, nothing is bought.
void BuyIn(const char* path, const char* what, Shopper& shopper) {
    const auto section = Instantiate(Assets::Load<SceneObject>(path), UIManager::Instance()->Owner());
    section->SetActive(true);
    Shopper::Wait(2);
    shopper.Begin(what);
    const auto buttons = section->GetComponentsInChildren<PurchaseButton>();
    if (!buttons.empty()) Shopper::Press(*shopper.Any(buttons));
    Destroy(section);
}

void BuyDeal(Shopper& shopper) { BuyIn("shop/DailyDealsSection", "a deal of the day", shopper); }
void BuyInBulk(Shopper& shopper) { BuyIn("shop/BulkSection", "an offer of the bulk sale", shopper); }

void TakeFreebie(Shopper& shopper) {
    const auto page = Instantiate(Assets::Load<SceneObject>("shop/Products"), UIManager::Instance()->Owner());
    page->SetActive(true);
    Shopper::Wait(1);
    shopper.Begin("a freebie");
    const auto freebies = page->GetComponentsInChildren<CurrencyFreebieController>();
    // Only a claimable RandomFreebieController is watched. For the others Watch would wait 600
    // frames for the end of a video, so they are simply pressed, even if they can't be claimed.
    if (const auto freebie = shopper.Any(freebies);
        !freebie->IsClaimable() || !freebie.As<RandomFreebieController>())
        freebie->OnPressed();
    else
        Shopper::Watch([&] { freebie->OnPressed(); });
    Destroy(page);
}

}  // namespace

// BuyDeal stands here twice to get two entries in the draw of Shopper::Act.
const std::vector<Errand> ShopErrands{BuyCoins, BuyChest, BuyDeal, BuyDeal, BuyInBulk, TakeFreebie};

}  // namespace ombrik

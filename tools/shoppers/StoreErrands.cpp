// Errands with goods of the store that cost real money.

#include <fmt/format.h>

#include "actions/blessings/BlessingsService.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/offers/CustomizableOfferPopup.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/BaseGameContext.h"
#include "items/prices/IAPTransaction.h"
#include "items/prices/TransactionSO.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "run/speed/DoubleSpeedService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"
#include "tools/shoppers/Shopper.h"
#include "trials/Possessions.h"

namespace ombrik {

namespace {

// Draws the folder first, so gem packs and bundles are equally likely, however many there are of
// each.
void BuyPack(Shopper& shopper) {
    const auto pack =
        shopper.Any(Assets::LoadAll<TransactionSO>(shopper.Below(2) == 0 ? "shop/GemPacks" : "shop/Bundles"));
    shopper.Begin("buying " + pack->Path());
    shopper.Order(pack);
}

// Buys a product that can only be bought once.
void BuyForGood(Shopper& shopper) {
    const auto product =
        shopper.Any<std::string>({DoubleSpeedService::PRODUCT, BlessingsService::UnlimitedProduct,
                                  FullScreenInterstitialService::NO_ADS_PRODUCT});
    // Leaves before Begin, as a product he already has leads to no purchase that a loss could be
    // blamed on.
    if (GrindleHelper::HasPurchasedProduct(product)) return;
    shopper.Begin("buying " + product);
    // Goes to the store directly, without a PurchaseButton. GoodsOf tells the Ledger what the
    // store will owe.
    shopper.Order(GoodsOf(product), [&] { Grindle::Purchase(Bundle(product)); });
}

// The customizable offer is left out because its goods depend on what the player picks.
// BuyOwnOffer buys it through its popup.
OfferType AnyPack(Shopper& shopper) {
    auto packs = BaseGameContext::Get<OfferPackConfigService>()->GetConfiguredOfferTypes();
    std::erase(packs, OfferType::CUSTOMIZABLE_OFFER);
    return shopper.Any(packs);
}

// Checked twice: CanPurchase before anything is reported, and the button in Order before the store
// is asked.
void BuyOfferPack(Shopper& shopper) {
    const OfferType type = AnyPack(shopper);
    if (!IOfferService::CanPurchase(type)) return;
    shopper.Begin("buying " + NameOf(type));
    const auto& product = BaseGameContext::Get<OfferPackConfigService>()->GetOfferConfig(type).ProductKey;
    shopper.Order(product, std::make_shared<IAPTransaction>(product, type, false));
}

// Claiming is free, so it doesn't go through Order. Begin comes even if there is nothing to claim,
// which only changes the name of the current errand.
void ClaimOfferPack(Shopper& shopper) {
    const OfferType type = AnyPack(shopper);
    shopper.Begin("a day of " + NameOf(type));
    if (IOfferService::CanClaim(type)) IOfferService::Claim(type);
}

// The expected goods are the base reward and the two picked ones. They must match what is selected
// in the popup, or the Ledger would report a difference.
void BuyOwnOffer(Shopper& shopper) {
    const auto popup = Popup::New<CustomizableOfferPopup>({}, false).Build();
    const auto items = popup->Owner()->GetComponentsInChildren<SelectableOfferItemView>();
    const auto& config =
        BaseGameContext::Get<OfferPackConfigService>()->GetOfferConfig(OfferType::CUSTOMIZABLE_OFFER);
    std::vector<RewardAmountPair> picks{config.CustomizableOfferRewards->BaseReward};
    // Takes one of the items 0 to 2 and one of 3 to 5: if the draws are 1 and 2, these are the
    // items 1 and 5. With fewer than six items `at` may throw.
    for (const int item : {shopper.Below(3), 3 + shopper.Below(3)}) {
        items.at(item)->SelectPressed.Raise();
        picks.push_back(items.at(item)->Reward());
    }
    shopper.Begin("an offer of his own");
    const auto button = popup->Owner()->GetComponentInChildren<PurchaseButton>();
    if (button->IsPurchasable()) shopper.Order(GoodsOf(picks), [&] { button->Purchase(); });
    // Order lets frames pass, in which the popup may have gone, so it is only closed if it still
    // exists.
    if (popup) popup->Close();
}

}  // namespace

// With two entries each, packs and claims of offer packs are drawn twice as often as the other
// errands.
const std::vector<Errand> StoreErrands{BuyPack,        BuyPack,        BuyForGood, BuyOfferPack,
                                       ClaimOfferPack, ClaimOfferPack, BuyOwnOffer};

}  // namespace ombrik

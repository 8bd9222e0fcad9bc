/*
 * Lists the shop's pages, offers and purchase popups as named stops, each with an action that
 * brings it up. Building the list opens nothing: the actions run when a stop is visited, and look
 * up menus, services and features only then. Where a view depends on configuration or on an
 * earlier purchase, its action arranges that first and opens the view afterwards. Those changes go
 * into shared objects and aren't undone here, so stops visited later in the same game meet them
 * too.
 */
#include "commerce/offers/OfferVariants.h"
#include "playtest/walks/LobbyStops.h"

#include "commerce/BuyGemsCanvasController.h"
#include "commerce/IAPCanvasController.h"
#include "commerce/ads/InterstitialPopUps.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/EventButton.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/offers/FirstOpUp.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/offers/OfferPackTabPopup.h"
#include "commerce/prices/GetItemPopups.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/WarningPopup.h"
#include "items/views/RewardPopup.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "lobby/notices/RvConsecutiveLoss.h"
#include "modes/boss/BossTicketViews.h"
#include "platform/content/Assets.h"
#include "platform/scene/Scene.h"
#include "platform/ui/controls/ScrollRect.h"
#include "playtest/walks/MakeStops.h"
#include "run/blessings/BlessingsPopUp.h"
#include "run/speed/SpeedUpButtons.h"

namespace ombrik {

namespace {

// The shop's page, scrolled down: the upper end has a stop of its own.
LobbyStop ShopFurtherDown(const char* name, float part) {
    // `part` is copied into both lambdas, because the inner one runs when the outer one has long
    // returned.
    return {name, [part] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
                // The tab is given time to open before its content is looked up and moved.
                Tween::DelayedCall(0.5f, [part] {
                    const auto products = GetOpenMainMenu()->Owner()->FindBelow("Products");
                    // The scroll position counts from the lower end, 1 being the top, while `part`
                    // counts from the top. So 0.2 becomes 0.8, a little way down, and 1 becomes 0,
                    // the very end.
                    products->GetComponent<ScrollRect>()->SetVerticalNormalizedPosition(1 - part);
                });
            }};
}
// The shop's page at a section with that name.
LobbyStop ShopAt(const char* name, const char* section) {
    // Only the pointer to the section's name is captured, so it must outlive the list, as a string
    // literal does. The name has to be that of an object below the shop, since the result of the
    // search is passed on without a check.
    return {name, [section] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
                Tween::DelayedCall(0.5f, [section] {
                    // Fetched after the delay and not before the click, so that it is the
                    // controller of the tab that is then open.
                    const auto shop = IAPCanvasController::Instance();
                    shop->MoveToPosition(shop->Owner()->FindBelow(section));
                });
            }};
}
// Opens the offer on any day. `prepare` changes its state; by default it can be bought.
LobbyStop Offer(
    const char* name, OfferType type, void (*prepare)(OfferType) = [](OfferType) {}) {
    return {name, [type, prepare] {
                // With all seven days in each calendar, the weekday on which the walk happens
                // makes no difference. The three calendars are set for each offer, whichever of
                // them its type needs.
                const std::vector<std::string> days{"sunday",   "monday", "tuesday", "wednesday",
                                                    "thursday", "friday", "saturday"};
                ABOfferPacks::GetConfig()->PyramidRankCalendar = days;
                ABOfferPacks::GetConfig()->PyramidSummonCalendar = days;
                GetRemoteConfiguration<CustomizableOfferConfig>()->OfferCalendar = days;
                // Comes after the calendars and before opening, so that a purchase made here finds
                // the offer on its day and the popup opens with the changed state.
                prepare(type);
                IOfferService::Open(type, [] {});
            }};
}

}  // namespace

// The names are those by which stops are told apart, so each must occur once. Window and Card are
// given a type alone where the view needs no data, and a function that fills it where it does.
std::vector<LobbyStop> ShopStops() {
    return {
        Page("IAPCanvasController", TabId::IAPShop),
        ShopFurtherDown("ShopDeals", 0.2f),
        ShopAt("ShopBulk", "BulkSale"),
        ShopFurtherDown("ShopBundles", 0.5f),
        ShopFurtherDown("ShopCoins", 0.75f),
        ShopFurtherDown("ShopEnd", 1),
        Window<BlessingsPopUp>(),
        Card<RvConsecutiveLossPopUp>(),
        Window<SpeedUpPopupController>(),
        Card<PreFsPopUp>(),
        Card<AdBreakPopUp>(),
        {"RevampStarterPackPopup",
         [] {
             // Set at each visit, just before opening, so the stop doesn't depend on what the
             // configuration says otherwise.
             ABOfferPacks::GetConfig()->RevampStarterPackEnabled = true;
             IOfferService::Open(OfferType::STARTER_SHADE, [] {});
         }},
        Offer("RankPyramidPopup", OfferType::RANK_PYRAMID_1),
        Offer("SummonPyramidPopup", OfferType::SUMMON_PYRAMID_1),
        Offer("PyramidToClaim", OfferType::RANK_PYRAMID_2,
              [](OfferType type) { IOfferService::Purchase(type); }),
        Offer("PyramidThatWaits", OfferType::SUMMON_PYRAMID_2,
              [](OfferType type) {
                  // The order matters, since a claim needs a purchase before it. This stop and the
                  // one above use the second pyramids, which leaves the first ones unbought for
                  // the stops that show them for sale.
                  IOfferService::Purchase(type);
                  IOfferService::Claim(type);
              }),
        Offer("CustomizableOfferPopup", OfferType::CUSTOMIZABLE_OFFER),
        Window<CustomizableOfferRewardPopup>([](auto& popup) { popup.Initialize(SomeRewards(), true); }, 1.5),
        {"ConfirmationPurchasePopUp",
         [] {
             // The popup isn't opened directly. It is switched on here and then appears by way of
             // a real purchase button, so the stop also covers the path that leads to it.
             GetRemoteConfiguration<ConfirmationPopUpRemoteConfig>()->Enabled = true;
             GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
             // The button belongs to the shop's page and is searched for in the scene, which can
             // succeed only after the tab has had time to appear.
             Tween::DelayedCall(0.3f, [] {
                 Scenes::FindFirst<FirstOpUpController>()
                     ->Owner()
                     ->GetComponent<PurchaseButton>()
                     ->Purchase();
             });
         },
         1},
        Card<GetMoreGemsPopUp>([] {
            const auto data = std::make_shared<GetMoreGemsViewData>();
            data->Amount = 100400;
            return data;
        }),
        Window<GetCurrencyPopup>(
            [](auto& popup) { popup.Initialize(GetItemService()->Get(ItemNames::BlueCoins), 250, {}); }),
        Window<BossTicketPurchasePopup>(),
        Window<WarningPopup>([](auto& popup) {
            // The texts are translated when the popup is filled, not when the list is built, so
            // they follow the language in use at the visit.
            popup.Initialize(Localization::GetTranslation("purchase_failed"),
                             Localization::GetTranslation("PaymentDeclined"),
                             Localization::GetTranslation("l_ok"), "", nullptr);
        }),
        {"ChainedOfferPopup",
         [] {
             // The source is set before the trigger, so that it is already in place for whatever
             // the opening reports.
             GetLiveOpsManager()->SetTrackingEventSource("badge", "main_menu");
             // The feature is used without a check, so the account must have one with the id
             // "weekend". The banner at the end of the list needs it as well.
             Tesker::TeskerLive::FeatureClient()->GetFeatureById("weekend")->TryTrigger("", true);
         },
         0.8},
        Window<GrandPrizeInfoPopup>([](auto& popup) {
            popup.Initialize({{GetItemService()->Get(ItemNames::GearEpicRandom), 1, {}}, {}},
                             Assets::Load<Sprite>("chains/Weekend"), true);
        }),
        {"BuyGemsCanvasController",
         [] { BuyGemsCanvasController::Open(TransactionLocation::GetMore, BackdropUsage::TriggerEvent); }},
        // Parts of pages, which are shown alone.
        {"ChainedOfferShopEventButton",
         [] {
             // The banner is normally a piece of a page and can't open by itself, so an empty
             // popup serves as its frame.
             Popup::New<EmptyPopup>()
                 .OnOpen([](auto& popup) {
                     // Made as a child of the popup, and so it goes away together with it.
                     const auto banner =
                         Instantiate(Assets::Load<ChainedOfferShopEventButton>("liveops/chains/ShopBanner"),
                                     popup.Owner());
                     banner->Initialize(Tesker::TeskerLive::FeatureClient()->GetFeatureById("weekend"),
                                        "shop_button", "shop_banner");
                     // Activated last, when the banner already knows its feature.
                     banner->Owner()->SetActive(true);
                 })
                 .SetBackdrop(BackdropUsage::TriggerEvent);
         }},
    };
}

}  // namespace ombrik

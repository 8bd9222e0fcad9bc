/*
 * Lets a player go on to an ad or buy the end of all ads, and shows the price of that purchase.
 * The pop-up closes itself and hands the choice to a callback in its view data. The overlay calls
 * FullScreenInterstitialService directly and sets its tags anew when that service reports the
 * purchase.
 */
#include "commerce/ads/InterstitialPopUps.h"

#include "commerce/ads/FullScreenInterstitialService.h"
#include "framework/BaseGameContext.h"
#include "framework/views/UIService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(PreFsPopUp, _price, ContinueWithAds, RemoveAds)
DESCRIBE(AdBreakPopUp)
DESCRIBE(RemoveAdsOverlay, _noAdsTags, (_price, Optional), Purchase)

namespace {

std::string PriceWithoutAds() {
    return Grindle::GetLocalizedProductPrice(FullScreenInterstitialService::NO_ADS_PRODUCT);
}

}  // namespace

void PreFsPopUp::OnFirstFrame() { _price->SetText(PriceWithoutAds()); }
void PreFsPopUp::ContinueWithAds() { CloseWith(&PreFsPopUpViewData::OnContinueWithAdsButtonClicked); }
void PreFsPopUp::RemoveAds() { CloseWith(&PreFsPopUpViewData::OnRemoveAdsButtonClicked); }

void PreFsPopUp::CloseWith(std::function<void()> PreFsPopUpViewData::*action) {
    // The data is fetched before the pop-up is hidden, so the callback can still be reached
    // afterwards. An unset callback is skipped, because calling an empty std::function throws.
    const auto data = GetViewDataImplementation<PreFsPopUpViewData>();
    GetUIService()->HidePopUp(Id());
    if (data && (*data).*action) ((*data).*action)();
}

void RemoveAdsOverlay::OnFirstFrame() {
    GetFullScreenInterstitialService()->OnNoAdsPurchased.Add(this, &RemoveAdsOverlay::ShowTags);
    if (_price) _price->SetText(PriceWithoutAds());
    ShowTags();
}

void RemoveAdsOverlay::Purchase() { GetFullScreenInterstitialService()->OnRemoveAdsButtonClicked(); }

void RemoveAdsOverlay::ShowTags() {
    // Without the service the tags are switched off.
    const auto service = BaseGameContext::TryGet<FullScreenInterstitialService>();
    for (const auto& tag : _noAdsTags)
        if (tag) tag->SetActive(service && service->ShouldActivateNoAdsSign());
}

}  // namespace ombrik

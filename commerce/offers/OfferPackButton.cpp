/*
 * Keeps a lobby button in step with the offers of one family, about once a second. Each refresh
 * rebuilds the list of active offers, and the button's visibility, pill and countdown follow from
 * it. A press opens the preferred offer of the list as last built, and closing the popup brings
 * the next refresh forward.
 */
#include "commerce/offers/OfferPackButton.h"

#include <algorithm>

#include "commerce/offers/OfferPackTabPopup.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutElement.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(OfferPackButton, _family, _root, _notificationPill, _countdownText, Click)

void OfferPackButton::OnEnabled() { Refresh(); }

void OfferPackButton::Update() {
    if (Clock::UnscaledTime() >= _nextRefresh) Refresh();
}

void OfferPackButton::Refresh() {
    // Set before the early return, so that during a reload the next try comes after a second and
    // not in each frame.
    _nextRefresh = Clock::UnscaledTime() + 1;
    if (NakamaManager::ReloadingGame()) return;
    const bool isOpen = Grindle::GetIAPStatus().iapInitializationState == IAPInitializationState::Initialized;
    // While the store isn't initialized the list stays empty, which hides the button.
    _offerTypes.clear();
    if (isOpen)
        _offerTypes = BaseGameContext::Get<OfferPackConfigService>()->GetConfiguredOfferTypes(_family);
    std::erase_if(_offerTypes, [](OfferType type) { return !IOfferService::IsActive(type); });
    for (const OfferType type : _offerTypes) IOfferService::StartOffer(type);
    _root->SetActive(!_offerTypes.empty());
    if (const auto place = Owner()->GetComponent<LayoutElement>())
        place->SetIgnoresLayout(_offerTypes.empty());
    _notificationPill->SetActive(std::ranges::any_of(_offerTypes, [](OfferType type) {
        return IOfferService::GetOfferState(type) == OfferState::Claimable;
    }));
    // The countdown belongs to the first offer that can be bought, which needn't be the one a
    // press opens. An end that has just passed shows as zero, not as a negative time.
    const auto forSale = std::ranges::find_if(_offerTypes, &IOfferService::CanPurchase);
    const auto end =
        forSale != _offerTypes.end() ? IOfferService::TryGetTimedOfferEnd(*forSale) : std::nullopt;
    _countdownText->SetText(
        end ? UsefulExtensions::ToTimerString(std::max(*end - Realtime::UtcNow(), TimeSpan())) : "");
}

void OfferPackButton::Click() {
    if (_offerTypes.empty()) return;
    IOfferService::Open(IOfferService::GetPreferredOffer(_offerTypes), [self = Ref(this)] {
        if (self) self->_nextRefresh = 0;  // in the next frame, since the whole lobby may be closing
    });
}

}  // namespace ombrik

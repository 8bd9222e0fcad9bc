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

DESCRIBE(OfferPackButton, _offerTypes, _root, _notificationPill, _countdownText, Click)

void OfferPackButton::OnEnabled() { Refresh(); }

void OfferPackButton::Update() {
    if (Clock::UnscaledTime() >= _nextRefresh) Refresh();
}

void OfferPackButton::Refresh() {
    _nextRefresh = Clock::UnscaledTime() + 1;
    if (NakamaManager::ReloadingGame()) return;
    const bool isOpen = Grindle::GetIAPStatus().iapInitializationState == IAPInitializationState::Initialized;
    _active.clear();
    std::ranges::copy_if(_offerTypes, std::back_inserter(_active), [&](OfferType type) {
        return isOpen && BaseGameContext::Get<OfferPackConfigService>()->HasOffer(type) &&
               IOfferService::IsActive(type) && IOfferService::CanOpen(type);
    });
    for (const OfferType type : _active) IOfferService::StartOffer(type);
    _root->SetActive(!_active.empty());
    if (const auto place = Owner()->GetComponent<LayoutElement>()) place->SetIgnoresLayout(_active.empty());
    _notificationPill->SetActive(std::ranges::any_of(
        _active, [](OfferType type) { return IOfferService::GetOfferState(type) == OfferState::Claimable; }));
    const auto forSale = std::ranges::find_if(_active, &IOfferService::CanPurchase);
    const auto end = forSale != _active.end() ? IOfferService::TryGetTimedOfferEnd(*forSale) : std::nullopt;
    _countdownText->SetText(
        end ? UsefulExtensions::ToTimerString(std::max(*end - Realtime::UtcNow(), TimeSpan())) : "");
}

void OfferPackButton::Click() {
    if (_active.empty()) return;
    IOfferService::Open(IOfferService::GetPreferredOffer(_active), [self = Ref(this)] {
        if (self) self->_nextRefresh = 0;  // in the next frame, since the whole lobby may be closing
    });
}

}  // namespace ombrik

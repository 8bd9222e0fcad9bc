/*
 * Shows today's deals in the shop, each on its own button, with one more button that sells them
 * all. Enabling the overlay has the service check the day, then fills the buttons and follows a
 * shared timer; when that completes, the same path runs again for the new day. A click on a button
 * opens a confirmation popup that holds the transaction, and when the transaction completes the
 * button draws itself again as bought.
 */
#include "commerce/deals/DailyDealsOverlay.h"

#include "commerce/prices/ConfirmationPurchasePopUp.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/haptics/HapticService.h"
#include "common/localization/Localization.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/views/UIService.h"
#include "items/NumberExtension.h"
#include "items/RaritySO.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(DailyDealButton, (_transactionSo, Optional), _button, _icons, _amountTexts, _rarities,
         (_rarityText, Optional), _enableOnClaim, _disableOnClaim)
DESCRIBE(DailyDealsOverlay, _purchaseButtons, _purchaseButtonPack250, _content, _timerText)

void DailyDealButton::Show(const std::string& packId, const std::vector<DailyDeal>& deals) {
    // Deals beyond the number of icons aren't drawn, though they are still part of the
    // transaction. Each icon in use needs a text and a rarity place at the same index, or at()
    // throws.
    for (std::size_t i = 0; i < deals.size() && i < _icons.size(); ++i) {
        _icons[i]->SetSprite(deals[i].Item->OfferIcon());
        _amountTexts.at(i)->SetText(NumberExtension::Format(deals[i].Amount));
        ShowRarity(i, deals[i].Item->Rarity);
    }
    const bool isBought = GetDailyDealsService()->IsPurchased(packId);
    for (const auto& object : _enableOnClaim) object->SetActive(isBought);
    for (const auto& object : _disableOnClaim) object->SetActive(!isBought);
    // A bought pack needs no price, so its transaction and click handler are left alone.
    if (isBought) return;
    _deals = deals;
    // The result must be set before the button is initialized with the transaction below. The
    // callback holds a reference to this button and tests it, since the button may be gone by the
    // time the purchase completes. Showing the pack again asks the service anew and switches the
    // claim objects.
    _transactionSo->Result =
        std::make_shared<DailyDealTransactionResult>(packId, deals, [self = Ref(this), packId, deals] {
            Log::Information("On Transaction completed " + packId);
            HapticService::Play(HapticIntensity::Success);
            if (self) self->Show(packId, deals);
        });
    _button->Initialize(_transactionSo);
    TakeClicks();
}

// The price is created after the first Show, or when a new day shows it again, and then sells at a click.
void DailyDealButton::TakeClicks() {
    auto& click = _button->Button()->Clicked;
    // The button's own handler would buy at once, so it is taken off and Ask put in its place.
    // Removing Ask before adding it keeps a single subscription however often this runs; otherwise
    // one click would open several popups.
    click.Remove(_button.Get(), &PurchaseButton::Purchase);
    click.Remove(this, &DailyDealButton::Ask);
    click.Add(this, &DailyDealButton::Ask);
}

void DailyDealButton::Ask() {
    const auto overlay = std::make_shared<ConfirmationPurchaseOverlayViewData>();
    for (const DailyDeal& deal : _deals) {
        overlay->Icons.push_back(deal.Item->OfferIcon());
        overlay->Amounts.push_back(NumberExtension::Format(deal.Amount));
    }
    const auto data = std::make_shared<ConfirmationPurchasePopUpViewData>();
    data->IsBundle = _deals.size() > 1;
    if (data->IsBundle) {
        overlay->Title = Localization::GetTranslation("l_daily_deals");
    } else {
        // A single deal is presented by its item, while a bundle gets a common title. front()
        // needs _deals to be filled, which Show does for a pack that isn't bought yet.
        overlay->Show(*_deals.front().Item, overlay->Amounts.front());
    }
    overlay->PurchaseTransaction = _transactionSo;
    overlay->FlyingCurrencyPosition = _button->ScreenPosition();
    overlay->TransactionLocation = _button->TransactionLocation;
    data->OverlayCurrency = _button->ConfirmationOverlayCurrency;
    data->ConfirmationOverlayData = overlay;
    GetUIService()->ShowPopUp<ConfirmationPurchasePopUp>(data).Forget();
}

// Dummies of all rarities share one picture: background and name tell which one is sold.
void DailyDealButton::ShowRarity(std::size_t index, const Ref<RaritySO>& rarity) {
    const auto& place = _rarities.at(index);
    // Show runs more than once on the same button, so the background from the last time has to go
    // before a new one is added.
    for (const auto& child : place->Children()) Destroy(Ref<SceneObject>(child.get()));
    if (rarity) Instantiate(rarity->RewardBG, place);
    if (_rarityText) _rarityText->SetText(rarity ? rarity->ColoredLocalizedName() : "");
}

void DailyDealsOverlay::OnEnabled() {
    BaseOverlay::OnEnabled();
    // The day is checked before anything is drawn, as it may have changed while the overlay was
    // closed.
    GetDailyDealsService()->CheckDay();
    ShowDeals();
}

void DailyDealsOverlay::OnDisabled() {
    // Dropping both connections stops the timer's calls to a disabled overlay. The timer itself is
    // left running under its tag.
    _timeShown = {}, _midnight = {};
    BaseOverlay::OnDisabled();
}

void DailyDealsOverlay::ShowDeals() {
    const auto service = GetDailyDealsService();
    const auto deals = service->Enabled() ? service->Today() : std::vector<DailyDeal>();
    _content->SetActive(!deals.empty());
    // Without deals the content is hidden, and FollowTimer isn't reached.
    if (deals.empty()) return;
    for (std::size_t i = 0; i < _purchaseButtons.size(); ++i) {
        // Deals are matched to buttons by pack id, not by position. If only the first and third
        // pack have a deal today, the second button is hidden and the others keep their places.
        const auto deal = std::ranges::find(deals, DailyDealsService::PACK_IDS[i], &DailyDeal::Id);
        _purchaseButtons[i]->Owner()->SetActive(deal != deals.end());
        if (deal != deals.end()) _purchaseButtons[i]->Show(deal->Id, {*deal});
    }
    // The bundle is sold only when every button has a deal: with three buttons, two deals hide it.
    const bool isComplete = deals.size() == _purchaseButtons.size();
    _purchaseButtonPack250->Owner()->SetActive(isComplete);
    if (isComplete) _purchaseButtonPack250->Show(DailyDealsService::BUNDLE_ID, deals);
    FollowTimer();
}

void DailyDealsOverlay::FollowTimer() {
    auto timer = Timer::TryGet(TIMER_TAG);
    // A timer that already runs under this tag is used again, so opening the overlay twice doesn't
    // start a second countdown. A new one gets the time that the service says is left today.
    if (!timer)
        timer = BaseGameContext::Get<TimerManager>()->New(
            GetDailyDealsService()->GetTodayAndRemaining().second, TIMER_TAG, Realtime::UtcNow());
    _timeShown = timer->OnUpdate.Add(this, &DailyDealsOverlay::ShowTime);
    _midnight = timer->OnComplete.Add(this, &DailyDealsOverlay::OnMidnight);
    // Fills in the text at once, without waiting for the timer's next update.
    ShowTime(*timer);
}

void DailyDealsOverlay::ShowTime(Timer& timer) {
    _timerText->SetText(UsefulExtensions::ToTimerString(timer.TimeLeft()));
}

void DailyDealsOverlay::OnMidnight(Timer&) {
    Log::Information("Timer completed, processing logic and refreshing UI");
    // The service must move to the new day first, or ShowDeals would draw the old deals again.
    GetDailyDealsService()->CheckDay();
    ShowDeals();
}

}  // namespace ombrik

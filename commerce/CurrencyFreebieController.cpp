/*
 * Gives out free gifts and uses named timers to decide when the next one is due. A running timer
 * means that the gift has been taken: Refresh looks it up, Follow listens to it, and
 * SetTimerActiveState switches the display and the claim flag until the timer completes. The base
 * class pays a currency straight into the wallet. The random one asks for a video first, then
 * claims the gift that the placement service offers and has the next one drawn.
 */
#include "commerce/CurrencyFreebieController.h"

#include <algorithm>

#include "commerce/ads/RvPlacementService.h"
#include "common/components/UIAnimation.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearSystemSO.h"
#include "items/rewards/RewardProvider.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerExtension.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(CurrencyFreebieController, _item, _amount, _claim, _displayRewardValueText, (_timerText, Optional),
         (_activeRoot, Optional), (_timerRoot, Optional), (_anim, Optional))
DESCRIBE(RandomFreebieController, _rewardIcon, (_uiAnimation, Optional))

const OrderedMap<ItemNames, std::string> CurrencyFreebieController::TypeTimerKeys{
    {ItemNames::BlueCoins, "BlueCoinFreebie"},
    {ItemNames::GreenCoins, "GreenCoinFreebie"},
    {ItemNames::Diamonds, "DiamondFreebie"}};

// Once a day

void CurrencyFreebieController::OnCreated() {
    _claim->Clicked.Add(this, &CurrencyFreebieController::OnPressed);
}

void CurrencyFreebieController::OnFirstFrame() { Refresh(); }

void CurrencyFreebieController::Refresh() {
    ShowAmount(AmountInItem());
    // The item set in content must be one of the currencies in TypeTimerKeys, as the timer is
    // found by its key.
    const auto timer = Timer::TryGet(TypeTimerKeys.at(_item));
    Follow(timer);
    SetTimerActiveState(timer != nullptr);
}

double CurrencyFreebieController::AmountInItem() const {
    const double gems = RewardProvider::GetFreebiesAmount(_item, _amount);
    // The amount is worth a number of gems, so other currencies are converted from diamonds.
    // Diamonds need no conversion, and where the wallet has none for the currency the number is
    // used as it is.
    const auto* converter =
        _item == ItemNames::Diamonds ? nullptr : GetWallet()->GetConversion(ItemNames::Diamonds, _item);
    return converter ? converter->GetAmountOut(gems) : gems;
}

void CurrencyFreebieController::ShowAmount(double amount) {
    _displayRewardValueText->SetText("+" + NumberExtension::Format(amount, 1));
}

std::string CurrencyFreebieController::GetRewardValueText() const {
    return _displayRewardValueText->GetText();
}

void CurrencyFreebieController::OnPressed() {
    // Stops a second press from paying again while the timer runs.
    if (_isClaimed) return;
    constexpr int aDay = 86400;
    // The timer is started first, so that it is saved together with the gift.
    const auto timer = Timer::New(aDay, TypeTimerKeys.at(_item));
    GetWallet()->Get(_item)->Add(AmountInItem(), RectTransform::Of(*Owner())->WorldRect().Center(),
                                 TransactionLocation::Freebies);
    Follow(timer);
    SetTimerActiveState(true);
    PlayUnlock();
    GetNotificationService()->Notify(NotificationMeta::FreebieClaimed);
}

void CurrencyFreebieController::PlayUnlock() {
    if (_anim) _anim->SetTrigger("Unlock");
}

void CurrencyFreebieController::Follow(const std::shared_ptr<Timer>& timer) {
    // Leaves the old timer first. Otherwise it would go on calling this component, and following
    // the same timer twice would handle each update twice.
    if (_timer) _timer->OnUpdate.Remove(this, &CurrencyFreebieController::TimeSpanChanged);
    _timer = timer;
    if (!_timer) return;
    _timer->OnUpdate.Add(this, &CurrencyFreebieController::TimeSpanChanged);
    // Shows the remaining time at once instead of at the next update.
    TimeSpanChanged(*_timer);
}

void CurrencyFreebieController::TimeSpanChanged(Timer& timer) {
    if (_timerText)
        _timerText->SetText(TimerExtension::GetConciseDisplayString(timer, Timer::Display::Short, 2));
    if (!timer.IsComplete()) return;
    // The finished timer is dropped before OnTimerComplete, because an override may call Refresh
    // and follow a new timer, which a later Follow(nullptr) would lose again.
    Follow(nullptr);
    SetTimerActiveState(false);
    OnTimerComplete();
}

void CurrencyFreebieController::SetTimerActiveState(bool isWaiting) {
    if (_activeRoot) _activeRoot->SetActive(!isWaiting);
    if (_timerRoot) _timerRoot->SetActive(isWaiting);
    _isClaimed = isWaiting;
    // Raised whenever the state is set to ready, also by a Refresh that changes nothing, so
    // listeners must cope with repeats.
    if (!isWaiting) FreebiesAvailable.Raise();
}

// The gift that changes each time

void RandomFreebieController::Refresh() {
    const auto gift = GetRvPlacementService()->RotatingDaily();
    // Without a gift the whole object is hidden. OnEnabled refreshes again when something else
    // turns it back on.
    Owner()->SetActive(gift.has_value());
    if (!gift) return;
    // Item and amount come from the service here and replace the values from content. The amount
    // is already in units of the item, so it is shown without conversion from gems.
    _item = gift->Item;
    _amount = gift->Amount;
    _rewardIcon->SetSprite(GetItemService()->Get(_item)->OfferIcon());
    ShowAmount(_amount);
    const auto timer = Timer::TryGet(TIMER_TAG);
    if (_uiAnimation) _uiAnimation->SetEnabled(!timer);
    Follow(timer);
    SetTimerActiveState(timer != nullptr);
}

// Nothing is given or timed yet. That happens in Give, and only if the video was watched to the
// point of earning the gift.
void RandomFreebieController::OnPressed() {
    if (!IsClaimable()) return;
    GrindleHelper::WatchVideo(RvPlacementService::PLACEMENT_ROTATING_DAILY_KEY,
                              [self = Ref(this)](bool isEarned) {
                                  if (isEarned) Give(self);
                              });
}

// Static, since the player gets the gift for his video even if the shop has been closed meanwhile.
void RandomFreebieController::Give(const Ref<RandomFreebieController>& self) {
    const auto placements = GetRvPlacementService();
    // Asks for the gift again, since the component may be gone by now. If there is none any more,
    // or a timer shows that one was already taken, nothing is given.
    const auto gift = placements->RotatingDaily();
    if (!gift || Timer::TryGet(TIMER_TAG)) return;
    Ref<ItemSO> item = GetItemService()->Get(gift->Item);
    // A dummy gear with a rarity stands for some gear of that rarity, so it is exchanged for the
    // matching dummy drop before the claim.
    if (const auto gear = item.As<ScriptableGear>();
        gear && gift->Item == ItemNames::GearDummy && gear->Rarity)
        item = GearSystemSO::GetDummyDropByRarity(gear->Rarity);
    const auto timer =
        Timer::New(placements->GetCooldown(RvPlacementService::PLACEMENT_ROTATING_DAILY_KEY), TIMER_TAG);
    placements->IncreaseRvCounter(RvPlacementService::PLACEMENT_ROTATING_DAILY_KEY);
    // The gift was copied above, so drawing the next one doesn't change what is claimed below.
    placements->SetNextRandomRotatingReward();
    GetItemService()->Reward().Claim(item, gift->Amount, TransactionLocation::Freebies);
    // Only for show, and skipped if the service is absent. A gift of 500 sends 25 to the burst,
    // but the claim above has the full amount.
    if (const auto flight = BaseGameContext::TryGet<FlyingCurrencyService>())
        flight->BurstCurrency(std::min(gift->Amount, 25), Vec2::Of(UIManager::ScreenCenter), gift->Item);
    if (self) {
        // The timer has been started and the next gift drawn, so this shows the new gift as one to
        // wait for.
        self->Refresh();
        self->PlayUnlock();
    }
    GetNotificationService()->Notify(NotificationMeta::FreebieClaimed);
}

void RandomFreebieController::OnTimerComplete() {
    Log::Information("Timer completed, removing timer");
    // The service is reset first, so that Refresh reads the timer and the gift as they are
    // afterwards.
    GetRvPlacementService()->ResetRandomFreebieTimer();
    Refresh();
}

}  // namespace ombrik

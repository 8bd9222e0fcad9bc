/*
 * Changes the player's amount of one currency in the loaded save and tells the rest of the game
 * about it. Add and Consume check their input and set the flags, then both pass through Change,
 * which clamps, saves, notifies and raises the event in that order. Only the values for display
 * are kept in the object, so Refresh has to run after another save is loaded.
 */
#include "items/currencies/Currency.h"

#include <algorithm>
#include <cmath>

#include "common/names/ItemNames.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/NumberExtension.h"
#include "items/flight/FlyingCurrencyService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(Currency)

Currency::Currency(Ref<CurrencySO> settings) : CurrencySettings(std::move(settings)) { Refresh(); }

CurrencySerializer& Currency::Saved() const { return GetData<CurrencySave>()->GetOrCreateData(Id()); }
double Currency::Amount() const { return Saved().Amount; }
bool Currency::HasBeenCollected() const { return Saved().HasBeenCollected; }
bool Currency::RanOut() const { return Saved().RanOut; }

void Currency::Change(double amount, const NotificationEvent& notification) {
    CurrencySerializer& saved = Saved();
    _prevAmount = saved.Amount;
    saved.Amount = std::clamp(saved.Amount + amount, 0.0, MaximumAmount);
    // Taken after the clamp: at 30, an amount of -50 leaves 0 and gives a change of -30. Listeners
    // can therefore subtract it from the new amount to get the old one.
    const double change = saved.Amount - _prevAmount;
    GetData<CurrencySave>()->Save();
    GetNotificationService()->Notify(notification, NotificationEventData()
                                                       .SetValue("type", static_cast<int>(Id()))
                                                       .SetValue("amount", ToInt(std::abs(change))));
    onAmountChanged.RaiseGuarded("Currency.onAmountChanged", change);
}

void Currency::Add(double amount) {
    // NaN compares false with both bounds, so it would pass through the clamp in Change and be
    // saved as the balance.
    if (std::isnan(amount)) {
        Log::Error("An amount of " + NameOf(Id()) + " that is no number is ignored.");
        return;
    }
    // Both flags are set before Change, so that its save writes them too.
    Saved().HasBeenCollected = true;
    Saved().RanOut = false;
    Change(amount, NotificationGameplay::CollectableEarned);
}

void Currency::Add(double amount, Vec2 position) {
    Add(amount);
    Animate(ToInt(amount), position);
}

bool Currency::Consume(double amount) {
    // Put as a negation so that NaN is refused as well. An amount of 0 is accepted and still saves
    // and notifies.
    if (!(amount >= 0 && amount <= Amount())) return false;
    // Worked out while the old amount is still there: spending 5 of 5 sets the flag, 5 of 8 clears
    // it.
    Saved().RanOut = Amount() - amount <= 0;
    Change(-amount, NotificationGameplay::CollectableSpent);
    return true;
}

void Currency::ResetRanOut() {
    Saved().RanOut = false;
    GetData<CurrencySave>()->Save();
}

void Currency::PrepareAnimate() {
    // A second call before the icons fly must keep the first snapshot, or the display would jump
    // to an amount that was added in between.
    if (_hasAnimSetup) return;
    _tempAmount = Amount();
    _hasAnimSetup = true;
    if (const auto flight = FlyingCurrencyService::Instance()) flight->PrepareBurst(Id());
}

void Currency::Animate(int amount, Vec2 position, const RewardOptionList& options) {
    _hasAnimSetup = false;
    Item::Animate(amount, position, options);
}

void Currency::Refresh() {
    _tempAmount = _prevAmount = Amount();
    _hasAnimSetup = false;
    onAmountChanged.RaiseGuarded("Currency.onAmountChanged", 0);
}

std::string Currency::GetPrice(double price, Color purchasable, Color notPurchasable, bool withIcon) const {
    const std::string text =
        Format("<color={0}>{1}</color>", (price <= Amount() ? purchasable : notPurchasable).ToText(),
               NumberExtension::FormatPrice(price));
    if (withIcon) return text + Format(" <sprite={0}>", CurrencySettings->SpriteIndex);
    return CurrencySettings->SubType == ItemType::consumable ? text + "x" : text;
}

}  // namespace ombrik

/*
 * Sells a product for real money through the store, whose answer comes by the events of
 * IAPPurchaseHandler. ExecuteTransaction shows a processing popup, subscribes and starts the
 * purchase; PurchaseConcluded then closes the popup, unsubscribes, runs the callback and reports a
 * success. The callback kept in the object is handed out once.
 */
#include "items/prices/IAPTransaction.h"

#include "common/localization/Localization.h"
#include "framework/popups/InfoPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "items/EconomyReports.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(IAPAvailability)
DESCRIBE(IAPTransaction, _iapProductKey, _offerType, _repeatable)

IAPAvailability::IAPAvailability() {
    IAPPurchaseHandler::OnIAPStatusUpdate().Add(this, &IAPAvailability::OnStatusUpdate);
    SetPurchasable(IAPPurchaseHandler::IsInitialized());
}

void IAPAvailability::OnNotPurchasable() {
    const int code = Grindle::IsIAPEnabled() ? 3000 : 8000;
    Popup::New<InfoPopup>()
        .OnOpen([code](InfoPopup& popup) {
            popup.SetTexts(Localization::GetTranslation("l_purchase_error"),
                           Format(Localization::GetTranslation("l_error_code"), code));
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

std::string IAPTransaction::GetPriceText(Color, Color) const {
    return Grindle::GetLocalizedProductPrice(_iapProductKey);
}

void IAPTransaction::ExecuteTransaction(OnComplete onComplete, TransactionLocation location) {
    // An attempt at second 100 blocks others until second 160. After that a new one is let through
    // even if the popup was never closed.
    if (_closeProcessingPopup && Clock::UnscaledTime() < _endOfPatience) {
        if (onComplete) onComplete(false);
        return;
    }
    constexpr float patience = 60;
    // Closes a popup left from an earlier attempt before its closing function is overwritten.
    StopWaiting();
    _closeProcessingPopup = ProcessingPopup::Show(patience);
    _endOfPatience = Clock::UnscaledTime() + patience;
    _onComplete = std::move(onComplete);
    _location = location;
    // Both subscriptions are made before the purchase starts, so that an answer given during that
    // call is heard too.
    _conclusion = IAPPurchaseHandler::OnPurchaseConcluded().Add(
        [this](const ProductReceivedInfo& product, bool succeeded) {
            PurchaseConcluded(product, succeeded);
        });
    _deferral = IAPPurchaseHandler::PurchaseDeferred().Add([this](const ProductReceivedInfo& product) {
        // Only the waiting ends here. The callback and the other subscription stay, so a later
        // approval still arrives.
        if (product.ProductId == _iapProductKey) StopWaiting();
    });
    Grindle::Purchase(Bundle(_iapProductKey));
}

void IAPTransaction::StopWaiting() {
    // The member is emptied before the call, so a repeated StopWaiting finds nothing to close.
    if (const auto close = std::exchange(_closeProcessingPopup, nullptr)) close();
}

void IAPTransaction::PurchaseConcluded(const ProductReceivedInfo& product, bool succeeded) {
    // The event covers all products, so answers for others are passed over.
    if (product.ProductId != _iapProductKey) return;
    StopWaiting();
    _conclusion = {};
    // Captures copies instead of this, so that the report can be made after the callback.
    const auto report = [location = _location, offer = _offerType, isRepeated = _repeatable,
                         id = _iapProductKey] {
        EconomyReports::IAPPurchased(id, location, offer, isRepeated);
    };
    if (const auto onComplete = std::exchange(_onComplete, nullptr)) onComplete(succeeded);
    if (succeeded) report();  // this object may have gone
}

void IAPTransaction::TransactionShown(TransactionLocation location) {
    EconomyReports::IAPOpportunityShown(_iapProductKey, location, _offerType, _repeatable);
}

}  // namespace ombrik

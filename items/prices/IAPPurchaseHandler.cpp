/*
 * Turns the store's answers into static events and sees to it that a paid product is granted and
 * saved. All state sits in one object of this file, which also remembers the purchase being
 * handled. A successful purchase goes first to the subscribers, then to the TransactionSO of its
 * product if none of them noted it, and last to the disk. The returned bool tells the store
 * whether it may let go of the purchase.
 */
#include "items/prices/IAPPurchaseHandler.h"

#include <optional>

#include "common/localization/Localization.h"
#include "framework/popups/WarningPopup.h"
#include "framework/screens/UIManager.h"
#include "items/prices/TransactionSO.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/AtEnd.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Engine.h"

namespace ombrik {

DESCRIBE(IAPPurchaseHandler)

namespace {

struct State {
    Event<bool> InitializationCompleted;
    Event<IAPStatus> StatusUpdate;
    Event<ProductReceivedInfo, bool> PurchaseConcluded;
    Event<ProductReceivedInfo> PurchaseError;
    Event<ProductReceivedInfo> PurchaseDeferred;
    Event<> RestoreFinished;
    bool IsInitialized = false;
    std::optional<ProductReceivedInfo> Purchase;  // the one that is being granted
};

State state;
// Replacing the whole object means that a field added to State is reset without further code.
const ResetHook reset([] { state = State(); });

// The name of the enumerator is also the translation key, so renaming one needs a change in the
// translations as well.
void TellPlayer(TeskerPurchaseFailureReason reason) {
    WarningPopup::Tell(
        Localization::GetTranslation("purchase_failed"),
        Format("{0} (err: {1})", Localization::GetTranslation(NameOf(reason)), static_cast<int>(reason)));
}

}  // namespace

Event<bool>& IAPPurchaseHandler::OnInitializationCompleted() { return state.InitializationCompleted; }
Event<IAPStatus>& IAPPurchaseHandler::OnIAPStatusUpdate() { return state.StatusUpdate; }
Event<ProductReceivedInfo, bool>& IAPPurchaseHandler::OnPurchaseConcluded() {
    return state.PurchaseConcluded;
}
Event<ProductReceivedInfo>& IAPPurchaseHandler::OnPurchaseError() { return state.PurchaseError; }
Event<ProductReceivedInfo>& IAPPurchaseHandler::PurchaseDeferred() { return state.PurchaseDeferred; }
Event<>& IAPPurchaseHandler::RestorePurchasesFinished() { return state.RestoreFinished; }
bool IAPPurchaseHandler::IsInitialized() { return state.IsInitialized; }

void IAPPurchaseHandler::NoteGoodsGiven(const std::string& productId) {
    const auto& purchase = state.Purchase;
    // Does nothing unless OnPurchaseComplete is running for this very product, as the purchase is
    // forgotten when that call ends.
    if (purchase && purchase->ProductId == productId)
        GetData<CurrencySave>()->NotePurchase(purchase->TransactionID, productId);
}

bool IAPPurchaseHandler::OnPurchaseComplete(const ProductReceivedInfo& product) {
    const auto wallet = GetData<CurrencySave>();
    if (!wallet && NakamaManager::Instance())
        return false;  // records are being exchanged: the store keeps it
    state.Purchase = product;
    // Runs on every way out, so a later NoteGoodsGiven can't be credited to an old purchase.
    const AtEnd forget([] { state.Purchase.reset(); });
    // A function and not a value, because the listeners may note the purchase between one question
    // and the next.
    const auto isGranted = [&] { return wallet && wallet->HasPurchase(product.TransactionID); };
    const bool isSound = Guarded("IAPPurchaseHandler.OnPurchaseConcluded", [&] {
        // The store may deliver a purchase again, for instance after it was granted but the save
        // below failed. The note then skips the event and the grant, and only the saving is tried
        // again. Restorations are announced regardless of a note.
        if (product.IsRestorationPurchase || !isGranted()) state.PurchaseConcluded.Raise(product, true);
        // Asked again after the event: a listener that noted the purchase has granted it, and
        // giving the offer too would grant it twice.
        if (product.IsRestorationPurchase || isGranted()) return;
        if (const auto offer = TransactionSO::OfProduct(product.ProductId)) {
            const Vec2 middle = Vec2::Of(UIManager::ScreenCenter);
            offer->Give(middle, TransactionLocation::IAPStore);
        }
    });
    if (!isSound) return false;
    const bool canBeRestored =
        product.IsRestorationPurchase || product.ProductType != PurchaseProductType::Consumable;
    // A consumable can't be restored later, so without a note it has to stay with the store. Other
    // products may be finished without one.
    if (!canBeRestored && wallet && !isGranted()) {
        Log::Warning("Nobody takes the purchase of " + product.ProductId + " yet.");
        return false;
    }
    if (!wallet) return true;
    // Only the result of this save decides the answer to the store; the save started next isn't
    // waited for.
    const bool isSafe = NakamaManager::Instance()->SavePendingDataNow();
    NakamaManager::Instance()
        ->SavePendingData()
        .Forget();  // the player may go on with another device at once
    return isSafe;
}

void IAPPurchaseHandler::OnPurchaseDeferred(const ProductReceivedInfo& product) {
    state.PurchaseDeferred.Raise(product);
}

void IAPPurchaseHandler::OnPurchaseFailure(TeskerPurchaseFailureReason reason,
                                           const ProductReceivedInfo& product, const std::string&) {
    try {
        state.PurchaseError.Raise(product);
        // A player who cancelled gets no popup, but the purchase is still concluded below, so that
        // whoever waits for it can go on.
        if (reason != TeskerPurchaseFailureReason::UserCancelled) {
            Log::Warning("The purchase of " + product.ProductId + " failed: " + NameOf(reason));
            TellPlayer(reason);
        }
        state.PurchaseConcluded.Raise(product, false);
    } catch (const std::exception& error) {
        throw Error("Error completing purchase " + std::string(error.what()) + " for " + product.ProductId);
    }
}

void IAPPurchaseHandler::OnInitializationStateChanged(const IdentifiedIAPStatus& status) {
    const IAPInitializationState now = status.Status.iapInitializationState;
    const bool works = now == IAPInitializationState::Initialized;
    if (works || now == IAPInitializationState::Disabled ||
        now == IAPInitializationState::InitializationFailed) {
        // Set before the event, so that listeners who ask IsInitialized get true. A disabled or
        // failed store also counts as finished, and the event's argument tells the difference.
        state.IsInitialized = true;
        state.InitializationCompleted.Raise(works);
    }
    // Raised for every state, also those that don't finish the initialisation.
    state.StatusUpdate.Raise(status.Status);
}

}  // namespace ombrik

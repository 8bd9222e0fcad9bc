/*
 * Pays a one-time bonus for a product by completing its offer's result a second time. A controller
 * beside the purchase button promises the bonus when the purchase starts, and PayPromised settles
 * it when the product arrives. The promise is kept in the save and on the device, and either is
 * enough. Controllers and banners register while they are enabled, and hear through Raise that a
 * bonus is settled so that they can refresh.
 */
#include "commerce/offers/FirstOpUp.h"

#include <algorithm>

#include "commerce/prices/PurchaseButton.h"
#include "framework/screens/UIManager.h"
#include "items/NumberExtension.h"
#include "items/prices/IAPTransaction.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(FirstOpUpController, _purchaseButton, _firstOpUpCosmetics, _bonusText)
DESCRIBE(FirstOpUpBanner, _banner)

namespace {

constexpr const char* BonusSuffix = "-bonus";  // of the purchase's transaction

const std::string PromisePrefix = "PromisedBonus:";

std::vector<Ref<Component>> observers;
const ResetHook reset([] { observers.clear(); });

}  // namespace

void FirstOpUpObserver::AddObserver(const Ref<Component>& observer) {
    // Removed first, so a component that is added twice is still told once.
    RemoveObserver(observer);
    observers.push_back(observer);
}

void FirstOpUpObserver::RemoveObserver(const Ref<Component>& observer) { std::erase(observers, observer); }

void FirstOpUpObserver::Promise(const std::string& productId) {
    const auto save = GetData<FirstTopOpOfferSave>();
    // Also noted on this device: when the store answers, another device's save may have taken the place of this one.
    LocalValues::SetInt(PromisePrefix + productId, 1);
    if (std::ranges::find(save->PromisedOffers, productId) != save->PromisedOffers.end()) return;
    save->PromisedOffers.push_back(productId);
    save->Save();
    // Not left to a later save, because PayPromised needs the promise when the store answers.
    NakamaManager::Instance()->SavePendingDataNow();
}

void FirstOpUpObserver::PayPromised(const ProductReceivedInfo& product) {
    const std::string& productId = product.ProductId;
    const auto save = GetData<FirstTopOpOfferSave>();
    // A product whose bonus was settled before gets nothing more, even if its promise is still
    // noted.
    if (!save || save->IsAlreadyClaimed(productId)) return;
    // A bonus that is delivered again comes as a purchase of its own.
    const bool isBonus = product.TransactionID.ends_with(BonusSuffix);
    const bool wasPromisedHere = LocalValues::GetInt(PromisePrefix + productId) > 0;
    // Any one of the three signs is enough. The erase stands first so that the promise leaves the
    // save even when another sign would do.
    if (std::erase(save->PromisedOffers, productId) == 0 && !wasPromisedHere && !isBonus) return;
    if (wasPromisedHere) LocalValues::SetInt(PromisePrefix + productId, 0);
    // Registered and saved before anything is given, so another delivery of the product stops at
    // the check above.
    save->RegisterOffer(productId);
    save->Save();
    // For a bonus delivered again, this method only settles the record and tells the observers.
    if (isBonus) return Raise(productId);
    // The rewards fly from the pack that sells the product, or from the middle of the screen if no
    // such pack is registered.
    Vec2 start = Vec2::Of(UIManager::ScreenCenter);
    for (const auto& each : observers) {
        const auto pack = each.As<FirstOpUpController>();
        if (pack && pack->TryGetProductId() == productId) start = pack->ScreenPosition();
    }
    if (const auto offer = TransactionSO::OfProduct(productId))
        offer->Result->OnTransactionCompleted(start, TransactionLocation::IAPTopUp);
    // The bonus gets a transaction of its own: "T1" is noted as "T1-bonus", which the suffix check
    // above recognizes if it comes back.
    GetData<CurrencySave>()->NotePurchase(product.TransactionID + BonusSuffix, productId);
    Raise(productId);
}

void FirstOpUpObserver::Raise(const std::string& productId) {
    // Goes through a copy, because an observer's answer may enable or disable components and so
    // change the list.
    for (const auto& each : std::vector(observers)) {
        if (const auto observer = each.As<IFirstOpUpObservable>())
            observer->OnFirstPurchaseCompleted(true, productId);
    }
}

bool FirstOpUpObserver::AllFirstOpClaimed() {
    // Counts registered packs only. Banners in the list are passed over, and with no pack at all
    // the answer is true.
    return std::ranges::none_of(observers, [](const auto& each) {
        const auto pack = each.template As<FirstOpUpController>();
        return pack && !pack->IsOfferClaimed();
    });
}

std::string FirstOpUpController::GetBonusText() const { return _bonusText->GetText(); }

bool FirstOpUpController::IsOfferClaimed() const {
    // Without a product there is no bonus to offer, so it counts as claimed.
    return _productId.empty() || GetData<FirstTopOpOfferSave>()->IsAlreadyClaimed(_productId);
}

void FirstOpUpController::OnEnabled() {
    FirstOpUpObserver::AddObserver(this);
    UpdatePurchaseButton();
}

void FirstOpUpController::OnDisabled() {
    FirstOpUpObserver::RemoveObserver(this);
    _start = {};
}

Vec2 FirstOpUpController::ScreenPosition() const { return _purchaseButton->ScreenPosition(); }

void FirstOpUpController::UpdatePurchaseButton() {
    const auto price = std::dynamic_pointer_cast<IAPTransaction>(_purchaseButton->Transaction());
    // Stays empty unless the button has settings and a transaction for real money.
    _productId = price && _purchaseButton->Settings() ? price->ProductId() : "";
    _isAvailable = !IsOfferClaimed();
    _firstOpUpCosmetics->SetActive(_isAvailable);
    // Drops the earlier connection, also when the bonus is gone. A later purchase then promises
    // nothing, and repeated updates don't promise twice.
    _start = {};
    if (!_isAvailable) return;
    // Adds up the highest amount of each drop: drops of up to 100 and up to 50 are announced as
    // 150.
    double amount = 0;
    for (const auto& drop : _purchaseButton->Settings()->Result->GetDrops())
        amount += drop->GetDropRange().Max;
    _bonusText->SetText("+" + NumberExtension::Format(amount));
    _start = _purchaseButton->OnPurchaseStarted.Add([this] { OnPurchaseStarted(); });
}

void FirstOpUpController::OnPurchaseStarted() {
    if (_isAvailable) FirstOpUpObserver::Promise(_productId);
}

void FirstOpUpController::OnFirstPurchaseCompleted(bool, const std::string& productId) {
    // The bonus of another product changes nothing here.
    if (productId == _productId) UpdatePurchaseButton();
}

void FirstOpUpBanner::OnFirstPurchaseCompleted(bool succeeded, const std::string&) {
    if (succeeded) SetBannerEnable();
}

void FirstOpUpBanner::SetBannerEnable() { _banner->SetActive(!FirstOpUpObserver::AllFirstOpClaimed()); }

}  // namespace ombrik

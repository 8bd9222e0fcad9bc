/*
 * Sells a set of offers that changes with a daily timer, each purchase making the remaining ones
 * cheaper. The controller picks the active set, spawns an item for each offer that can be sold and
 * passes it the current discount. A paid item writes its purchase to the save and raises
 * OnPurchased, upon which the controller shows all items again. The save holds the index of the
 * set and the purchases, so both outlast the view.
 */
#include "commerce/bulk/BulkSale.h"

#include <algorithm>

#include "commerce/deals/DailyDealsService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(BulkOfferingItem, _goodsRoot, _goodsSize, _price, _discountRoot, _discountText, _allClaimedObjects,
         _allNotClaimedObjects)
DESCRIBE(BulkSaleController, _bulkOfferingPrefab, _spawnTransform, _content, _allOfferingCollections,
         _discountPerOwned, _timerText)

namespace {

Ref<BulkOfferingsSave> Purchases() { return GetData<BulkOfferingsSave>(); }

// The deals of the day stand above the sale, and are cheaper.
bool CanBeSold(const TransactionSO& offer) {
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    // The cast is null for any price that isn't a currency, so such offers are left out. A single
    // unsuitable drop rules out the whole offer.
    return std::dynamic_pointer_cast<CurrencyTransaction>(offer.Transaction) && offer.CanBeGranted() &&
           std::ranges::none_of(offer.Result->GetDrops(), [&](const auto& drop) {
               return ages->IsItemRestricted(drop->Item->Id) || !GetWallet()->HasUse(drop->Item->Id) ||
                      GetDailyDealsService()->IsDealOfToday(*drop->Item);
           });
}

}  // namespace

// One offer

void BulkOfferingItem::Show(const Ref<TransactionSO>& offer, int index, float discount, bool isPurchased) {
    // Show runs again after each purchase, so the goods are added just once.
    if (_goods.Items().empty()) {
        for (const auto& drop : offer->Result->GetDrops())
            _goods.Add(*drop, _goodsRoot, {_goodsSize, _goodsSize});
    }
    for (const auto& object : _allClaimedObjects) object->SetActive(isPurchased);
    for (const auto& object : _allNotClaimedObjects) object->SetActive(!isPurchased);
    _discountRoot->SetActive(!isPurchased && discount > 0);
    _discountText->SetText(Format("-{0}%", RoundToInt(100 * discount)));
    if (isPurchased) return;
    _price->SetGoods(offer->Result->GetDrops().front());
    const auto full = std::dynamic_pointer_cast<CurrencyTransaction>(offer->Transaction);
    // A price of 200 with a discount of 0.15 becomes 170. The lower bound keeps the price at 1
    // even if the discount reaches 100 percent.
    const int adjustedCost = std::max(1, RoundToInt(full->Amount() * (1 - discount)));
    _price->Initialize(
        std::make_shared<CurrencyTransaction>(full->Currency(), adjustedCost),
        [=, self = Ref(this), place = _price->ScreenPosition()](bool paid) {
            if (!paid) return;
            // The purchase must be saved before OnPurchased is raised, because the new discount is
            // worked out from the save. The goods come from the captured offer, so they are
            // granted even if the item has gone.
            Purchases()->SetBulkOfferingBool(std::to_string(index), true);
            offer->Result->OnTransactionCompleted(place, TransactionLocation::BulkOffer);
            if (self) self->OnPurchased.Raise();
        },
        TransactionLocation::BulkOffer);
}

// The sale

// A timer that has ended while the game was closed isn't there any more.
void BulkSaleController::OnFirstFrame() {
    const auto timer = Timer::TryGet(TIMER_TAG);
    // Without a timer the first set begins or the next one is due; otherwise the saved set is
    // shown on.
    if (!timer) return Rotate();
    FollowTimer(timer);
    SpawnOffering();
}

void BulkSaleController::FollowTimer(const std::shared_ptr<Timer>& timer) {
    _timeShown = timer->OnUpdate.Add(this, &BulkSaleController::ShowTime);
    _end = timer->OnComplete.Add(this, &BulkSaleController::OnTimerCompleted);
    // The time is shown at once, not just from the first update on.
    ShowTime(*timer);
}

void BulkSaleController::ShowTime(Timer& timer) {
    _timerText->SetText(UsefulExtensions::ToTimerString(timer.TimeLeft()));
}

void BulkSaleController::Rotate() {
    constexpr int aDay = 86400;
    ++Purchases()->ActiveOfferIndex;
    // The keys are mere positions in a set, so old purchases would mark offers of the new set as
    // bought. Clearing them also takes the discount back to 0.
    Purchases()->ClearBulkOffering();
    FollowTimer(Timer::New(aDay, TIMER_TAG));
    SpawnOffering();
}

void BulkSaleController::SpawnOffering() {
    // The list is emptied before the items are destroyed, so it holds none that are going away.
    for (const auto& [index, item] : std::exchange(_allOfferings, {})) {
        item->Owner()->SetActive(false);  // so that the layout doesn't count it any more
        Destroy(item->Owner());
    }
    const auto& offers = ActiveOffers();
    for (int index = 0; index < std::ssize(offers); ++index) {
        if (!CanBeSold(*offers[index])) continue;
        const auto item = Instantiate(_bulkOfferingPrefab, _spawnTransform);
        item->OnPurchased.Add(this, &BulkSaleController::RefreshDiscounts);
        // The position in the full set is kept, not the one on screen. If offer 1 can't be sold,
        // the items carry 0 and 2, and so still match their offers and saved purchases.
        _allOfferings.emplace_back(index, item);
    }
    _content->SetActive(!_allOfferings.empty());
    RefreshDiscounts();
}

const std::vector<Ref<TransactionSO>>& BulkSaleController::ActiveOffers() const {
    const auto set = static_cast<std::size_t>(std::max(Purchases()->ActiveOfferIndex, 0));
    // The index grows without end and wraps here: with 3 collections, index 4 gives collection 1.
    // There must be at least one collection, as a remainder by zero is undefined.
    return _allOfferingCollections.at(set % _allOfferingCollections.size())->ShopItemData;
}

void BulkSaleController::RefreshDiscounts() {
    const auto save = Purchases();
    // With 0.1 per purchase, two purchases give 0.2. Saved entries are counted whatever their
    // value, so an entry may only be made for a real purchase.
    const float discount = _discountPerOwned * static_cast<float>(save->BulkOfferingSave.size());
    for (const auto& [index, item] : _allOfferings)
        item->Show(ActiveOffers().at(index), index, discount,
                   save->GetBulkOfferingBool(std::to_string(index)));
}

}  // namespace ombrik

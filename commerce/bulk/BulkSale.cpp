#include "commerce/bulk/BulkSale.h"

#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(BulkOfferingItem, _yesAffordRoot, _noAffordRoot, _allClaimedObjects, _allNotClaimedObjects)
DESCRIBE(BulkSaleController, _bulkOfferingPrefab, _spawnTransform, _timerText)

void BulkOfferingItem::Show(int index, int adjustedCost, bool isPurchased) {
    _index = index;
    _adjustedCost = adjustedCost;
    SetPuchasedState(isPurchased);
    ShowAffordability();
}

void BulkOfferingItem::SetPuchasedState(bool isPurchased) {
    _isPurchased = isPurchased;
    for (const auto& object : _allClaimedObjects) object->SetActive(isPurchased);
    for (const auto& object : _allNotClaimedObjects) object->SetActive(!isPurchased);
}

void BulkOfferingItem::OnFirstFrame() {
    GetWallet()->Get(ItemNames::Diamonds)->onAmountChanged().Add(this, &BulkOfferingItem::ShowAffordability);
}

void BulkOfferingItem::ShowAffordability(double) {
    const bool isAffordable = GetWallet()->GetAmount(ItemNames::Diamonds) >= _adjustedCost;
    _yesAffordRoot->SetActive(isAffordable);
    _noAffordRoot->SetActive(!isAffordable);
}

void BulkSaleController::OnFirstFrame() {
    constexpr int aDay = 86400;
    const auto timer = Timer::TryGet(TIMER_TAG);
    FollowTimer(timer ? timer : Timer::New(aDay, TIMER_TAG));
}

void BulkSaleController::OnDestroyed() { StopFollowing(); }

void BulkSaleController::FollowTimer(std::shared_ptr<Timer> timer) {
    StopFollowing();
    _timer = std::move(timer);
    _timer->OnUpdate.Add(this, &BulkSaleController::ShowTime);
    _timer->OnComplete.Add(this, &BulkSaleController::Rotate);
    ShowTime(*_timer);
}

void BulkSaleController::StopFollowing() {
    if (!_timer) return;
    _timer->OnUpdate.Remove(this, &BulkSaleController::ShowTime);
    _timer->OnComplete.Remove(this, &BulkSaleController::Rotate);
}

void BulkSaleController::ShowTime(Timer& timer) {
    _timerText->SetText(TimerExtension::GetConciseDisplayString(timer, Timer::Display::Short, 4));
}

void BulkSaleController::Rotate(Timer&) {
    ++GetData<BulkOfferingsSave>()->ActiveOfferIndex;
    OnFirstFrame();
}

void BulkSaleController::SpawnOffering(const ScriptableBulkSaleCollection& collection) {
    for (const auto& item : std::exchange(_allOfferings, {})) Destroy(item->Owner());
    const auto save = GetData<BulkOfferingsSave>();
    for (int i = 0; i < std::ssize(collection.ShopItemData); ++i) {
        const auto price =
            std::dynamic_pointer_cast<CurrencyTransaction>(collection.ShopItemData[i]->Transaction);
        const auto item = Instantiate(_bulkOfferingPrefab, _spawnTransform)->GetComponent<BulkOfferingItem>();
        item->Show(i, price ? price->Amount() : 0, save->GetBulkOfferingBool(std::to_string(i)));
        item->OnPurchased.Add(this, &BulkSaleController::OfferPurchased);
        _allOfferings.push_back(item);
    }
}

void BulkSaleController::OfferPurchased(BulkOfferingItem& item) {
    GetData<BulkOfferingsSave>()->SetBulkOfferingBool(std::to_string(item.Index()), true);
}

}  // namespace ombrik

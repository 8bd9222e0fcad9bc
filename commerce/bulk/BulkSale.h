#pragma once

#include <memory>
#include <vector>

#include "items/prices/ShopDefinitions.h"
#include "items/views/ShownRewards.h"
#include "persistence/timers/Timer.h"
#include "platform/scene/Component.h"

namespace ombrik {

class PurchaseButton;
class Text;

// One offer of the bulk sale. It is sold once.
class BulkOfferingItem : public Component {
    DESCRIBED_CLASS(BulkOfferingItem, Component)

public:
    // `discount` is the part of the price that the player saves: 0.1 for a tenth.
    void Show(const Ref<TransactionSO>& offer, int index, float discount, bool isPurchased);
    Event<> OnPurchased;

    void OnDestroyed() override { _goods.Release(); }

private:
    Ref<SceneObject> _goodsRoot;
    float _goodsSize = 180;
    Ref<PurchaseButton> _price;
    Ref<SceneObject> _discountRoot;
    Ref<Text> _discountText;
    std::vector<Ref<SceneObject>> _allClaimedObjects, _allNotClaimedObjects;
    ShownRewards _goods;
};

// Sets of offers for gems, each sold for a day. Each offer that the player buys makes the others of its set cheaper.
class BulkSaleController : public Component {
    DESCRIBED_CLASS(BulkSaleController, Component)

public:
    static constexpr const char* TIMER_TAG = "BulkOfferTimer";

    void OnFirstFrame() override;

private:
    void FollowTimer(const std::shared_ptr<Timer>& timer);
    void ShowTime(Timer& timer);
    void OnTimerCompleted(Timer&) { Rotate(); }
    void Rotate();
    const std::vector<Ref<TransactionSO>>& ActiveOffers() const;
    void SpawnOffering();
    void RefreshDiscounts();

    Ref<BulkOfferingItem> _bulkOfferingPrefab;
    Ref<SceneObject> _spawnTransform;
    Ref<SceneObject> _content;  // hidden while there is nothing to sell
    std::vector<Ref<ScriptableBulkSaleCollection>> _allOfferingCollections;
    float _discountPerOwned = 0.1f;
    Ref<Text> _timerText;

    std::vector<std::pair<int, Ref<BulkOfferingItem>>> _allOfferings;  // with their places in the set
    ScopedConnection _timeShown, _end;
};

}  // namespace ombrik

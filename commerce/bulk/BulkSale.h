#pragma once

#include <memory>
#include <vector>

#include "items/prices/ShopDefinitions.h"
#include "persistence/timers/Timer.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// One offer of the bulk sale: shows whether the player has enough gems, and whether he has bought it.
class BulkOfferingItem : public Component {
    DESCRIBED_CLASS(BulkOfferingItem, Component)

public:
    void Show(int index, int adjustedCost, bool isPurchased);
    void SetPuchasedState(bool isPurchased);
    bool IsPurchased() const { return _isPurchased; }
    int Index() const { return _index; }
    Event<BulkOfferingItem&> OnPurchased;

    void OnFirstFrame() override;

private:
    void ShowAffordability(double = 0);

    Ref<SceneObject> _yesAffordRoot, _noAffordRoot;
    std::vector<Ref<SceneObject>> _allClaimedObjects, _allNotClaimedObjects;
    int _index = 0;
    int _adjustedCost = 0;
    bool _isPurchased = false;
};

// Sets of offers for gems, each shown for a day. The offers can be marked as bought, but nothing sells them.
class BulkSaleController : public Component {
    DESCRIBED_CLASS(BulkSaleController, Component)

public:
    static constexpr const char* TIMER_TAG = "BulkOfferTimer";

    void SpawnOffering(const ScriptableBulkSaleCollection& collection);

    void OnFirstFrame() override;
    void OnDestroyed() override;

private:
    void FollowTimer(std::shared_ptr<Timer> timer);
    void StopFollowing();
    void ShowTime(Timer& timer);
    void Rotate(Timer&);
    void OfferPurchased(BulkOfferingItem& item);

    Ref<SceneObject> _bulkOfferingPrefab, _spawnTransform;
    Ref<Text> _timerText;
    std::vector<Ref<BulkOfferingItem>> _allOfferings;
    std::shared_ptr<Timer> _timer;
};

}  // namespace ombrik

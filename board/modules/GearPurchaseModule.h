#pragma once

#include <functional>
#include <string>

#include "board/gear/AGearModule.h"
#include "items/rewards/TransactionLocation.h"
#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "platform/data/Json.h"

namespace ombrik {

class GearSellingController;
class GearStoreSlot;
class RewardedADButtonController;

// Paying for a gear that the player takes from the shop, and selling one. Its slot says what it costs: a video, diamonds or
// coins of the run.
class GearPurchaseModule : public AGearModule, public IModuleInitialize, public IModuleDestroy {
public:
    explicit GearPurchaseModule(GearController& gear) : AGearModule(gear) {}

    Announcement<GearController&> OnPurchased;  // for diamonds or coins
    Announcement<GearController&> OnFailedPurchased;
    Announcement<GearController&> OnRewardedVideoPurchased;

    int Cost() const;  // the usual price, in coins
    int SellValue() const;
    int CurrentCost() const { return _currentCost; }  // 0 once it is paid
    void SetCost(int cost) { _currentCost = cost; }
    Ref<RewardedADButtonController> RewardedADButtonForPurchase;  // null unless it is sold for a video
    int GemCost = 0;
    TransactionLocation GemPurchaseLocation = TransactionLocation::PurchaseShopBuyOne;
    Json GemPurchaseAnalyticsProperties;
    bool IsRVGear = false;  // it costs diamonds in place of a video

    // Returns whether the player may put the gear down now. While a video runs he may, but if it fails, the
    // gear goes back into its slot.
    bool TryBuy(bool placeAfterPurchase);
    // Runs the action now, or after a successful video if one is running. For what can't be undone.
    void WhenPaid(std::function<void()> action);
    // For a gear that is paid. If the board is full, it waits in its slot, free of charge.
    void BringToBoard();
    bool OffersVideoAt(Vec2 place) const;  // whether a tap there buys it
    void FailedPurchase();
    void Sell(GearSellingController& sellingController);
    void SellThis();

    void OnInitialize() override;
    void OnModuleDestroy() override;

private:
    bool Pay();
    bool StartVideo();
    bool PayGems();
    bool PayForVideoWithGems();
    bool PayCoins();
    void MarkPaid();
    void RewardedADCompleted(bool status);
    std::string GetGearSubPlacement() const;

    int _currentCost = 0;
    bool _isVideoRunning = false;
    Ref<GearStoreSlot> _preADGearHolder;
    std::function<void()> _whenPaid;
    Connection _firstPurchase;
};

}  // namespace ombrik

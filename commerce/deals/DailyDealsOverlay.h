#pragma once

#include <memory>

#include "commerce/deals/DailyDealsService.h"
#include "framework/views/BaseView.h"

namespace ombrik {

class Image;
class PurchaseButton;
class RaritySO;
class Text;
class Timer;

// One deal of the day, or all of them together: what it gives and its price, or that it has been bought. Before gems are
// paid, the player is always asked.
class DailyDealButton : public Component {
    DESCRIBED_CLASS(DailyDealButton, Component)

public:
    void Show(const std::string& packId, const std::vector<DailyDeal>& deals);
    void OnFirstFrame() override { TakeClicks(); }

private:
    void TakeClicks();
    void ShowRarity(std::size_t index, const Ref<RaritySO>& rarity);
    void Ask();

    Ref<TransactionSO> _transactionSo;  // the price
    Ref<PurchaseButton> _button;
    std::vector<Ref<Image>> _icons;
    std::vector<Ref<Text>> _amountTexts;
    std::vector<Ref<SceneObject>> _rarities;  // hold the background of the item's rarity
    Ref<Text> _rarityText;                    // null for all together
    std::vector<Ref<SceneObject>> _enableOnClaim, _disableOnClaim;
    std::vector<DailyDeal> _deals;
};

// The deals of the day in the shop. They change at midnight, even while the player is looking at them.
class DailyDealsOverlay : public BaseOverlay {
    DESCRIBED_CLASS(DailyDealsOverlay, BaseOverlay)

public:
    static constexpr const char* TIMER_TAG = "daily_deals_timer";

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShowDeals();
    void FollowTimer();
    void ShowTime(Timer& timer);
    void OnMidnight(Timer& timer);

    std::vector<Ref<DailyDealButton>> _purchaseButtons;  // of the three packs
    Ref<DailyDealButton> _purchaseButtonPack250;
    Ref<SceneObject> _content;
    Ref<Text> _timerText;
    ScopedConnection _timeShown, _midnight;
};

}  // namespace ombrik

#pragma once

#include <memory>
#include <string>

#include "common/names/ItemId.h"
#include "platform/core/Announcement.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class Button;
class Image;
class Text;
class Timer;
class UIAnimation;

// Gives some of a currency for free, once a day. Content names the worth of the amount in gems.
class CurrencyFreebieController : public Component {
    DESCRIBED_CLASS(CurrencyFreebieController, Component)

public:
    // For each currency the timer that runs until it is free again.
    static const OrderedMap<ItemNames, std::string> TypeTimerKeys;
    Announcement<> FreebiesAvailable;

    bool IsClaimable() const { return !_isClaimed; }
    const Ref<Button>& Claim() const { return _claim; }
    ItemNames Item() const { return _item; }
    std::string GetRewardValueText() const;  // "+1.2K"
    virtual void OnPressed();

    void OnCreated() override;
    void OnFirstFrame() override;

protected:
    virtual void Refresh();
    virtual void OnTimerComplete() {}
    void Follow(const std::shared_ptr<Timer>& timer);
    void SetTimerActiveState(bool isWaiting);
    void ShowAmount(double amount);
    void PlayUnlock();

    ItemNames _item{};
    int _amount = 0;

private:
    void TimeSpanChanged(Timer& timer);
    double AmountInItem() const;

    Ref<Button> _claim;
    Ref<Text> _displayRewardValueText;
    Ref<Text> _timerText;  // this and the members below may be null
    Ref<SceneObject> _activeRoot, _timerRoot;
    Ref<Animator> _anim;
    std::shared_ptr<Timer> _timer;
    bool _isClaimed = false;
};

// Gives another currency each time, for a video.
class RandomFreebieController : public CurrencyFreebieController {
    DESCRIBED_CLASS(RandomFreebieController, CurrencyFreebieController)

public:
    static constexpr const char* TIMER_TAG = "RandomFreebie";

    void OnPressed() override;

    void OnEnabled() override { Refresh(); }

protected:
    void Refresh() override;
    void OnTimerComplete() override;

private:
    static void Give(const Ref<RandomFreebieController>& self);

    Ref<Image> _rewardIcon;
    Ref<UIAnimation> _uiAnimation;  // draws attention; may be null
};

}  // namespace ombrik

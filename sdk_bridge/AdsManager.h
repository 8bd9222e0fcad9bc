#pragma once

#include <functional>

#include "platform/core/Event.h"

namespace ombrik {

// The ads. Code that has to know when an ad covers the screen, such as music and haptics, listens here.
class Ad {
public:
    explicit Ad(bool isRewarded) : _isRewarded(isRewarded) {}

    Event<> OnShow;
    Event<> OnClosed;

    // The callback tells whether a rewarded video earned its reward, or whether an interstitial was shown.
    // It comes after OnClosed, and waits as long as `CanPay` says no.
    void Show(std::function<void(bool)> onCompleted);
    std::function<bool()> CanPay;            // false while the player's records are replaced
    bool IsOpen() const { return _isOpen; }  // it covers the screen

private:
    bool _isRewarded;
    bool _isOpen = false;
};

class AdsManager {
public:
    static Ad& Interstitial();
    static Ad& RewardedVideo();
    // Raised when a requested video can't be shown.
    static Event<>& OnRewardedVideoNotAvailableEvent();
};

}  // namespace ombrik

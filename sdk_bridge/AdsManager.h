#pragma once

#include <functional>

#include "platform/core/Event.h"

namespace ombrik {

// The ads themselves: who has to know that one covers the screen (the music, the haptics) listens here.
class Ad {
public:
    explicit Ad(bool isRewarded) : _isRewarded(isRewarded) {}

    Event<> OnShow;
    Event<> OnClosed;

    // The callback tells whether a rewarded video earned its reward, or whether an interstitial was shown.
    void Show(std::function<void(bool)> onCompleted);

private:
    bool _isRewarded;
};

class AdsManager {
public:
    static Ad& Interstitial();
    static Ad& RewardedVideo();
    // A rewarded video that was asked for cannot be served.
    static Event<>& OnRewardedVideoNotAvailableEvent();
};

}  // namespace ombrik

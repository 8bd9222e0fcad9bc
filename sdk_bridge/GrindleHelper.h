#pragma once

#include <functional>
#include <string>

#include "platform/core/Event.h"

namespace ombrik {

// Helps buttons that offer something for a video, and code that checks purchases.
class GrindleHelper {
public:
    // For buttons that offer something for a video. After the video `onCompleted` has to give the reward if it was
    // earned; then RVWatched tells everybody. The button may have been destroyed by then, so `onCompleted` must
    // not depend on it.
    static void WatchVideo(const std::string& placement, std::function<void(bool isEarned)> onCompleted);
    // Only shows the video. While the next one is still loading, the player waits a moment for it. If none comes, he
    // is told so, and the callback gets false, as after a video that earned nothing.
    static void ShowRewardedVideo(std::function<void(bool)> onCompleted, const std::string& placement);
    // Raised after each video, whether or not the reward was earned, so that music and sounds can continue.
    static Event<>& OnRewardedVideoCompleted();
    static bool HasPurchasedProduct(const std::string& productId);
    // The store has taken money for it, but the game hasn't granted it yet. Until then it can't be bought again.
    static bool IsPurchaseWaiting(const std::string& productId);

    // For developers: rewards without videos.
    static bool DeactivateRV();
    static void SetDeactivateRV(bool isOn);
};

}  // namespace ombrik

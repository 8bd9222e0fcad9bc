#pragma once

#include <functional>
#include <string>

#include "platform/core/Event.h"

namespace ombrik {

// What buttons for videos and checks of what was bought ask of the publisher's SDK.
class GrindleHelper {
public:
    // What buttons do that sell something for a video. False, and nothing happens, when none is there. Afterwards `onCompleted`
    // pays whoever has earned the reward, and then everybody hears of it (RVWatched). The button may have gone by then:
    // `onCompleted` pays without it.
    static bool WatchVideo(const std::string& placement, std::function<void(bool isEarned)> onCompleted);
    // Only shows it. Calls back with whether the reward was earned.
    static void ShowRewardedVideo(std::function<void(bool)> onCompleted, const std::string& placement);
    // After each video, earned or not: what was silent meanwhile goes on.
    static Event<>& OnRewardedVideoCompleted();
    static bool HasPurchasedProduct(const std::string& productId);
    // The store has taken money for it, and the game hasn't given it yet. Until then the store sells no other one.
    static bool IsPurchaseWaiting(const std::string& productId);

    // For developers: rewards without videos.
    static bool DeactivateRV();
    static void SetDeactivateRV(bool isOn);
};

}  // namespace ombrik

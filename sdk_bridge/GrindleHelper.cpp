/*
 * Shows rewarded videos for buttons and answers questions about purchases. WatchVideo adds a
 * notification to ShowRewardedVideo, which shows at once or lets ShowOnceLoaded wait for a video
 * first. While that waits, a shared flag turns further requests away.
 */
#include "sdk_bridge/GrindleHelper.h"

#include <algorithm>

#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/ProcessingPopup.h"
#include "platform/core/Clock.h"
#include "platform/core/Task.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

namespace {

constexpr const char* DeactivateKey = "CHEAT_ENABLE_RV";

bool isWaiting = false;  // for a video that is still loading
const ResetHook reset([] { isWaiting = false; });

// The parameters are taken by value, because the coroutine goes on after its caller has returned
// and references would dangle.
Task<> ShowOnceLoaded(std::function<void(bool)> onCompleted, std::string placement) {
    constexpr float patience = 4;
    isWaiting = true;
    // Unscaled time runs on while the game is paused. A wait that begins at 10 s ends at 14 s at
    // the latest.
    const double end = Clock::UnscaledTime() + patience;
    const auto close = ProcessingPopup::Show(patience);
    co_await tasks::Until(
        [end] { return Grindle::IsRewardedVideoAvailable() || Clock::UnscaledTime() >= end; });
    close();
    isWaiting = false;
    // Also called when time has run out without a video, so that the usual way of reporting a
    // missing one is taken.
    Grindle::ShowRewardedVideo(std::move(onCompleted), placement);
}

}  // namespace

void GrindleHelper::WatchVideo(const std::string& placement, std::function<void(bool)> onCompleted) {
    ShowRewardedVideo(
        [onCompleted = std::move(onCompleted)](bool isEarned) {
            onCompleted(isEarned);
            // Sent after the callback, so that whoever hears of it finds the reward already
            // granted.
            if (isEarned) GetNotificationService()->Notify(NotificationMeta::RVWatched);
        },
        placement);
}

void GrindleHelper::ShowRewardedVideo(std::function<void(bool)> onCompleted, const std::string& placement) {
    // Here the callback runs inside the call, with the reward earned and no video shown.
    if (DeactivateRV()) return onCompleted(true);
    if (isWaiting) return MainThread::Post([=] { onCompleted(false); });  // a second finger
    // Without internet no video would arrive, so waiting is skipped.
    if (Grindle::IsRewardedVideoAvailable() || !Device::IsInternetReachable())
        Grindle::ShowRewardedVideo(std::move(onCompleted), placement);
    else
        ShowOnceLoaded(std::move(onCompleted), placement).Forget();
}

Event<>& GrindleHelper::OnRewardedVideoCompleted() { return AdsManager::RewardedVideo().OnClosed; }

bool GrindleHelper::HasPurchasedProduct(const std::string& productId) {
    const auto products = UserPurchasedProducts::All();
    return std::ranges::find(products, productId, &ProductReceivedInfo::ProductId) != products.end();
}

bool GrindleHelper::IsPurchaseWaiting(const std::string& productId) {
    const auto products = Grindle::Backend().UnfinishedPurchases();
    return std::ranges::find(products, productId, &ProductReceivedInfo::ProductId) != products.end();
}

bool GrindleHelper::DeactivateRV() {
    // The stored switch has no effect without developers' access.
    return AccessProcess::IsGranted() && Preferences::GetInt(DeactivateKey) == 1;
}

void GrindleHelper::SetDeactivateRV(bool isOn) { Preferences::SetInt(DeactivateKey, isOn ? 1 : 0); }

}  // namespace ombrik

#include "sdk_bridge/GrindleHelper.h"

#include <algorithm>

#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

namespace {

constexpr const char* deactivateKey = "CHEAT_ENABLE_RV";

}  // namespace

bool GrindleHelper::WatchVideo(const std::string& placement, std::function<void(bool)> onCompleted) {
    if (!Grindle::IsRewardedVideoAvailable()) return false;
    ShowRewardedVideo(
        [onCompleted = std::move(onCompleted)](bool isEarned) {
            onCompleted(isEarned);
            if (isEarned) GetNotificationService()->Notify(NotificationMeta::RVWatched);
        },
        placement);
    return true;
}

void GrindleHelper::ShowRewardedVideo(std::function<void(bool)> onCompleted, const std::string& placement) {
    if (DeactivateRV())
        onCompleted(true);
    else
        Grindle::ShowRewardedVideo(std::move(onCompleted), placement);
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
    return AccessProcess::IsGranted() && Preferences::GetInt(deactivateKey) == 1;
}

void GrindleHelper::SetDeactivateRV(bool isOn) { Preferences::SetInt(deactivateKey, isOn ? 1 : 0); }

}  // namespace ombrik

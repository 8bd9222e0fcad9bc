#include "commerce/ads/RewardedADButtonController.h"

#include "common/GrindleHelper.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioOutput.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/analytics/GameplayAnalyticsService.h"

namespace ombrik {

DESCRIBE(RewardedADButtonController, (anim, Optional), triggerAnalytics, id, transactionLocation, OnClick)

namespace {

Ref<CurrencySO> SkipTickets() { return GetItemService()->Get<CurrencySO>(ItemNames::SkipTicket); }

}  // namespace

void RewardedADButtonController::OnFirstFrame() {
    Grindle::SubscribeOnRewardedVideoLoaded(this, &RewardedADButtonController::ShowAvailability);
    SkipTickets()->onAmountChanged().Add(this, &RewardedADButtonController::SkipTicketsChanged);
    SkipTicketsChanged(0);
}

void RewardedADButtonController::OnEnabled() {
    ShowAvailability(Grindle::IsRewardedVideoAvailable());
    RestartButtonShownTracking();
}

void RewardedADButtonController::ShowAvailability(bool isAvailable) {
    if (anim && anim->Owner()->IsActiveInHierarchy()) anim->SetBool("Loading", !isAvailable);
}

void RewardedADButtonController::SkipTicketsChanged(double) {
    _isFree = SkipTickets()->Amount() >= 1;
    if (anim) anim->SetBool("HasADTicket", _isFree);
}

void RewardedADButtonController::RestartButtonShownTracking() {
    _shownReport.Kill();
    if (!triggerAnalytics) return;
    _shownReport = Tween::DelayedCall(0.5f, [this] { Grindle::OnRewardedVideoButtonShown(ID()); });
    _shownReport.BindTo(this);
}

bool RewardedADButtonController::TryShowRewardedVideo(const std::string& details) {
    _details = details;
    if (_isFree && SkipTickets()->Consume(1, transactionLocation)) {
        Complete(true);
        return true;
    }
    if (!Grindle::IsRewardedVideoAvailable()) return false;
    GrindleHelper::ShowRewardedVideo(
        [self = Ref(this)](bool status) {
            if (self) self->Complete(status);
        },
        ID());
    return true;
}

void RewardedADButtonController::Complete(bool status) {
    if (status) {
        if (triggerAnalytics) GetGameplayAnalyticsService()->RewardedADCompleted(ID(), _details);
        GetNotificationService()->Notify(NotificationMeta::RVWatched, {});
    }
    OnRewardedADCompleted.Raise(status);
    StaticRewardedADCompleted.Raise(status);
    const auto save = GetSaveGameService();
    save->RVValues.IncrementRVEngagement(id + "_Engagement");
    save->SaveLocalData();
    AudioOutput::SetPaused(false);
}

int RewardedADButtonController::GetRVEngagement() const {
    return GetSaveGameService()->RVValues.GetRVEngagement(id + "_Engagement");
}

}  // namespace ombrik

/*
 * Runs a button that pays out for a watched video or for one skip ticket. Both ways end in the
 * same callback, which tells the listeners, reports to analytics, counts the engagement and saves.
 * The animator follows two separate states: whether a video has loaded, and whether a ticket is
 * there to replace it.
 */
#include "commerce/ads/RewardedADButtonController.h"

#include "common/names/ItemNames.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioOutput.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(RewardedADButtonController, (anim, Optional), triggerAnalytics, id, transactionLocation, OnClick)

namespace {

Ref<CurrencySO> SkipTickets() { return GetItemService()->Get<CurrencySO>(ItemNames::SkipTicket); }

// One suffix is shared by all buttons, so a change of it alters every later ID().
std::string modeSuffix;
const ResetHook reset([] { modeSuffix.clear(); });

}  // namespace

std::string& RewardedADButtonController::ModeSuffix() { return modeSuffix; }

void RewardedADButtonController::OnCreated() {
    if (anim) anim->SetKeepsStateWhileInactive(true);
}

void RewardedADButtonController::OnFirstFrame() {
    Grindle::SubscribeOnRewardedVideoLoaded(this, &RewardedADButtonController::ShowAvailability);
    SkipTickets()->onAmountChanged().Add(this, &RewardedADButtonController::SkipTicketsChanged);
    // The event only reports changes, so the first state is set by hand. The argument is ignored
    // and the amount read anew.
    SkipTicketsChanged(0);
}

void RewardedADButtonController::OnEnabled() {
    ShowAvailability(Grindle::IsRewardedVideoAvailable());
    RestartButtonShownTracking();
}

void RewardedADButtonController::ShowAvailability(bool isAvailable) {
    // News that comes while the animator is inactive is dropped here; OnEnabled asks for the
    // availability again.
    if (anim && anim->Owner()->IsActiveInHierarchy()) anim->SetBool("Loading", !isAvailable);
}

void RewardedADButtonController::SkipTicketsChanged(double) {
    _isFree = SkipTickets()->Amount() >= 1;
    if (anim) anim->SetBool("HasADTicket", _isFree);
}

void RewardedADButtonController::RestartButtonShownTracking() {
    // A pending report is dropped first, so quick restarts give one report, half a second after
    // the last of them.
    _shownReport.Kill();
    if (!triggerAnalytics) return;
    _shownReport = Tween::DelayedCall(0.5f, [this] { Grindle::OnRewardedVideoButtonShown(ID()); });
    _shownReport.BindTo(this);
}

void RewardedADButtonController::TryShowRewardedVideo(const std::string& details) {
    // Values are copied and the button itself isn't captured, so a video may end after the button
    // has gone. The ID is also fixed now, whatever the suffix becomes meanwhile.
    const auto complete = [details, completed = OnRewardedADCompleted, placement = ID(),
                           isReported = triggerAnalytics, engagement = EngagementKey()](bool isEarned) {
        completed->RaiseGuarded("RewardedADButtonController", isEarned);
        StaticRewardedADCompleted.RaiseGuarded("RewardedADButtonController", isEarned);
        if (isEarned && isReported) EconomyReports::RewardedADCompleted(placement, details);
        const auto save = GetSaveGameService();
        // This counts videos that weren't earned too. Listeners have already run, so they still
        // read the old count.
        save->RVValues.IncrementRVEngagement(engagement);
        save->SaveLocalData();
        AudioOutput::SetPaused(false);
    };
    // If the ticket can't be consumed after all, the player gets the video.
    if (!_isFree || !SkipTickets()->Consume(1, transactionLocation))
        return GrindleHelper::WatchVideo(ID(), complete);
    complete(true);
    GetNotificationService()->Notify(NotificationMeta::RVWatched);
}

int RewardedADButtonController::GetRVEngagement() const {
    // The key leaves out the override and the suffix, so the count goes on across modes.
    return GetSaveGameService()->RVValues.GetRVEngagement(EngagementKey());
}

}  // namespace ombrik

/*
 * Runs the single steps of the sequence that greets the player in the lobby. A step reports its
 * end through IsSequenceFinished. Popup steps share AWaitingSequenceItem, whose StartAsync calls
 * Begin and then waits for that flag; Begin either sets it at once or opens something that sets it
 * on closing. The other steps await a delay, a condition or the flying icons and set the flag
 * themselves.
 */
#include "lobby/chain/LobbySequenceItems.h"

#include <algorithm>

#include "commerce/offers/IOfferService.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/Popup.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/UIManager.h"
#include "items/ContextVariables.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardProvider.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/notices/ResumeQuestion.h"
#include "lobby/rewards/ChapterRewardsPopupController.h"
#include "lobby/rewards/ZoneUnlockedDisplayController.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/boss/BossUnlockedPopup.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Numbers.h"
#include "progression/locks/FeatureLocker.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "run/bookkeeping/ChapterRewardsManager.h"
#include "run/generation/ChapterSettings.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

namespace {

Vec2 Center() { return Vec2::Of(UIManager::ScreenCenter); }

}  // namespace

Task<> AWaitingSequenceItem::StartAsync() {
    Begin();
    return tasks::Until([this] { return IsSequenceFinished; }, Cancellation);
}

// Holds the step weakly, because a popup can outlive it; a late call then does nothing. The step
// must be owned by a shared_ptr, since otherwise the weak pointer is empty from the start and the
// flag is never set.
std::function<void()> AWaitingSequenceItem::Finisher() {
    return [self = weak_from_this()] {
        if (const auto item = self.lock()) item->IsSequenceFinished = true;
    };
}

// The chapter is looked up when the step is built, not when it starts.
ZoneUnlockedPopUpSequenceItem::ZoneUnlockedPopUpSequenceItem(std::string name)
    : AWaitingSequenceItem(std::move(name)),
      _chapterSettings(
          BaseGameContext::Get<GameplayService>()->GetMode(GameplayMode::Default)->GetChapterSettings()) {}

void ZoneUnlockedPopUpSequenceItem::Begin() {
    if (!_chapterSettings->ShowWorldUnlock ||
        !ZoneUnlockedDisplayController::Validate(_chapterSettings->ID)) {
        IsSequenceFinished = true;
        return;
    }
    Popup::New<ZoneUnlockedDisplayController>()
        .OnOpen([chapter = _chapterSettings](ZoneUnlockedDisplayController& popup) {
            popup.UniqueID = chapter->ID;
            popup.Initialize(*chapter);
        })
        .OnEnd(Finisher())
        .SetPriority(0);
}

void BossUnlockedPopUpSequenceItem::Begin() {
    const auto service = GetBossModeService();
    const auto& missions = service->GetBossMissions();
    // Assumes that there is nothing to announce; the first boss found below takes this back. The
    // count is shared because the popups' callbacks run after Begin has returned.
    IsSequenceFinished = true;
    const auto openCount = std::make_shared<int>(0);
    // Counts down and leaves out index 0: four missions give 3, 2, 1. With none or one the test
    // fails at once, so the unsigned index is never used after wrapping.
    for (std::size_t i = missions.size(); i-- > 1;) {
        const auto& mission = missions[i];
        if (service->ProgressionSubService().IsLock(*mission) ||
            GetData<BossSave>()->BossUnlockShown.contains(mission->LevelID))
            continue;
        IsSequenceFinished = false;
        ++*openCount;
        Popup::New<BossUnlockedPopup>()
            .OnOpen([mission](BossUnlockedPopup& popup) {
                popup.Initialize(*mission);
                // Noted when the popup opens, not when it is requested, so a boss whose popup
                // never came up is announced next time.
                const auto save = GetData<BossSave>();
                save->BossUnlockShown[mission->LevelID] = true;
                save->Save();
            })
            .OnEnd([openCount, finish = Finisher()] {
                // Only the last popup to end finishes the step: with two, the count goes from 2 to
                // 1 and then to 0.
                if (--*openCount == 0) finish();
            });
    }
}

void ChapterRewardsPopUpSequenceItem::Begin() {
    if (GetData<ChapterSave>()->ChapterRewardsPending < 1) {
        IsSequenceFinished = true;
        return;
    }
    // The payout is made here, before the popup exists, so it doesn't depend on the player closing
    // it. The popup receives the result just for display and for the flight of the icons.
    const auto rewards = FlyingCurrencyService::AggregateRewards(ChapterRewardsManager::Instance()->PayOut());
    Popup::New<ChapterRewardsPopupController>()
        .OnOpen([rewards](ChapterRewardsPopupController& popup) {
            popup.Initialize(
                rewards, [rewards] { FlyingCurrencyService::Instance()->BurstRewards(rewards, Center()); });
        })
        .OnEnd(Finisher())
        .SetPriority(1);
}

Task<> AnimateRewardsSequenceItem::StartAsync() {
    constexpr double mostIcons = 25;
    const auto flight = FlyingCurrencyService::Instance();
    const auto token = Cancellation;
    // The pending rewards are claimed once, before the first burst; the loop then only animates
    // them.
    for (const RewardData& reward :
         FlyingCurrencyService::AggregateRewards(GetItemService()->Reward().ClaimPendingRewards(false))) {
        // Limits the icons, not the reward: an amount of 400 flies as 25 icons, one of 7 as 7.
        reward.Item->Animate(ToInt(std::min(reward.Amount, mostIcons)), Center());
        co_await tasks::DelayRealtime(flight->DelayBetweenBursts(), token);
    }
    co_await tasks::DelayRealtime(0.1, token);
    co_await tasks::Until([flight] { return !flight || !flight->HasActiveAnimations(); }, token);
    IsSequenceFinished = true;
}

void FeatureLockerSequenceItem::Begin() {
    const auto popup = _feature->TryUnlock();
    if (popup)
        popup->OnEnd(Finisher());
    else
        IsSequenceFinished = true;
}

// The event follows the end of the popup, so its listeners don't act while that is still open. It
// is held by reference and must outlive this step.
Task<> FeatureLockerSequenceItem::StartAsync() {
    co_await AWaitingSequenceItem::StartAsync();
    if (_feature) _onFeatureUnlock.Raise(_feature->LockId);
}

// Never over something else, such as the skull of a beaten boss, nor right after the question for a run that still waits.
void OfferSequenceItem::Begin() {
    // A reference into the context, so setting it below is seen by later offer steps. A step that
    // is held back leaves it unset, and another may still open its offer.
    bool& hasOneOpened = GetContextVariables()->HasOfferOpenedByItself;
    if (hasOneOpened || ResumeQuestion::IsOpen() || !PopupSystem::Current()->ActivePopups().empty() ||
        !IOfferService::CanAutoShow(_offerType)) {
        IsSequenceFinished = true;
        return;
    }
    hasOneOpened = true;
    IOfferService::Open(_offerType, Finisher());
}

Task<> WaitForSecondsSequenceItem::StartAsync() {
    co_await tasks::DelayRealtime(_secondsToWait, Cancellation);
    IsSequenceFinished = true;
}

Task<> WaitBoolSequenceItem::StartAsync() {
    co_await tasks::Until([this] { return !_conditionToCheck(); }, Cancellation);
    IsSequenceFinished = true;
}

// No coroutine: the callback has run by the time the finished task is returned. Work that it
// starts in the background is not awaited.
Task<> CallbackSequenceItem::StartAsync() {
    if (_callback) _callback();
    IsSequenceFinished = true;
    return Task<>::Completed();
}

}  // namespace ombrik

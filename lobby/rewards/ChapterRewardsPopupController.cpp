/*
 * Fills the popup with reward views and copies of the views for what the player's level unlocks,
 * shrinks them to nothing, and lets a routine open the chest and scale them up one by one. The
 * button's object is made active at the end of that routine. Closing releases the views.
 */
#include "lobby/rewards/ChapterRewardsPopupController.h"

#include <utility>

#include "items/views/Prize.h"
#include "items/views/RewardView.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/FeatureUnlockerService.h"

namespace ombrik {

DESCRIBE(ChapterRewardsPopupController, _rewardSize, _rewardContainer, _collect, _chest, _prize, _opens,
         _pops)

void ChapterRewardsPopupController::OnCreated() {
    Popup::OnCreated();
    _collect->Clicked.Add(this, &Popup::Close);
}

void ChapterRewardsPopupController::Initialize(const std::vector<RewardData>& rewards,
                                               std::function<void()> onCollect) {
    // Added after the Close from OnCreated, so Initialize has to come later than OnCreated.
    _collect->Clicked.Add(this, std::move(onCollect));
    for (const RewardData& reward : rewards) _rewardViews.Add(reward, _rewardContainer, _rewardSize);
    const int level = PlayerLevel();
    for (const auto& view : GetFeatureUnlockerService()->GetUnlockedFeatureViewTemplatesAtLevel(level))
        _rewardViews.AddCopy(view, _rewardContainer, _rewardSize);
    // Takes whatever is in the container, rewards and unlocked features alike, so both have to be
    // added before this loop.
    for (const auto& view : _rewardContainer->Children()) {
        view->SetLocalScale({0, 0, 1});
        _toDeal.push_back(view.get());
    }
    _prize->Initialize(_chest, true);
    StartRoutine(Deal());
}

// All rewards have their places from the start, so that none moves when the next one appears.
Routine ChapterRewardsPopupController::Deal() {
    constexpr float untilSeen = 0.3f, interval = 0.2f;
    co_await wait::Seconds(untilSeen);
    _opens->Play();
    co_await _prize->Open();
    for (const Ref<SceneObject>& view : _toDeal) {
        co_await wait::Seconds(interval);
        // Each view grows for as long as the wait before the next one, so one is full when the
        // next starts. The wait after the loop does the same for the last: three views take 3 *
        // 0.2 + 0.2 = 0.8 seconds.
        Tween::Scale(view, 1, interval).SetEase(Ease::OutBack);
        _pops->Play();
    }
    co_await wait::Seconds(interval);
    _collect->Owner()->SetActive(true);
}

void ChapterRewardsPopupController::OnClose() {
    _rewardViews.Release();
    Popup::OnClose();
}

}  // namespace ombrik

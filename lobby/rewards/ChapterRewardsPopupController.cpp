#include "lobby/rewards/ChapterRewardsPopupController.h"

#include <utility>

#include "items/views/RewardView.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/FeatureUnlockerService.h"

namespace ombrik {

DESCRIBE(ChapterRewardsPopupController, _rewardSize, _rewardContainer, _collect)

void ChapterRewardsPopupController::OnCreated() {
    Popup::OnCreated();
    _collect->Clicked.Add(this, &Popup::Close);
}

void ChapterRewardsPopupController::Initialize(const std::vector<RewardData>& rewards,
                                               std::function<void()> onCollect) {
    _collect->Clicked.Add(this, std::move(onCollect));
    for (const RewardData& reward : rewards) _rewardViews.Add(reward, _rewardContainer, _rewardSize);
    const int level = PlayerLevel();
    for (const auto& view : GetFeatureUnlockerService()->GetUnlockedFeatureViewTemplatesAtLevel(level))
        _rewardViews.AddCopy(view, _rewardContainer, _rewardSize);
}

void ChapterRewardsPopupController::OnClose() {
    _rewardViews.Release();
    Popup::OnClose();
}

}  // namespace ombrik

/*
 * Fills a popup with a view for each reward and then with the feature views that are unlocked at
 * the level in AnalyticsTracking, all in one container and of one size. The two kinds sit in
 * separate lists because they are given back differently when the popup closes: the provider's
 * views are despawned, the instantiated ones destroyed.
 */
#include "lobby/ChapterRewardsPopupController.h"

#include <utility>

#include "items/ItemService.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "lobby/locks/FeatureUnlockerService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/ui/Button.h"

namespace ombrik {

DESCRIBE(ChapterRewardsPopupController, _rewardSize, _rewardContainer, _collect)

void ChapterRewardsPopupController::OnCreated() {
    Popup::OnCreated();
    _collect->Clicked.Add(this, &Popup::Close);
}

void ChapterRewardsPopupController::Initialize(const std::vector<RewardData>& rewards,
                                               std::function<void()> onCollect) {
    // Close is added to the same button in OnCreated, so one press both closes the popup and runs
    // the caller's function.
    _collect->Clicked.Add(this, std::move(onCollect));
    for (const RewardData& reward : rewards) {
        _views.push_back(GetItemService()->RewardViewProvider().GetView(reward, _rewardContainer));
        _views.back()->SetSize(_rewardSize.X, _rewardSize.Y);
    }
    const int level = GetData<GameParams>()->AnalyticsTracking;
    for (const auto& view : GetFeatureUnlockerService()->GetUnlockedFeatureViewTemplatesAtLevel(level)) {
        _additionalRewardViews.push_back(Instantiate(view, _rewardContainer));
        _additionalRewardViews.back()->SetSize(_rewardSize.X, _rewardSize.Y);
    }
}

void ChapterRewardsPopupController::OnClose() {
    // The exchange empties the member before the loop, so a repeated close has no view to give
    // back twice.
    for (const auto& view : std::exchange(_views, {})) view->Despawn();
    for (const auto& view : std::exchange(_additionalRewardViews, {})) Destroy(view->Owner());
    Popup::OnClose();
}

}  // namespace ombrik

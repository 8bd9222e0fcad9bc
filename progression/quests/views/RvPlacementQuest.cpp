/*
 * Offers a rewarded video beside the quests of a page and completes a quest when its video has
 * been earned. The page's component hands its placement id to the component beside each row, and
 * each of these asks the placement service whether to offer the video. They share one counter
 * through that id, so a video watched for one row refreshes them all.
 */
#include "progression/quests/views/RvPlacementQuest.h"

#include <algorithm>

#include "commerce/ads/RvPlacementService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/ActivityTrack.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestItem.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(RvPlacementQuestItem, _questItem, _completeNowButton, _rvCounterText, _objectsToHide, WatchVideo)
DESCRIBE(RvPlacementQuestScreen, _placementId)

void RvPlacementQuestItem::Refresh() {
    _questItem->UpdateQuest();  // shows the quest's own buttons
    const auto& quest = _questItem->Quest();
    const auto placements = GetRvPlacementService();
    // 3 of 12 gives 25. A goal of 0 is treated as 1 to avoid dividing by zero.
    const float percent = 100 * static_cast<float>(quest->GetProgression()) /
                          static_cast<float>(std::max(quest->GoalAmount, 1));
    const bool isOffered = placements->IsQuestRvAvailable(percent, quest->IsCompleted(), _placementId);
    _completeNowButton->SetActive(isOffered);
    // The hidden objects aren't shown again here. That is left to UpdateQuest, which is why it
    // runs first.
    if (!isOffered) return;
    for (const auto& object : _objectsToHide) object->SetActive(false);
    _rvCounterText->SetText(std::to_string(placements->GetPlacementCounter(_placementId)));
}

// A watched video counts even if the page has been closed meanwhile. The quest can be claimed later, unless new ones have
// come: then it is gone, and the video isn't one of theirs.
void RvPlacementQuestItem::WatchVideo() {
    // The callback has its own quest and placement id, because the row may no longer exist when
    // the video ends.
    GrindleHelper::ShowRewardedVideo(
        [self = Ref(this), quest = _questItem->Quest(), placement = _placementId](bool isEarned) {
            if (!isEarned || !GetActivityService()->GetTrackByQuestId(quest->ID)) return;
            // Adds the whole goal, which is enough from any starting point: at 3 of 10 it adds 10.
            quest->AddProgression(std::max(quest->GoalAmount, 1));
            GetRvPlacementService()->IncreaseRvCounter(placement);
            if (!self) return;
            // The row shows the completed quest first, then the claim takes the same path as a
            // tap, and last the page refreshes its offers.
            self->_questItem->UpdateQuest();
            self->_questItem->OnClaimClick();
            self->OnRvWatchedToEnd.Raise();
        },
        _placementId);
}

void RvPlacementQuestScreen::SetQuestItems(const std::vector<Ref<QuestItem>>& questItems,
                                           ActivityTrack& track) {
    // Cleared even if videos are disabled, so Refresh then has no rows of an earlier fill to
    // touch.
    _items.clear();
    if (!GetRvPlacementService()->IsEnabled()) return;
    // The period starts with the track and has to be set before Refresh asks for offers and
    // counts.
    GetRvPlacementService()->BeginPeriod(_placementId, track.StartDate());
    for (const auto& questItem : questItems) {
        _items.push_back(questItem->Owner()->GetComponent<RvPlacementQuestItem>());
        _items.back()->SetPlacementId(_placementId);
        _items.back()->OnRvWatchedToEnd.Add(this, &RvPlacementQuestScreen::Refresh);
    }
    Refresh();
}

void RvPlacementQuestScreen::Refresh() {
    for (const auto& item : _items) item->Refresh();
}

}  // namespace ombrik

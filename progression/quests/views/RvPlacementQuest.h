#pragma once

#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ActivityTrack;
class QuestItem;
class Text;

// Stands beside a quest's row: a video completes and claims the quest, once the player has done enough of it himself.
class RvPlacementQuestItem : public Component {
    DESCRIBED_CLASS(RvPlacementQuestItem, Component)

public:
    void SetPlacementId(const std::string& placementId) { _placementId = placementId; }
    void Refresh();
    void WatchVideo();
    Event<> OnRvWatchedToEnd;

private:
    Ref<ombrik::QuestItem> _questItem;
    Ref<SceneObject> _completeNowButton;
    Ref<Text> _rvCounterText;
    std::vector<Ref<SceneObject>> _objectsToHide;  // hidden while the video is offered
    std::string _placementId;
};

// The videos on one page of quests. Their number is limited for each period.
class RvPlacementQuestScreen : public Component {
    DESCRIBED_CLASS(RvPlacementQuestScreen, Component)

public:
    void SetQuestItems(const std::vector<Ref<QuestItem>>& questItems, ActivityTrack& track);
    void Refresh();

private:
    std::string _placementId;
    std::vector<Ref<RvPlacementQuestItem>> _items;
};

}  // namespace ombrik

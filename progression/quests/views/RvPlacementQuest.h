#pragma once

#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ActivityTrack;
class QuestItem;
class Text;

// Beside a quest's row: completes and claims it for a video, once the player has done enough of it himself.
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
    std::vector<Ref<SceneObject>> _objectsToHide;  // while that button is there
    std::string _placementId;
};

// The videos of one page of quests: so many in each of its periods.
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

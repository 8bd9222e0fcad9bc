#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class Button;
class MilestoneBarView;
class QuestItem;
class RvPlacementQuestScreen;
class Text;

// The page of one track: its quests, its milestones and the time that is left.
class QuestScreen : public Component {
    DESCRIBED_CLASS(QuestScreen, Component)

public:
    void Initialize(std::function<void()> changeTabAction);
    void Fill();  // creates the rows: first quests that can be claimed, then those with the most progress
    std::vector<Ref<QuestItem>> GetClaimableQuests() const;
    const std::vector<Ref<QuestItem>>& QuestItems() const { return _questItems; }

    QuestGroupType QuestType{};
    Event<> OnScreenDisabled;
    Event<std::string, int, Vec3> OnMilestoneRequested;  // track, milestone, and where the rewards fly from

    void OnEnabled() override;
    void Update() override;
    void OnDisabled() override;

private:
    void UpdateQuestGroupProgress();
    void QuestsUpdated(const QuestEvents::Quests& quests, double amount);
    void OnXPAdded(const std::string& trackId, int, int) { OnTrackChanged(trackId); }
    void OnMilestoneClaimed(const std::string& trackId, int) { OnTrackChanged(trackId); }
    void OnTrackChanged(const std::string& trackId);
    void OnTrackReset(const std::string&) { Fill(); }
    void OnMilestoneClicked(int milestoneIndex);

    Ref<QuestItem> QuestItemPrefab;
    Ref<SceneObject> QuestItemsParent;
    Ref<Text> QuestGroupProgress, QuestTimerText;
    Ref<ombrik::MilestoneBarView> MilestoneBarView;
    std::string LocalizationString;  // the text before the remaining time
    Ref<Button> _changeTabButton;
    Ref<RvPlacementQuestScreen> _rvPlacement;
    std::vector<Ref<QuestItem>> _questItems;
    std::string _finalLocalization;
    std::string _trackId;
};

}  // namespace ombrik

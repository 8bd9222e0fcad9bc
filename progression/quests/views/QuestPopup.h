#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "platform/data/Geometry.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class AccessControlButton;
class QuestScreen;
class QuestSO;

// The quests of the day and of the week, a page each.
class QuestPopup : public Popup {
    DESCRIBED_CLASS(QuestPopup, Popup)

public:
    void OpenQuestScreen(QuestGroupType type);
    void OpenQuestScreenByIndex(int index);                      // or the nearest one if there is none
    Ref<QuestScreen> GetQuestScreen(QuestGroupType type) const;  // or null

    void OnCreated() override;
    void OnFirstFrame() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void BuildQuestScreens();
    void RefreshNotifications();
    void OnQuestClaimed(Vec3, const Ref<QuestSO>&) { RefreshNotifications(); }
    void OnMilestoneRequested(std::string trackId, int milestoneIndex, Vec3 source);
    void CloseItself() { Close(); }

    Ref<QuestScreen> dailyQuestScreen, weeklyQuestScreen;
    std::vector<Ref<QuestScreen>> additionalQuestScreens;
    Ref<SceneObject> _dailyNotification, _weeklyNotification;  // on the buttons of pages that aren't open
    Ref<Button> _okButton;
    std::vector<Ref<QuestScreen>> _questScreens;
};

// The lobby's button for the quests.
class QuestOpener : public Component {
    DESCRIBED_CLASS(QuestOpener, Component)

public:
    void OnCreated() override;

private:
    Ref<AccessControlButton> _accessButton;
};

}  // namespace ombrik

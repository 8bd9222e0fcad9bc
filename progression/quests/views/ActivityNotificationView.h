#pragma once

#include <string>
#include <vector>

#include "platform/data/DateTime.h"
#include "platform/scene/Component.h"
#include "progression/quests/QuestEvents.h"

namespace ombrik {

class Animator;
class Image;
class Sprite;
class Text;
class UIProgressBar;

// A quest that has come further, for a moment.
class QuestNotificationViewController : public Component {
    DESCRIBED_CLASS(QuestNotificationViewController, Component)

public:
    void SetAchievement(const std::string& text);
    void SetAchievementProgress(int min, int max);
    void SetRewardAmount(const std::string& text);
    void SetAchievementDisplay(const Ref<Sprite>& sprite);
    float Progress() const;
    void SetProgress(float value);  // a full one begins to celebrate

    // Its animation says when it has been seen.
    void MarkToDestroy() { _markToDestroy = true; }
    bool ToBeDestroyed() const { return _markToDestroy; }

private:
    Ref<UIProgressBar> progressFill;
    Ref<Text> achievementText, achievementProgressText, rewardAmountText;
    Ref<Image> currencyImage;
    Ref<Animator> anim;
    bool _markToDestroy = false;
};

// Tells during a run how quests get on, one at a time and only now and then.
class ActivityNotificationView : public Component {
    DESCRIBED_CLASS(ActivityNotificationView, Component)

public:
    const std::vector<Ref<QuestNotificationViewController>>& Rows() const { return _notificationViews; }

    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;
    void OnDisabled() override;

private:
    void OnQuestUpdate(const QuestEvents::Quests& questsUpdated, double amount);
    Routine LaunchNotifications(QuestEvents::Quests questsUpdated, int amount);
    bool IsWorthTelling(const QuestSO& quest, int amount) const;
    void NotifyQuest(const QuestSO& quest);
    void ReorderViews();

    bool notificationsEnabled = true;
    Ref<QuestNotificationViewController> notificationPrefab;
    Ref<SceneObject> notificationsContainer;
    float notificationsVerticalPadding = 0;
    float notifyEveryCompletionPercentage = 0;  // steps of progress; 0: only the completion
    float notificationsCooldownSecs = 0.3f;
    float notificationAppearDelay = 0.3f;
    std::vector<Ref<QuestNotificationViewController>> _notificationViews;  // the oldest first
    DateTime _lastNotificationTimestamp;
};

}  // namespace ombrik

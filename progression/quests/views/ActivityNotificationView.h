#pragma once

#include <string>
#include <vector>

#include "platform/scene/Component.h"
#include "progression/quests/QuestEvents.h"

namespace ombrik {

class Animator;
class Image;
class Sprite;
class Text;
class UIProgressBar;

// Shows for a moment that a quest has made progress.
class QuestNotificationViewController : public Component {
    DESCRIBED_CLASS(QuestNotificationViewController, Component)

public:
    void SetAchievement(const std::string& text);
    void SetAchievementProgress(int min, int max);
    void SetRewardAmount(const std::string& text);
    void SetAchievementDisplay(const Ref<Sprite>& sprite);
    float Progress() const;
    void SetProgress(float value);  // a full one starts the celebration

    // Called by its animation when it is over.
    void MarkToDestroy() { _markToDestroy = true; }
    bool ToBeDestroyed() const { return _markToDestroy; }

private:
    Ref<UIProgressBar> progressFill;
    Ref<Text> achievementText, achievementProgressText, rewardAmountText;
    Ref<Image> currencyImage;
    Ref<Animator> anim;
    bool _markToDestroy = false;
};

// Shows the progress of quests during a run, one at a time and not too often.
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
    float notifyEveryCompletionPercentage = 0;  // shows each such step; 0: only complete quests
    float notificationsCooldownSecs = 0.3f;
    float notificationAppearDelay = 0.3f;
    std::vector<Ref<QuestNotificationViewController>> _notificationViews;  // the oldest first
    double _lastNotificationTimestamp = 0;  // in real time, which no change of the clock moves
};

}  // namespace ombrik

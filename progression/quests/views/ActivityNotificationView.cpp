/*
 * Turns quest updates into rows that stack up and remove themselves. OnQuestUpdate starts a
 * routine that waits, filters the quests and calls NotifyQuest for those worth a row. A tween then
 * fills the row's bar, and a full bar triggers its closing animation. The row is only marked when
 * that is over; Update of the view destroys it and drops it from the list.
 */
#include "progression/quests/views/ActivityNotificationView.h"

#include <cmath>

#include "common/names/ItemNames.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ItemService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

// MarkToDestroy is a method, listed here so that the animation can call it.
DESCRIBE(QuestNotificationViewController, progressFill, achievementText, achievementProgressText,
         rewardAmountText, currencyImage, anim, MarkToDestroy)
DESCRIBE(ActivityNotificationView, notificationsEnabled, notificationPrefab, notificationsContainer,
         notificationsVerticalPadding, notifyEveryCompletionPercentage, notificationsCooldownSecs,
         notificationAppearDelay)

// A row

void QuestNotificationViewController::SetAchievement(const std::string& text) {
    achievementText->SetText(text);
}
void QuestNotificationViewController::SetAchievementProgress(int min, int max) {
    achievementProgressText->SetText(Format("{0}/{1}", min, max));
}
void QuestNotificationViewController::SetRewardAmount(const std::string& text) {
    rewardAmountText->SetText(text);
}
void QuestNotificationViewController::SetAchievementDisplay(const Ref<Sprite>& sprite) {
    currencyImage->SetSprite(sprite);
}

float QuestNotificationViewController::Progress() const { return progressFill->Progress(); }
void QuestNotificationViewController::SetProgress(float value) {
    progressFill->SetProgress(value);
    // The tween in NotifyQuest drives this, so the trigger comes when the bar has filled, not when
    // the row appears.
    if (value >= 1) anim->SetTrigger("Complete");
}

// All of them

void ActivityNotificationView::OnCreated() { _lastNotificationTimestamp = Clock::UnscaledTime(); }
void ActivityNotificationView::OnEnabled() {
    QuestEvents::OnQuestUpdate.Add(this, &ActivityNotificationView::OnQuestUpdate);
}
void ActivityNotificationView::OnDisabled() {
    QuestEvents::OnQuestUpdate.Remove(this, &ActivityNotificationView::OnQuestUpdate);
    // Otherwise a routine that is still waiting could add a row to a disabled view.
    StopAllRoutines();
}

void ActivityNotificationView::OnQuestUpdate(const QuestEvents::Quests& questsUpdated, double amount) {
    if (questsUpdated.empty() || !notificationsEnabled) return;
    // A new update replaces the one still waiting, whose remaining quests get no row from it.
    StopAllRoutines();
    StartRoutine(LaunchNotifications(questsUpdated, ToInt(amount)));
}

// The list is taken by value because the routine goes on after OnQuestUpdate has returned, when a
// reference could dangle.
Routine ActivityNotificationView::LaunchNotifications(QuestEvents::Quests questsUpdated, int amount) {
    for (const auto& quest : questsUpdated) {
        // Tested before the wait, so a quest that needs no row delays none of the others.
        if (!quest || (quest->IsCompleted() && quest->HasBeenNotified())) continue;
        co_await wait::RealSeconds(notificationAppearDelay);
        const double now = Clock::UnscaledTime();
        // With a cooldown of 1 second and a last row at 10.0, a quest that comes up at 10.5 is
        // passed over.
        if (now - _lastNotificationTimestamp < notificationsCooldownSecs) continue;
        if (!IsWorthTelling(*quest, amount)) continue;
        _lastNotificationTimestamp = now;
        // Marked only once its row is certain: a complete quest passed over above can still be
        // shown by a later update.
        if (quest->IsCompleted()) quest->SetQuestNotified();
        NotifyQuest(*quest);
    }
}

bool ActivityNotificationView::IsWorthTelling(const QuestSO& quest, int amount) const {
    if (quest.IsCompleted()) return true;
    // At 25 percent of a goal of 20 a step is 5. Going from 4 to 6 passes from step 0 to step 1
    // and is shown; going from 6 to 8 stays in step 1 and isn't.
    const float step = notifyEveryCompletionPercentage / 100 * static_cast<float>(quest.GoalAmount);
    const auto steps = [step](int progress) { return std::floor(static_cast<float>(progress) / step); };
    // A step of 0 ends the test here, before anything is divided by it.
    return step > 0 && steps(quest.GetProgression()) > steps(quest.GetProgression() - amount);
}

void ActivityNotificationView::NotifyQuest(const QuestSO& quest) {
    const auto row = Instantiate(notificationPrefab, notificationsContainer);
    _notificationViews.push_back(row);
    const int progress = quest.GetProgression();
    Tween::To(row, &QuestNotificationViewController::Progress, &QuestNotificationViewController::SetProgress,
              static_cast<float>(progress) / static_cast<float>(quest.GoalAmount), 0.5f)
        .SetDelay(0.25f);
    row->SetAchievementProgress(progress, quest.GoalAmount);
    row->SetAchievement(quest.GetQuestFormattedDescription());
    row->SetRewardAmount(Format("+{0} XP", quest.XPReward));
    if (const auto xp = GetItemService()->TryGet(ItemNames::ActivityXP)) row->SetAchievementDisplay(xp->Icon);
    ReorderViews();
}

void ActivityNotificationView::ReorderViews() {
    int placed = 0;
    for (const auto& row : _notificationViews) {
        const auto place = row ? RectTransform::Of(*row->Owner()) : nullptr;
        if (!place) continue;
        // Rows of height 80 with a padding of 10 stand at 0, -90 and -180. Each offset uses the
        // row's own height, so the rows are expected to be equally high.
        place->SetAnchoredPosition(
            {0, -(place->Height() + notificationsVerticalPadding) * static_cast<float>(placed)});
        ++placed;
    }
}

void ActivityNotificationView::Update() {
    std::erase_if(_notificationViews, [](const auto& row) {
        // Rows that are already gone are dropped as well. The others keep their place until
        // NotifyQuest adds the next row.
        if (row && !row->ToBeDestroyed()) return false;
        if (row) Destroy(row->Owner());
        return true;
    });
}

}  // namespace ombrik

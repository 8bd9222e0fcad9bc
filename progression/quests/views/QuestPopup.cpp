/*
 * Shows the quest pages one at a time and marks the daily and weekly ones when rewards wait on
 * them out of sight. BuildQuestScreens fixes the order of the pages, and both the indices and the
 * tab button on each page depend on it. The marks are worked out anew from the activity service
 * after a page switch, a disabled page or a claimed quest. Taps on milestones come from the pages
 * as events and are handed to the service here.
 */
#include "progression/quests/views/QuestPopup.h"

#include <algorithm>

#include "framework/widgets/AccessControlButton.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/views/QuestScreen.h"

namespace ombrik {

DESCRIBE(QuestPopup, (dailyQuestScreen, Optional), (weeklyQuestScreen, Optional), additionalQuestScreens,
         _dailyNotification, _weeklyNotification, _okButton)
DESCRIBE(QuestOpener, _accessButton)

void QuestPopup::OnCreated() {
    Popup::OnCreated();
    BuildQuestScreens();
    const int count = static_cast<int>(_questScreens.size());
    for (int i = 0; i < count; ++i) {
        _questScreens[i]->OnScreenDisabled.Add(this, &QuestPopup::RefreshNotifications);
        _questScreens[i]->OnMilestoneRequested.Add(this, &QuestPopup::OnMilestoneRequested);
        // The tab button of each page opens the next one and the last leads back to the first: of
        // 3 pages, page 2 gets (2 + 1) % 3 = 0.
        _questScreens[i]->Initialize([this, next = (i + 1) % count] { OpenQuestScreenByIndex(next); });
    }
}

void QuestPopup::OnFirstFrame() { QuestEvents::OnQuestClaimed.Add(this, &QuestPopup::OnQuestClaimed); }

void QuestPopup::BuildQuestScreens() {
    _questScreens = {dailyQuestScreen, weeklyQuestScreen};
    _questScreens.insert(_questScreens.end(), additionalQuestScreens.begin(), additionalQuestScreens.end());
    // The rest of the class uses the pages without null checks. Indices close up: without a daily
    // page the weekly one is 0.
    std::erase(_questScreens, nullptr);
}

void QuestPopup::OnOpen() {
    Popup::OnOpen();
    if (dailyQuestScreen)
        OpenQuestScreen(QuestGroupType::Daily);
    else
        OpenQuestScreenByIndex(0);
    // OnClose removes this again, so a second opening doesn't subscribe twice.
    _okButton->Clicked.Add(this, &QuestPopup::CloseItself);
}

void QuestPopup::OnClose() {
    Popup::OnClose();
    _okButton->Clicked.Remove(this, &QuestPopup::CloseItself);
}

void QuestPopup::OpenQuestScreen(QuestGroupType type) {
    // Pages that share a type are shown together, and a type that no page has hides them all.
    for (const auto& screen : _questScreens) screen->Owner()->SetActive(screen->QuestType == type);
    RefreshNotifications();
}

void QuestPopup::OpenQuestScreenByIndex(int index) {
    const int last = static_cast<int>(_questScreens.size()) - 1;
    // Of 2 pages, index 5 opens page 1 and index -1 opens page 0. Without pages the loop doesn't
    // run, so clamp never gets an upper bound of -1.
    for (int i = 0; i <= last; ++i) _questScreens[i]->Owner()->SetActive(i == std::clamp(index, 0, last));
    RefreshNotifications();
}

Ref<QuestScreen> QuestPopup::GetQuestScreen(QuestGroupType type) const {
    const auto found =
        std::ranges::find(_questScreens, type, [](const auto& screen) { return screen->QuestType; });
    return found == _questScreens.end() ? nullptr : *found;
}

void QuestPopup::RefreshNotifications() {
    const auto service = GetActivityService();
    const auto waits = [&](const Ref<QuestScreen>& screen, QuestGroupType type) {
        // A page that is open needs no mark. Without the service both marks are off.
        return service && screen && !screen->Owner()->IsActive() && service->HasRewardsToClaim(type);
    };
    _dailyNotification->SetActive(waits(dailyQuestScreen, QuestGroupType::Daily));
    _weeklyNotification->SetActive(waits(weeklyQuestScreen, QuestGroupType::Weekly));
}

void QuestPopup::OnMilestoneRequested(std::string trackId, int milestoneIndex, Vec3 source) {
    if (const auto service = GetActivityService())
        service->TryClaimMilestone(trackId, milestoneIndex, source);
}

void QuestOpener::OnCreated() {
    _accessButton->Clicked.Add(this, [](bool isOpen) {
        if (isOpen) Popup::New<QuestPopup>();
    });
}

}  // namespace ombrik

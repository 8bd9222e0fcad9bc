/*
 * Lists the quests of one track and keeps rows, milestone bar and countdown current while the page
 * is enabled. Fill builds the rows anew when the page is enabled or its track is reset, while
 * other quest events only redraw what they concern. Initialize has to run before the countdown can
 * show its text, because the translation is loaded there. The page doesn't claim milestones itself
 * but raises an event with the track's id.
 */
#include "progression/quests/views/QuestScreen.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/MilestoneBarView.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/RvPlacementQuest.h"

namespace ombrik {

DESCRIBE(QuestScreen, QuestType, QuestItemPrefab, QuestItemsParent, QuestGroupProgress, QuestTimerText,
         (MilestoneBarView, Optional), LocalizationString, _changeTabButton, _rvPlacement)

void QuestScreen::Initialize(std::function<void()> changeTabAction) {
    _changeTabButton->Clicked.Add(this, std::move(changeTabAction));
    _finalLocalization = Localization::GetTranslation(LocalizationString);
}

void QuestScreen::OnEnabled() {
    QuestEvents::OnQuestUpdate.Add(this, &QuestScreen::QuestsUpdated);
    QuestEvents::OnXPAdded.Add(this, &QuestScreen::OnXPAdded);
    QuestEvents::OnMilestoneClaimed.Add(this, &QuestScreen::OnMilestoneClaimed);
    QuestEvents::OnTrackReset.Add(this, &QuestScreen::OnTrackReset);
    // Events are missed while the page is disabled, so the rows are built from the service's
    // present state.
    Fill();
}

void QuestScreen::OnDisabled() {
    QuestEvents::OnQuestUpdate.Remove(this, &QuestScreen::QuestsUpdated);
    QuestEvents::OnXPAdded.Remove(this, &QuestScreen::OnXPAdded);
    QuestEvents::OnMilestoneClaimed.Remove(this, &QuestScreen::OnMilestoneClaimed);
    QuestEvents::OnTrackReset.Remove(this, &QuestScreen::OnTrackReset);
    OnScreenDisabled.Raise();
}

// New quests take unclaimed gifts with them.
void QuestScreen::Update() {
    const auto service = GetActivityService();
    if (!service) return QuestTimerText->SetText(_finalLocalization);
    const std::string left = service->GetRemainingTime(QuestType);
    // While rewards wait, a different text is used that has the time inserted. Otherwise the time
    // follows the page's own text: "Ends in" and "3h" give "Ends in 3h".
    QuestTimerText->SetText(service->HasRewardsToClaim(QuestType)
                                ? Format(Localization::GetTranslation("l_battle_pass_grace"), left)
                                : _finalLocalization + " " + left);
}

void QuestScreen::Fill() {
    // Comes before the checks below, so old rows don't stay when the service or the group is
    // missing.
    Discard(_questItems);
    const auto service = GetActivityService();
    if (!service) return;
    const auto group = service->ResumeAndGetActiveQuestGroup(QuestType);
    const auto track = service->GetTrack(QuestType);
    // An empty id stands for no track, and OnTrackChanged and OnMilestoneClicked then do nothing.
    _trackId = track ? track->TrackId() : std::string();
    if (!group) return;

    // Tuples compare from the left, false before true, and the minus puts higher progress first. A
    // claimable quest has (false, false), one at 8 of 10 has (false, true, -0.8), one at 2 of 10
    // has (false, true, -0.2), and claimed ones start with true and come last. The name settles
    // ties, so the order doesn't jump between refills.
    const auto place = [](const Ref<QuestSO>& quest) {
        const bool isClaimed = quest->HasBeenClaimed();
        const float part =
            static_cast<float>(quest->GetProgression()) / static_cast<float>(quest->GoalAmount);
        return std::tuple(isClaimed, isClaimed || !quest->IsCompleted(), -part, quest->Name());
    };
    auto quests = group->Quests;
    std::ranges::stable_sort(quests, {}, place);
    // The template is active just while it is copied, so that the copies start active and it
    // doesn't stay on the page as a row itself.
    QuestItemPrefab->Owner()->SetActive(true);
    for (const auto& quest : quests) {
        _questItems.push_back(Instantiate(QuestItemPrefab, QuestItemsParent));
        _questItems.back()->Fill(quest);
    }
    QuestItemPrefab->Owner()->SetActive(false);
    UpdateQuestGroupProgress();
    // Needs filled rows, because the video offers read the quest of each row.
    _rvPlacement->SetQuestItems(_questItems, *track);
}

void QuestScreen::UpdateQuestGroupProgress() {
    const auto service = GetActivityService();
    if (!service || !service->GetActiveQuestGroupNoRefresh(QuestType)) return;
    const auto track = service->GetTrack(QuestType);
    QuestGroupProgress->SetText(std::to_string(track->CurrentXP()));
    if (!MilestoneBarView) return;
    MilestoneBarView->Setup(
        track->Milestones(), track->CurrentXP(), service->GetTrackMaxXP(track->TrackId()),
        [track](int milestone) { return track->IsMilestoneClaimed(milestone); },
        [this](int milestone) { OnMilestoneClicked(milestone); });
}

std::vector<Ref<QuestItem>> QuestScreen::GetClaimableQuests() const {
    // Filters a copy, since _questItems has to keep all rows.
    auto items = _questItems;
    std::erase_if(items, [](const auto& item) { return !item->CanBeClaimed(); });
    return items;
}

void QuestScreen::QuestsUpdated(const QuestEvents::Quests& quests, double) {
    for (const auto& item : _questItems) {
        if (std::ranges::find(quests, item->Quest()) != quests.end()) item->UpdateQuest();
    }
    // Has to follow the rows: UpdateQuest shows a quest's own buttons again, and this hides them
    // where a video is offered.
    _rvPlacement->Refresh();
    UpdateQuestGroupProgress();
}

void QuestScreen::OnTrackChanged(const std::string& trackId) {
    const auto service = GetActivityService();
    // Compares the tracks that the ids lead to, so two different ids of one track still match.
    if (!_trackId.empty() && service && service->GetTrack(trackId) == service->GetTrack(_trackId))
        UpdateQuestGroupProgress();
}

void QuestScreen::OnMilestoneClicked(int milestoneIndex) {
    if (!_trackId.empty()) OnMilestoneRequested.Raise(_trackId, milestoneIndex, Owner()->Position());
}

}  // namespace ombrik

/*
 * Connects developers' buttons to the quests: one component changes the single quest of its list
 * item, the other the whole quest system and its clock. Each action fetches the service through
 * Quests(), which checks the access anew, so a press without access leaves the quests alone. The
 * group labels are rebuilt from their initial texts after actions that can change the current
 * pool.
 */
#include "debug/tools/QuestCheats.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestItem.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(QuestsCheat, _add25PercentXpButton, _resetQuestButton, (_item, Optional))
DESCRIBE(QuestsMainCheat, _set5SecondsToTheEnd, _resetAllQuests, _advanceOneDay, _advanceOneHour,
         (_dailyGroupText, Optional), (_weeklyGroupText, Optional))

namespace {

// Null also without developers' access.
Ref<ActivityService> Quests() { return AccessProcess::IsGranted() ? GetActivityService() : nullptr; }

}  // namespace

void QuestsCheat::OnCreated() {
    // An item that wasn't assigned is looked for among the parents, so the buttons must then lie
    // within a quest item.
    if (!_item) _item = Owner()->GetComponentInParent<QuestItem>();
    _add25PercentXpButton->Clicked.Add(this, [this] { Add25PercentXp(); });
    _resetQuestButton->Clicked.Add(this, [this] { ResetQuest(); });
}

void QuestsCheat::Add25PercentXp() const {
    if (!Quests() || !_item->Quest()) return;
    // Whole-number division: a goal of 10 gives 2, and a goal of 3 would give 0, which is raised
    // to 1 so that a press always adds something.
    _item->Quest()->AddProgression(std::max(1, _item->Quest()->GoalAmount / 4));
    _item->UpdateQuest();
}

void QuestsCheat::ResetQuest() const {
    if (!Quests() || !_item->Quest()) return;
    _item->Quest()->ResetProgression();
    _item->UpdateQuest();
}

void QuestsMainCheat::OnFirstFrame() {
    _set5SecondsToTheEnd->Clicked.Add(this, [this] { Set5SecondsToTheEnd(); });
    _resetAllQuests->Clicked.Add(this, [this] { ResetAllQuests(); });
    _advanceOneDay->Clicked.Add(this, [this] { AdvanceOneDay(); });
    _advanceOneHour->Clicked.Add(this, [this] { AdvanceOneHour(); });
    // Must be read before the first update, which overwrites the labels. Later updates start from
    // these texts, so the numbers don't pile up.
    if (_dailyGroupText) _dailyGroupInitialText = _dailyGroupText->GetText();
    if (_weeklyGroupText) _weeklyGroupInitialText = _weeklyGroupText->GetText();
    UpdateGroupTexts();
}

void QuestsMainCheat::UpdateGroupTexts() const {
    const auto show = [](const Ref<Text>& text, std::string initial, QuestGroupType type) {
        const auto track = Quests() ? Quests()->GetTrack(type) : nullptr;
        // The pool index counts from 0 and is shown from 1. Without a track the label keeps its
        // initial text alone.
        if (track) initial += std::to_string(track->GetCurrentPoolIndex() + 1);
        if (text) text->SetText(initial);
    };
    show(_dailyGroupText, _dailyGroupInitialText, QuestGroupType::Daily);
    show(_weeklyGroupText, _weeklyGroupInitialText, QuestGroupType::Weekly);
}

void QuestsMainCheat::Set5SecondsToTheEnd() const {
    if (const auto quests = Quests()) quests->SetToOneMinute(5);
}

void QuestsMainCheat::ResetAllQuests() const {
    if (const auto quests = Quests()) quests->ResetQuestsSystem();
    UpdateGroupTexts();
}

void QuestsMainCheat::AdvanceOneDay() const {
    if (const auto quests = Quests()) {
        // The day moves on first, so that the simulated launch falls on the new day.
        quests->AdvanceOneDay();
        quests->CheatSimulateNewDayLaunch();
    }
    UpdateGroupTexts();
}

void QuestsMainCheat::AdvanceOneHour() const {
    if (const auto quests = Quests()) quests->AdvanceOneHour();
    UpdateGroupTexts();
}

}  // namespace ombrik

/*
 * Holds a quest's rules and keeps its progress, its claim and its notified mark as integers in
 * LocalValues, each under the ID plus a suffix. OnLoaded has to run first: it settles the ID that
 * those keys start with and the GoalTag that Counts compares. Counts and Validate only answer
 * whether reported progress fits. AddProgression asks neither, so its caller has to. Conditions,
 * validators, handlers and the text come from parts that are handed this quest or the amount.
 */
#include "progression/quests/QuestSO.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "common/names/QuestGoalEntityType.h"
#include "persistence/local/LocalValues.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "progression/quests/QuestParts.h"

namespace ombrik {

// GoalTag isn't listed, because OnLoaded derives it from GoalType.
DESCRIBE(QuestSO, ID, GoalType, GoalTarget, UseID, GoalID, GoalAmount, Description, XPReward, CTAType,
         _questConditions, _descriptionProvider, Validators, FailedValidationHandlers)

namespace {

using namespace questKeys;

void Store(const std::string& key, int value) {
    // An unchanged value isn't written again, so the setters can be called repeatedly at the cost
    // of a read.
    if (LocalValues::GetInt(key) != value) LocalValues::SetInt(key, value);
}

bool Has(const auto& list, const auto& value) { return std::ranges::find(list, value) != std::end(list); }

}  // namespace

// A quest whose data names no provider keeps this one. OnLoaded and GetQuestFormattedDescription
// use it without a null check.
QuestSO::QuestSO() : _descriptionProvider(std::make_shared<QuestDescriptionProvider>()) {}

// Progress

int QuestSO::GetProgression() const { return LocalValues::GetInt(ID + ProgressKey); }

void QuestSO::AddProgression(int amount) {
    // Added in 64 bits, because stored progress plus a large amount could overflow an int before
    // the clamp.
    const std::int64_t sum = std::int64_t{GetProgression()} + amount;
    // With a goal of 10, 8 + 5 is stored as 10, and a negative amount stops at 0. The inner max
    // keeps the upper bound from falling below the lower one, which std::clamp doesn't allow.
    Store(ID + ProgressKey, static_cast<int>(std::clamp<std::int64_t>(sum, 0, std::max(GoalAmount, 0))));
}

bool QuestSO::IsCompleted() const { return GetProgression() >= GoalAmount; }
bool QuestSO::HasBeenClaimed() const { return LocalValues::GetInt(ID + PLAYER_PREF_KEY_IS_CLAIMED) == 1; }
void QuestSO::ClaimReward() { Store(ID + PLAYER_PREF_KEY_IS_CLAIMED, 1); }
bool QuestSO::HasBeenNotified() const { return LocalValues::GetInt(ID + NotifiedKey) == 1; }
void QuestSO::SetQuestNotified() { Store(ID + NotifiedKey, 1); }

// Clears the claim as well, even for a complete quest, so it can be done and claimed again.
void QuestSO::ResetProgression() {
    for (const char* key : {ProgressKey, PLAYER_PREF_KEY_IS_CLAIMED, NotifiedKey}) Store(ID + key, 0);
}

void QuestSO::ResetProgressionOnly() {
    // The claim is tested by itself because the goal can change in the data: a quest claimed at 10
    // of 10 whose goal becomes 20 is no longer complete, yet keeps its progress.
    if (HasBeenClaimed() || IsCompleted()) return;
    for (const char* key : {ProgressKey, NotifiedKey}) Store(ID + key, 0);
}

// Its parts

bool QuestSO::CheckConditions() const {
    // Stops at the first condition that refuses. A quest without conditions may be offered.
    return std::ranges::all_of(_questConditions, [this](const auto& condition) {
        try {
            return condition->CheckCondition(*this);
        } catch (const std::exception& error) {
            Log::Error(Format("QuestSO.CheckConditions failed on {0}: {1}", condition->GetType().Name(),
                              error.what()));
            // A condition that throws counts as refused, so one broken quest doesn't stop the
            // caller.
            return false;
        }
    });
}

std::string QuestSO::GetQuestFormattedDescription() const {
    try {
        return _descriptionProvider->GetDescription(*this);
    } catch (const std::exception& error) {
        Log::Error(
            Format("[QuestSO] Error while getting description for quest {0} : {1}", Name(), error.what()));
        return "Error";
    }
}

bool QuestSO::Validate(int amount) const {
    // True without validators; otherwise all of them have to accept the amount.
    return std::ranges::all_of(Validators, [=](const auto& each) { return each->Validate(amount); });
}

void QuestSO::OnFailedValidation() {
    // Handlers run in the order of the list and may change the stored progress.
    for (const auto& handler : FailedValidationHandlers) handler->OnFailedToValidate(*this);
}

// What it counts

bool QuestSO::IsEntityGoal() const {
    return !UseID &&
           (GoalType == "EntityDestroy" || GoalType == "EntitySpawn" || GoalType == "EntityUpgrade");
}
bool QuestSO::IsCollectableGoal() const {
    return !UseID && (GoalType == "ItemConsume" || GoalType == "ItemCollect" || GoalType == "ChestOpen");
}
bool QuestSO::IsActionGoal() const { return !UseID && GoalType == "RepeatAction"; }

const Enumeration* QuestSO::TargetTable() const {
    // The three kinds exclude each other, so the order of these tests doesn't matter. A goal with
    // UseID is none of them and gets no table.
    if (IsEntityGoal()) return &EnumerationOf(QuestGoalEntityType{});
    if (IsActionGoal()) return &EnumerationOf(QuestGoalActionType{});
    return IsCollectableGoal() ? &EnumerationOf(ItemNames{}) : nullptr;
}

bool QuestSO::Counts(QuestGoalTypeTag goalType, int subType) const {
    return GoalTag == goalType.id && (GetQuestSubType() == -1 || GetQuestSubType() == subType);
}

int QuestSO::GetQuestSubType() const {
    // Kept after the first call: a later change of GoalTarget, GoalID or UseID has no effect on
    // the result.
    if (_subType) return *_subType;
    if (const auto* table = TargetTable()) {
        const auto* target = table->Find(GoalTarget);
        _subType = target ? static_cast<int>(target->Value) : 0;
    } else {
        // An id has no enumeration, so its hash stands in. Progress matches only if it is reported
        // with the same StableHash of that id.
        _subType = UseID ? StableHash(GoalID) : -1;
    }
    return *_subType;
}

std::string QuestSO::GetQuestUniqueTag() const {
    // Built from what is counted, not from the ID, so two quests that differ only in their amount
    // share a tag.
    if (UseID) return GoalID;
    return HasSubType() ? GoalType + ":" + GoalTarget : GoalType;
}

// For authors

const std::vector<std::string>& QuestSO::GetGoalTypeList() {
    static const std::vector<std::string> list = [] {
#define OMBRIK_GOAL(Name) #Name,
        std::vector<std::string> names{OMBRIK_QUEST_GOALS(OMBRIK_GOAL)};
#undef OMBRIK_GOAL
        // Sorted before "-none-" is inserted, which keeps that entry first.
        std::ranges::sort(names);
        names.insert(names.begin(), "-none-");
        return names;
    }();
    return list;
}

std::vector<std::string> QuestSO::GetGoalTargetList() const {
    const auto* table = TargetTable();
    auto names = table ? table->Names() : std::vector<std::string>();
    std::ranges::sort(names);
    return names;
}

std::vector<std::string> QuestSO::GetLocalizationKeysList() {
    auto keys = Localization::TranslationKeys();
    std::erase_if(keys, [](const std::string& key) { return !key.starts_with("Q_"); });
    return keys;
}

void QuestSO::OnLoaded() {
    // The stored values hang on the ID. For a quest without its own, renaming the asset starts its
    // progress afresh.
    if (ID.empty()) ID = Name();
    GoalTag = QuestGoalTypeTag(GoalType).id;
    CheckGoal();
    // A goal of 0 would be complete at once, as 0 >= 0, and views divide by it.
    if (GoalAmount < 1) throw FormatError("goalAmount has to be above 0");
    if (XPReward < 0) throw FormatError("xpReward can't be below 0");
    // Any existing text is accepted, but the suggestions offer only keys that start with "Q_".
    if (!Localization::KeyExist(Description))
        throw FormatError(Format("description: there is no text \"{0}\"{1}", Description,
                                 DidYouMean(Description, GetLocalizationKeysList())));
    _descriptionProvider->Check(*this);
}

void QuestSO::CheckGoal() const {
    const auto check = [](const char* member, const std::string& value, std::vector<std::string> names) {
        // The list is a copy, so goals that get no progress can be taken out of both the test and
        // the suggestions.
        std::erase_if(names, [](const std::string& name) { return Has(UncountedQuestGoals, name); });
        if (!Has(names, value))
            throw FormatError(Format("{0}: nothing in the game counts \"{1}\"{2}", member, value,
                                     DidYouMean(value, names)));
    };
    check("goalType", GoalType, GetGoalTypeList());
    if (UseID) {
        // Passing the first check isn't enough with UseID: the type must also be one that is
        // reported with an id.
        check("goalType", GoalType, {std::begin(QuestGoalsWithId), std::end(QuestGoalsWithId)});
    } else if (TargetTable()) {
        check("goalTarget", GoalTarget, GetGoalTargetList());
    } else if (!GoalTarget.empty() || !GoalID.empty()) {
        // GetQuestSubType would ignore a leftover target or id and return -1, so the quest would
        // count every sub-type.
        throw FormatError(Format("goalType: \"{0}\" has no target, and an id only with useID", GoalType));
    }
}

}  // namespace ombrik

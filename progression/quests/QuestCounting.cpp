/*
 * Turns game events into quest progress. MainNotificationCallback looks up the event in the map
 * that DefineNotificationMap fills, and the handler found there passes a goal, an amount and a
 * sub-type to AddQuestGoalProgress. Simple events have a fixed goal and count 1, while those that
 * touch several goals go through their own methods. The sub-type narrows the goal down: an enum
 * value, a stable hash of an id, or 0. The map has to be filled first, as an event without an
 * entry is dropped silently.
 */
#include "progression/quests/ActivityService.h"

#include <algorithm>
#include <map>

#include "common/names/QuestGoalEntityType.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/balancing/Components.h"
#include "items/gears/Gear.h"
#include "items/rewards/Rewards.h"

namespace ombrik {
namespace {

// A category without a case here becomes Any, so its kill is still reported.
QuestGoalEntityType GoalOf(TroopCategory category) {
    switch (category) {
        case TroopCategory::Grunt:
            return QuestGoalEntityType::Grunt;
        case TroopCategory::Ranger:
            return QuestGoalEntityType::Ranger;
        case TroopCategory::Brute:
            return QuestGoalEntityType::Brute;
        case TroopCategory::Special:
            return QuestGoalEntityType::Special;
        default:
            return QuestGoalEntityType::Any;
    }
}

}  // namespace

// What events are worth

void ActivityService::DefineNotificationMap() {
    using Data = const NotificationEventData&;
    // The handler is stored in the map and outlives this call, so it holds copies of the goal and
    // the sub-type.
    const auto count = [this](QuestGoalTypeTag goal, int subType = 0) {
        return [=, this](Data) { AddQuestGoalProgress(goal, 1, subType); };
    };
    // This captures `count` by reference, which works only because it is called while this method
    // runs. What it returns holds copies.
    const auto countAction = [&](QuestGoalActionType action) {
        return count(QuestGoalType::RepeatAction, static_cast<int>(action));
    };
    // Unlike `count`, these handlers take the amount from the event: one event for 50 coins is 50
    // progress, not 1.
    const auto countItems = [this](QuestGoalTypeTag goal) {
        return [=, this](Data data) {
            AddQuestGoalProgress(goal, data.GetValue<int>("amount"), data.GetValue<int>("type"));
        };
    };
    using Goal = QuestGoalType;
    using Battle = NotificationGameplay;
    using Meta = NotificationMeta;
    // The keys are the addresses of the event objects, so an event is found by identity and not by
    // a name.
    _notificationsMap = {
        {&Battle::GameLost, [this](Data data) { OnGameEnded(data, false); }},
        {&Battle::GameWon, [this](Data data) { OnGameEnded(data, true); }},
        {&Battle::WaveFinished, count(Goal::WaveFinished)},
        {&Battle::Revive, count(Goal::Revive)},
        {&Battle::CollectableEarned, countItems(Goal::ItemCollect)},
        {&Battle::CollectableSpent, countItems(Goal::ItemConsume)},
        {&Battle::EntityKilled, [this](Data data) { OnEntityKilled(data); }},
        {&Battle::EntitySpawned,
         [this](Data data) { AddQuestGoalProgress(Goal::EntitySpawn, 1, data.GetValue<int>("type")); }},
        {&Battle::ShopReRolled, countAction(QuestGoalActionType::ReRoll)},
        {&Battle::GearMerged, countAction(QuestGoalActionType::MergeGears)},
        {&Battle::GearPlaced, countAction(QuestGoalActionType::PlaceGears)},
        {&Battle::GearUnlocked, countAction(QuestGoalActionType::UnlockGears)},
        {&Meta::RVWatched, count(Goal::WatchRV)},
        {&Meta::BoughtSkillTreeUpgrade, count(Goal::SkillTreeUpgrade)},
        {&Meta::GearSummoned, [this](Data data) { OnGearSummoned(data); }},
        {&Meta::ActivateBlessing, count(Goal::ActivateBlessing)},
        {&Meta::FreebieClaimed, countAction(QuestGoalActionType::ClaimFreebie)},
        {&Meta::MissionCompleted, count(Goal::MissionCompleted)},
        {&Meta::GearLevelUp, count(Goal::GearLevelUp)},
        {&Meta::GearRankUp, count(Goal::GearRankUp)},
        {&Meta::GearSacrifice, [this](Data data) { OnGearSacrifice(data); }},
        {&Meta::ChestOpen,
         [this](Data data) { AddQuestGoalProgress(Goal::ChestOpen, 1, data.GetValue<int>("chestType")); }},
    };
}

void ActivityService::MainNotificationCallback(const NotificationEvent& event, NotificationEventData data) {
    if (!QuestsEnabled) return;
    const auto translation = _notificationsMap.find(&event);
    if (translation == _notificationsMap.end()) return;
    // The data was passed by value, so this marks only our copy and not the sender's.
    data.Notification = &event;
    translation->second(data);
}

void ActivityService::OnGameEnded(const NotificationEventData& data, bool isWin) {
    const bool isBossLevel = data.GetValue<bool>("isBossLevel");
    // A 0 adds nothing, but in QuestGroupSO::AddQuestProgress it still reaches a quest's
    // validator. If that refuses it, the failure handler runs and can reset the quest.
    if (!isWin) AddQuestGoalProgress(QuestGoalType::WaveFinished, 0, 0);
    // A win reports 1 and a loss on a normal level 0. A loss on a boss level reports nothing, so
    // it can't affect a row of wins.
    if (isWin || !isBossLevel) AddQuestGoalProgress(QuestGoalType::LevelsWonInARow, isWin ? 1 : 0, 0);
    if (isWin)
        AddQuestGoalProgress(QuestGoalType::LevelsWon, 1, isBossLevel ? StableHash(BossLevelGoalId) : 0);
}

// One kill can count for three goals. A Brute that is a mini boss on a boss level gives 1 to
// EntityDestroy and 1 to EntityDestroyBossLevel, both with Brute as the sub-type, and 1 to
// MiniBossDestroyed with 0.
void ActivityService::OnEntityKilled(const NotificationEventData& data) {
    const int kind = static_cast<int>(GoalOf(data.GetValue<TroopCategory>("type")));
    AddQuestGoalProgress(QuestGoalType::EntityDestroy, 1, kind);
    if (data.GetValue<bool>("isBossLevel"))
        AddQuestGoalProgress(QuestGoalType::EntityDestroyBossLevel, 1, kind);
    if (data.GetValue<bool>("isMiniBoss")) AddQuestGoalProgress(QuestGoalType::MiniBossDestroyed, 1, 0);
}

void ActivityService::OnGearSummoned(const NotificationEventData& data) {
    const int amount = data.GetValue<int>("amount");
    const int banner = StableHash(data.GetValue<std::string>("id"));
    AddQuestGoalProgress(QuestGoalType::GearSummoned, amount, banner);
    // Only a summon of exactly 10 counts here, and it counts once: GearSummoned gets 10, x10Used
    // gets 1.
    if (amount == 10) AddQuestGoalProgress(QuestGoalType::x10Used, 1, banner);

    static const std::map<std::string, QuestGoalTypeTag> goals{
        {"common_rarity", QuestGoalType::CommonGearSummoned},
        {"uncommon_rarity", QuestGoalType::UncommonGearSummoned},
        {"rare_rarity", QuestGoalType::RareGearSummoned},
        {"epic_rarity", QuestGoalType::EpicGearSummoned},
        {"legendary_rarity", QuestGoalType::LegendaryGearSummoned}};
    // Each rarity is reported once for a summon, with its total. Seven common, two rare and one
    // epic gear lead to three reports, of 7, 2 and 1, instead of ten reports of 1.
    std::vector<std::pair<QuestGoalTypeTag, int>> counts;  // keeps the order in which the rarities appear
    for (const auto& reward : data.GetValue<std::vector<RewardData>>("rewards")) {
        const auto rarity = reward.Item ? reward.Item->Settings()->Rarity : nullptr;
        // Rewards that have no item, no rarity or a rarity outside the map are skipped, though
        // they are still part of the amount reported above.
        const auto goal = rarity ? goals.find(rarity->Id) : goals.end();
        if (goal == goals.end()) continue;
        // The tag has no operator==, so its ids are compared.
        const auto known =
            std::ranges::find(counts, goal->second.id, [](const auto& each) { return each.first.id; });
        if (known == counts.end())
            counts.emplace_back(goal->second, 1);
        else
            ++known->second;
    }
    for (const auto& [goal, count] : counts) AddQuestGoalProgress(goal, count, banner);
}

// Dummies count for both goals: five gears with two dummies among them give 5 to GearSacrifice and
// 2 to DummySacrifice. Without dummies the second goal isn't reported at all, not even with 0.
void ActivityService::OnGearSacrifice(const NotificationEventData& data) {
    const auto fed = data.GetValue<std::vector<std::shared_ptr<Gear>>>("gearsFed");
    const auto dummies = std::ranges::count_if(fed, [](const auto& gear) { return gear->IsDummy(); });
    AddQuestGoalProgress(QuestGoalType::GearSacrifice, static_cast<int>(fed.size()), 0);
    if (dummies > 0) AddQuestGoalProgress(QuestGoalType::DummySacrifice, static_cast<int>(dummies), 0);
}

}  // namespace ombrik

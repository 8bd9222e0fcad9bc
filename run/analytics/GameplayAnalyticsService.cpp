/*
 * Connects game events to analytics: the constructor subscribes to quests, chests, the battle
 * pass, the board and tracked fights, and the handlers turn each event into a named report with
 * its properties. Board events also feed the counters and the list of static gears that the wave
 * and mission reports read. Coin movements, whether from the shop, a sale or a gear's production,
 * all pass through GoldCoinTransaction. Other reports, such as those on settings and skills, are
 * called directly.
 */
#include "run/analytics/GameplayAnalyticsService.h"

#include <algorithm>

#include "board/BoardReports.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/skills/CurrencyService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/local/SaveGameService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/TextCase.h"
#include "progression/battlepass/BattlePasses.h"
#include "progression/chests/DailyChestSave.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityTrack.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestSO.h"
#include "run/WorldSettingsManager.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/Reports.h"
#include "tutorial/FunnelWrapper.h"

namespace ombrik {

using namespace reports;

DESCRIBE(GameplayAnalyticsService)

GameplayAnalyticsService::GameplayAnalyticsService() {
    QuestReports::FeatureUnlocked.Add(this, &QuestFeatureUnlocked);
    QuestReports::Initialized.Add(this, &QuestInitialized);
    QuestReports::Completed.Add(this, &QuestCompleted);
    QuestReports::Claimed.Add(this, &QuestRewardClaimed);
    MainBattlePass::TierUnlocked().Add(this, &GameplayAnalyticsService::MainBattlePassTierUnlocked);
    DailyChestService::SlotChanged.Add(this, &GameplayAnalyticsService::TrackChest);

    // Takes the static gears as soon as a board is built, because StaticGears can only find gears
    // whose numbers were registered here.
    BoardReports::Built.Add(
        this, [this](const GearGridController& board) { RegisterStaticGears(FactsOfBoard(board)); });
    // Counts since the start of the current wave, as StartWave sets the counter back to 0.
    BoardReports::StoneMined.Add(this, [this] { ++PickaxeCycleCounter; });
    BoardReports::GearBought.Add(this, [this] { ++Counters.GearsPurchased; });
    // For a purchase the gear's name is the placement and its kind the sub-placement. A sale has a
    // fixed placement instead, so there only the kind is passed on.
    BoardReports::CoinsPaid.Add(this, [this](int coins, const std::string& gear, const std::string& kind) {
        GoldCoinTransaction(coins, TransactionType::Out, gear, kind);
    });
    BoardReports::GearSold.Add(this, [this](int coins, const std::string& kind) {
        GoldCoinTransaction(coins, TransactionType::In, GOLD_COIN_PLACEMENT_SELLING_GEAR, kind);
    });

    // The player's level is read when the event comes in, and ReportNIV takes 0 for the first
    // mission.
    SaveGameService::FightTracked.Add(this, [this](bool isWon, double investment) {
        ReportNIV(isWon, PlayerLevel(), static_cast<float>(investment));
    });
    // A second listener on the same event, since a game mode may have an analytics module of its
    // own. Without a mode or such a module nothing more is sent.
    SaveGameService::FightTracked.Add(this, [](bool isWon, double) {
        const auto& mode = CurrentMode();
        const auto module = mode ? mode->TryGetModuleOfType<IAnalyticsModeModule>() : nullptr;
        if (module) module->SendEndGameNotification(isWon);
    });
}

// Coins of a run

void GameplayAnalyticsService::GoldCoinTransaction(int amount, TransactionType type,
                                                   const std::string& placement,
                                                   const std::optional<std::string>& subPlacement) {
    // Callers may pass 0 without checking: a wave that earned nothing leaves no transaction.
    if (amount <= 0 || placement.empty()) return;
    Report(GOLD_COIN_ITEM_NAME, [&] {
        // `Run` may be unset. Then the balance is left out, rather than sent as 0, and the wave is
        // 0, which no real wave has because they count from 1.
        const auto run = Run ? std::optional(Run()) : std::nullopt;
        Grindle::OnItemTransaction(
            {.item = {GOLD_COIN_ITEM_NAME, ItemType::soft_currency},
             .nbUnits = static_cast<double>(amount),
             .transactionType = type,
             .level = std::to_string(PlayerLevel()),
             .balance = run ? std::optional(run->Coins) : std::nullopt,
             .placement = placement,
             .subPlacement = subPlacement,
             .eventContextProperties =
                 Json::Members{{"Type", NameOf(Types::CURRENCY)}, {"wave", run ? run->FightIndex + 1 : 0}}});
    });
}

void GameplayAnalyticsService::FlushGoldCoinProductionTransactions() {
    // Empties the map before the loop and walks through the old content, so each amount is booked
    // once and coins registered meanwhile would go to the new map.
    for (const auto& [gear, coins] : std::exchange(_coinGenerator, {}))
        GoldCoinTransaction(coins, TransactionType::In, GOLD_COIN_PLACEMENT_PRODUCTION_GEAR, NameOf(gear));
}

// Progress

namespace {

// Two skills go by other names in the reports than in the code; the rest use their own name in
// lower case, so Damage becomes "damage".
std::string GetStatTypeName(SkillID skill) {
    if (skill == SkillID::CharacterHealth) return "health";
    if (skill == SkillID::PlayerHealth) return "lives";
    return ToLower(NameOf(skill));
}

}  // namespace

// Column and row count from 0 and come in that order, but the text names the row first and counts
// from 1: column 2 and row 0 give "row_1_col_3".
void GameplayAnalyticsService::OnSkillNodeUpgraded(SkillID skill, int column, int row, double amount,
                                                   double cost) {
    Report("skill_node_upgraded", [&] {
        // Reads the skill's power at the time of the report and sends it as a whole number.
        const auto value = [](SkillID id) { return ToInt(GetCurrencyService()->GetSkillPower(id)); };
        Grindle::TrackCustomEventWithContext(
            "skill_node_upgraded",
            Json::Members{{"node_stat_type", GetStatTypeName(skill)},
                          {"node_position", Format("row_{0}_col_{1}", row + 1, column + 1)},
                          {"node_delta", amount},
                          {"node_cost", cost},
                          {"round_number", PlayerLevel()},
                          {"stats_damage", value(SkillID::Damage)},
                          {"stats_health", value(SkillID::CharacterHealth)},
                          {"stats_lives", value(SkillID::PlayerHealth)},
                          {"stats_income", value(SkillID::Income)},
                          {"stats_dodge", value(SkillID::Dodge)},
                          {"stats_luck", value(SkillID::Luck)}});
    });
}

void GameplayAnalyticsService::TrackChest(TimeSpan timeLeft, int slot, const SlotSave& chest) {
    // The position of the first status None is the number of upgrades before it: two used ones and
    // then None give 2. If no None is left, the search ends behind the last entry and the result
    // is the number of all statuses.
    const auto next = std::ranges::find(chest.UpgradeStatuses, ChestUpgradeStatus::None);
    Track("chest", Json::Members{{"level", chest.ChestLevel},
                                 {"slot", slot},
                                 {"chest_id", NameOf(chest.ChestItemId)},
                                 {"chest_upgrade", static_cast<int>(next - chest.UpgradeStatuses.begin())},
                                 {"chest_open", chest.Status == SlotStatus::Consumed ? 1 : 0},
                                 {"time_remaining", timeLeft.ToText()}});
}

// Tiers count from 0, so tier 0 is sent as "tier_1". The paid and the free track are separate
// funnels.
void GameplayAnalyticsService::MainBattlePassTierUnlocked(bool isPaidTrack, int tier, std::string seasonId) {
    FunnelWrapper::TrackFunnel(isPaidTrack ? "BattlePassPaid" : "BattlePassFree",
                               Format("tier_{0}", tier + 1),
                               Json::Members{{"tier", tier + 1}, {"season_id", seasonId}});
}

// Settings

void GameplayAnalyticsService::SettingsChanged() {
    // Volumes are sent as percentages: 0.5 becomes 50, and the lowest level, 0.0001, is rounded to
    // 0.
    Track("settings_changed",
          Json::Members{{"ambient_sound", RoundToInt(WorldSettingsManager::MusicLevel() * 100)},
                        {"sfx_sound", RoundToInt(WorldSettingsManager::SFXLevel() * 100)},
                        {"vibration", WorldSettingsManager::IsHapticEnabled()}});
}

// Quests

namespace {

Json GetQuestData(const QuestSO& quest) {
    // An action goal is described by its target alone, other goals by their type. If the goal
    // counts one kind of entity or collectable, the target follows, as in "type->target".
    const std::string type = quest.IsActionGoal() ? quest.GoalTarget : quest.GoalType;
    const bool hasTarget = quest.IsEntityGoal() || quest.IsCollectableGoal();  // counts only one kind of them
    return Json::Members{{"name", quest.Name()},
                         {"type", hasTarget ? type + "->" + quest.GoalTarget : type},
                         {"targetGoal", quest.GoalAmount},
                         {"xpReward", quest.XPReward}};
}

void TrackQuest(const QuestSO& quest, const std::string& track, const std::string& event) {
    // Only daily and weekly quests carry their track in the event's name, such as
    // "daily_quest_completed"; quests of other tracks share "quest_completed".
    const bool isTimed = track == "daily" || track == "weekly";
    Track((isTimed ? track + "_quest_" : "quest_") + event, GetQuestData(quest));
}

}  // namespace

void GameplayAnalyticsService::QuestInitialized(const ActivityTrack& track) {
    // Sends one event for each quest of the active group, and here the track's name always leads,
    // unlike in TrackQuest. The remaining days are added for the weekly track only.
    for (const auto& quest : track.ActiveQuestGroup()->Quests) {
        Json properties = Json::Members{{"name", quest->Name()}};
        if (track.TrackId() == "weekly") properties.Set("remaining_days", track.GetRemainingTime().Days());
        Track(track.TrackId() + "_quest_initialized", properties);
    }
}

void GameplayAnalyticsService::QuestFeatureUnlocked() { Track("quest_journey_start"); }

void GameplayAnalyticsService::QuestCompleted(const QuestSO& quest, const std::string& track) {
    TrackQuest(quest, track, "completed");
}

void GameplayAnalyticsService::QuestRewardClaimed(const QuestSO& quest, const std::string& track) {
    TrackQuest(quest, track, "claimed");
}

Ref<GameplayAnalyticsService> GetGameplayAnalyticsService() {
    return BaseGameContext::TryGet<GameplayAnalyticsService>();
}

}  // namespace ombrik

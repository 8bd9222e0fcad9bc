/*
 * Gathers the facts of a run and sends them as analytics events when a wave starts or ends, a
 * mission finishes or rewards are collected. StartWave clears the counters that board events and
 * coin gains then fill; EndWave reports the fight and books the coins that gears produced, and
 * OnMissionFinish reads what the last wave left behind. WinWave and LoseWave wrap EndWave and
 * settle what is known about a mini-boss. Levels and waves count from 0 in the code, and many
 * reports add 1.
 */
#include "run/analytics/GameplayAnalyticsService.h"

#include <algorithm>
#include <array>
#include <limits>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/LocalSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "sdk_bridge/Reports.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"

// Reports about a run: its board, its fights and its end.
namespace ombrik {

using namespace reports;

namespace {

std::string Join(const auto& range, const char* separator, auto textOf) {
    std::string all;
    for (const auto& each : range) AddToList(all, textOf(each), separator);
    return all;
}

// Cards is indexed by the rarity's order, 0 to 4, which the mission report sends as common to
// legendary. Collection holds one entry per filled slot.
struct DeckFacts {
    std::array<int, 5> Cards{};  // by the order of their rarity
    Json Collection = Json::Members();
};

// Without a deck the counts stay 0 and the collection stays empty.
DeckFacts FactsOf(const Deck<Gear>* deck) {
    DeckFacts facts;
    for (int slot = 0; deck && slot < deck->Count(); ++slot) {
        const auto& card = (*deck)[slot].Content();
        if (!card) continue;
        const int rarity = card->Rarity()->Order;
        // A card whose rarity lies outside 0 to 4 is left out of the counts but still listed in
        // the collection.
        if (rarity >= 0 && rarity < std::ssize(facts.Cards)) ++facts.Cards[rarity];
        // The slot in the key keeps two cards of the same gear apart; with the name alone the keys
        // would be equal.
        facts.Collection.Set(NameOf(card->Id()) + "_" + std::to_string(slot),
                             Json::Members{{"Rarity", rarity},
                                           {"Rank", card->Rank()},
                                           {"Level", card->Level()},
                                           {"Power", card->Power}});
    }
    return facts;
}

// What the reports about the start and the end of a wave begin with.
Json PropertiesOfWave(int level, int fight, bool isLastWave) {
    // Level and fight come in counted from 0 and go out counted from 1, so the first wave is 1.
    // The attempt includes the current one: after two fails it is 3.
    const auto params = GetData<GameParams>();
    return Json::Members{
        {"macro_level", level + 1},
        {"chapter_index", params->Chapter() - 1},
        {"mission_index", GetData<GameVariables>()->Level + 1},
        {"is_last_wave", isLastWave},
        {"attempt_count", params->NumFails + 1},
        {"wave", fight + 1},
    };
}

// One gear can count in several of these numbers. Tier 1 appears in neither merge count, and
// "merge4" takes everything above tier 2: tiers 1, 2, 2 and 3 give merge2 = 2 and merge4 = 1. A
// negative display value adds 0, so it can't lower the sum.
std::string CountsOf(const std::vector<BoardGearFacts>& board) {
    int display = 0, troopGears = 0, secondTier = 0, higherTiers = 0;
    for (const BoardGearFacts& gear : board) {
        const auto definition = GetItemService()->TryGet(gear.Id).As<ScriptableGear>();
        if (definition) display += std::max(definition->productionDisplayValue, 0);
        if (gear.Production) ++troopGears;
        if (gear.MergeTier == 2) ++secondTier;
        if (gear.MergeTier > 2) ++higherTiers;
    }
    return Json(Json::Members{
                    {"prod", display}, {"unit", troopGears}, {"merge2", secondTier}, {"merge4", higherTiers}})
        .ToText();
}

// Of the gears that release something; NaN without any.
double MeanRequirement(const std::vector<BoardGearFacts>& board) {
    double sum = 0;
    int count = 0;
    for (const BoardGearFacts& gear : board) {
        // Gears without a requirement must not enter the count either, or they would pull the mean
        // down: 2, none and 4 give 3, not 2.
        if (!gear.ProductionRequirement) continue;
        sum += *gear.ProductionRequirement;
        ++count;
    }
    return count > 0 ? sum / count : std::numeric_limits<double>::quiet_NaN();
}

}  // namespace

// Remembers gears by their number on the board, not by their kind, so two of the same kind stay
// distinct. Each call replaces the earlier list.
void GameplayAnalyticsService::RegisterStaticGears(const std::vector<BoardGearFacts>& board) {
    _staticGears.clear();
    for (const BoardGearFacts& gear : board) {
        if (!gear.IsSpinner) _staticGears.push_back(gear.Number);
    }
}

bool GameplayAnalyticsService::IsStaticGear(int number) const {
    return std::ranges::find(_staticGears, number) != _staticGears.end();
}

// Keeps the coins twice, because the two uses end at different times: the amounts per gear are
// booked and emptied at the end of a wave, while the sum stays for the mission report until the
// next wave starts.
void GameplayAnalyticsService::RegisterExtraCoinGenerated(int coins, ItemNames gear) {
    _coinGenerator[gear] += coins;
    _extraGold += coins;
}

// Looks the remembered numbers up in the given board, so a gear that has left it since drops out.
// The result follows the order of registration and repeats a name for each gear of that kind.
std::string GameplayAnalyticsService::StaticGears(const std::vector<BoardGearFacts>& board,
                                                  bool onlyConnected) const {
    std::vector<ItemNames> present;
    for (const int number : _staticGears) {
        const auto gear = std::ranges::find(board, number, &BoardGearFacts::Number);
        if (gear != board.end() && gear->Id != ItemNames::UNDEFINED && (gear->IsConnected || !onlyConnected))
            present.push_back(gear->Id);
    }
    return Join(present, ";", [](ItemNames id) { return NameOf(id); });
}

void GameplayAnalyticsService::TrackOnboardFreePlacement(int fight, double coins) {
    using Step = OnboardFunnel;
    const bool isFirst = fight == Step::PLACE_GEAR_FREELY_1_WAVE;
    // Only the two tutorial waves of a player at level 0 count; both conditions are checked before
    // the remote configuration is read.
    if ((!isFirst && fight != Step::PLACE_GEAR_FREELY_2_WAVE) || PlayerLevel() != 0) return;
    if (!GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable) return;
    // The counters tell what the player did in the shop before this wave, so StartWave must call
    // this before it clears them.
    FunnelWrapper::TrackFunnel(Step::NAME, isFirst ? Step::PLACE_GEAR_FREELY_1 : Step::PLACE_GEAR_FREELY_2,
                               Json::Members{{Step::GOLD_BALANCE, coins},
                                             {Step::REROLL_COUNT, Counters.ShopRerolls},
                                             {Step::GEARS_PURCHASED, Counters.GearsPurchased}});
}

// The order matters: the facts are taken and the tutorial step is sent first, then the counters
// are cleared for the new wave, and the report about the board comes last.
void GameplayAnalyticsService::StartWave(int fight, bool isLastWave) {
    Report("the start of a wave", [&] {
        const RunFacts facts = Facts();
        TrackOnboardFreePlacement(fight, facts.Coins);
        Counters.ShopRerolls = Counters.GearsPurchased = 0;
        // Kill coins of a lost wave end here unbooked, because only WinWave turns them into a
        // transaction.
        _extraGold = _waveKillCoins = PickaxeCycleCounter = 0;
        _coinGenerator.clear();
        // The first fight begins a new run, so the values that last for a whole run are set here
        // and not in every wave.
        if (fight == 0) {
            Counters.Puzzle = facts.CustomLayout.empty() ? "none" : facts.CustomLayout;
            Counters.BlessingVideos = 0;
        }

        float production = 0;
        double health = 0;
        int troopGears = 0;
        for (const BoardGearFacts& gear : facts.Board) {
            // Gears that produce nothing are left out of the health average as well. Two troop
            // gears with 10 and 20 health beside three others give 15.
            if (!gear.Production) continue;
            ++troopGears;
            production += *gear.Production;
            health += GetDataProvider()->Gears().GetHealth(gear.Id, gear.Power);
        }

        Json properties = PropertiesOfWave(facts.MacroLevel, fight, isLastWave);
        Append(properties, Json::Members{
                               {"current_production", production},
                               {"total_troop_gears", troopGears},
                               {"troop_health_average", troopGears > 0 ? health / troopGears : 0},
                               {"mode", GameMode},
                               {"static_gears_present", StaticGears(facts.Board)},
                           });
        Append(properties, facts.ModeProperties);
        GameWorldStatsManager::Instance()->AddSkillsToDictionary(properties);
        Grindle::OnGameStarted({.level = std::to_string(PlayerLevel() + 1),
                                .ordinal = fight,
                                .eventContextProperties = std::move(properties)});
    });
}

// `didDefeatMiniBoss` has three states: empty means the wave had no mini-boss and is sent as an
// empty value, which keeps it apart from false, a mini-boss that survived.
void GameplayAnalyticsService::EndWave(int fight, bool isLastWave, std::optional<bool> didDefeatMiniBoss,
                                       bool isWon) {
    EnemyMiniBossController::MiniBossThisWave = false;  // the next mini-boss sets it again
    Report("the end of a wave", [&] {
        const RunFacts facts = Facts();
        const auto params = GetData<GameParams>();
        // Without a game state manager the mission length is sent as 0.
        const auto time = GameStateManager::Instance();
        Json properties = PropertiesOfWave(PlayerLevel(), fight, isLastWave);
        // Production is the number of troops divided by the length of the fight, so 30 troops in
        // 20 give 1.5. The average cost is NaN when no gear on the board has a requirement, and
        // the blessing is an empty value when there is none.
        Append(
            properties,
            Json::Members{
                {"mini_boss_status", didDefeatMiniBoss ? Json(*didDefeatMiniBoss) : Json()},
                {"cumulative_game_length", time ? time->TimeSpentInMission() : 0},
                {"total_damage", facts.TotalDamage},
                {"total_damage_per_second", facts.DamagePerSecond},
                {"delay_before_attack", facts.DelayBeforeAttack},
                {"total_troops_spawned", facts.TroopsSpawned},
                {"player_health_lost", facts.PlayerHealthLost},
                {"fight_duration", facts.FightDuration},
                {"actual_production", facts.TroopsSpawned / facts.FightDuration},
                {"mode", GameMode},
                {"total_gears_spawned", RoundToInt(facts.TroopsSpawned) + facts.SpellsSpawned},
                {"avg_production_cost", MeanRequirement(facts.Board)},
                {"in_game_speed_up",
                 params->DoubleSpeedActive ? GetRemoteConfiguration<SpeedBoostConfig>()->SpeedMultiplier : 1},
                {"blessing", facts.Blessings.empty() ? Json() : Json(facts.Blessings)},
                {"gears", CountsOf(facts.Board)},
            });
        Append(properties, facts.ModeProperties);
        Grindle::OnGameFinished({.level = std::to_string(PlayerLevel() + 1),
                                 .status = isWon,
                                 .eventContextProperties = std::move(properties)});
    });
    // Must come before the next StartWave, which clears the amounts per gear without booking them.
    FlushGoldCoinProductionTransactions();
}

void GameplayAnalyticsService::WinWave(int fight, bool isLastWave, bool wasMiniBoss, bool didDefeatMiniBoss) {
    EndWave(fight, isLastWave, wasMiniBoss ? std::optional(didDefeatMiniBoss) : std::nullopt, true);
    // Takes the coins and sets the counter to 0 in one step, so they can't be booked twice. A wave
    // without kill coins sends nothing, since GoldCoinTransaction drops an amount of 0.
    GoldCoinTransaction(std::exchange(_waveKillCoins, 0), TransactionType::In,
                        GOLD_COIN_PLACEMENT_WAVE_FINISH);
}

void GameplayAnalyticsService::LoseWave(int fight, bool isLastWave, bool wasMiniBoss) {
    // A lost wave with a mini-boss counts as not having defeated it, so the caller needn't say so.
    EndWave(fight, isLastWave, wasMiniBoss ? std::optional(false) : std::nullopt, false);
}

void GameplayAnalyticsService::OnMissionFinish(bool isWon) {
    Report("the end of a mission", [&] {
        const RunFacts facts = Facts();
        const auto gears = GetGearService();
        const auto [cards, collection] = FactsOf(gears->Deckbuilding().CurrentDeck());
        int upgrades = 0;
        // Sums the levels over the whole inventory, not just the deck.
        for (const auto& gear : gears->Inventory()) upgrades += gear->ELevel;
        // Multipliers combine as a product and therefore start at 1, while bonuses and penalties
        // are sums: 2 and 3 give a multiplier of 6 but a bonus of 5.
        float multiplier = 1, bonus = 0, penalty = 0;
        for (const BoardGearFacts& gear : facts.Board) {
            multiplier *= gear.Multiplier;
            bonus += gear.ProductionBonus;
            penalty += gear.ProductionPenalty;
        }

        const auto params = GetData<GameParams>();
        // A win raises the reported level by one: at level 4 a won mission sends 5 and a lost one
        // 4. Pickaxe cycles and extra gold cover the time since the last wave started, because
        // StartWave clears them; no extra gold is sent as an empty value, not as 0.
        Grindle::TrackCustomEventWithContext(
            "mission_finish", Json::Members{
                                  {"team_power", gears->GetTotalPower()},
                                  {"level", PlayerLevel() + (isWon ? 1 : 0)},
                                  {"chapter", params->SceneOn},
                                  {"status", isWon},
                                  {"card_collection", collection.ToText()},
                                  {"common_card_count", cards[0]},
                                  {"uncommon_card_count", cards[1]},
                                  {"rare_card_count", cards[2]},
                                  {"epic_card_count", cards[3]},
                                  {"legendary_card_count", cards[4]},
                                  {"attempt_count", params->NumFails + 1},
                                  {"nb_upgrades", upgrades},
                                  {"static_gears_connected", StaticGears(facts.Board, true)},
                                  {"multiply_gear_multiplier", multiplier},
                                  {"addition_gear_bonus", bonus},
                                  {"reduction_gear_penalty", penalty},
                                  {"pickaxe_gear_cycles", PickaxeCycleCounter},
                                  {"extra_gold_gear_active", _extraGold > 0 ? Json(_extraGold) : Json()},
                                  {"puzzle_level_id", Counters.Puzzle},
                                  {"blessing", facts.Blessings.empty() ? Json() : Json(facts.Blessings)},
                                  {"rv_counts", Counters.BlessingVideos},
                              });
    });
}

// The outcome goes out for every level, but the tutorial funnel has a step for the first two
// missions only, which are levels 0 and 1.
void GameplayAnalyticsService::ReportNIV(bool isWon, int level, float netInvestment) {
    Track("level_outcome", Json::Members{{"level", std::to_string(level)},
                                         {"state", isWon ? "win" : "fail"},
                                         {"niv", Format("{0}", netInvestment)}});
    if (level != 0 && level != 1) return;
    FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(),
                               level == 0 ? "mission_finished_c1m1" : "mission_finished_c1m2",
                               Json::Members{{"level_result", isWon}});
}

void GameplayAnalyticsService::EndMissionRewardClaimed(const std::vector<PendingReward>& rewards) {
    Report("collected rewards", [&] {
        const int missions = PlayerLevel();
        // Here mission 1 belongs to level 1, whereas ReportNIV names it at level 0. So rewards are
        // expected to be collected after the level has gone up, and level 0 has no step.
        if (missions < 1 || missions > 4) return;
        const auto text = [](const PendingReward& reward) {
            return Format("{0} {1}", reward.Amount, NameOf(reward.Id));
        };
        // The rewards become one text of amounts and names, such as "50 X,2 Y".
        FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), Format("rewards_collected_c1m{0}", missions),
                                   Json::Members{{"rewards", Join(rewards, ",", text)}});
        if (missions == 1 && GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable)
            FunnelWrapper::TrackFunnel(OnboardFunnel::NAME, OnboardFunnel::MISSION_FINISH);
    });
}

}  // namespace ombrik

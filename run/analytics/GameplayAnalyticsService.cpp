#include "run/analytics/GameplayAnalyticsService.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <limits>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "items/skills/CurrencyService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "progression/chests/DailyChestSave.h"
#include "progression/quests/ActivityTrack.h"
#include "progression/battlepass/BattlePasses.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestSO.h"
#include "run/WorldSettingsManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "sdk_bridge/Grindle.h"
#include "tutorial/FunnelWrapper.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

DESCRIBE(GameplayAnalyticsService)

namespace {

// A report that fails must not take with it what it reports.
template <class Send>
void Report(std::string_view what, Send send) {
    try {
        send();
    } catch (const std::exception& error) {
        Log::Error(Format("Error tracking {0}: {1}", what, error.what()));
    }
}

void Track(const std::string& event, const Json& properties = {}, const std::string& type = {},
           std::string_view logName = {}) {
    Report(logName.empty() ? event : logName,
           [&] { Grindle::TrackCustomEventWithContext(event, properties, type); });
}

void Append(Json& properties, const Json& more) {
    if (!more.IsObject()) return;
    for (const auto& [name, value] : more.AsObject()) {
        if (!properties.Find(name)) properties.Set(name, value);
    }
}

template <class Range, class Text>
std::string Join(const Range& range, const char* separator, Text textOf) {
    std::string all;
    for (const auto& each : range) all += (all.empty() ? "" : separator) + textOf(each);
    return all;
}

// What all item transactions have in common.
void SendTransaction(const ItemTransactionInfo& item, double amount, double balance,
                     const std::string& placement, const std::optional<std::string>& subPlacement,
                     Json properties) {
    Report("a transaction of " + item.itemName, [&] {
        Grindle::OnItemTransaction(
            {.item = item,
             .nbUnits = std::abs(amount),
             .transactionType = amount > 0 ? TransactionType::In : TransactionType::Out,
             .level = std::to_string(PlayerLevel()),
             .balance = balance,
             .placement = placement,
             .subPlacement = subPlacement,
             .eventContextProperties = std::move(properties)});
    });
}

void ReportItem(const ItemSO& item, double amount, double balance, TransactionLocation location,
                const std::string& subPlacement, const Json& properties) {
    if (amount == 0 || location == TransactionLocation::None) return;
    Json all = Json::Members{{"Type", NameOf(item.Type())}};
    Append(all, properties);
    SendTransaction({NameOf(item.Id), item.SubType}, amount, balance, NameOf(location),
                    subPlacement.empty() ? std::nullopt : std::optional(subPlacement), std::move(all));
}

QuestFacts FactsOf(const QuestSO& quest) {
    return {.Name = quest.Name(),
            .GoalType = quest.GoalType,
            .GoalTarget = quest.GoalTarget,
            .IsActionGoal = quest.IsActionGoal(),
            .HasTarget = quest.IsEntityGoal() || quest.IsCollectableGoal(),
            .GoalAmount = quest.GoalAmount,
            .XPReward = quest.XPReward};
}

}  // namespace

GameplayAnalyticsService::GameplayAnalyticsService() {
    QuestReports::FeatureUnlocked.Add(this, [] { QuestFeatureUnlocked(); });
    QuestReports::Initialized.Add(this, [](const ActivityTrack& track) {
        std::vector<QuestFacts> quests;
        for (const auto& quest : track.ActiveQuestGroup()->Quests) quests.push_back(FactsOf(*quest));
        QuestInitialized(track.TrackId(), quests, track.GetRemainingTime().Days());
    });
    QuestReports::Completed.Add(
        this, [](const QuestSO& quest, const std::string& track) { QuestCompleted(FactsOf(quest), track); });
    QuestReports::Claimed.Add(this, [](const QuestSO& quest, const std::string& track) {
        QuestRewardClaimed(FactsOf(quest), track);
    });
    MainBattlePass::TierUnlocked().Add(this, &GameplayAnalyticsService::MainBattlePassTierUnlocked);
}

// Items

void GameplayAnalyticsService::ItemTransaction(const Item& item, double amount, TransactionLocation location,
                                               const std::string& subPlacement, const Json& properties) {
    ReportItem(*item.Settings(), amount, item.GetBalance(), location, subPlacement, properties);
}

void GameplayAnalyticsService::ItemTransaction(const ItemSO& item, double amount,
                                               TransactionLocation location) {
    ReportItem(item, amount, item.GetBalance(), location, {}, {});
}

void GameplayAnalyticsService::ItemTransaction(const std::vector<RewardData>& rewards,
                                               TransactionLocation location,
                                               const std::string& subPlacement) {
    for (const RewardData& reward : rewards)
        ItemTransaction(*reward.Item, reward.Amount, location, subPlacement);
}

void GameplayAnalyticsService::DummyTransaction(const Ref<RaritySO>& rarity, double amount,
                                                TransactionLocation location) {
    if (amount == 0 || location == TransactionLocation::None) return;
    const auto isOwned = [&](const auto& gear) { return gear->IsDummy() && gear->Rarity() == rarity; };
    const auto balance = std::ranges::count_if(GetGearService()->Inventory(), isOwned);
    SendTransaction({"GearDummy", ItemType::consumable}, amount, static_cast<double>(balance),
                    NameOf(location), {},
                    Json::Members{{"Type", NameOf(Types::GEAR)}, {"rarity", rarity->Order}});
}

void GameplayAnalyticsService::FakeItemTransaction(const Ref<ItemSO>& item, double amount,
                                                   const std::string& placement) {
    if (placement.empty() || !item) return;
    for (const double signedAmount : {amount, -amount}) {
        SendTransaction({NameOf(item->Id), item->SubType}, signedAmount, item->GetBalance(), placement, {},
                        Json::Members{{"Type", NameOf(item->Type())}});
    }
}

void GameplayAnalyticsService::GoldCoinTransaction(int amount, TransactionType type,
                                                   const std::string& placement,
                                                   const std::optional<std::string>& subPlacement) {
    if (amount <= 0 || placement.empty()) return;
    Report(GOLD_COIN_ITEM_NAME, [&] {
        Grindle::OnItemTransaction(
            {.item = {GOLD_COIN_ITEM_NAME, ItemType::soft_currency},
             .nbUnits = static_cast<double>(amount),
             .transactionType = type,
             .level = std::to_string(PlayerLevel()),
             .balance = Run ? std::optional(Run().Coins) : std::nullopt,
             .placement = placement,
             .subPlacement = subPlacement,
             .eventContextProperties =
                 Json::Members{{"Type", NameOf(Types::CURRENCY)}, {"wave", Run ? Run().FightIndex + 1 : 0}}});
    });
}

void GameplayAnalyticsService::FlushGoldCoinProductionTransactions() {
    for (const auto& [gear, coins] : std::exchange(_coinGenerator, {}))
        GoldCoinTransaction(coins, TransactionType::In, GOLD_COIN_PLACEMENT_PRODUCTION_GEAR, NameOf(gear));
}

// The run

void GameplayAnalyticsService::RegisterStaticGears(const std::vector<BoardGearFacts>& board) {
    _staticGears.clear();
    for (const BoardGearFacts& gear : board) {
        if (!gear.IsSpinner) _staticGears.push_back(gear.Number);
    }
}

void GameplayAnalyticsService::RegisterExtraCoinGenerated(int coins, ItemNames gear) {
    _coinGenerator[gear] += coins;
    _extraGold += coins;
}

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
    if ((!isFirst && fight != Step::PLACE_GEAR_FREELY_2_WAVE) || PlayerLevel() != 0) return;
    if (!GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable) return;
    FunnelWrapper::TrackFunnel(Step::NAME, isFirst ? Step::PLACE_GEAR_FREELY_1 : Step::PLACE_GEAR_FREELY_2,
                               Json::Members{{Step::GOLD_BALANCE, coins},
                                             {Step::REROLL_COUNT, _shopRerollCount},
                                             {Step::GEARS_PURCHASED, _shopGearsPurchased}});
}

void GameplayAnalyticsService::StartWave(int fight, bool isLastWave) {
    Report("the start of a wave", [&] {
        const RunFacts facts = Facts();
        TrackOnboardFreePlacement(fight, facts.Coins);
        _shopRerollCount = _shopGearsPurchased = _extraGold = _waveKillCoins = PickaxeCycleCounter = 0;
        _coinGenerator.clear();
        if (fight == 0) {
            _puzzle = facts.CustomLayout.empty() ? "none" : facts.CustomLayout;
            _blessingVideoCount = 0;
        }

        float production = 0;
        double health = 0;
        int troopGears = 0;
        for (const BoardGearFacts& gear : facts.Board) {
            if (!gear.Production) continue;
            ++troopGears;
            production += *gear.Production;
            health += GetDataProvider()->Gears().GetHealth(gear.Id, gear.Power);
        }

        const auto params = GetData<GameParams>();
        Json properties = Json::Members{
            {"macro_level", facts.MacroLevel + 1},
            {"chapter_index", params->SceneOn + params->OverScene},
            {"mission_index", GetData<GameVariables>()->Level + 1},
            {"is_last_wave", isLastWave},
            {"attempt_count", params->NumFails + 1},
            {"wave", fight + 1},
            {"current_production", production},
            {"total_troop_gears", troopGears},
            {"troop_health_average", troopGears > 0 ? health / troopGears : 0},
            {"mode", GameMode},
            {"static_gears_present", StaticGears(facts.Board)},
        };
        Append(properties, facts.ModeProperties);
        GameWorldStatsManager::Instance()->AddSkillsToDictionary(properties);
        Grindle::OnGameStarted({.level = std::to_string(params->AnalyticsTracking + 1),
                                .ordinal = fight,
                                .eventContextProperties = std::move(properties)});
    });
}

void GameplayAnalyticsService::EndWave(int fight, bool isLastWave, std::optional<bool> didDefeatMiniBoss,
                                       bool isWon) {
    EnemyMiniBossController::MiniBossThisWave = false;  // the next one says so anew
    Report("the end of a wave", [&] {
        const RunFacts facts = Facts();
        double cost = 0;
        int spawners = 0, display = 0, troopGears = 0, secondTier = 0, higherTiers = 0;
        for (const BoardGearFacts& gear : facts.Board) {
            if (gear.ProductionRequirement) {
                cost += *gear.ProductionRequirement;
                ++spawners;
            }
            const auto definition = GetItemService()->TryGet(gear.Id).As<ScriptableGear>();
            if (definition) display += std::max(definition->productionDisplayValue, 0);
            if (gear.Production) ++troopGears;
            if (gear.MergeTier == 2) ++secondTier;
            if (gear.MergeTier > 2) ++higherTiers;
        }
        const Json gears = Json::Members{
            {"prod", display}, {"unit", troopGears}, {"merge2", secondTier}, {"merge4", higherTiers}};

        const auto params = GetData<GameParams>();
        const auto time = GameStateManager::Instance();
        Json properties = Json::Members{
            {"macro_level", params->AnalyticsTracking + 1},
            {"chapter_index", params->SceneOn + params->OverScene},
            {"mission_index", GetData<GameVariables>()->Level + 1},
            {"is_last_wave", isLastWave},
            {"attempt_count", params->NumFails + 1},
            {"wave", fight + 1},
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
            {"avg_production_cost",
             spawners > 0 ? cost / spawners : std::numeric_limits<double>::quiet_NaN()},
            {"in_game_speed_up",
             params->DoubleSpeedActive ? GetRemoteConfiguration<SpeedBoostConfig>()->SpeedMultiplier : 1},
            {"blessing", facts.Blessings.empty() ? Json() : Json(facts.Blessings)},
            {"gears", gears.ToText()},
        };
        Append(properties, facts.ModeProperties);
        Grindle::OnGameFinished({.level = std::to_string(params->AnalyticsTracking + 1),
                                 .status = isWon,
                                 .eventContextProperties = std::move(properties)});
    });
    FlushGoldCoinProductionTransactions();
}

void GameplayAnalyticsService::WinWave(int fight, bool isLastWave, bool wasMiniBoss, bool didDefeatMiniBoss) {
    EndWave(fight, isLastWave, wasMiniBoss ? std::optional(didDefeatMiniBoss) : std::nullopt, true);
    GoldCoinTransaction(std::exchange(_waveKillCoins, 0), TransactionType::In,
                        GOLD_COIN_PLACEMENT_WAVE_FINISH);
}

void GameplayAnalyticsService::LoseWave(int fight, bool isLastWave, bool wasMiniBoss) {
    EndWave(fight, isLastWave, wasMiniBoss ? std::optional(false) : std::nullopt, false);
}

void GameplayAnalyticsService::OnMissionFinish(bool isWon) {
    Report("the end of a mission", [&] {
        const RunFacts facts = Facts();
        const auto gears = GetGearService();
        std::array<int, 5> cards{};  // by the order of their rarity
        Json collection = Json::Members();
        if (const auto* deck = gears->Deckbuilding().CurrentDeck()) {
            for (int slot = 0; slot < deck->Count(); ++slot) {
                const auto& card = (*deck)[slot].Content();
                if (!card) continue;
                const int rarity = card->Rarity()->Order;
                if (rarity >= 0 && rarity < static_cast<int>(cards.size())) ++cards[rarity];
                collection.Set(NameOf(card->Id()) + "_" + std::to_string(slot),
                               Json::Members{{"Rarity", rarity},
                                             {"Rank", card->Rank()},
                                             {"Level", card->Level()},
                                             {"Power", card->Power}});
            }
        }
        int upgrades = 0;
        for (const auto& gear : gears->Inventory()) upgrades += gear->ELevel;
        float multiplier = 1, bonus = 0, penalty = 0;
        for (const BoardGearFacts& gear : facts.Board) {
            multiplier *= gear.Multiplier;
            bonus += gear.ProductionBonus;
            penalty += gear.ProductionPenalty;
        }

        const auto params = GetData<GameParams>();
        Grindle::TrackCustomEventWithContext(
            "mission_finish", Json::Members{
                                  {"team_power", gears->GetTotalPower()},
                                  {"level", params->AnalyticsTracking + (isWon ? 1 : 0)},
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
                                  {"puzzle_level_id", _puzzle},
                                  {"blessing", facts.Blessings.empty() ? Json() : Json(facts.Blessings)},
                                  {"rv_counts", _blessingVideoCount},
                              });
    });
}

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
        if (missions < 1 || missions > 4) return;
        const auto text = [](const PendingReward& reward) {
            return Format("{0} {1}", reward.Amount, NameOf(reward.Id));
        };
        FunnelWrapper::TrackFunnel(TutorialSystem::FunnelName(), Format("rewards_collected_c1m{0}", missions),
                                   Json::Members{{"rewards", Join(rewards, ",", text)}});
        if (missions == 1 && GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable)
            FunnelWrapper::TrackFunnel(OnboardFunnel::NAME, OnboardFunnel::MISSION_FINISH);
    });
}

// Progress

void GameplayAnalyticsService::OnLevelUp(ItemNames gear, bool isSlider, int steps, int levelUps,
                                         int currentLevel) {
    Track("card_level_up",
          Json::Members{{"card_id", NameOf(gear)},
                        {"slider", isSlider},
                        {"steps", steps},
                        {"nb_level_up", levelUps},
                        {"current_level", currentLevel}},
          "custom");
}

void GameplayAnalyticsService::OnSkillNodeUpgraded(SkillID skill, int column, int row, double amount,
                                                   double cost) {
    Report("skill_node_upgraded", [&] {
        const auto name = [&] {
            if (skill == SkillID::CharacterHealth) return std::string("health");
            if (skill == SkillID::PlayerHealth) return std::string("lives");
            std::string text = NameOf(skill);
            std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
            return text;
        };
        const auto value = [](SkillID id) { return ToInt(GetCurrencyService()->GetSkillPower(id)); };
        Grindle::TrackCustomEventWithContext(
            "skill_node_upgraded",
            Json::Members{{"node_stat_type", name()},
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
    const auto next = std::ranges::find(chest.UpgradeStatuses, ChestUpgradeStatus::None);
    Track("chest", Json::Members{{"level", chest.ChestLevel},
                                 {"slot", slot},
                                 {"chest_id", NameOf(chest.ChestItemId)},
                                 {"chest_upgrade", static_cast<int>(next - chest.UpgradeStatuses.begin())},
                                 {"chest_open", chest.Status == SlotStatus::Consumed ? 1 : 0},
                                 {"time_remaining", timeLeft.ToText()}});
}

void GameplayAnalyticsService::MainBattlePassTierUnlocked(bool isPaidTrack, int tier, std::string seasonId) {
    FunnelWrapper::TrackFunnel(isPaidTrack ? "BattlePassPaid" : "BattlePassFree",
                               Format("tier_{0}", tier + 1),
                               Json::Members{{"tier", tier + 1}, {"season_id", seasonId}});
}

// The shop, advertising, settings

namespace {

Json Purchase(const std::string& productId, TransactionLocation entryPoint, OfferType offer,
              bool isRepeatOffer) {
    return Json::Members{{"product_id", productId},
                         {"entry_point", NameOf(entryPoint)},
                         {"offer_type", NameOf(offer)},
                         {"is_repeat_offer", isRepeatOffer}};
}

}  // namespace

void GameplayAnalyticsService::OnIAPShopOpened() { Track("shop_open"); }

void GameplayAnalyticsService::IAPOpportunityShown(const std::string& productId,
                                                   TransactionLocation entryPoint, OfferType offer,
                                                   bool isRepeatOffer) {
    Track("iap_shown", Purchase(productId, entryPoint, offer, isRepeatOffer), "custom", "IAP opportunity");
}

void GameplayAnalyticsService::IAPPurchased(const std::string& productId, TransactionLocation entryPoint,
                                            OfferType offer, bool isRepeatOffer) {
    Track("iap_purchased", Purchase(productId, entryPoint, offer, isRepeatOffer), "custom", "IAP purchase");
}

void GameplayAnalyticsService::IAPClaimed(const std::string& productId, OfferType offer, int day,
                                          int delayDays) {
    Track("iap_reward_claim",
          Json::Members{{"product_id", productId},
                        {"offer_type", NameOf(offer)},
                        {"claim_day", day},
                        {"claim_delay_days", delayDays}},
          "custom");
}

void GameplayAnalyticsService::RewardedADShown(const std::string& placement) {
    Report(placement, [&] { Grindle::OnRewardedVideoButtonShown(placement); });
}

void GameplayAnalyticsService::RewardedADCompleted(const std::string& id, const std::string& details) {
    Track("rv_completed", Json::Members{{"id", id}, {"details", details}});
}

void GameplayAnalyticsService::SettingsChanged() {
    Track("settings_changed",
          Json::Members{{"ambient_sound", RoundToInt(WorldSettingsManager::MusicLevel() * 100)},
                        {"sfx_sound", RoundToInt(WorldSettingsManager::SFXLevel() * 100)},
                        {"vibration", WorldSettingsManager::IsHapticEnabled()}});
}

// Quests

namespace {

void TrackQuest(const QuestFacts& quest, const std::string& track, const std::string& event) {
    const bool isTimed = track == "daily" || track == "weekly";
    Track((isTimed ? track + "_quest_" : "quest_") + event,
          Json::Members{{"name", quest.Name},
                        {"type", (quest.IsActionGoal ? quest.GoalTarget : quest.GoalType) +
                                     (quest.HasTarget ? "->" + quest.GoalTarget : "")},
                        {"targetGoal", quest.GoalAmount},
                        {"xpReward", quest.XPReward}});
}

}  // namespace

void GameplayAnalyticsService::QuestInitialized(const std::string& track,
                                                const std::vector<QuestFacts>& quests, int remainingDays) {
    for (const QuestFacts& quest : quests) {
        Json properties = Json::Members{{"name", quest.Name}};
        if (track == "weekly") properties.Set("remaining_days", remainingDays);
        Track(track + "_quest_initialized", properties);
    }
}

void GameplayAnalyticsService::QuestFeatureUnlocked() { Track("quest_journey_start"); }

void GameplayAnalyticsService::QuestCompleted(const QuestFacts& quest, const std::string& track) {
    TrackQuest(quest, track, "completed");
}

void GameplayAnalyticsService::QuestRewardClaimed(const QuestFacts& quest, const std::string& track) {
    TrackQuest(quest, track, "claimed");
}

Ref<GameplayAnalyticsService> GetGameplayAnalyticsService() {
    return BaseGameContext::TryGet<GameplayAnalyticsService>();
}

}  // namespace ombrik

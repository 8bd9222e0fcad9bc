#include "run/analytics/GameplayAnalyticsService.h"

#include <cmath>

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "items/skills/CurrencyService.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "progression/battlepass/BattlePasses.h"
#include "progression/chests/DailyChestSave.h"
#include "progression/quests/ActivityTrack.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestSO.h"
#include "run/WorldSettingsManager.h"
#include "run/analytics/Reports.h"
#include "sdk_bridge/Grindle.h"
#include "tutorial/FunnelWrapper.h"

namespace ombrik {

using namespace reports;

DESCRIBE(GameplayAnalyticsService)

namespace {

// Sends the parts that all item transactions have in common.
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
    for (const auto& [gear, coins] : std::exchange(_coinGenerator, {}))
        GoldCoinTransaction(coins, TransactionType::In, GOLD_COIN_PLACEMENT_PRODUCTION_GEAR, NameOf(gear));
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

namespace {

std::string GetStatTypeName(SkillID skill) {
    if (skill == SkillID::CharacterHealth) return "health";
    if (skill == SkillID::PlayerHealth) return "lives";
    std::string name = NameOf(skill);
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name;
}

}  // namespace

void GameplayAnalyticsService::OnSkillNodeUpgraded(SkillID skill, int column, int row, double amount,
                                                   double cost) {
    Report("skill_node_upgraded", [&] {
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

Json GetQuestData(const QuestFacts& quest) {
    const std::string type = quest.IsActionGoal ? quest.GoalTarget : quest.GoalType;
    return Json::Members{{"name", quest.Name},
                         {"type", quest.HasTarget ? type + "->" + quest.GoalTarget : type},
                         {"targetGoal", quest.GoalAmount},
                         {"xpReward", quest.XPReward}};
}

void TrackQuest(const QuestFacts& quest, const std::string& track, const std::string& event) {
    const bool isTimed = track == "daily" || track == "weekly";
    Track((isTimed ? track + "_quest_" : "quest_") + event, GetQuestData(quest));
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

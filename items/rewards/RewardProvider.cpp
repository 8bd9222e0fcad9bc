/*
 * Turns the remote reward records into what a level, a chapter or an elite enemy gives. Load has
 * to run first, because it fills the lists of records that the other methods go through. The end
 * of a run only adds to the pending rewards of RewardSystem, while chapter rewards are claimed at
 * once. The previews for levels and chapters share DropsOf, which leaves out empty amounts and
 * converts the rest with ToUseful.
 */
#include "items/rewards/RewardProvider.h"

#include <algorithm>
#include <iterator>

#include "common/config/EconomyVariants.h"
#include "common/config/MainBattlePassRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearSystemSO.h"
#include "items/rewards/ChapterRewards.h"
#include "items/rewards/GiftRewards.h"
#include "items/rewards/LevelRewards.h"
#include "items/rewards/RewardSystem.h"
#include "items/rewards/UsefulReward.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Numbers.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "run/bookkeeping/BattlePassXPCalculator.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/WaveService.h"

namespace ombrik {

namespace {

// Collects bare pointers to the records in the order of the template arguments. They own nothing,
// so the records must outlive the lists, or Load must run again.
template <class Base, class... Records>
std::vector<const Base*> All() {
    return {static_cast<const Base*>(&*GetRemoteConfiguration<Records>())...};
}

// The gear depends on the chapter.
ItemNames ItemOf(const AReward& reward, int index) {
    const auto* gears = dynamic_cast<const GearLevelWinningRewards*>(&reward);
    return gears ? gears->GetGearForLevel(index) : reward.Item();
}

std::shared_ptr<ItemDrop> DropOf(ItemNames id, int amount) {
    const auto drop = std::make_shared<SimpleDrop>();
    drop->Item = GetItemService()->Get(id);
    drop->Amount = amount;
    // The drop shows the offer icon instead of the item's own, by way of an option.
    drop->Options = RewardOptions::Icon(drop->Item->OfferIcon());
    return drop;
}

// `index` picks the row of the tables, `level` is what ToUseful goes by. They are the same for
// level rewards, but for chapters the row is the chapter and the level is the player's.
template <class Base>
std::vector<std::shared_ptr<ItemDrop>> DropsOf(const std::vector<const Base*>& rewards, int index,
                                               int level) {
    std::vector<PendingReward> useful;
    for (const AReward* reward : rewards) {
        const double amount = reward->GetRewardAmount(index);
        // Item and amount are both taken from what ToUseful returns, not from the record.
        if (amount > 0) useful.push_back(ToUseful({ItemOf(*reward, index), amount}, level));
    }
    std::vector<std::shared_ptr<ItemDrop>> drops;
    // Merging comes after the conversion, so that it works on the items that are really given.
    for (const PendingReward& reward : Merge(useful))
        drops.push_back(DropOf(reward.Id, ToInt(reward.Amount)));
    return drops;
}

}  // namespace

// Whether GXP cards or dummies are given is settled here and kept in the list; a change of
// `Activate` takes effect with the next Load.
void RewardProvider::Load() {
    _winLevelRewards = All<ALevelReward, BlueCoinsLevelWinningRewards, GreenCoinsLevelWinningRewards,
                           MysteryTokenLevelWinningRewards>();
    const auto cards =
        GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate
            ? All<ALevelReward, CommonGxpLevelWinningRewards, UncommonGxpLevelWinningRewards>()
            : All<ALevelReward, CommonDummyLevelWinningRewards, UncommonDummyLevelWinningRewards>();
    _winLevelRewards.insert(_winLevelRewards.end(), cards.begin(), cards.end());
    _winLevelRewards.push_back(&*GetRemoteConfiguration<SpecialTokenLevelWinningRewards>());
    // A lost level pays only coins from the tables. The mystery token for losses is added
    // separately in GivePendingLevelReward.
    _loseLevelRewards = All<ALevelReward, BlueCoinsLevelWinningRewards, GreenCoinsLevelWinningRewards>();
    _chapterRewards = All<AChapterReward, GemsChapterRewards, MysteryTokenChapterRewards,
                          SpecialTokenChapterRewards, RankUpCharmChapterRewards, GearLevelWinningRewards>();
}

// Adds the rewards of the tables to the pending ones, then tells the daily chests about the run.
// Negative levels count as level 0.
void RewardProvider::GivePendingLevelReward(int level, bool isWin, TransactionLocation location) const {
    level = std::max(level, 0);
    RewardSystem& rewards = GetItemService()->Reward();
    const auto part =
        isWin ? 1.0f
              : static_cast<float>(GetRemoteConfiguration<LosingPayoutRatioPerLevel>()->GetRatio(level));
    for (const ALevelReward* reward : isWin ? _winLevelRewards : _loseLevelRewards) {
        const double full = reward->GetRewardAmount(level);
        // The conversion sees the full amount, and the part for a loss is taken from its result.
        // If 2000 blue coins come back unchanged at level 0, the default ratio of 0.25 leaves 500.
        const PendingReward useful = ToUseful({reward->Item(), full}, level);
        const double amount = Round(static_cast<float>(useful.Amount) * part);
        // With limited rewards a lost level gives no green coins; a won one isn't affected.
        const bool isLimited = !isWin && reward->Item() == ItemNames::GreenCoins &&
                               GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards;
        // Passing the definition instead of the id makes AddPending roll a reward table right
        // away. Parts that are rounded down to 0 leave no entry.
        if (amount > 0 && !isLimited) rewards.AddPending(GetItemService()->Get(useful.Id), amount, location);
    }
    const auto chests = GetDailyChestService();
    // A won fight counts as finished, so the progress goes one beyond the index of the present
    // fight.
    chests->EarnChestProgress(GameProgressManager::Instance()->FightIndex() + (isWin ? 1 : 0), isWin);
    if (isWin) return;
    chests->OnLevelLost();
    const int rate = GetRemoteConfiguration<MysteryTokenLevelWinningRewards>()->PityRewardDropRate;
    const int losses = GetData<GameParams>()->Loses;
    if (rate == 0 ? losses == 0 : losses % rate == 0)
        rewards.AddPending(ItemNames::MysterySummonToken, 1, location);
}

void RewardProvider::GrantBattlePassXP(const WaveService& waves, float fightPercent) const {
    const auto passes = BaseGameContext::Get<BattlePassService>();
    // Experience is also earned while the pass waits for its season. It goes to the pending
    // rewards like the others, so it doesn't have to be granted at the end of the run.
    if (!passes->IsXPEarningAllowed() && !passes->IsWaitingForSeason()) return;
    const int amount = BattlePassXPCalculator::ComputeXP(
        GameProgressManager::Instance()->AllFights(), waves.WaveIndex(), fightPercent,
        *GetRemoteConfiguration<MainBattlePassRemoteConfig>());
    if (amount > 0)
        GetItemService()->Reward().AddPending(ItemNames::BattlePassXP, amount,
                                              TransactionLocation::MainBattlePassXPGrant);
}

namespace {

// The experience that the next run can give.
std::shared_ptr<ItemDrop> PossibleBattlePassXP() {
    // Gives null without a run, while earning isn't allowed, or when nothing would be earned.
    // Unlike GrantBattlePassXP, it shows nothing while the pass is only waiting for its season.
    const auto run = GameProgressManager::Instance();
    if (!run || !BaseGameContext::Get<BattlePassService>()->IsXPEarningAllowed()) return nullptr;
    const int amount = BattlePassXPCalculator::ComputeXPFromFightDetails(
        run->AllFights(), *GetRemoteConfiguration<MainBattlePassRemoteConfig>());
    return amount > 0 ? DropOf(ItemNames::BattlePassXP, amount) : nullptr;
}

}  // namespace

// Lists what a win can give. Experience and chest drops are added after the merging in DropsOf, so
// an item can be listed more than once.
std::vector<std::shared_ptr<ItemDrop>> RewardProvider::GetLevelPossibleDrops(int level) const {
    level = std::max(level, 0);
    auto drops = DropsOf(_winLevelRewards, level, level);
    if (const auto experience = PossibleBattlePassXP()) drops.push_back(experience);
    std::ranges::copy(GetDailyChestService()->GetLevelDropInfos(), std::back_inserter(drops));
    return drops;
}

std::vector<std::shared_ptr<ItemDrop>> RewardProvider::GetChapterDropInfos(int chapter) const {
    return DropsOf(_chapterRewards, std::max(chapter, 0), PlayerLevel());
}

// Claims the same drops that GetChapterDropInfos shows, so preview and payout go through the same
// conversion.
std::vector<RewardData> RewardProvider::ClaimChapterRewards(int chapter, TransactionLocation) const {
    std::vector<IReward> rewards;
    for (const auto& drop : GetChapterDropInfos(chapter)) {
        Ref<ItemSO> item = drop->Item;
        // A gear dummy with a rarity only stands for a piece of gear; the drop for that rarity
        // takes its place before id and definition are read below.
        if (item->Id == ItemNames::GearDummy && item->Rarity)
            item = GearSystemSO::GetDummyDropByRarity(item->Rarity);
        // Has to come before the claim at the end, as in ClaimPendingRewards.
        if (item->Type() == Types::CURRENCY) GetWallet()->PrepareAnimate(item->Id);
        // These drops come from DropOf and have a fixed amount, so Min is the whole amount. The
        // definition goes along, so Claim doesn't look it up by id.
        rewards.push_back({item->Id, drop->GetDropRange().Min, {}, item});
    }
    return GetItemService()->Reward().Claim(rewards, TransactionLocation::ChapterReward);
}

// Only puts the list together; nothing is granted here. With the default records it holds 2
// diamonds and no token, plus the chest's currency if there is some.
std::vector<RewardAmountPair> RewardProvider::GetEliteRewards(int settledGems) const {
    std::vector<RewardAmountPair> rewards;
    const auto add = [&](ItemNames id, int amount) {
        if (amount > 0) rewards.push_back({GetItemService()->Get(id), static_cast<double>(amount), {}});
    };
    add(ItemNames::Diamonds, GetRemoteConfiguration<GemsEliteEnnemiesRewards>()->Value);
    add(ItemNames::MysterySummonToken, GetRemoteConfiguration<MysteryTokenEliteEnnemiesRewards>()->Value);
    // The chest's share stays an entry of its own, even if its currency is already in the list.
    const RewardAmountPair gems = GetDailyChestService()->GetUpgradeChestCurrencyReward(settledGems);
    if (gems.Amount > 0) rewards.push_back(gems);
    return rewards;
}

// For these three currencies the record always wins, even with a value of 0; `defaultAmount`
// counts only for other items.
int RewardProvider::GetFreebiesAmount(ItemNames id, int defaultAmount) {
    switch (id) {
        case ItemNames::BlueCoins:
            return GetRemoteConfiguration<BlueCoinsFreebies>()->Value;
        case ItemNames::GreenCoins:
            return GetRemoteConfiguration<GreenCoinsFreebies>()->Value;
        case ItemNames::Diamonds:
            return GetRemoteConfiguration<GemsFreebies>()->Value;
        default:
            return defaultAmount;
    }
}

}  // namespace ombrik

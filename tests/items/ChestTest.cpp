/*
 * Parses small chest tables written in the tests and follows rewards from the table to the drops,
 * and from a finished level or chapter to the pending list. Tests set remote configuration, wallet
 * uses and saved counters first and then ask the providers, which work from those values at the
 * time of the call. A currency whose use is switched off with SetUse is paid in gems instead, and
 * several tests compare the amounts before and after that switch.
 */
#include "items/rewards/Chest.h"

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/GiftRewards.h"
#include "items/rewards/LevelRewards.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/DailyChestService.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::HasSubstr;

using ChestTest = GameTest;

TEST_F(ChestTest, ReadsItsTableAndScalesCoinsWithTheLevel) {
    // The text also tries a carriage return before a newline, a blank line, a quoted name and a
    // lone carriage return at the end.
    const auto chests = CSVChestProvider::ParseCSV(
        "chest,item,rarity,rate,min,max,scaling,level\\nChestWood,BlueCoins,-1,1,0.5,1.5,ByLevel,0\n"
        "ChestGold,Diamonds,-1,1,5,9,None,0\r\n\nChestWood,\"Diamonds\",-1,2,1,2,None,4\r");
    const auto& wood = chests.at(ItemNames::ChestWood);
    ASSERT_EQ(wood.Rewards.size(), 2u);
    GetRemoteConfiguration<BlueCoinsDailyChestRewards>()->Values = {1, 3};
    const auto drops = wood.ToDrops(3);
    // The range fits a base of 3, the last of the values: 0.5 and 1.5 times 3 are 1.5 and 4.5,
    // which become 2 and 4 when halves go to the even number.
    EXPECT_EQ(drops[0]->GetDropRange(), DropRange(2, 4));
    // A row above the chest's level leaves an empty place instead of moving later rows up. This
    // one starts at level 4, so it is empty at 3 and filled at 4.
    EXPECT_FALSE(drops[1]);
    EXPECT_TRUE(wood.ToDrops(4)[1]);
}

TEST_F(ChestTest, HoldsGemsInPlaceOfFoodAndCoinsThatNobodyNeeds) {
    const auto chests = CSVChestProvider::ParseCSV(
        "head\nChestWood,GearDummy,2,0.5,1,3,None,0\nChestWood,GreenCoins,-1,1,1,2,ByLevel,0");
    // Builds the drops anew on each call, so that a use switched off in between takes effect, and
    // returns a copy that outlives the temporary list.
    const auto drop = [&](int reward = 0) { return chests.at(ItemNames::ChestWood).ToDrops(600)[reward]; };
    EXPECT_EQ(drop()->Item->Id, ItemNames::GearRandomDummyRare);
    GetWallet()->SetUse(ItemNames::GearRandomDummyRare, [] { return false; });
    EXPECT_EQ(drop()->Item->Id, ItemNames::Diamonds);
    // One to three pieces of food became 20 to 60 gems, 20 for each, while the weight of 0.5 stays
    // as it was.
    EXPECT_EQ(drop()->GetDropRange(), DropRange(20, 60));
    EXPECT_EQ(drop()->Weight, 0.5f);
    // Read before the coins lose their use, because the expected gems are computed from this
    // range.
    const auto [least, most] = drop(1)->GetDropRange();
    EXPECT_GT(least, 1000);
    GetWallet()->SetUse(ItemNames::GreenCoins, [] { return false; });
    const auto& rate = *GetRemoteConfiguration<GreenCoinsPerGemValue>();
    EXPECT_EQ(drop(1)->GetDropRange(), DropRange(rate.GetAmountIn(600, least), rate.GetAmountIn(600, most)));
}

TEST_F(ChestTest, NamesThePlaceOfAMistake) {
    for (const auto& [line, message] :
         {std::pair("ChestWod,BlueCoins,-1,1,1,1,None,0", "ChestWod"),
          std::pair("ChestWood,Diamonds,5,1,1,1,None,0", "no rarity 5"),
          std::pair("ChestWood,UNDEFINED,-1,1,1,1,None,0", "UNDEFINED has no definition"),
          std::pair("ChestWood,BlueCoins,-1,often,1,1,None,0", "Cannot convert often to float")}) {
        try {
            CSVChestProvider::ParseCSV(std::string("header\n") + line);
            // Reached only when the parser accepts the line. An exception of another type than
            // Error isn't caught here and fails the test as well.
            ADD_FAILURE() << line;
        } catch (const Error& error) {
            EXPECT_THAT(error.what(), testing::AllOf(HasSubstr("line 2"), HasSubstr(message)));
        }
    }
}

TEST_F(ChestTest, ALostLevelPaysAPartAndAConsolationEachThirdTime) {
    const auto& provider = GetDataProvider()->Rewards();
    // A reference, so it shows what later calls add and remove.
    const auto& pending = GetItemService()->Reward().GetPendingRewards();
    GetRemoteConfiguration<LosingPayoutRatioPerLevel>()->Values = {0.5};
    GetRemoteConfiguration<MysteryTokenLevelWinningRewards>()->PityRewardDropRate = 3;
    GetData<UIUnlockSave>()->Unlock(DailyChestService::FEATURE_LOCK_ID);
    const auto chests = GetRemoteConfiguration<DailyChestConfig>();
    chests->ChestCheckpointWaves = {1};
    chests->ChestCheckpointRewards = {40};
    // Comes after the unlocking and the new checkpoints, so that the service works from them.
    GetDailyChestService()->Refresh();
    GetData<GameParams>()->Loses = 1;
    // A chest won before the defeat. The call below has to drop it, which leaves two rewards and
    // not three.
    GetItemService()->Reward().AddPending(ItemNames::ChestWood, 1, TransactionLocation::LevelWinningRewards);
    provider.GivePendingLevelReward(5, false, TransactionLocation::LevelLosingRewards);
    ASSERT_EQ(pending.size(), 2u) << "the chest that it had brought is lost";
    EXPECT_EQ(pending[0].Amount, 1700);
    EXPECT_EQ(pending[1].Amount, 8);
    EXPECT_EQ(GetDailyChestService()->ChestProgressPercent(), 0) << "its first fight was lost";
    // With a rate of 3, the first defeat brought no token and the third one does. The counter is
    // set by hand, as the provider is called directly.
    GetData<GameParams>()->Loses = 3;
    provider.GivePendingLevelReward(5, false, TransactionLocation::LevelLosingRewards);
    EXPECT_EQ(pending.back().Id, ItemNames::MysterySummonToken);

    const auto before = pending.size();
    GetRemoteConfiguration<MysteryTokenLevelWinningRewards>()->PityRewardDropRate = 0;  // no consolation
    // The counter still stands at 3, which paid a token before, so only the rate of 0 can hold it
    // back. The two usual rewards are added to the earlier ones.
    provider.GivePendingLevelReward(5, false, TransactionLocation::LevelLosingRewards);
    EXPECT_EQ(pending.size(), before + 2);
}

TEST_F(ChestTest, LevelsPayGemsOnceAllSkillsAreLearntAndGearsAreFinished) {
    const auto& provider = GetDataProvider()->Rewards();
    const auto& pending = GetItemService()->Reward().GetPendingRewards();
    for (const ItemNames coins : {ItemNames::BlueCoins, ItemNames::GreenCoins})
        GetWallet()->SetUse(coins, [] { return false; });
    const auto gemsOf = [&](bool isWin) {
        // Empties the list first, so that the gems of an earlier call aren't counted again.
        GetItemService()->Reward().SetPendingRewards({});
        provider.GivePendingLevelReward(300, isWin, TransactionLocation::LevelWinningRewards);
        double gems = 0;
        for (const PendingReward& reward : pending)
            gems += reward.Id == ItemNames::Diamonds ? reward.Amount : 0;
        return gems;
    };
    EXPECT_EQ(gemsOf(true), 11 + 11) << "as many as the shop takes for 10,000 and 9,900 coins";
    // The preview shows one entry with the sum of both currencies, 22, and not two entries of 11.
    EXPECT_EQ(provider.GetLevelPossibleDrops(300).at(0)->GetDropRange(), DropRange(22));
    EXPECT_LT(gemsOf(false), 22 / 3.0);
}

TEST_F(ChestTest, ChaptersPayGemsInPlaceOfTokensThatNobodyNeeds) {
    GetData<GameParams>()->AnalyticsTracking = 9;  // the level, which has nothing to do with it
    const auto& provider = GetDataProvider()->Rewards();
    EXPECT_EQ(provider.GetChapterDropInfos(1).back()->Item->Id, ItemNames::RankToken);
    GetWallet()->SetUse(ItemNames::RankToken, [] { return false; });
    // The gems stand at the front, while the token stood at the back. Promise and claim have to
    // name the same amount, 110.
    const auto promised = provider.GetChapterDropInfos(1).front();
    EXPECT_EQ(promised->Item->Id, ItemNames::Diamonds);
    EXPECT_EQ(promised->GetDropRange(), DropRange(50 + 60));
    EXPECT_EQ(provider.ClaimChapterRewards(1, TransactionLocation::ChapterReward).front().Amount, 50 + 60);
}

}  // namespace
}  // namespace ombrik

/*
 * Runs reward tables along the whole path from roll to wallet. A table built in code is rolled
 * into drops, and the reward system either pays them at once with a claim or keeps them in a
 * pending list that can be multiplied, merged, claimed or replaced. Balances are read back through
 * the item service, so the tests see what a player would own.
 */
#include "items/rewards/RewardSystem.h"

#include <map>

#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardsSave.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

class RewardSystemTest : public GameTest {
protected:
    struct Line {
        ItemNames Item;
        float Weight;
        DropRange Amount = 1;
    };
    // Builds a table from short lines; a weight above 0 takes part in the draw, 0 is never drawn
    // and -1 drops at each roll.
    static Ref<RewardSO> Table(const std::vector<Line>& lines, bool isUnique = false) {
        const auto table = Assets::Create<RewardSO>();
        table->DropShouldBeUnique = isUnique;
        for (const Line& line : lines) {
            const auto drop = std::make_shared<AdvancedDrop>();
            drop->Item = GetItemService()->Get(line.Item);
            drop->Weight = line.Weight;
            drop->Amount = line.Amount;
            table->Drops.push_back(drop);
        }
        return table;
    }
    static auto Is(ItemNames id, double amount) {
        return AllOf(Field(&PendingReward::Id, id), Field(&PendingReward::Amount, amount));
    }
    static double AmountOf(ItemNames id) { return GetItemService()->Get(id)->GetBalance(); }

    RewardSystem& rewards = GetItemService()->Reward();
};

TEST_F(RewardSystemTest, ARollTakesWhatAlwaysDropsAndOneOfTheRestByWeight) {
    const auto table = Table({{ItemNames::BlueCoins, 1},
                              {ItemNames::GreenCoins, 3},
                              {ItemNames::Diamonds, -1},
                              {ItemNames::Gxp, 0}});
    // An empty slot between real drops must neither crash the roll nor take a share of the
    // weights.
    table->Drops.insert(table->Drops.begin() + 1, nullptr);
    std::map<ItemNames, int> picked;
    for (int i = 0; i < 2000; ++i) {
        const auto drops = table->Roll(1);
        ASSERT_EQ(drops.size(), 2u);
        for (const auto& drop : drops) ++picked[drop->Item->Id];
    }
    EXPECT_EQ(picked[ItemNames::Diamonds], 2000);
    EXPECT_EQ(picked[ItemNames::Gxp], 0);
    // The weights 1 and 3 give GreenCoins three quarters of 2000 rolls, and the margin of 100 is
    // about five standard deviations, so chance hardly fails it.
    EXPECT_NEAR(picked[ItemNames::GreenCoins], 1500, 100);
}

TEST_F(RewardSystemTest, CountsRollsAndAmountsAsWritten) {
    const auto table = Table({{ItemNames::BlueCoins, 1, {10, 20}}});
    // One weighted line yields one drop a roll, so the size is the number of rolls: 2.5 becomes 3,
    // and a huge count stops at 1000.
    EXPECT_EQ(table->Roll(2.5).size(), 3u);
    EXPECT_THAT(table->Roll(0), IsEmpty());
    EXPECT_EQ(table->Roll(1e9).size(), 1000u);
    for (int i = 0; i < 500; ++i) {
        const int amount = DropRange(10, 20).Randomize();
        EXPECT_TRUE(amount >= 10 && amount < 20) << amount;
    }
    const auto unique = Table({{ItemNames::BlueCoins, 1}, {ItemNames::BlueCoins, 1}}, true);
    EXPECT_EQ(unique->Roll(2).size(), 1u);
}

TEST_F(RewardSystemTest, AClaimGivesEverythingOrNothing) {
    const auto table = Table({{ItemNames::BlueCoins, -1, 5}, {ItemNames::Diamonds, -1, 7}});
    EXPECT_EQ(rewards.Claim(table, 2, TransactionLocation::Packs).size(), 4u);
    EXPECT_EQ(AmountOf(ItemNames::BlueCoins), 10);
    EXPECT_EQ(AmountOf(ItemNames::Diamonds), 14);

    const auto orphan = std::make_shared<SimpleDrop>();
    orphan->Item = Assets::Create<RewardSO>();
    orphan->Item.As<RewardSO>()->Drops = Table({{ItemNames::BlueCoins, -1}})->Drops;
    struct Nobodys : CurrencySO {
        Types Type() const override { return Types::PERK; }
    } perk;
    // The item that nobody can grant sits one table deeper, so the check has to look through
    // nested tables before the first coin is paid.
    orphan->Item.As<RewardSO>()->Drops.front()->Item = &perk;
    orphan->Weight = -1;
    orphan->Amount = 1;
    table->Drops.push_back(orphan);
    EXPECT_THROW(rewards.Claim(table, 1, TransactionLocation::Packs), NotFoundError);
    EXPECT_THROW(rewards.CheckClaim(table), NotFoundError);
    EXPECT_EQ(AmountOf(ItemNames::BlueCoins), 10);
}

TEST_F(RewardSystemTest, PendingRewardsWaitAreDoubledAndGrantedOnce) {
    rewards.AddPending(Table({{ItemNames::BlueCoins, 1, 50}}), 1, TransactionLocation::LevelWinningRewards);
    rewards.AddPending(ItemNames::Diamonds, 12.7, TransactionLocation::LevelWinningRewards);
    const auto unknown = static_cast<ItemNames>(9999);
    rewards.AddPending(unknown, 1, TransactionLocation::Packs);
    // One copy of each level reward is appended at the end; the unknown item, added under Packs,
    // is not copied.
    rewards.MultiplyPendingRewards(1, TransactionLocation::RVMultiplyEarnings);
    EXPECT_THAT(rewards.GetPendingRewards(),
                ElementsAre(Is(ItemNames::BlueCoins, 50), Is(ItemNames::Diamonds, 12.7), Is(unknown, 1),
                            Is(ItemNames::BlueCoins, 50), Is(ItemNames::Diamonds, 12.7)));
    EXPECT_THAT(Merge(rewards.GetPendingRewards()),
                ElementsAre(Is(ItemNames::BlueCoins, 100), Is(ItemNames::Diamonds, 25.4), Is(unknown, 1)));

    // A listener that throws on the BlueCoins change must not stop the payment of the Diamonds
    // after it.
    const ScopedConnection faulty = GetWallet()->GetOnAmountChanged(ItemNames::BlueCoins).Add([](double) {
        throw Error("A bad label.");
    });
    rewards.ClaimPendingRewards(false);
    EXPECT_EQ(AmountOf(ItemNames::BlueCoins), 100);
    // Each entry loses its fraction before it is paid: 12 + 12 is 24, where the merged 25.4 would
    // give 25.
    EXPECT_EQ(AmountOf(ItemNames::Diamonds), 24);
    // An id without an item stays pending instead of being lost, and the rest is gone, so a second
    // claim cannot pay it again.
    EXPECT_THAT(rewards.GetPendingRewards(), ElementsAre(Is(unknown, 1)));
    rewards.AddPending(ItemNames::GreenCoins, 5, TransactionLocation::LevelWinningRewards);
    rewards.ClaimPendingRewards(true);
    EXPECT_EQ(AmountOf(ItemNames::BlueCoins), 100);
    EXPECT_EQ(GetWallet()->GetDisplayAmount(ItemNames::GreenCoins), 5) << "no icons come";

    int saves = 0;
    GetData<RewardsSave>()->OnSave = [&](ServerBaseData&) { ++saves; };
    rewards.SetPendingRewards({});
    EXPECT_EQ(saves, 1) << "or a killed game would pay for a defeat that was revived";
}

TEST_F(RewardSystemTest, ThePercentagesFollowTheWeights) {
    const auto table = Table({{ItemNames::BlueCoins, 1}, {ItemNames::Diamonds, 2}, {ItemNames::Gxp, -1}});
    table->ToggleRandom = true;
    table->RefreshPercentage();
    // Only the positive weights form the total of 3, so 1 is a third and 2 is two thirds; the drop
    // with -1 shows 100 because it comes with each roll.
    EXPECT_FLOAT_EQ(table->Drops[0]->Percentage, 33.3333f);
    EXPECT_FLOAT_EQ(table->Drops[1]->Percentage, 66.6667f);
    EXPECT_FLOAT_EQ(table->Drops[2]->Percentage, 100);
}

}  // namespace
}  // namespace ombrik

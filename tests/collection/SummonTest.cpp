/*
 * Checks the rules of summoning without opening a page: how the banner and timer tables are read,
 * and how they set prices, chances, pity, free summons and videos. The table tests need nothing
 * but the data provider and its records, while the others work on the running SummonManager and
 * its banners. They change banners, wallet and saves in place, so within a test the later checks
 * build on the earlier steps and can't be reordered freely.
 */
#include <set>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "collection/summon/SummonTables.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "tests/commerce/Minor.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

TEST(SummonTablesTest, ReadsBothTables) {
    const CSVGachaDataProvider packaged(ABGachaBanner().CSV, ABGachaTimers().CSV);
    EXPECT_THAT(
        packaged.GetGachaBannerModifiers(),
        ElementsAre(
            GachaBannerModifier{"basic_summon", 120, 1100, {0.62f, 0.29f, 0.03f, 0, 0}, 50, {}, 12, 6},
            GachaBannerModifier{
                "epic_summon", 250, 2400, {0, 0.565f, 0.31f, 0.1f, 0.025f}, 100, {}, -1, 48}));

    // Tables with a line break written as "\n", a short line, a line without cards, and a carriage return.
    const CSVGachaDataProvider others(R"(header\na,1,2,0,0,0,0\nb,1,2,1,0,0,0,0,3,9,9\n)"
                                      "c,1,2,1,0,0,0,0,3,0.5,0,0,0,0.25\r\n",
                                      "header\nb,x,5\r");
    // Line a is too short and is dropped. Line b ends after two of its card cells, so these 9s are
    // ignored and its card rates stay empty, while c has all five and keeps them. In the timer
    // table, the unreadable x of b becomes -1, and the 5 is read in spite of the carriage return.
    EXPECT_THAT(others.GetGachaBannerModifiers(),
                ElementsAre(GachaBannerModifier{"b", 1, 2, {1}, 3, {}, -1, 5},
                            GachaBannerModifier{"c", 1, 2, {1}, 3, {0.5f, 0, 0, 0, 0.25f}}));
}

TEST(SummonTablesTest, AWrongCellIsNamedAndThePackagedTableHolds) {
    LogCapture log;
    ABGachaBanner record;
    record.CSV = "header\nbasic_summon,120,many,0,0,0,0,0,50";
    record.OnRead();
    // The position counts from 1 and includes the header: "many" stands in the second line, third
    // cell.
    EXPECT_TRUE(log.Contains(LogLevel::Warning,
                             "ABGachaBanner.CSV cannot be read: line 2, cell 3: Cannot convert many to int"));
    // The table is replaced as a whole. Cells of the broken one that could be read, like the 120,
    // are dropped with it, so a banner can't end up with a mix of both.
    EXPECT_EQ(record.CSV, ABGachaBanner().CSV);
}

class SummonTest : public GameTest {
protected:
    SummonTest() {
        EXPECT_TRUE(StepUntil([] { return bool(SummonManager::Instance()); }));
    }

    static RewardAmountPair One(const char* gear) {
        return {Assets::Load<ItemSO>(std::string("items/Gears/") + gear), 1, {}};
    }

    SummonManager& summons = *SummonManager::Instance();
    BannerSO& basic = *summons.GetBannerByID("basic_summon");
};

TEST_F(SummonTest, RemoteTablesChangePricesChancesAndPity) {
    const auto categories = basic.GetDropCategories();
    ASSERT_EQ(categories.size(), 10u);  // five rarities and five kinds of experience cards
    // Rates are scaled to make 100 together. The table has 0.62, 0.29 and 0.03, which add up to
    // 0.94, and 0.62 / 0.94 is 65.9574 percent.
    EXPECT_THAT(categories[0].Percentage, FloatNear(65.9574f, 1e-3f));
    EXPECT_EQ(categories[3].Percentage, 0);

    // Puts the whole weight on the fourth rarity and sets the pity target to 7, both of which the
    // checks below read back.
    GachaBannerModifier modifier{"basic_summon", 99, 0, {0, 0, 0, 1, 0}, 7, {}, 12, 6};
    basic.ApplyModifier(modifier);
    EXPECT_EQ(basic.GetDropCategories()[3].Percentage, 100);
    EXPECT_EQ(basic.Features().front()->GetTargetAmount(), 7);
    EXPECT_TRUE(basic.HasLimitedRV());

    // Rates under which nothing could be drawn are ignored.
    modifier.RarityProbabilityModifiers = {0, 0, 0, -1, 0};
    basic.ApplyModifier(modifier);
    // Still the 100 of the earlier modifier: a sum of -1 leaves nothing to draw from, so these
    // rates must not replace the valid ones.
    EXPECT_EQ(basic.GetDropCategories()[3].Percentage, 100);
}

TEST_F(SummonTest, GearsListedBesideTablesAreShownByRarity) {
    const auto drop = [](const char* item, float weight) {
        const auto line = std::make_shared<SimpleDrop>();
        line->Item = Assets::Load<ItemSO>(item);
        line->Weight = weight;
        return line;
    };
    basic.BannerReward = Assets::Create<RewardSO>();
    basic.BannerReward->ToggleRandom = true;
    // The weights add up to 100, so each one is also its percentage.
    basic.BannerReward->Drops = {drop("Features/Summon/6.0DropsRare", 70), drop("items/Gears/SnowBunny", 5),
                                 drop("items/Gears/Samurai", 15), drop("items/Gears/Caveman", 10)};
    basic.BannerReward->RefreshPercentage();
    // The result is dropped on purpose. If the method added to stored categories, the second call
    // would show doubled chances.
    basic.GetDropCategories();  // whoever looks twice sees the same chances
    const auto categories = basic.GetDropCategories();
    ASSERT_EQ(categories.size(), 3u);
    // SnowBunny and Samurai share a rarity, so their 5 and 15 make one category of 20.
    EXPECT_EQ(categories[1].Percentage, 20);
    // Measured against the whole banner: SnowBunny has 5 percent, not the 25 it has within its
    // category.
    EXPECT_EQ(categories[1].GetPercentageForDrop(*categories[1].Drops[0]), 5);
    const auto& rare = categories[0];
    EXPECT_FLOAT_EQ(rare.GetPercentagePerGear() * static_cast<float>(rare.Drops.size()), 70);
    EXPECT_THAT(basic.GetDescription(), testing::ContainsRegex("Rare.*Epic.*Common"));
}

TEST_F(SummonTest, EachBannerHasANameAndIsFoundByItsId) {
    // The names themselves aren't compared. The calls are made for the errors they might log,
    // which the next line looks for.
    for (const auto& banner : summons.GetAllBanners()) banner->GetLocalizedName();
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    for (const auto& banner : summons.GetCurrentBanners())
        EXPECT_EQ(summons.GetBannerByID(banner->ID), banner);
}

TEST_F(SummonTest, ASummonGivesGearsMarksNewOnesAndCountsForPity) {
    const int before = GetGearService()->Inventory().Count();
    const auto& claimed = GetData<SummonSave>()->AlreadyClaimedItems;
    // A copy taken before the summon, because claimed refers to the live save, which the summon
    // changes.
    std::set<int> known(claimed.begin(), claimed.end());
    const SummonResult result = summons.Summon(basic, 10);
    EXPECT_EQ(result.Rewards.size(), 10u);
    EXPECT_EQ(GetGearService()->Inventory().Count(), before + 10);
    EXPECT_TRUE(result.Broken.empty());
    for (const RewardData& reward : result.Rewards) {
        // insert tells whether the kind was unknown until this card. NewItems must then hold this
        // very gear once; a second gear of the same kind within the ten is another object and must
        // not be in it.
        const bool isFirst = known.insert(static_cast<int>(reward.Item->Id())).second;
        EXPECT_EQ(std::ranges::count(result.NewItems, reward.Item), isFirst);
    }
    // Pity counts the gears and not the calls: one call for ten adds 10.
    EXPECT_EQ(basic.Features().front()->GetSummonsAmount(), 10);

    // The override is given first, and the rest is random. The next summon isn't affected.
    summons.SetNextSummonOverride({One("Asteroid"), One("Asteroid")});
    // Two gears come from the override and one is drawn, which makes 3. The single summon at the
    // end shows that the override is used up.
    const SummonResult forced = summons.Summon(basic, 3);
    ASSERT_EQ(forced.Rewards.size(), 3u);
    EXPECT_EQ(forced.Rewards[1].Item->Id(), ItemNames::GearAsteroid);
    EXPECT_EQ(std::ranges::count(forced.NewItems, forced.Rewards[1].Item), 0);  // only the first one is new
    EXPECT_EQ(summons.Summon(basic, 1).Rewards.size(), 1u);
}

TEST_F(SummonTest, PityGivesASummonAndKeepsWhatIsAbove) {
    auto& pity = *basic.Features().front();
    EXPECT_FALSE(pity.IsCompleted());
    // With a target of 50, the first claim takes 50 and leaves 7. Those are too few for the second
    // claim, so the handler counts one reward in all.
    pity.IncrementSummonsAmount(57);
    int given = 0;
    std::dynamic_pointer_cast<AdditionalSummon>(basic.Features().front())
        ->OnRewardsClaimed.Add(
            [&](const SummonResult& result) { given += static_cast<int>(result.Rewards.size()); });
    pity.ClaimReward();
    pity.ClaimReward();  // the target isn't reached again, so this gives nothing
    EXPECT_EQ(given, 1);
    EXPECT_EQ(pity.GetSummonsAmount(), 7);
}

TEST_F(SummonTest, ExcludedGearsNeverComeButAPaidRollAlwaysGives) {
    // Leaves the fifth rarity as the only one that can be drawn, so that the list of excluded
    // gears can cover everything in reach.
    basic.ApplyModifier({"basic_summon", 0, 0, {0, 0, 0, 0, 1}});
    auto& excluded = GetSaveGameService()->LocalTransientSave.SummonBlacklistedGears;
    const auto legendary = basic.GetDropCategories()[4].Drops;
    for (const auto& drop : legendary) excluded.push_back(drop->Item->Id);
    // One legendary gear stays allowed, and all ten rewards must then be of its kind.
    excluded.pop_back();
    for (const RewardData& reward : summons.Summon(basic, 10).Rewards)
        EXPECT_EQ(reward.Item->Id(), legendary.back()->Item->Id);
    excluded.push_back(legendary.back()->Item->Id);
    // Now everything that could be drawn is excluded. The exclusion has to yield, because the
    // player has paid for ten.
    EXPECT_EQ(summons.Summon(basic, 10).Rewards.size(), 10u);
}

TEST_F(SummonTest, TheFirstPriceThatCanBePaidIsOffered) {
    EXPECT_TRUE(summons.HasFreeSummonUp());
    const auto free = basic.GetFirstPurchasableTransaction(SummonType::X1);
    // Uses the free summon up. From here on, the first price on offer is one in gems, with the
    // amounts of the packaged table.
    free->ExecuteTransaction([](bool paid) { EXPECT_TRUE(paid); }, TransactionLocation::None);
    EXPECT_FALSE(summons.HasFreeSummonUp());
    EXPECT_TRUE(BannerSO::IsGemTransaction(basic.GetFirstPurchasableTransaction(SummonType::X1)));
    EXPECT_EQ(AsGemPrice(basic.GetFirstPurchasableTransaction(SummonType::X1))->Amount(), 120);
    EXPECT_EQ(AsGemPrice(basic.GetFirstPurchasableTransaction(SummonType::X10))->Amount(), 1100);
    // Gems as the price don't earn the banner a notification, whereas a single token does.
    EXPECT_FALSE(BannerUtility::ShouldShowNotifForBanner(basic));
    GetWallet()->Add(basic.Token()->Id, 1);
    EXPECT_TRUE(BannerUtility::ShouldShowNotifForBanner(basic)) << "from the first day on";
}

TEST_F(SummonTest, AVideoIsOfferedInWindows) {
    // Ends the time window early by removing its timer, whose name is the slot's id followed by
    // ":Visible".
    const auto endWindow = [] { BaseGameContext::Get<TimerManager>()->RemoveTimer("somewhere:Visible"); };
    // A new slot offers nothing until RefreshStatus opens a window.
    TimeLimitedRV slot("somewhere");
    EXPECT_FALSE(slot.IsAvailable());
    slot.RefreshStatus();
    EXPECT_TRUE(slot.IsAvailable());
    slot.RVTaken();
    slot.RefreshStatus();  // the time window isn't over yet
    EXPECT_FALSE(slot.IsAvailable());
    // Another object with the same id, as after a restart. It must find the use in the save and
    // not open a window of its own.
    TimeLimitedRV later("somewhere");
    later.RefreshStatus();
    EXPECT_FALSE(later.IsAvailable()) << "the use was saved";
    endWindow();
    slot.RefreshStatus();
    EXPECT_TRUE(slot.IsAvailable());
    endWindow();
    // The window has passed without a video being taken, and the offer lapses with it: the refresh
    // that notices the end doesn't open the next window at once.
    slot.RefreshStatus();  // the free summon wasn't used
    EXPECT_FALSE(slot.IsAvailable());
}

// Hints and lessons would lead them to a button that takes no gems from them.
TEST_F(SummonTest, GemsAreNoWayToSummonForMinors) {
    const auto banner = SummonManager::Instance()->GetBannerByID("epic_summon");
    GetWallet()->Add(ItemNames::Diamonds, 1000);
    EXPECT_TRUE(banner->HasSummonPurchasable());
    MakePlayerAMinor();
    // The 1000 gems are still in the wallet. The answer changes because gems no longer count for
    // this player, while the token added below does.
    EXPECT_FALSE(banner->HasSummonPurchasable());
    GetData<GameParams>()->AnalyticsTracking = 5;  // no summon for a video yet
    EXPECT_FALSE(BannerUtility::ShouldShowNotifForBanner(*banner));
    GetWallet()->Add(ItemNames::SpecialSummonToken, 1);
    EXPECT_TRUE(banner->HasSummonPurchasable());
    EXPECT_TRUE(BannerUtility::ShouldShowNotifForBanner(*banner));
}

}  // namespace
}  // namespace ombrik

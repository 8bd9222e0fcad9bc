/*
 * Checks that the shop offers nothing for which a player has no use. The fixture opens the locks
 * and arranges today's offers so that each place has something to sell; one function then builds
 * the shop and tells for each place whether it does. The player is raised from a beginner to one
 * with everything, which must turn each answer from true to false. A new gear finally brings the
 * coins back on a page that already exists.
 */
#include "commerce/deals/DailyDealsRemoteConfig.h"
#include "commerce/deals/DailyDealsService.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/offers/OfferVariants.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/Screen.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::Each;

TEST_F(GameTest, TicketsAndGemsOfWhatIsStillClosedHaveNoUse) {
    // Each item belongs to one lock and is asked about before and after it is opened, so the use
    // must follow the lock at once and not be remembered.
    for (const auto& [item, lock] :
         {std::pair(ItemNames::BossGem, "DailyChest"), {ItemNames::BossModeTicket, "BossesUnlock"}}) {
        EXPECT_FALSE(GetWallet()->HasUse(item));
        GetData<UIUnlockSave>()->Unlock(lock);
        EXPECT_TRUE(GetWallet()->HasUse(item));
    }
}

class UselessGoodsTest : public GameTest {
protected:
    UselessGoodsTest() {
        StepUntil([] { return Realtime::IsKnown(); }, 1);
        for (const char* lock : {"IAPShopDisplay", "BossesUnlock"}) GetData<UIUnlockSave>()->Unlock(lock);
        // An entry for each day of the week keeps the rank pyramid on sale on whatever day the
        // test runs.
        ABOfferPacks::GetConfig()->PyramidRankCalendar = {"sunday",   "monday", "tuesday", "wednesday",
                                                          "thursday", "friday", "saturday"};
        // Each pack names a useful thing first and a gem as its substitute. When the first has
        // lost its use, the deal falls back to the gem, by which Sold recognises it.
        GetRemoteConfiguration<DailyDealsRemoteConfig>()->Deals[deals->GetTodayAndRemaining().first] = {
            {"pack_50", {{"BossModeTicket", 14}, {"Diamonds", 1}}},
            {"pack_100", {{"RankToken", 28}, {"Diamonds", 1}}},
            {"pack_200", {{"GreenCoins", 28}, {"Diamonds", 1}}}};
    }
    // Whether each thing that sells something of these is there.
    std::vector<bool> Sold() const {
        // The shop is built anew for each call, since what was decided for an earlier player would
        // otherwise still stand.
        const auto shop =
            Instantiate(Assets::Load<SceneObject>("shop/Products"), UIManager::Instance()->Owner());
        const auto tickets = Instantiate(Assets::Load<SceneObject>("lobby/bosses/Tickets"));
        std::vector<bool> sold{IOfferService::IsActive(OfferType::RANK_PYRAMID_1), tickets->IsActive(),
                               shop->FindBelow("GreenCoinSection")->IsActive(),
                               shop->FindBelow("CoinPacks")->IsActive(),
                               shop->FindBelow("VideoPacks")->IsActive()};
        for (const auto& bundle : shop->FindBelow("Bundles")->Children()) sold.push_back(bundle->IsActive());
        for (const auto& deal : deals->Today()) sold.push_back(deal.Item->Id != ItemNames::Diamonds);
        Destroy(shop);
        return sold;
    }
    Ref<DailyDealsService> deals = GetDailyDealsService();
};

TEST_F(UselessGoodsTest, AreSoldToNobodyWhoHasEverything) {
    EXPECT_THAT(Sold(), Each(true));
    // Each kind of goods has its own reason to be useful, so skills, boss levels and gears all
    // have to be at their end. If one were left out, something would still be on sale.
    GetData<SkillTreeSave>()->UpgradeBought = {999, 999, 999};
    GetData<SkillTreeSave>()->Save();
    for (const auto& mission : GetBossModeService()->GetBossMissions())
        GetData<BossSave>()->BossHardModeLevel[mission->LevelID] = 99;
    GetData<BossSave>()->Save();
    const auto& upgrades = GetGearService()->UpgradeSystem();
    for (const auto& gear : GetGearService()->Inventory())
        if (!gear->IsDummy()) {
            gear->Data->Rank = static_cast<std::int16_t>(upgrades.GetMaxRank(*gear));
            gear->Data->Level = static_cast<std::int16_t>(upgrades.GetMaxLevel(*gear));
        }
    EXPECT_THAT(Sold(), Each(false));

    const auto page = Instantiate(Assets::Load<SceneObject>("shop/Page"), UIManager::Instance()->Owner())
                          ->GetComponent<Screen>();
    const auto coins = page->Owner()->FindBelow("CoinPacks");
    // The same page is opened twice, so the coins must be decided at each opening and not only
    // when the page is made. The claimed gear can still be upgraded and gives them a use again.
    for (const bool hasNewGear : {false, true}) {
        if (hasNewGear)
            GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Packs);
        page->Open();
        EXPECT_EQ(coins->IsActive(), hasNewGear);
        page->Close();
    }
}

}  // namespace
}  // namespace ombrik

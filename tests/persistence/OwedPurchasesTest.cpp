/*
 * Buys, orders and restores products in a running game and compares what the player holds before
 * and after. Two of the tests keep a snapshot of the server's records, make purchases or orders,
 * put the snapshot back and reload the game, so paid goods have to survive the loss of the records
 * that mention them. The restore test hands OwedPurchases a wallet that notes a purchase instead.
 * Holdings flattens a player's state to a map of names and numbers, so two states can be compared
 * with one equality.
 */
#include "persistence/OwedPurchases.h"

#include <algorithm>
#include <map>

#include "commerce/offers/FirstOpUp.h"
#include "commerce/offers/IOfferService.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "persistence/RecordText.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "progression/battlepass/BattlePassService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "server_client/messages/Storage.h"
#include "tests/modes/Tower.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

// EventDay is the first base, so it is built before GameTest and destroyed after it.
class OwedPurchasesTest : EventDay, public GameTest {
protected:
    OwedPurchasesTest() {
        manager->CanReload = nullptr;  // a new player is in his first run at once
        for (const char* lock : {"IAPShopDisplay", "BossesUnlock"}) GetData<UIUnlockSave>()->Unlock(lock);
        WaitForPasses();
    }
    static bool HasPass(const char* id) { return bool(GetBattlePassService()->Get(id)); }
    // A fatal assertion only leaves the function it is in, which must return void. That is why the
    // constructor calls this instead of asserting itself; after a failure it still goes on.
    static void WaitForPasses() {
        ASSERT_TRUE(StepUntil([] { return HasPass("main") && HasPass("tower"); }));
    }

    // All that purchases can give, with the days of packs that are still to come.
    static std::map<std::string, double> Holdings() {
        std::map<std::string, double> all;
        for (const auto& [id, currency] : GetData<CurrencySave>()->Currencies)
            all[NameOf(id)] = currency.Amount;
        // Only the number of gears counts here, so a change to a gear that is already held would
        // not show.
        all["gears"] = GetData<GearData>()->Gears.size();
        for (const OfferType type :
             BaseGameContext::Get<OfferPackConfigService>()->GetConfiguredOfferTypes()) {
            if (type == OfferType::CUSTOMIZABLE_OFFER || !IOfferService::TryGetPurchaseDate(type)) continue;
            const auto days = IOfferService::GetRewards(type);
            // Days already claimed are left out, since their goods were added to the player's own.
            // With three days and one claimed, days 1 and 2 are added; once all are claimed the
            // loop adds nothing.
            for (int day = IOfferService::GetClaimedAmount(type); day < std::ssize(days); ++day)
                for (const auto& reward : days[day])
                    all[NameOf(type) + " " + NameOf(reward.Reward->Id)] += reward.Amount;
        }
        // HasPass comes first because the pass is dereferenced next. The flags below become 1 or 0
        // in the map.
        for (const char* id : {"main", "tower"})
            all[id] = HasPass(id) && GetBattlePassService()->Get(id)->IsPremiumBought();
        all["no ads"] = GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased;
        all["double speed"] = GetData<IapOfferSave>()->Offers.contains(OfferType::SPEED_X2);
        all["blessings"] = GetData<BlessingsData>()->UnlimitedBlessings;
        return all;
    }
    // Steps at 60 frames per second, so Play(300) lets five seconds pass.
    static void Play(int frames) {
        while (frames-- > 0) Engine::Step(1.0 / 60);
    }

    std::vector<StorageObject> ReadServer() {
        ReadStorageObjectsRequest request;
        for (const std::string& key : manager->Data()->Keys())
            request.ObjectIds.push_back({"PlayerData", key, manager->UserId()});
        return Await(manager->GetClient().ReadStorageObjectsAsync(request))->Objects;
    }
    // As another device would, whose progress counts.
    void WriteServer(const std::vector<StorageObject>& records) {
        WriteStorageObjectsRequest request;
        // The present records are read first because each write carries the version that the
        // server has now. Keys that the given records lack are not written and stay as they are.
        for (const StorageObject& now : ReadServer()) {
            const auto record = std::ranges::find(records, now.Key, &StorageObject::Key);
            if (record != records.end())
                request.Objects.push_back({now.Collection, now.Key, record->Value, now.Version});
        }
        Await(manager->GetClient().WriteStorageObjectsAsync(request));
    }

    // What that wallet has and the present one lacks.
    void Owe(const std::string& wallet) {
        OwedPurchases::Compare(wallet, WriteRecord(*GetData<CurrencySave>()), manager->UserId());
    }

    const Ref<NakamaManager> manager = NakamaManager::Instance();
};

TEST_F(OwedPurchasesTest, AllThatTheStoreSellsIsDeliveredOnceThoughAnotherDevicesProgressCounts) {
    // What is pending has to reach the server first, or the snapshot would lack it.
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    const auto others = ReadServer();
    FirstOpUpObserver::Promise("com.ombrik.gems.500");
    // The picks are what the customizable offer delivers, so they are saved before the loop buys
    // anything.
    ASSERT_TRUE(IOfferService::SavePicks(OfferType::CUSTOMIZABLE_OFFER,
                                         {{GetItemService()->Get(ItemNames::RankToken), 80, {}},
                                          {GetItemService()->Get(ItemNames::SpecialSummonToken), 2, {}}}));
    for (const auto& product : Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Products) {
        const bool isForDevelopers = product.Id.find("liveshop") != std::string::npos ||
                                     product.Id == "com.ombrik.pack.snowbunny";  // with a purse of its own
        if (isForDevelopers) continue;
        const auto before = Holdings();
        Grindle::Purchase(Bundle(product.Id));
        // The purchase is over when the backend has no unfinished one left. Only then can the
        // holdings be compared.
        EXPECT_TRUE(StepUntil([] { return Grindle::Backend().UnfinishedPurchases().empty(); })) << product.Id;
        const bool isOwned = product.Id == "com.ombrik.noads" ||  // ended by a step of a chain, too
                             product.Id == "com.ombrik.double.speed.discount";
        // Both exceptions are flags in Holdings. If an earlier product has set one to 1, buying it
        // again leaves the map unchanged.
        if (!isOwned) EXPECT_NE(Holdings(), before) << product.Id;
    }
    const auto bought = Holdings();
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    // This second snapshot has the purchases in it, unlike the first. Its wallet is used below to
    // claim them once more.
    const auto own = ReadServer();

    WriteServer(others);
    manager->ReloadGame();
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame() && Scenes::Find("MainScene"); }));
    WaitForPasses();
    EXPECT_TRUE(StepUntil([&] { return Holdings() == bought; }));
    // Repeats the condition of the wait, so that a failure prints both maps.
    EXPECT_EQ(Holdings(), bought);

    // The wallet from before the reload lists purchases whose goods are back by now. Comparing it
    // must add nothing, even after five seconds.
    Owe(*std::ranges::find(own, "CurrencySave", &StorageObject::Key)->Value);
    Play(300);
    EXPECT_EQ(Holdings(), bought) << "given again";
}

// What was said of it before the store was asked went with the records.
TEST_F(OwedPurchasesTest, AnOrderIsDeliveredAsItWasMadeThoughAnotherDevicesProgressCountsMeanwhile) {
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    const auto others = ReadServer();
    const auto before = Holdings();
    FirstOpUpObserver::Promise("com.ombrik.gems.500");
    ASSERT_TRUE(IOfferService::SavePicks(OfferType::CUSTOMIZABLE_OFFER,
                                         {{GetItemService()->Get(ItemNames::RankToken), 80, {}}}));
    constexpr const char* stepOfEndedChain = "com.ombrik.chained_offer.9";
    OwedPurchases::NoteOrder(stepOfEndedChain, {{{{"BossGem", 7}}}});
    // The order notes are sent before the old snapshot goes over them, so the reload meets records
    // without them.
    ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
    WriteServer(others);
    manager->ReloadGame();
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame() && Scenes::Find("MainScene"); }));
    for (const char* product : {"com.ombrik.gems.500", "com.ombrik.pack.custom", stepOfEndedChain})
        Grindle::DeliverAgain(product, product);
    // The amounts are exact, so goods that came twice would fail as well: 80 tokens as picked and
    // 7 as noted. BossGem is compared with 7 itself, which needs a player who had none.
    EXPECT_EQ(Holdings()["Diamonds"], before.at("Diamonds") + 1000);
    EXPECT_EQ(Holdings()["RankToken"], before.at("RankToken") + 80);
    EXPECT_EQ(Holdings()["BossGem"], 7);
    EXPECT_FALSE(OwedPurchases::OrderedGoods("com.ombrik.pack.custom"))
        << "would also come with the next one";
}

TEST_F(OwedPurchasesTest, ARestoredPackIsNotOwedTooByTheAccountThatHadBoughtIt) {
    const std::string pack = "com.ombrik.pack.jiro";
    // Builds a wallet whose only content is one noted purchase of the pack, under the given
    // transaction, and lets the game run for five seconds to deliver what is owed.
    const auto takeFromAccount = [&](const char* transaction) {
        CurrencySave wallet;
        wallet.NotePurchase(transaction, pack, IOfferService::GetGoods(OfferType::STARTER_JIRO));
        Owe(WriteRecord(wallet));
        Play(300);
    };
    // This goes to the backend directly and the callback ignores the result, so the pack reaches
    // the player through the restore below.
    Grindle::Backend().Purchase(Bundle(pack), [](const PurchaseResult&) {});  // for another account
    Grindle::RestorePurchases();
    ASSERT_TRUE(
        StepUntil([] { return IOfferService::TryGetPurchaseDate(OfferType::STARTER_JIRO).has_value(); }));
    const auto restored = Holdings();
    // The restored pack makes up for one transaction. The first wallet therefore adds nothing,
    // while the second, with another transaction, does.
    takeFromAccount("a");
    EXPECT_EQ(Holdings(), restored);
    takeFromAccount("b");
    EXPECT_NE(Holdings(), restored) << "that one was paid for, too";
}

}  // namespace
}  // namespace ombrik

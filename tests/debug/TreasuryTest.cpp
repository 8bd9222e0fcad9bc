/*
 * Plays the Treasury debug scene the way a player would and checks what each purchase does to the
 * wallet, the gears, the open tab and the popups. The fixture loads the scene and waits for the
 * main menu, and the helpers press buttons and then step the engine, since results are only looked
 * at after some frames have passed. The last test plays and restarts again and again and compares
 * counts of live objects, emitters and listeners, so that leftovers show up as a difference.
 */
#include "debug/scenes/Treasury.h"

#include "commerce/prices/ConfirmationPurchasePopUp.h"
#include "commerce/prices/GetItemPopups.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "framework/views/DefaultSceneTransition.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearService.h"
#include "items/views/RewardPopup.h"
#include "platform/motion/Particles.h"
#include "platform/ui/EventSystem.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

// An event that can tell its number of listeners.
struct Listeners : Event<double> {
    // A derived class may not call a protected member on a plain Event, but it may name that
    // member through itself. The member pointer taken from Listeners fits the base type, so it
    // works on an event that was never made as a Listeners.
    static std::ptrdiff_t Count(const Event<double>& event) {
        const auto& handlers = (event.*&Listeners::Handlers)();
        // Inactive handlers stay out of the count, and an event without a handler list counts as
        // zero.
        return handlers ? std::ranges::count_if(*handlers, [](const auto& each) { return each->IsActive(); })
                        : 0;
    }
};

class TreasuryTest : public testing::Test {
protected:
    TreasuryTest() {
        Engine::Reset();
        Scenes::Load("Treasury");
        // Fatal assertions can't be used in a constructor, so a menu that never opens is reported
        // by an exception, which keeps the test body from running.
        if (!StepUntil([] { return bool(GetOpenMainMenu()); })) throw Error("The hall does not open.");
        Open(TabId::Gacha);
    }
    ~TreasuryTest() override { Engine::Reset(); }

    static void Open(TabId tab) {
        GetOpenMainMenu()->SimulateClickOnTab(tab, false);
        // Three frames of 1/60 s pass, 0.05 s in all, before the caller looks for objects on the
        // new tab.
        for (int frame = 0; frame < 3; ++frame) Engine::Step(1.0 / 60);
    }
    static Ref<SceneObject> Find(std::string_view name) {
        return UIManager::Instance()->Owner()->FindBelow(name);
    }
    static void Buy(std::string_view name) {
        Find(name)->GetComponentInChildren<PurchaseButton>(true)->Purchase();
        Engine::Step(1.0 / 60);
    }
    // Presses a price of the shop, and then the button of the question: it takes no gems at the first tap.
    static void BuyInShop(std::string_view section, int card) {
        const double gems = Amount(ItemNames::Diamonds);
        Find(section)->Child(card)->GetComponentInChildren<PurchaseButton>()->Purchase();
        // A failed ASSERT leaves only this helper, not the test that called it. The checks after
        // the call still run then.
        ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<ConfirmationPurchasePopUp>()); }));
        EXPECT_EQ(Amount(ItemNames::Diamonds), gems);
        // Half a second passes between the question and the answer to it.
        for (int frame = 0; frame < 30; ++frame) Engine::Step(1.0 / 60);
        // Both names are looked up and an inactive button is passed over, so callers needn't know
        // which of the two the popup shows.
        for (const char* name : {"ConfirmButton", "PurchaseButton"}) {
            const auto button = Scenes::FindFirst<ConfirmationPurchasePopUp>()->Owner()->FindBelow(name);
            if (button->IsActive()) EventSystem::Click(button);
        }
        Engine::Step(1.0 / 60);
    }
    static double Amount(ItemNames id) { return GetWallet()->GetAmount(id); }

    // Members are built before the constructor body runs, so messages from loading the scene are
    // captured too.
    LogCapture log;
};

TEST_F(TreasuryTest, AGiftFillsANewPurseOnceAndPricesAreKept) {
    Buy("GiftChest");
    EXPECT_EQ(Amount(ItemNames::Diamonds), 900);
    EXPECT_FALSE(Find("GiftChest")->IsActive());

    Open(TabId::IAPShop);
    const double coins = Amount(ItemNames::BlueCoins);
    const auto pack = Find("CoinPacks")->Child(1)->GetComponentInChildren<PurchaseButton>();
    // The expected gain is read from the pack's own settings, so the test holds when content
    // changes the amount. It relies on the minimum of the first drop being what is paid out.
    const double promised = pack->Settings()->Result->GetDrops().front()->GetDropRange().Min;
    BuyInShop("CoinPacks", 1);
    // The pack costs 50: 900 from the gift leave 850.
    EXPECT_EQ(Amount(ItemNames::Diamonds), 850);
    EXPECT_EQ(Amount(ItemNames::BlueCoins), coins + promised);
    BuyInShop("BulkRow", 0);
    EXPECT_LT(Amount(ItemNames::Diamonds), 850);

    Open(TabId::CustomGears);
    const int gears = GetGearService()->Inventory().Count();
    Buy("Feed");
    EXPECT_LT(GetGearService()->Inventory().Count(), gears);
    // The bound is the balance right after the coin pack, so feeding must have cost coins as well
    // as gears.
    EXPECT_LT(Amount(ItemNames::BlueCoins), coins + promised);
    EXPECT_FALSE(log.Contains(LogLevel::Error, ""));
}

TEST_F(TreasuryTest, WhatCantBePaidLeadsToWhereItIsFound) {
    // No gift is taken in this test, so the purse can't pay for what follows.
    Open(TabId::CustomGears);
    Buy("LevelUp");
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<GetCurrencyPopup>()); }));
    Open(TabId::Gacha);
    Buy("GoldChest");
    EXPECT_EQ(GetOpenMainMenu()->CurrentTab(), TabId::IAPShop);
    // Needs no Open before it, because the failed chest purchase has already switched to the shop.
    // The question still comes first, and the popup about gems only after it is answered.
    BuyInShop("CoinPacks", 1);
    EXPECT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<GetMoreGemsPopUp>()); }));
}

TEST_F(TreasuryTest, BurstsPopupsAndRestartsLeaveNothingBehind) {
    const std::array items{ItemNames::BlueCoins, ItemNames::Gxp, ItemNames::RankToken, ItemNames::Diamonds};
    const auto play = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) Engine::Step(0.05);
    };
    // Counts objects, emitters and listeners after some play and a restart.
    const auto playAndRestart = [&] {
        // Each round lasts 90 steps of 0.05 s: 1.5 s with the popup open and 3 s after it is told
        // to close.
        for (int i = 0; i < 5; ++i) {
            for (const ItemNames item : items) GetWallet()->Add(item, 3, Vec2{100, 100});
            const auto popup =
                RewardPopup::Present(GetItemService()->Reward().Claim(items[1], 2, TransactionLocation::None))
                    .Build();
            play(30);
            popup->Close();
            play(60);
        }
        // Emitters are counted before the restart, while those made by the play are there. Objects
        // and listeners are counted after it.
        const auto emitters = std::ssize(Scenes::FindAll<ParticleSystem>(true));
        const Task<> restart =
            BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>());
        StepUntil([&] { return restart.IsDone() && GetOpenMainMenu(); });
        // Another 5 s let the reopened menu come to rest, so that the counts don't depend on the
        // moment the restart ended.
        play(100);
        std::ptrdiff_t listeners = 0;
        for (const ItemNames item : items)
            listeners += Listeners::Count(GetWallet()->GetOnAmountChanged(item));
        // Zero entries of the id table are not objects and are skipped.
        return std::array{std::ranges::count_if(objectTable::aliveIds, [](int id) { return id != 0; }),
                          emitters, listeners};
    };
    const auto first = playAndRestart();
    for (int i = 0; i < 4; ++i) playAndRestart();
    // The first run is the baseline and this is the sixth. A single object left behind by each run
    // would make a difference of five here.
    EXPECT_EQ(playAndRestart(), first);
    // Without this, a run that made no emitters at all would pass the comparison.
    EXPECT_GT(first[1], 0);
}

}  // namespace
}  // namespace ombrik

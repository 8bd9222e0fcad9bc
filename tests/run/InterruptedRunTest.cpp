/*
 * Checks that a run that was closed goes on just as it was, and that one which can't go on is
 * ended properly. Tests of the first kind bring a run into a certain state, note it, let the
 * fixture close and resume it, and compare. The others stop at the question in the lobby, or write
 * straight into the save, and look at what the lobby asks, pays back, forgets or refuses. Run,
 * lobby, wallet and save are shared singletons, so the order matters: state has to be set before
 * the scene ends, and objects of the run have to be found again afterwards.
 */
#include "lobby/bosses/BossBattleDisplayController.h"
#include "lobby/bosses/BossModeChapterSelectionScreen.h"
#include "progression/chests/ChestConfigs.h"
#include "run/flow/InterruptedRun.h"

#include "actions/perks/Perk.h"
#include "actions/perks/PerkRandomWheelView.h"
#include "actions/perks/PerkView.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopHealthController.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/IWorn.h"
#include "board/input/GearDeadzone.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PurchaseableGemGearController.h"
#include "board/pieces/SpecialPegs.h"
#include "board/production/GearSpawnerController.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/InfoPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "liveops/SaveHandler.h"
#include "lobby/MainMenu.h"
#include "lobby/PreGameRootCanvasController.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "lobby/notices/ResumeQuestion.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeService.h"
#include "modes/tower/TowerMode.h"
#include "persistence/DataReader.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/data/JsonWriter.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/EnvironmentThemeView.h"
#include "run/generation/FightDetail.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/PerkSelectionPopup.h"
#include "run/hud/WinGameCanvasController.h"
#include "run/rules/GameplayService.h"
#include "run/shop/GearStoreSlot.h"
#include "tests/LookInWorld.h"
#include "tests/run/Interrupted.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {
namespace {

// Puts as many kinds of state as possible on one board, notes it as text, as a picture and as
// single numbers, and compares all of them after the resume. What the text doesn't show, such as
// wear, power or gathered production, is compared by itself.
TEST_F(InterruptedRunTest, TheWorkshopIsAsItWasWithAllThatFightsHaveDoneToTheBoard) {
    GoToShopOf(2);
    BoardText::Place(Board(), R"(
        Caveman*2  Spinner     ThinIceCaveman  Barrier  -
        Frosty+Viking ProductionTwo#  BlockedOne  CagedViking  RowBoost
        Power+Caveman  Spinner  Stone  TapAsteroid  . )");
    Play(0.2);
    // Pegs are addressed by column and row, so {0, 1} is the Frosty peg that holds the Viking, at
    // the start of the second line.
    Board().AllPegs[{0, 1}].As<FrostyPegController>()->FreezeThis();
    auto wear = Board().GetWear();
    ASSERT_EQ(wear.size(), 7u);
    // Each thing keeps its number of values, but all of them become 1. The same list is later
    // compared with what the resumed board reports, entry by entry and in the same order.
    for (auto& thing : wear) thing.Wear.assign(thing.Wear.size(), 1);
    Board().SetWear(wear);
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    // Takes the gear from the Power peg off the board. It is the one gear expected in the deadzone
    // after the resume.
    Board().AllPegs[{0, 2}]->GearDisplay()->SetCurrentGearHolder(aside);
    Board().AllPegs[{0, 0}]->GearDisplay()->SetPower(77);
    Board().AllPegs[{0, 0}]->GearDisplay().As<GearSpawnerController>()->SetGathered01(0.5f);
    const auto& deck = GetGearService()->Deckbuilding();
    const auto own = (*deck.CurrentDeck())[0].Content();
    // This gear comes from the first place of the player's deck, not from the board text. {4, 2}
    // is the last place of the third line, which the text leaves free.
    own->GearSettings->InstantiateGear(own, nullptr)->SetCurrentGearHolder(Board().AllPegs[{4, 2}]);
    // A slot without gear must stay without one, so the offers compared later contain an empty
    // entry.
    PurchaseShopController::OpenShop()->Slots()[1]->Discard();
    Stats().SetCoins(123);
    Stats().TakeDamage(3);
    Play(0.5);
    // Describes the board and its gears as they look in the world. It plays long enough for hints
    // to show up and then hides them, because a hint seen on only one of the two occasions would
    // spoil the comparison.
    const auto look = [] {
        Play(2.2);  // places beckon when they explain themselves
        for (const auto& hint : Scenes::FindAll<PassingHint>()) hint->Owner()->SetActive(false);
        std::vector seen{Board().Owner()};
        for (const auto& gear : Board().GetAllGearsOnBoard()) seen.push_back(gear->Owner());
        return LookInWorld(seen);
    };
    const std::string board = BoardText::Write(Board()), looks = look();
    const auto offers = Offers();
    // Read after the damage, so the test needs no knowledge of how many hearts a run begins with.
    const int hearts = Stats().CurrentHealth();

    GoOn();
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 2);
    EXPECT_EQ(BoardText::Write(Board()), board);
    EXPECT_EQ(look(), looks);
    const auto restored = Board().GetWear();
    ASSERT_EQ(restored.size(), wear.size());
    for (std::size_t i = 0; i < wear.size(); ++i) EXPECT_EQ(restored[i].Wear, wear[i].Wear) << i;
    const auto gear = Board().AllPegs[{0, 0}]->GearDisplay();
    EXPECT_EQ(gear->Power(), 77);
    EXPECT_NEAR(gear.As<GearSpawnerController>()->Gathered01(), 0.5f, 0.001f);
    // Finding the gear's data at place 0 of the deck shows that it is tied to the player's own
    // item again, and isn't just a gear of the same name.
    EXPECT_EQ(deck.FindEquipedIndex(Board().AllPegs[{4, 2}]->GearDisplay()->Data), 0)
        << "it has its level and abilities";
    EXPECT_THAT(Scenes::FindFirst<GearDeadzone>()->Gears(), testing::SizeIs(1));
    EXPECT_EQ(Offers(), offers);
    EXPECT_EQ(Stats().Coins(), 123);
    EXPECT_EQ(Stats().CurrentHealth(), hearts);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// What a run comes to remember is easily forgotten on the way there or back.
TEST_F(InterruptedRunTest, WritesDownAgainAllThatItWasGiven) {
    GoToShopOf(2);
    Play(0.5);
    // A reference to the live save, not a copy. What is set here is what the resume reads, and
    // later the same variable shows what the run has written.
    ResumeRunSave& kept = GetSaveGameService()->ResumeRunSave;
    kept.CurrentHealth = 6;
    kept.Defeats = 3;
    kept.HeartsLost = 2;
    kept.HasPaid = true;
    kept.ChestGems = 4;
    kept.Tickets = 5;
    kept.StructureHealth.back() = 2;
    kept.Counters = {6, 7, 8, "puzzle"};
    kept.Shop.FreeRerolls = 2;
    kept.Shop.PremiumFreeRerolls = 3;
    kept.Shop.RerollPrice = 9;
    kept.Shop.OffersAll = true;
    kept.Shop.LastOfferOfAll = 1;
    kept.Shop.LastOfferOfTheBest = 2;
    kept.Shop.Pity = 12;
    kept.Shop.Shuffles = 4;
    for (auto& offer : *kept.ShopOfferings) {
        // Owned offers keep their power, and only the others are given one of 33.
        if (!offer.IsOwned) offer.Power = 33;
        offer.IsLucky = true;
    }
    const auto text = [&] { return JsonWriter().Write(kept).ToText({.Indent = 1}); };
    // The coins are raised once here and once more after the resume, which makes sure that the
    // save really has been written again. With 10 coins at first, 11 are noted in the text, 12 are
    // set and expected, and the decrement below brings the 12 back to 11 before the texts are
    // compared.
    const int coins = ++kept.Coins;
    const std::string before = text();
    GoOn();
    Stats().SetCoins(coins + 1);
    Play(0.5);
    EXPECT_EQ(kept.Coins--, coins + 1);
    EXPECT_EQ(text(), before);
    GetSaveGameService()->SaveLocalData();
}

TEST_F(InterruptedRunTest, GearsThatWaitAreAsFarAsTheyWereAndKeepsAsFirm) {
    GoToShopOf(1);
    BoardText::Place(Board(), "Spinner  TapAsteroid  Breakable  Caveman#  Viking");
    Play(0.2);
    const auto aside = Scenes::FindFirst<GearDeadzone>();
    // Looks the gear up at each call, because the objects from before the resume belong to a scene
    // that has ended.
    const auto gearAt = [](int x) { return Board().AllPegs[{x, 0}]->GearDisplay(); };
    // Wear may be negative as well as positive, and both have to survive. The one at column 2 must
    // be set before that gear is put aside, as it can't be found through its peg afterwards.
    gearAt(1).As<IWorn>()->SetWear(-400);
    gearAt(2).As<IWorn>()->SetWear(7);
    gearAt(2)->SetCurrentGearHolder(aside);
    // In contrast to the lasting lock of the Caveman written with #, this one must not come back:
    // after the resume the Viking in column 4 can be moved, while the Caveman in column 3 is still
    // locked.
    gearAt(4)->LockModule().AddLock(aside, LockType::CompleteFreeze, false, false);  // as a short effect does
    const auto nextFight = [] { return GameProgressManager::Instance()->AllFights()[1]; };
    // Changes the fight at index 1, the one this shop leads to. The fights are fetched again after
    // the resume, so the multiplier has to come from the save.
    nextFight()->SetStructureHealthMultiplier(2.5f);

    GoOn();
    EXPECT_EQ(gearAt(1).As<IWorn>()->Wear(), -400);
    ASSERT_THAT(Scenes::FindFirst<GearDeadzone>()->Gears(), testing::SizeIs(1));
    EXPECT_EQ(Scenes::FindFirst<GearDeadzone>()->Gears().front().As<IWorn>()->Wear(), 7);
    EXPECT_EQ(gearAt(3)->LockModule().LastingLock(), LockType::PermanentLocked);
    EXPECT_TRUE(gearAt(4)->LockModule().Moveable());
    EXPECT_EQ(nextFight()->StructureHealthMultiplier(), 2.5f);
}

// Whoever closed the game during the video had the gear for nothing.
TEST_F(InterruptedRunTest, AGearOnTheShelfIsKeptOnceItsVideoHasPaidForIt) {
    const auto& slot = PurchaseShopController::OpenShop()->Slots()[0];
    slot->SetPaymentMode(PaymentMode::RewardedVideo, 0);
    const auto gear = slot->GearDisplay();
    // Fetched while the gear is still on the shelf, so that the end of the video can be reported
    // through it later.
    const auto button = gear->PurchaseModule().RewardedADButtonForPurchase;
    Play(1);  // until a video is loaded
    gear->PurchaseModule().TryBuy(false);
    // The gear already lies in the deadzone while its video is still unpaid. Until the button
    // reports success nothing may be noted as put aside; half a second after it does, exactly one
    // gear is.
    gear->SetCurrentGearHolder(Scenes::FindFirst<GearDeadzone>());
    Play(0.5);
    EXPECT_THAT(Kept().PutAside, testing::IsEmpty());
    button->OnRewardedADCompleted->Raise(true);
    Play(0.5);
    EXPECT_THAT(Kept().PutAside, testing::SizeIs(1));
}

// A multiplier of 1 means no help. The Brain stands at {2, 0} next to the Caveman at {1, 0} and
// above the Viking at {2, 1}, and both are to keep its boost when it leaves the board and when the
// run is resumed.
TEST_F(InterruptedRunTest, ABrainThatIsPutAsideStillHelpsWhomItHelped) {
    GoToShopOf(1);
    BoardText::Place(Board(), R"(
        Spinner  Caveman  Brain   .  Viking  Spinner
        .        .        Viking  .  .       . )");
    Play(0.2);
    const auto boostOf = [](const Ref<GearController>& gear) {
        return gear.As<GearSpawnerController>()->ExternalProductionMultiplier();
    };
    const auto boostAt = [&](int x) { return boostOf(Board().AllPegs[{x, 0}]->GearDisplay()); };
    const auto aside = [] { return Scenes::FindFirst<GearDeadzone>(); };
    // The order decides the places in the deadzone: the Brain goes first and becomes gear 0, the
    // Viking follows as gear 1. The checks below rely on these numbers.
    for (const int y : {0, 1}) Board().AllPegs[{2, y}]->GearDisplay()->SetCurrentGearHolder(aside());
    ASSERT_GT(boostAt(1), 1);
    ASSERT_GT(boostOf(aside()->Gears()[1]), 1);
    GoOn();
    EXPECT_GT(boostAt(1), 1);
    EXPECT_GT(boostOf(aside()->Gears()[1]), 1);
    // The Viking in column 4 never stood beside the Brain, so the resume must not give it a boost
    // either.
    EXPECT_EQ(boostAt(4), 1);
    // Once the Brain is back on the board, its new place counts. At {3, 0} it touches column 4 but
    // no longer column 1, so the boost passes from one to the other.
    aside()->Gears().front()->SetCurrentGearHolder(Board().AllPegs[{3, 0}]);
    Play(0.2);
    EXPECT_EQ(boostAt(1), 1);
    EXPECT_GT(boostAt(4), 1);
}

class InterruptedSiegeTest : public InterruptedRunTest {
protected:
    InterruptedSiegeTest() : InterruptedRunTest("SiegeTowers") {}
};

// Gives the tower a state through Recall and reads it back through Remember after the resume. The
// numbers of heals by video and by diamonds differ, so a mix-up of the two would be noticed.
TEST_F(InterruptedSiegeTest, TheTowerIsAsDamagedAsItWas) {
    GoToShopOf(1);
    GetSiegeTowerService()->Recall({.Health = 0.25, .VideoHeals = 1, .DiamondHeals = 2});

    GoOn();
    const SiegeTowerMemory now = GetSiegeTowerService()->Remember();
    EXPECT_NEAR(now.Health, 0.25, 0.001);
    EXPECT_EQ(std::pair(now.VideoHeals, now.DiamondHeals), std::pair(1, 2)) << "they cost as much as before";
}

class InterruptedFourSlotsTest : public InterruptedRunTest {
protected:
    InterruptedFourSlotsTest() : InterruptedRunTest("ShopFourSlot") {}
    // Searches for the slot by name at each call, since every resume builds a new shop.
    static GearStoreSlot& PaidSlot() {
        const auto shop = PurchaseShopController::OpenShop()->Owner();
        return *shop->FindBelow("PaidSlot")->GetComponent<GearStoreSlot>();
    }
};

TEST_F(InterruptedFourSlotsTest, ThePaidSlotIsAsItWas) {
    GetWallet()->Add(ItemNames::Diamonds, 100);
    // An empty slot is described too, as no item that is free. Two descriptions can therefore be
    // compared without asking first whether there is a gear.
    const auto describe = [] {
        const auto gear = PaidSlot().GearDisplay();
        return gear ? std::tuple(gear->gearName, PaidSlot().Payment(), gear->PurchaseModule().CurrentCost())
                    : std::tuple(NoItem, PaymentMode::Free, 0);
    };
    // Each round resumes with an untouched offer, compares it, has it bought and rerolls the shop
    // for the next one. The first offer is paid by video and the two after it are not, so both
    // ways of paying are covered.
    for (int visits = 0; visits < 3; ++visits) {
        const auto offer = describe();
        GoOn();
        EXPECT_EQ(describe(), offer) << visits;
        EXPECT_EQ(PaidSlot().Payment() == PaymentMode::RewardedVideo, visits == 0);
        const auto gear = PaidSlot().GearDisplay();
        ASSERT_TRUE(gear);
        if (visits == 0) {
            // Reports the video as watched without playing one, and then empties the slot. The
            // additional resume checks that a sold offer doesn't return.
            gear->PurchaseModule().OnRewardedVideoPurchased.Raise(*gear);
            PaidSlot().Discard();
            GoOn();
            EXPECT_FALSE(PaidSlot().GearDisplay()) << "it is sold";
        } else {
            EXPECT_TRUE(gear->PurchaseModule().TryBuy(false));
        }
        PurchaseShopController::OpenShop()->ForceReroll(true);
    }
    // An offer that is paid but not yet taken has to stay free, or the player would have to pay a
    // second time.
    PaidSlot().SetFree();  // paid, but it found no place
    GoOn();
    EXPECT_EQ(PaidSlot().Payment(), PaymentMode::Free);
    EXPECT_EQ(PaidSlot().GearDisplay()->PurchaseModule().CurrentCost(), 0);
}

// A fight isn't continued in the middle: the run returns to the shop before it. Coins go back to
// what they were there, so the 90 set during the fight become 50 again, while lost hearts stay
// lost. Offers and seed remain the same, so closing the game doesn't bring other goods or enemies.
TEST_F(InterruptedRunTest, AFightBeginsAnewInItsWorkshopHoweverOftenItIsInterrupted) {
    GoToShopOf(1);
    Stats().SetCoins(50);
    Play(0.5);
    const auto offers = Offers();
    Fight();
    const int seed = Kept().Seed;
    Play(3);
    Stats().SetCoins(90);
    Stats().TakeDamage(2);
    // Taken from the save after the damage. This is the number of hearts that each resume has to
    // bring back.
    const int hearts = Kept().CurrentHealth;
    for (int interruptions = 0; interruptions < 2; ++interruptions) {
        GoOn();
        // In the second round the run is closed again in the shop it has just returned to, before
        // the fight has begun anew.
        if (interruptions > 0) GoOn();  // in the workshop, too
        EXPECT_EQ(Offers(), offers);
        EXPECT_EQ(Stats().Coins(), 50);
        EXPECT_EQ(Stats().CurrentHealth(), hearts);
        Play(0.5);
        Fight();
        EXPECT_EQ(Kept().Seed, seed);  // the same enemies come in the same order
        Play(3);
    }
    // Winning leads to the shop of the next fight, index 2, and that fight must get a seed of its
    // own.
    Run().CheatWinWave(1);
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 2);
    Fight();
    EXPECT_NE(Kept().Seed, seed) << "but only in that fight";
}

// What was paid for during a fight outlasts the return to the shop. Of three cages two are opened
// in the fight, so one has to be left afterwards, and the payment and the opened chest must not be
// undone either.
TEST_F(InterruptedRunTest, CagesOpenedInAFightStayOpenThoughItBeginsAnew) {
    GoToShopOf(1);
    BoardText::Place(Board(), R"(
        CagedViking  Spinner  Caveman  ProductionTwo
        CagedViking  .        .        .
        .            .        .        . )");
    Board().TrySpawnCustomGear("SpecialIncomeControlller");  // as gems offer it, beside those that are drawn
    Play(0.5);
    const auto cages = Scenes::FindAll<PurchaseableGemGearController>();
    // The two Vikings from the text and the income gear just spawned.
    ASSERT_EQ(cages.size(), 3u);
    GetWallet()->Add(ItemNames::Diamonds, 100);
    RunRecorder::Current()->AddChest();  // of the fight before
    Play(0.5);
    Fight();
    for (const auto& cage : cages) {
        // The first cage stays closed, so that the resume has both open and closed ones to tell
        // apart.
        if (cage != cages.front()) cage->TryBuy();
    }
    EXPECT_EQ(Kept().Chests, 1);
    RunRecorder::Current()->OpenChest();
    // Checked right after the opening, without playing on. If the save still counted the chest, a
    // game closed at this moment would pay it out again.
    EXPECT_EQ(Kept().Chests, 0) << "nobody owes what is paid";
    EXPECT_TRUE(Kept().HasPaid);
    Play(1);

    GoOn();
    EXPECT_EQ(Scenes::FindAll<PurchaseableGemGearController>().size(), 1u);
    std::size_t frozen = 0;
    const auto gears = Board().GetAllGearsOnBoard();
    for (const auto& gear : gears) frozen += gear->LockModule().IsFrozen();
    EXPECT_EQ(frozen, 1u);
    // Four gears in the first line, the second Viking below and the spawned income gear make six.
    // Opening a cage removes the cage and not its gear.
    EXPECT_EQ(gears.size(), 6u);
    const auto income =
        std::ranges::find(gears, ItemNames::GearSpecialIncomeControlller, &GearController::gearName);
    // Must hold before the iterator is used in the next check.
    ASSERT_NE(income, gears.end());
    EXPECT_TRUE(income->As<IWorn>()->Wear()) << "it would never pay";

    const auto diamonds =
        GameplayScreen::Current()->Owner()->FindBelow("Diamonds")->GetComponent<CanvasGroup>();
    // The diamonds are on show as long as something here costs some. One closed cage is enough for
    // that, and buying it lets the display fade while the test plays on.
    EXPECT_EQ(diamonds->Alpha(), 1);
    Scenes::FindFirst<PurchaseableGemGearController>()->TryBuy();
    Play(7);
    EXPECT_EQ(diamonds->Alpha(), 0) << "nothing costs any here now";
}

// The same without a fight: a cage opened in the shop is noted right there, so none is left after
// the resume.
TEST_F(InterruptedRunTest, ACageOpenedInTheShopIsOpenAtOnce) {
    GoToShopOf(1);
    BoardText::Place(Board(), "CagedViking Spinner Caveman ProductionTwo");
    Play(0.5);
    GetWallet()->Add(ItemNames::Diamonds, 100);
    Scenes::FindFirst<PurchaseableGemGearController>()->TryBuy();
    Play(1);
    GoOn();
    EXPECT_FALSE(Scenes::FindFirst<PurchaseableGemGearController>());
}

// Buys other perks in the tower and checks that each resume offers exactly these. Otherwise a
// player would lose what the diamonds paid for, or could get new perks by closing the game.
TEST_F(InterruptedRunTest, PerksDealtForGemsAreOfferedAgain) {
    LeaveRun();
    StepUntil([] { return GetTowerModeService()->IsActive(); });
    // The floor has to be set before the mode is made and the run begins. With this value the
    // question is later expected to speak of floors 6 to 10.
    GetTowerModeService()->Save().CurrentFloor = 4;
    BaseGameContext::Get<GameplayService>()->SetModeAsync(std::make_shared<TowerMode>());
    ModeManager::ChangeTo<Gameplay>();
    ASSERT_TRUE(StepUntil(IsInShop));
    // Waits until cards are there and returns their perks in the order in which they are found.
    // The first call below needs only the waiting.
    const auto perks = [] {
        StepUntil([] { return !Scenes::FindAll<PerkSelectionView>().empty(); });
        std::vector<ItemNames> names;
        for (const auto& card : Scenes::FindAll<PerkSelectionView>()) names.push_back(card->Perk()->Id());
        return names;
    };
    Fight();
    perks();
    Play(3);  // until the reels stand still
    std::vector<float> pictures;
    const auto reel = Scenes::FindFirst<PerkRandomWheelView>()->Owner()->FindBelow("IconsContainer");
    for (const auto& picture : reel->Children())
        pictures.push_back(RectTransform::Of(*picture)->WorldRect().X);
    // Sorted by position, neighbours can be compared in pairs. Each left edge has to lie more than
    // one width after the one before: with a width of 100, edges at 0 and 120 are fine, while 0
    // and 90 would overlap.
    std::ranges::sort(pictures);
    const float width = RectTransform::Of(*reel->Children().front())->WorldRect().Width;
    for (std::size_t i = 1; i < pictures.size(); ++i) EXPECT_GT(pictures[i] - pictures[i - 1], width);
    GetWallet()->Add(ItemNames::Diamonds, 30);
    const double gems = GetWallet()->GetAmount(ItemNames::Diamonds);
    const std::size_t reels = Scenes::FindAll<PerkRandomWheelView>().size();
    // Both taps together take 15 diamonds, although the 30 added above would pay for that twice.
    // The second tap, a tenth of a second after the first, must not cost anything.
    for (int taps = 0; taps < 2; ++taps) {  // nobody has seen yet what the first one has brought
        EventSystem::Click(Popup::TryGetActive<PerkSelectionPopup>()->Owner()->FindBelow("RerollButton"));
        // Counted right after the click, without playing on: the old reels have to be gone in the
        // same moment in which the new ones appear.
        EXPECT_EQ(Scenes::FindAll<PerkRandomWheelView>().size(), reels) << "the old ones take room";
        Play(0.1);
    }
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), gems - 15);
    const auto paid = perks();
    for (int interruptions = 0; interruptions < 2; ++interruptions) {
        const auto question = ComeBack();
        ASSERT_TRUE(question);
        EXPECT_EQ(question->Owner()->FindBelow("WaveLabel")->GetComponent<Text>()->GetText(), "Floor 6/10");
        EXPECT_EQ(question->Owner()->FindBelow("MissionLabel")->GetComponent<Text>()->GetText(),
                  "Floors 6 to 10");
        // Floors pay in their pass, so there is no row for rewards.
        EXPECT_FALSE(question->Owner()->FindBelow("RewardContainer")->IsActive());
        EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
        ASSERT_TRUE(StepUntil(IsInShop));
        Play(0.5);
        Fight();
        // The second round resumes a run that was itself resumed, so the perks must also be
        // written down again.
        EXPECT_EQ(perks(), paid) << interruptions;
    }
    const auto price = Popup::TryGetActive<PerkSelectionPopup>()->Owner()->FindBelow("RerollButton");
    EXPECT_TRUE(price->IsActive());
    // With the event over, the reroll button has to vanish from a popup that is already open.
    GetTowerModeService()->Deactivate();
    Play(0.1);
    EXPECT_FALSE(price->IsActive()) << "the climb counts no more";
}

// As long as it isn't known whether the event still runs, the saved run may be neither resumed nor
// thrown away. Start is pressed three times, each time with less known about the event, and each
// time the player is asked first. Only the confirmation in the last round lets another run begin.
TEST_F(InterruptedRunTest, ARunInTheTowerIsNotLostWhileTheServerIsSilent) {
    LeaveRun();
    const auto server = NakamaManager::Instance()->FeatureInstancesManager();
    ASSERT_TRUE(StepUntil([&] { return !server->GetLiveFeaturesDefinitions().empty(); }));
    ResumeRunSave& run = GetSaveGameService()->ResumeRunSave;
    run.HasPendingMatch = true;
    // Ties the saved run to the event that the server lists, which makes it a run in the tower.
    run.BossMissionLevelID = server->GetLiveFeaturesDefinitions().front().ID;
    auto& tower = GetTowerModeService()->TowerModeInstanceHandle();
    bool isUnreadable = false;  // the server lists the event, but says nothing else that makes sense
    // In the first round the state of the event is unknown, and from the second on it is inactive
    // although the event is still listed.
    const auto beSilent = [&](FeatureStatus) { isUnreadable ? tower.SetInactive() : tower.SetUnknown(); };
    beSilent({});
    // Whenever the state changes, for instance through an answer of the server, it is set back.
    // The direct call before is needed because the connection only hears of later changes.
    const ScopedConnection silence = tower.Changed.Add(beSilent);
    const auto isAsked = [] { return bool(Popup::TryGetActive<ConfirmationPopup>()); };
    for (const char* answer : {"CancelButton", "CancelButton", "ConfirmButton"}) {
        Scenes::FindFirst<PreGameRootCanvasController>()->OnStartPressed();
        EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ProcessingPopup>()); }));
        ASSERT_TRUE(StepUntil(isAsked));
        EXPECT_TRUE(Kept().HasPendingMatch);
        EXPECT_FALSE(Scenes::FindFirst<Gameplay>()->IsActive());
        EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow(answer));
        StepUntil([] { return !Popup::TryGetActive<ConfirmationPopup>(); });
        // The exchange returns the old value and sets the flag. After the first round it gives
        // false, so only the flag changes; after the second it gives true and the events are
        // ended, so the third round finds an empty list.
        if (std::exchange(isUnreadable, true)) {  // at last it lists none at all
            // Walks over a copy, because ending an event removes it from the list that the server
            // object returns.
            for (const auto& event : std::vector(server->GetLiveFeaturesDefinitions()))
                SaveHandler::TerminateLiveFeature(event);
            ASSERT_TRUE(server->GetLiveFeaturesDefinitions().empty());
        }
        beSilent({});
    }
    EXPECT_TRUE(StepUntil([] { return Scenes::FindFirst<Gameplay>()->IsActive(); }));
}

// The save claims a pending run but names no level, so there is nothing to resume. Pressing the
// ticket button then has to end in a message, with all tickets still in the wallet and the player
// still in the lobby.
TEST_F(InterruptedRunTest, NoOtherRunBeginsWhereItWouldCostTickets) {
    LeaveRun();
    GetSaveGameService()->ResumeRunSave.HasPendingMatch = true;  // but of no level
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Boss, true);
    const double tickets = GetWallet()->GetAmount(ItemNames::BossModeTicket);
    Scenes::FindFirst<BossModeChapterSelectionScreen>()->OnBossChapterSelected(
        GetBossModeService()->GetBossMissions().front());
    EventSystem::Click(
        Scenes::FindFirst<BossBattleDisplayController>()->Owner()->FindBelow("PlayButtonTicket"));
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<InfoPopup>()); }));
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossModeTicket), tickets);
    Popup::TryGetActive<InfoPopup>()->Close();
    EXPECT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<PreGameRootCanvasController>()); }));
    EXPECT_FALSE(Scenes::FindFirst<Gameplay>()->IsActive());
}

// Pages of the lobby hide the battlefield, and the server may answer while any of them is open.
TEST_F(InterruptedRunTest, ARunGoesOnFromAnyPageWithItsMode) {
    EnterTower();
    GoToShopOf(1);
    for (const TabId page : {TabId::Deck, TabId::TowerMode}) {
        const auto question = ComeBack();
        ASSERT_TRUE(question);
        GetMainMenuScreen()->SimulateClickOnTab(page, true);
        Play(0.5);
        // Makes sure that the page really hides the battlefield. Without this the checks after the
        // resume would prove nothing.
        ASSERT_FALSE(Scenes::FindFirst<EnvironmentThemeView>());
        EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
        ASSERT_TRUE(StepUntil(IsInShop));
        EXPECT_TRUE(Scenes::FindFirst<EnvironmentThemeView>());
        EXPECT_TRUE(Scenes::FindFirst<EnemyStructureController>());
        EXPECT_EQ(CurrentMode()->Kind(), GameplayMode::Tower);
    }
}

// At home the tower's own board lies behind the question. Its page closes then, and sets the campaign as the mode.
class ResumeFromPageTest : public InterruptedRunTest, public testing::WithParamInterface<TabId> {};
// Each test of this class runs twice, once with either page in front of the question.
INSTANTIATE_TEST_SUITE_P(, ResumeFromPageTest, testing::Values(TabId::Root, TabId::TowerMode));

// The question opens while the event still runs, and the answer comes after its end. Resuming must
// then give a message instead of a run, close the question and leave the campaign as the mode.
TEST_P(ResumeFromPageTest, ARunInTheTowerIsOverIfItsEventEndsDuringTheQuestion) {
    EnterTower();
    GetTowerModeService()->Save().IsFirstOpening = true;  // he has read its introduction
    GetTowerModeService()->Save().Save();
    const auto question = ComeBack();
    ASSERT_TRUE(question);
    GetMainMenuScreen()->SimulateClickOnTab(GetParam(), true);
    Play(0.5);
    EndEvent();
    // The event has ended on the server, but the client learns of it only by asking for the active
    // events.
    NakamaManager::Instance()->FeatureInstancesManager()->FetchActiveLiveFeaturesAsync();
    ASSERT_TRUE(StepUntil([] { return !GetTowerModeService()->IsActive(); }));
    EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<InfoPopup>()); }));
    EXPECT_FALSE(Scenes::FindFirst<Gameplay>()->IsActive());
    EXPECT_EQ(CurrentMode()->Kind(), GameplayMode::Default);
    EXPECT_FALSE(ResumeQuestion::IsOpen());
}

// After a kill the lobby opens at home, with the tower's own board behind the question.
TEST_F(InterruptedRunTest, AfterAClimbThatCantGoOnTheCampaignIsPlayedAgain) {
    EnterTower();
    Play(0.5);
    const Ref run = &Run();
    Gameplay::ExitToMainMenu();
    ASSERT_TRUE(StepUntil([&] { return !run; }));
    // ComeBack can't be used here, since the page has to be chosen after the run is gone and
    // before the lobby asks. That is why its steps are written out.
    TabsController::SetDefaultTabOverride(TabId::Root);
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ResumeRunPopup>()); }));
    ASSERT_EQ(GetMainMenuScreen()->CurrentTab(), TabId::Root);
    // While the question is open the mode is still the tower's. Only the failed resume below turns
    // it back to the campaign.
    EXPECT_EQ(CurrentMode()->Kind(), GameplayMode::Tower);
    EndEvent();
    NakamaManager::Instance()->FeatureInstancesManager()->FetchActiveLiveFeaturesAsync();
    ASSERT_TRUE(StepUntil([] { return !GetTowerModeService()->IsActive(); }));
    EventSystem::Click(Popup::TryGetActive<ResumeRunPopup>()->Owner()->FindBelow("ResumeButton"));
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<InfoPopup>()); }));
    EXPECT_EQ(CurrentMode()->Kind(), GameplayMode::Default);
}

// A lost run isn't pending, and a revival makes it so again. The defeat is still remembered after
// the resume, as is the chest progress that the run has already earned.
TEST_F(InterruptedRunTest, ADefeatIsNoQuestionUntilTheRunIsRevived) {
    const auto chests = GetDailyChestService();
    const auto config = GetRemoteConfiguration<DailyChestConfig>();
    // Wave 1 is the only checkpoint and is worth 30 percent. Both lists belong together by
    // position, and they are set before the run gets there.
    config->ChestCheckpointWaves = {1};
    config->ChestCheckpointRewards = {30};
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    chests->Refresh();
    GoToShopOf(1);
    Run().CheatLoseFight();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<FailGameCanvasController>()); }));
    EXPECT_FALSE(Kept().HasPendingMatch);
    Run().Revive(true);
    EXPECT_TRUE(Kept().HasPendingMatch);  // in the same frame, and so together with the price
    EXPECT_EQ(Kept().Coins, Stats().Coins());
    ASSERT_TRUE(StepUntil(IsInShop));
    GoOn();
    EXPECT_EQ(GameProgressManager::Instance()->FightIndex(), 1);
    EXPECT_EQ(GameProgressManager::Instance()->FailCount(), 1);
    EXPECT_EQ(chests->ChestProgressPercent(), 30);
    // Reports wave 1 once more for the same run. The progress has to stay at 30 and must not grow
    // to 60.
    chests->EarnChestProgress(1, false);
    EXPECT_EQ(chests->ChestProgressPercent(), 30) << "one run fills the chest once";
}

// Coming back turns a fallen chest into a pending reward and takes it out of the saved run. Ending
// the run for good then takes the reward away, counts a loss and leaves nothing to ask about.
TEST_F(InterruptedRunTest, ChestsThatFellAreThereAndAnEndedRunIsForgotten) {
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    GetDailyChestService()->SetOverrideGemDrops(7);
    GoToShopOf(1);
    RunRecorder::Current()->AddChest();
    const auto question = ComeBack();
    ASSERT_TRUE(question);
    EXPECT_TRUE(GetItemService()->Reward().HasPendingRewards());
    // Reads the stored save again instead of trusting the one in memory, so it shows that the
    // removal of the chest has really been stored.
    GetSaveGameService()->Load();  // as after a kill
    EXPECT_EQ(Kept().Chests, 0) << "they would be paid again";
    const int losses = GetData<GameParams>()->Loses;
    // Presses the button that ends the run and returns the confirmation that follows. It is used
    // twice, first to cancel and then to confirm.
    const auto wantToEnd = [&] {
        EventSystem::Click(question->Owner()->FindBelow("EndRunButton"));
        StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); });
        return Popup::TryGetActive<ConfirmationPopup>()->Owner();
    };
    EventSystem::Click(wantToEnd()->FindBelow("CancelButton"));
    Play(0.5);
    ASSERT_TRUE(question && Kept().HasPendingMatch) << "he has changed his mind";
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Boss, true);
    const auto confirmation = wantToEnd();
    EXPECT_THAT(confirmation->FindBelow("Message")->GetComponent<Text>()->GetText(),
                testing::HasSubstr("You also lose: 7"));
    EventSystem::Click(confirmation->FindBelow("ConfirmButton"));
    ASSERT_TRUE(StepUntil([] {
        // The instance may be missing for a while as the scene changes, so it is checked before
        // its state is read.
        return GameStateManager::Instance() &&
               GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
    }));
    EXPECT_EQ(GetMainMenuScreen()->CurrentTab(), TabId::Boss) << "he may have wanted to play there";
    EXPECT_EQ(GetData<GameParams>()->Loses, losses + 1);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossGem), 0) << "he was told so";
    EXPECT_FALSE(GetItemService()->Reward().HasPendingRewards());
    EXPECT_FALSE(Kept().HasPendingMatch);
    EXPECT_FALSE(Popup::TryGetActive<ResumeRunPopup>());
}

// The promised number lives only in the scene and is gone when it ends. It therefore has to be
// fixed in the pending reward on the way out and be given back to the service on resuming.
TEST_F(InterruptedRunTest, ChestsHoldAsManyGemsAsALessonHasPromised) {
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    const auto chests = GetDailyChestService();
    chests->SetOverrideGemDrops(7);
    RunRecorder::Current()->AddChest();
    const auto question = ComeBack();
    ASSERT_TRUE(question);
    ASSERT_NE(chests->OverrideGemDrops(), 7);  // the scene has ended, as by a kill
    const auto& owed = GetItemService()->Reward().GetPendingRewards();
    // The reward is searched for by its item, as other rewards could be pending too.
    const auto gems = std::ranges::find(owed, chests->Settings().UpgradeCurrency->Id, &PendingReward::Id);
    ASSERT_NE(gems, owed.end());
    EXPECT_EQ(gems->Amount, 7);
    EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
    ASSERT_TRUE(StepUntil(IsInShop));
    Play(0.5);
    EXPECT_TRUE(Kept().HasPaid);
    EXPECT_EQ(chests->GetUpgradeChestCurrencyReward().Amount, 7);
}

// Closing the question puts it off without ending the run. The gems stay pending and must not
// reach the wallet, since ending the run later would still take them away.
TEST_F(InterruptedRunTest, GemsOfAChestWaitForTheEndOfTheirRunHoweverOftenItIsPutOff) {
    GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    GetDailyChestService()->SetOverrideGemDrops(7);
    RunRecorder::Current()->AddChest();
    const auto question = ComeBack();
    ASSERT_TRUE(question);
    question->Close();
    ASSERT_TRUE(
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Pregame; }));
    Play(3);
    EXPECT_TRUE(GetItemService()->Reward().HasPendingRewards());
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossGem), 0);
}

// Nothing but its victory was still missing.
TEST_F(InterruptedRunTest, ARunThatIsWonIsNoQuestion) {
    Play(0.5);
    const int level = GetData<GameParams>()->AnalyticsTracking;
    const Ref run = &Run();
    Gameplay::ExitToMainMenu();
    // Written after the exit has been asked for and before the lobby looks at the save. An index
    // equal to the number of waves means that no fight is left.
    GetSaveGameService()->ResumeRunSave.FightIndex = Kept().TotalWaves;
    bool isAsked = false;
    EXPECT_TRUE(StepUntil([&] {
        // Collected at each step, because a question that opens and closes again would go
        // unnoticed if one only looked at the end.
        isAsked |= bool(Popup::TryGetActive<ResumeRunPopup>());
        return !run && Popup::TryGetActive<WinGameCanvasController>();
    }));
    EXPECT_FALSE(isAsked);
    EXPECT_EQ(GetData<GameParams>()->AnalyticsTracking, level + 1);
}

// The save is changed while the question is already open, so checks made before it can't catch
// this. A gear stands where structures belong, and an item that is no gear stands on the board;
// the run still has to reach its shop.
TEST_F(InterruptedRunTest, GoesOnThoughAnUpdateHasChangedWhatStoodInIt) {
    const auto question = ComeBack();
    ASSERT_TRUE(question);
    ResumeRunSave& run = GetSaveGameService()->ResumeRunSave;
    run.Structures.assign(run.TotalWaves, "items/Gears/Viking");
    run.GridGears->front().GearName = "Diamonds";
    EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
    EXPECT_TRUE(StepUntil(IsInShop));
}

TEST_F(InterruptedRunTest, ItsLessonsGoOnToo) {
    // Lessons have to be allowed before the run is taken up, as they are expected to start with
    // it.
    CheatSettings::PlayWithoutLessons(false);
    GoOn();
    EXPECT_TRUE(StepUntil([] { return TutorialSystem::Instance()->IsTutorialRunning(); }));
}

// Leaves for the lobby a second time with the question still open.
TEST_F(InterruptedRunTest, ALobbyThatIsLoadedAnewAsksAgain) {
    const auto question = ComeBack();
    Gameplay::ExitToMainMenu();
    // The old popup must be gone before a new one counts, or the first question would pass for the
    // second.
    EXPECT_TRUE(StepUntil([&] { return !question && Popup::TryGetActive<ResumeRunPopup>(); }));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// The resume button checks the deck first. A gap in it leads to a message about the deck, and
// after that the question must still be open, so that the run isn't lost.
TEST_F(InterruptedRunTest, AGapInTheDeckLeadsThereAndTheQuestionStaysOpen) {
    auto question = ComeBack();
    ASSERT_TRUE(question);
    auto& decks = GetGearService()->Deckbuilding();
    decks.Unequip(0);
    // The rule about full decks applies from this level on. The check below makes sure that the
    // deck is really refused, or the rest would test nothing.
    GetData<GameParams>()->AnalyticsTracking = GearService::MinLevelForDeckRestriction;
    ASSERT_FALSE(decks.CanPlay());
    EventSystem::Click(question->Owner()->FindBelow("ResumeButton"));
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<IncompleteDeckPopup>()); }));
    Popup::TryGetActive<IncompleteDeckPopup>()->Close();
    EXPECT_TRUE(
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Pregame; }));
    EXPECT_TRUE(ResumeQuestion::IsOpen());
}

// A boss run that no longer fits its level gives its tickets back and tells the player so. After
// that the same save is used to check when PayChests leaves the question open.
TEST_F(InterruptedRunTest, TicketsOfARunThatCantGoOnComeBack) {
    Play(0.5);
    // A copy this time, since the run is left below and its save is put back by hand afterwards.
    ResumeRunSave run = Kept();
    run.GameplayMode = static_cast<int>(GameplayMode::Boss);
    run.BossMissionLevelID = GetBossModeService()->GetBossMissions().front()->LevelID;
    run.TotalWaves = 99;  // in an earlier version
    run.Tickets = 5;
    LeaveRun();
    // Counted after the run has been left, so that the difference comes from the refund alone.
    const double tickets = GetWallet()->GetAmount(ItemNames::BossModeTicket);
    GetSaveGameService()->ResumeRunSave = run;
    const Task<ResumeAnswer> mayPlay = ResumeQuestion::AskBeforeRun();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<InfoPopup>()); }));
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BossModeTicket), tickets + 5);
    EXPECT_FALSE(ResumeQuestion::IsOpen());
    // The tickets are already back while the message is showing, but the answer waits until it is
    // closed. Whoever asked can't go on behind the message.
    EXPECT_FALSE(mayPlay.IsDone());
    EXPECT_THAT(
        Popup::TryGetActive<InfoPopup>()->Owner()->FindBelow("Description")->GetComponent<Text>()->GetText(),
        testing::EndsWith("Tickets back: 5"));
    Popup::TryGetActive<InfoPopup>()->Close();
    ASSERT_TRUE(StepUntil([&] { return mayPlay.IsDone(); }));
    EXPECT_EQ(mayPlay.Result(), ResumeAnswer::Gone);
    EXPECT_EQ(CurrentMode()->Kind(), GameplayMode::Default);

    // The owner alone makes the difference between this case and the next. With another account
    // named, nothing is asked; with none named, the question opens, although the 99 waves still
    // stand in the save.
    run.Account = "somebody else";
    GetSaveGameService()->ResumeRunSave = run;
    ResumeQuestion::PayChests();
    EXPECT_FALSE(ResumeQuestion::IsOpen());

    run.Account.clear();
    GetSaveGameService()->ResumeRunSave = run;
    ResumeQuestion::PayChests();
    EXPECT_TRUE(ResumeQuestion::IsOpen());
    // With this key set, the very save that has just opened the question is no longer asked about.
    LocalValues::SetInt(DataReader::HasLostKey, 1);  // the other device's progress counts
    ResumeQuestion::PayChests();
    EXPECT_FALSE(ResumeQuestion::IsOpen());
}

// Changes one thing at a time in a save that fits, and expects a refusal for each.
TEST_F(InterruptedRunTest, ARunOfAnotherLevelAccountOrVersionIsNoQuestion) {
    Play(0.5);
    ResumeRunSave run = Kept();
    // The unchanged save has to fit first. Otherwise the refusals below could have any other
    // cause.
    EXPECT_TRUE(InterruptedRun::Fits(run, *CurrentMode()));
    const auto refuses = [&](auto change) {
        // Each change is made to a fresh copy, so none of them can hide behind an earlier one.
        ResumeRunSave other = run;
        change(other);
        return !InterruptedRun::Fits(other, *CurrentMode());
    };
    EXPECT_TRUE(refuses([](auto& other) { ++other.ProgressionLevel; }));
    EXPECT_TRUE(refuses([](auto& other) { other.BossMissionLevelID = "Wolf"; }));
    EXPECT_TRUE(refuses([](auto& other) { --other.TotalWaves; }));
    EXPECT_TRUE(refuses([](auto& other) { other.FightIndex = -1; }));
    EXPECT_TRUE(refuses([](auto& other) { other.GridGears->front().GearName = "GearOfTheFuture"; }));
    EXPECT_TRUE(refuses([](auto& other) { other.HasPendingMatch = false; }));
    run.Account = "somebody else";
    // The account can only be compared once the player's own id is known, so the test waits for
    // it.
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::Instance()->UserId().empty(); }));
    EXPECT_FALSE(InterruptedRun::Fits(run, *CurrentMode()));
    // With the server stopped, the same save with the other account is accepted. Playing offline
    // must not cost anyone a run.
    Assets::Load<NakamaServer>("persistence/NakamaServer")->StopServer();
    EXPECT_TRUE(InterruptedRun::Fits(run, *CurrentMode())) << "without a network nobody knows who plays";
}

}  // namespace
}  // namespace ombrik

/*
 * Plays the shop inside a started game and checks offers, prices, rerolls, saving, payment by
 * video or diamonds, and the questions asked before something is lost. The fixture waits for the
 * first shop and keeps it in a member; Visit ends that shop with a fight and opens the next. Slots
 * are filled while a shop opens, so a test that changes the configuration, the loadout or the
 * level usually does so before a visit or a reroll. Coins, configuration and progress are shared
 * objects of the game, which is why the tests write the values they depend on first.
 */
#include "run/generation/LevelVariants.h"
#include "run/shop/PurchaseShopController.h"

#include <set>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearPlacementModule.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/PassingHint.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/config/InGameShopConfig.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/WarningPopup.h"
#include "framework/screens/GameplayScreen.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/skills/CurrencyService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/LocalSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/rules/GameplayService.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/RerollButton.h"
#include "run/shop/RerollVariants.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/PlayerLoadoutService.h"
#include "tests/Board.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::SizeIs;

// A new player is in the first run at once.
class ShopTest : public GameTest {
protected:
    // The shop opens only after some steps of the game. Asking OpenShop() earlier could give
    // nothing, and the tests use the member without checking it.
    ShopTest() {
        StepUntil([] { return PurchaseShopController::IsStoreFullyOpen(); });
        shop = PurchaseShopController::OpenShop();
    }
    // Leaves the open shop and waits until the next one has filled its slots.
    void Visit(const Ref<PurchaseShopController>& next) {
        // The parameter may refer to the member itself, as in Visit(shop). The assignment then
        // changes nothing and the same shop opens again; with PremiumShop() the member points to
        // the other shop from here on.
        shop->StartFight();
        shop = next;
        shop->Open([] {});
        StepUntil([this] { return shop->IsFullyOpen(); });
    }
    // Looks among the siblings of the current shop, so it also works when the premium shop is the
    // current one already.
    Ref<PurchaseShopController> PremiumShop() const {
        return shop->Owner()->Parent()->Find("PremiumShop")->GetComponent<PurchaseShopController>();
    }
    // Writes a list with a single type, such as ["FOUR_SLOT"]. OnRead has to follow because plain
    // assignments to the fields run none of the code that handles a newly read configuration. A
    // shop that is open already isn't visited again here, so callers do that themselves.
    static void SetTypeOfShops(const std::string& type) {
        const auto config = GetRemoteConfiguration<InGameShopConfig>();
        config->EnableShopTypeSystem = true;
        config->ShopTypeByWaveJson = "[\"" + type + "\"]";
        config->OnRead();
    }
    // Empty slots stay in the list as UNDEFINED. Two lists are therefore equal only if the same
    // gears stand in the same slots and the same slots are empty.
    std::vector<ItemNames> Offers() const {
        std::vector<ItemNames> offers;
        for (const auto& gear : shop->GetCurrentGearsInSlots())
            offers.push_back(gear ? gear->gearName : ItemNames::UNDEFINED);
        return offers;
    }
    std::string RerollText() const {
        return shop->RerollButton()->Owner()->FindBelow("RerollCostText")->GetComponent<Text>()->GetText();
    }

    Ref<PurchaseShopController> shop;
    Ref<GameWorldStatsManager> purse = GameWorldStatsManager::Instance();
};

TEST_F(ShopTest, TheFirstShopSellsAProducerAndTheCheapestGearsOfTheDeck) {
    std::vector<int> costs;
    for (const auto& gear : GetGearService()->Deckbuilding().CurrentDeck()->GetDeck())
        costs.push_back(gear->Cost());
    // With costs of 5, 3 and 4 the sorted list begins with 3 and 4, and the two slots beside the
    // producer must cost just that, in either order.
    std::ranges::sort(costs);
    for (const int level : {0, 12}) {
        GetData<GameParams>()->AnalyticsTracking = level;
        // Without this the second pass could still draw from the pool made for the other level.
        GetPlayerLoadoutService()->ResetGearShopPool();
        Visit(shop);
        EXPECT_THAT(Offers(), SizeIs(3));
        EXPECT_THAT(Offers(), Contains(ItemNames::GearProductionOne));
        std::vector<int> offered;
        for (const auto& gear : shop->GetCurrentGearsInSlots())
            if (gear->gearName != ItemNames::GearProductionOne) offered.push_back(gear->Data->Cost());
        EXPECT_THAT(offered, testing::UnorderedElementsAre(costs.at(0), costs.at(1))) << level;
    }
}

// Spells alone win no fight, and equal prices are drawn anew for each run.
TEST_F(ShopTest, TheStarterDeckOffersTroopsFirstAndNotAlwaysTheSame) {
    const auto loadout = GetPlayerLoadoutService();
    std::set<std::string> troops;
    // Resetting the pool makes each pass the start of a new run. The set keeps one path per
    // different troop, so it would stay at size 1 if equal prices were resolved the same way each
    // time.
    for (int run = 0; run < 30; ++run) {
        loadout->ResetGearShopPool();
        const auto offers = loadout->ABGachaGenerateGears(0, 0, false, {});
        const auto troop = std::ranges::find_if(
            offers, [](const auto& gear) { return gear->GearSettings->ThisGearType() == GearType::Troop; });
        ASSERT_NE(troop, offers.end());
        troops.insert((*troop)->GearSettings->Path());
    }
    EXPECT_GT(troops.size(), 1u);
}

TEST_F(ShopTest, ARerollCostsCoinsUnlessItIsFree) {
    // The purse goes 12, 7 after a paid reroll, 7 after the free one, and 2 after the next paid
    // one. The price stays at 5 throughout, so 2 coins turn the button gray and 5 are just enough.
    purse->SetCoins(12);
    EXPECT_EQ(RerollText(), "Reroll 5 <sprite=1>");
    const auto old = shop->GetCurrentGearsInSlots();
    shop->RerollButton()->TryReroll();
    EXPECT_EQ(purse->Coins(), 7);
    EXPECT_NE(shop->GetCurrentGearsInSlots(), old);
    shop->AddFreeRerolls(1);
    EXPECT_EQ(RerollText(), "Reroll Free");
    shop->RerollButton()->TryReroll();
    EXPECT_EQ(purse->Coins(), 7);
    shop->RerollButton()->TryReroll();
    const auto isGray = [this] { return shop->RerollButton()->Owner()->Find("PurchaseOffRoot")->IsActive(); };
    EXPECT_TRUE(isGray());
    purse->SetCoins(5);
    EXPECT_FALSE(isGray()) << "he can just pay it";
    purse->SetCoins(2);
    shop->RerollButton()->TryReroll();  // the player can't pay for it
    EXPECT_EQ(purse->Coins(), 2);
    // The price of 5 less the 2 coins in the purse.
    EXPECT_EQ(SaidOnBoard(), "You need 3 <sprite=1> more");
    // With only 2 coins left it is the free reroll alone that makes the button usable again.
    shop->AddFreeRerolls(1);
    EXPECT_FALSE(isGray());
    // The mark on the slots has to follow the purse at once, without a reroll or a new visit.
    for (const int coins : {0, 50}) {
        purse->SetCoins(coins);
        for (const auto& slot : shop->Slots())
            EXPECT_EQ(slot->Owner()->FindBelow("NoAffordParent")->IsActive(), coins == 0);
    }
    const int free = shop->FreeRerolls();
    Visit(shop);
    EXPECT_EQ(shop->FreeRerolls(), free) << "they are for the whole run";
}

TEST_F(ShopTest, ADoubleClickRerollsOnce) {
    purse->SetCoins(30);
    const auto button = shop->RerollButton()->Owner()->GetComponent<Button>();
    // The first click pays 5 of the 30 coins. The second comes 0.1 later and is ignored, and the
    // third comes 0.35 after the first and pays again, so 25 and then 20 are left.
    button->Clicked.Raise();
    Engine::Step(0.1);
    button->Clicked.Raise();
    EXPECT_EQ(purse->Coins(), 25);
    Engine::Step(0.25);
    button->Clicked.Raise();
    EXPECT_EQ(purse->Coins(), 20) << "whoever goes on tapping wants more";
}

TEST_F(ShopTest, OffersGoWithTheShopBesideTheBoardOfAWideScreen) {
    const auto offer = shop->GetCurrentGearsInSlots().at(0);
    const float before = offer->Position().X;
    // The layout is adapted while the engine runs, so each change of the size is followed by a
    // short step before anything is measured.
    Display::SetSize(1280, 720);
    Engine::Step(0.02);
    EXPECT_GT(offer->Position().X, before + 10);
    PassingHint::Say("There is a way.");  // stands there from its first frame on
    const Vec3 words = Scenes::FindFirst<PassingHint>()->Owner()->Position();
    // The point tested lies 0.4 below the middle of the words, so that not just their centre has
    // to be in view.
    EXPECT_TRUE(Camera::Main()->Bounds().Contains({words.X, words.Y - 0.4f}));
    // The resting place must have moved along with the offer; had it stayed behind, the two would
    // be more than 10 apart by now.
    EXPECT_LT(Distance(offer->Position(), offer->PlacementModule().RestingPosition()), 0.01f);
    Display::SetSize(1024, 768);  // a tablet
    Engine::Step(0.02);
    for (const auto& peg : GearGridController::Instance()->GetAllPegs())
        EXPECT_TRUE(Camera::Main()->Bounds().Contains(Vec2::Of(peg->Owner()->Position())));
    EXPECT_GT(CameraManager2D::Instance()->Cam()->Viewport().Height, 0.3f) << "the battlefield above it";
    Display::SetSize(720, 1280);
    Engine::Step(0.02);
    // Going back to the tall screen must restore the old place, so that repeated changes don't add
    // up to a drift.
    EXPECT_NEAR(offer->Position().X, before, 0.01f);
}

TEST_F(ShopTest, AsksBeforeAFightWithoutProduction) {
    // Puts a gear on the board that produces nothing, which is what makes Close ask first.
    BoardText::Place(*GearGridController::Instance(), ". Spinner");
    shop->Close(false);
    auto warning = Popup::TryGetActive<WarningPopup>();
    ASSERT_TRUE(warning);
    warning->Owner()->FindBelow("BackButton")->GetComponent<Button>()->Clicked.Raise();
    // OpenShop() gives the shop that is open or nothing, so it tells here that "BackButton" kept
    // the shop and below that "ContinueButton" closed it.
    EXPECT_TRUE(PurchaseShopController::OpenShop());
    shop->Close(false);
    // The first question has been answered, so the popup is looked up anew instead of using the
    // old reference.
    warning = Popup::TryGetActive<WarningPopup>();
    ASSERT_TRUE(warning);
    const auto button = warning->Owner()->FindBelow("ContinueButton")->GetComponent<Button>();
    button->Clicked.Raise();
    EXPECT_FALSE(PurchaseShopController::OpenShop());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// A full board leaves them in the shop.
TEST_F(ShopTest, AsksBeforeItThrowsAwayGearsThatAreThePlayersAlready) {
    purse->SetCoins(30);
    shop->Slots()[1]->SetFree();
    const auto free = shop->GetCurrentGearsInSlots()[1];
    // A failed ASSERT_TRUE leaves only this lambda. The test itself goes on, and its later
    // expectations report what follows from a missing question.
    const auto answer = [](const char* button) {
        const auto question = Popup::TryGetActive<WarningPopup>();
        ASSERT_TRUE(question);
        question->Owner()->FindBelow(button)->GetComponent<Button>()->Clicked.Raise();
    };
    const auto reroll = shop->RerollButton()->Owner()->GetComponent<Button>();
    // Saying no to the reroll and to the fight must leave both the free gear and the 30 coins
    // untouched.
    reroll->Clicked.Raise();
    answer("BackButton");
    shop->Close(false);
    answer("BackButton");
    EXPECT_EQ(shop->GetCurrentGearsInSlots()[1], free);
    EXPECT_EQ(purse->Coins(), 30);
    // The next click must not be taken for the second half of a double click, which the button
    // ignores.
    Engine::Step(0.5);
    reroll->Clicked.Raise();
    answer("ContinueButton");
    EXPECT_NE(shop->GetCurrentGearsInSlots()[1], free);
    EXPECT_EQ(purse->Coins(), 25);
    // The reroll replaced the free gear. Another one has to be made free, or closing the shop
    // would have no gear of the player's to ask about.
    shop->Slots()[1]->SetFree();
    shop->Close(false);
    answer("ContinueButton");
    EXPECT_FALSE(PurchaseShopController::OpenShop());
}

TEST_F(ShopTest, SavedOfferingsComeBack) {
    // Gives the three slots different fates: the first keeps its coin price, the second costs a
    // video and the third is empty. Only two entries are saved, with kind 1 for coins and kind 2
    // for the video.
    shop->Slots()[1]->SetPaymentMode(PaymentMode::RewardedVideo, 0);
    shop->Slots()[2]->Discard();
    // One of them may be a producer, which can't be merged.
    for (const int slot : {0, 1}) shop->Slots()[slot]->GearDisplay()->MergeModule().InitializeMergeTier(2);
    // Tiers are compared with what was really reached and not with 2, since a producer may have
    // refused the merge above.
    const auto tiers = [this] {
        const auto gears = shop->GetCurrentGearsInSlots();
        return std::pair(gears.at(0)->MergeModule().MergeTier(), gears.at(1)->MergeModule().MergeTier());
    };
    const auto offers = Offers();
    const auto merged = tiers();
    auto saved = shop->GetSerializedOfferings();
    ASSERT_THAT(saved, SizeIs(2));
    EXPECT_EQ(saved[0].SlotKind, 1);
    EXPECT_EQ(saved[1].SlotKind, 2);
    // Two entries that can't be restored. They must leave two errors in the log and not disturb
    // the good ones before them.
    saved.push_back({3, "GearRock"});
    saved.push_back({2, "NoGear"});
    shop->StartFight();
    shop->OpenWithSavedOfferings([] {}, saved);
    StepUntil([this] { return shop->IsFullyOpen(); });
    // The discarded slot is UNDEFINED in both lists, so this also shows that it wasn't filled with
    // something new.
    EXPECT_EQ(Offers(), offers);
    EXPECT_EQ(tiers(), merged);
    // The way of payment came back too, and not only the gear.
    EXPECT_TRUE(shop->GetCurrentGearsInSlots()[1]->PurchaseModule().RewardedADButtonForPurchase);
    EXPECT_THAT(log.Messages(LogLevel::Error), SizeIs(2));
}

TEST_F(ShopTest, SavedOfferingsComeBackToAShopOfFourSlots) {
    SetTypeOfShops("FOUR_SLOT");
    Visit(shop);
    const auto offers = Offers();
    const auto saved = shop->GetSerializedOfferings();
    // Opening a regular shop in between puts away the layout of four slots. The saved offers then
    // have to bring it back by themselves, instead of finding it still in place.
    SetTypeOfShops("REGULAR");  // as a game that has just begun
    Visit(shop);
    SetTypeOfShops("FOUR_SLOT");
    shop->StartFight();
    shop->OpenWithSavedOfferings([] {}, saved);
    StepUntil([this] { return shop->IsFullyOpen(); });
    EXPECT_EQ(Offers(), offers);
    EXPECT_TRUE(shop->Owner()->FindBelow("FourSlots")->IsActive());
}

TEST_F(ShopTest, EachTypeOfShopOpens) {
    for (const char* type : {"REGULAR", "FOUR_SLOT", "CLAIM_ALL", "FOUR_SLOT_NO_RV", "FOUR_SLOT_SHOWCASE"}) {
        SCOPED_TRACE(type);
        SetTypeOfShops(type);
        Visit(shop);
        // UNDEFINED stands for an empty slot, so every type must fill all the slots it uses.
        EXPECT_THAT(Offers(), testing::Not(Contains(ItemNames::UNDEFINED)));
        const bool isFourSlot = std::string_view(type).starts_with("FOUR");
        EXPECT_EQ(shop->Owner()->FindBelow("FourSlots")->IsActive(), isFourSlot);
        // The paid slot can be found in each type of shop, but it holds a gear only in those with
        // four slots.
        const auto paid = shop->Owner()->FindBelow("PaidSlot")->GetComponent<GearStoreSlot>()->GearDisplay();
        EXPECT_EQ(bool(paid), isFourSlot);
        // Without videos the paid slot asks for 10 diamonds from the start; in the other types
        // with four slots the first payment is a video, so the cost in diamonds is 0.
        if (paid)
            EXPECT_EQ(paid->PurchaseModule().GemCost, std::string_view(type) == "FOUR_SLOT_NO_RV" ? 10 : 0);
    }
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ShopTest, ThePremiumShopSellsMergedGearsAndKeepsPricesInDiamonds) {
    GetRemoteConfiguration<ABTestingInGameShopRevamp>()->EnablePremiumPreMerge = true;
    GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>()->Enable = true;
    auto& bestGear = BaseGameContext::Get<GameplayService>()->GetCurrentMode()->GetBestGeasRVConfig();
    // With all the lower limits at 0 and the chance at 100 the special offer is certain, which
    // makes the single diamond slot below predictable.
    bestGear.minTurnToShow = bestGear.minLevelToShow = bestGear.minFightsBetweenShowing = 0;
    bestGear.baselinePercentChance = 100;
    GameProgressManager::Instance()->SetFightIndex(2);
    Visit(PremiumShop());
    EXPECT_EQ(bestGear.LastFightShown(), 2) << "the next fights have none";
    int diamonds = 0, merged = 0;
    for (const auto& slot : shop->Slots()) {
        const auto gear = slot->GearDisplay();
        ASSERT_TRUE(gear);
        const int tier = gear->MergeModule().MergeTier(), cost = gear->PurchaseModule().CurrentCost();
        merged += tier >= 2;
        if (slot->Payment() == PaymentMode::Diamonds) {
            ++diamonds;
            EXPECT_EQ(cost, 10);
            EXPECT_EQ(gear->Power(), GameProgressManager::Instance()->MaximumGearPower());
        } else {
            // Each tier doubles the price: a gear of cost 5 costs 5 at tier 1, 10 at tier 2 and 20
            // at tier 3.
            EXPECT_EQ(cost, gear->GearData.Cost << (tier - 1));
        }
    }
    EXPECT_EQ(diamonds, 1);
    EXPECT_GT(GameProgressManager::Instance()->MaximumGearPower(),
              GameProgressManager::Instance()->MinimumGearPower());
    EXPECT_GE(merged, 1);

    const auto counter = GameplayScreen::Current()->Owner()->FindBelow("Diamonds")->GetComponent<Animator>();
    EXPECT_TRUE(counter->GetBool("Active"));
    const auto offers = shop->Slots()[0]->Owner()->Parent();
    // The counter of diamonds has to follow the offers as they are hidden and shown, not just the
    // opening of the shop.
    for (const bool isShown : {false, true}) {  // happens while a gear of the board is being dragged
        offers->SetActive(isShown);
        EXPECT_EQ(counter->GetBool("Active"), isShown);
    }
    for (const auto& slot : shop->Slots()) slot->Discard();
    EXPECT_FALSE(counter->GetBool("Active")) << "nothing is left that costs any";

    // Even when this chance of a merge is certain, the gear sold for diamonds must still have
    // exactly the maximum power.
    bestGear.PreMergeRVChanceByWave = {1};
    Visit(PremiumShop());
    for (const auto& slot : shop->Slots())
        if (slot->Payment() == PaymentMode::Diamonds)
            EXPECT_EQ(slot->GearDisplay()->Power(), GameProgressManager::Instance()->MaximumGearPower());
}

TEST_F(ShopTest, WhoeverCanPayLittleFindsAGearThatEarnsCoins) {
    const auto config = GetRemoteConfiguration<ABTestingGemGears>();
    config->useGemGears = true;
    config->gemGearStartingLevel = 0;
    // A chance of 1 takes the luck out, so only the purse and the cooldown decide whether such a
    // gear comes.
    config->chanceOfPremiumGear = 1;
    const auto board = GearGridController::Instance();
    board->SpawnGrid(*Assets::Load<ScriptableGridData>("board/grids/Default"));
    // One coin above the threshold is already too rich for the offer, and no cooldown may be
    // started by it.
    purse->SetCoins(config->thresholdForPremiumIncomeGear + 1);
    Visit(shop);
    EXPECT_EQ(board->NumberOfCustomGearsSpawned(), 0);
    EXPECT_EQ(GetData<GearData>()->FightCooldownForPremiumIncomeGear, 0) << "it ends there";
    purse->SetCoins(0);
    Visit(shop);
    EXPECT_EQ(board->NumberOfCustomGearsSpawned(), 1);
    // The visit right after a spawned gear must add none, so the count stays at 1.
    Visit(shop);
    EXPECT_EQ(board->NumberOfCustomGearsSpawned(), 1);
}

TEST_F(ShopTest, ALockedFightWaitsUntilItIsUnlocked) {
    const auto button = shop->ActiveFightButton();
    const auto picture = button->Owner()->GetComponent<Image>();
    const auto sprite = picture->Sprite();
    // Locking twice and unlocking once must be enough, so locks aren't counted. The picture
    // matters as well: if the second lock noted the sprite shown at that moment as the original,
    // the unlock would bring back the wrong one.
    shop->LockFight(nullptr);
    shop->LockFight(nullptr);
    EXPECT_FALSE(button->IsInteractable());
    shop->UnlockFight();
    EXPECT_TRUE(button->IsInteractable());
    EXPECT_EQ(picture->Sprite(), sprite);
}

TEST_F(ShopTest, AllGearsAtOnceGoOntoTheBoard) {
    SetTypeOfShops("CLAIM_ALL");
    Visit(shop);
    const auto buttons = shop->RerollButton()->Owner()->Parent();
    const auto takeAll = buttons->FindBelow("ClaimAllRewardedADButton");
    EXPECT_TRUE(takeAll->IsActive());
    EXPECT_TRUE(shop->RerollButton()->Owner()->IsActive());
    const auto board = GearGridController::Instance();
    // Remembered so that the loop below can skip the gears that were there before and judge only
    // the new ones.
    const auto before = board->GetAllGearsOnBoard();
    const int coins = purse->Coins(), space = board->GetFreeSpaceCount();
    // Raising the event with true stands for a video watched to its end.
    takeAll->GetComponent<RewardedADButtonController>()->OnRewardedADCompleted->Raise(true);
    EXPECT_TRUE(shop->IsSoldOut());
    // Three offers take one free cell each.
    EXPECT_EQ(board->GetFreeSpaceCount(), space - 3);
    for (const auto& gear : board->GetAllGearsOnBoard()) {
        const auto [x, y] = gear->CurrentPeg()->Cell;
        if (std::ranges::count(before, gear) == 0)
            EXPECT_TRUE(board->CheckAdjacentPegsForSpawner(x, y)) << "nothing would turn it";
    }
    EXPECT_EQ(purse->Coins(), coins);
    EXPECT_FALSE(takeAll->IsActive());
}

TEST_F(ShopTest, NobodyIsOfferedAllGearsAtOnceWhenHeHadBoughtThemBeforeARestart) {
    const auto takeAll = shop->RerollButton()->Owner()->Parent()->FindBelow("ClaimAllRewardedADButton");
    for (const bool isSoldOut : {false, true}) {
        // An empty list is what a shop leaves behind when all of its gears were bought.
        const auto saved = isSoldOut ? std::vector<SerializedShopSlot>() : shop->GetSerializedOfferings();
        shop->StartFight();
        // The shop must know of the offer before it opens with the saved gears.
        shop->Recall({.OffersAll = true});
        shop->OpenWithSavedOfferings([] {}, saved);
        StepUntil([this] { return shop->IsFullyOpen(); });
        Engine::Step(3, 0.1);  // until its video has loaded
        EXPECT_TRUE(takeAll->IsActive());
        // The button is visible in both passes. That it can be pressed in the first shows that the
        // wait was long enough for the video, so in the second only the empty slots can be the
        // reason.
        EXPECT_EQ(takeAll->GetComponent<Button>()->IsInteractable(), !isSoldOut);
    }
}

TEST_F(ShopTest, WhoeverBuysAllGetsNewOffersOnce) {
    GetRemoteConfiguration<ABTestingSmartReroll>()->EnableAutoRerollOnAllBought = true;
    GetData<GameParams>()->AnalyticsTracking = 1;
    GetRemoteConfiguration<ABTestingClaimAllOverhaul>()->Enable = false;
    auto& offerOfAll = CurrentMode()->GetAllGearsRVConfig();
    offerOfAll.minTurnToShow = offerOfAll.minLevelToShow = offerOfAll.minFightsBetweenShowing = 0;
    offerOfAll.baselinePercentChance = 100;
    Visit(shop);
    const auto reroll = shop->RerollButton()->Owner();
    EXPECT_FALSE(reroll->IsActive()) << "the offer of all gears stands in its place";
    // The first time the shop is sold out it fills itself again; the second time it must stay
    // empty.
    for (const bool isRefilled : {true, false}) {
        for (const auto& gear : shop->GetCurrentGearsInSlots()) {
            ASSERT_TRUE(gear);
            // Takes the gear out of its slot without buying it, so no coins leave the purse.
            gear->SetCurrentGearHolder(nullptr);
        }
        ASSERT_TRUE(shop->IsSoldOut());
        // Waits 2.5 in small steps in both passes, so the second is given as much time to refill
        // as the first needed.
        for (int i = 0; i < 25; ++i) Engine::Step(0.1);
        EXPECT_EQ(!shop->IsSoldOut(), isRefilled);
        EXPECT_TRUE(reroll->IsActive());
    }
    // Neither taking the gears nor the new offers cost anything.
    EXPECT_EQ(purse->Coins(), 15);
}

// In the tower new offers come as soon as the last one is taken, even while its video runs.
TEST_F(ShopTest, AGearThatIsPaidLateHidesNoPriceOfTheNextOffers) {
    // Leaves slot 0 as the only one with a gear, so taking that gear empties the shop.
    for (const int sold : {1, 2}) shop->Slots()[static_cast<std::size_t>(sold)]->Discard();
    const auto& slot = shop->Slots()[0];
    slot->SetPaymentMode(PaymentMode::RewardedVideo, 0);
    const auto gear = slot->GearDisplay();
    const auto button = gear->PurchaseModule().RewardedADButtonForPurchase;
    Engine::Step(1);
    ASSERT_TRUE(gear->PurchaseModule().TryBuy(false));
    // The gear is on the board and its slot is filled anew before the video ends. The late payment
    // must then make the old gear cost 0 without hiding the price of the gear that now stands in
    // the slot.
    GearGridController::Instance()->TryPlaceGearRandomly(gear, true);
    shop->ForceReroll(true);
    button->OnRewardedADCompleted->Raise(true);
    EXPECT_EQ(gear->PurchaseModule().CurrentCost(), 0);
    EXPECT_TRUE(slot->Owner()->FindBelow("DisplayCostText")->IsActiveInHierarchy());
}

TEST_F(ShopTest, NewOffersThatComeByThemselvesLeaveAPaidGearThatWaitsForRoom) {
    SetTypeOfShops("FOUR_SLOT");
    Visit(shop);
    const auto paid = shop->Owner()->FindBelow("PaidSlot")->GetComponent<GearStoreSlot>();
    const auto gear = paid->GearDisplay();
    paid->SetFree();
    // True is for offers that come by themselves, and these have to spare a gear that is paid for.
    // False replaces it as well.
    shop->ForceReroll(true);
    EXPECT_EQ(paid->GearDisplay(), gear);
    shop->ForceReroll(false);  // the player was asked
    EXPECT_NE(paid->GearDisplay(), gear);
}

TEST_F(ShopTest, AnOfferIsAsLargeAsEverWhenItsSlotTurnedAsItCame) {
    const auto slot = shop->GetCurrentGearsInSlots().at(0)->Owner()->Parent();
    // A slot is this narrow while it turns. A gear fitted to it at full size would get a scale of
    // 1 / 0.05 = 20 and be 20 times too wide once the slot faces the player again.
    slot->SetLocalScale({0.05f, 1, 1});
    shop->ForceReroll(true);
    slot->SetLocalScale({1, 1, 1});
    const auto offer = shop->GetCurrentGearsInSlots().at(0);
    EXPECT_NEAR(offer->Owner()->Scale().X, 1, 0.01f);
    slot->SetLocalScale({0.05f, 1, 1});
    // The other way round: a gear that leaves a narrow slot must not keep the width of 0.05.
    offer->SetCurrentGearHolder(nullptr);
    EXPECT_NEAR(offer->Owner()->Scale().X, 1, 0.01f);
}

TEST_F(ShopTest, LaterShopsGoThroughTheDeckAndAddCoreGears) {
    const auto loadout = GetPlayerLoadoutService();
    const auto& core = GetGearService()->CoreGear();
    int allCoreGears = 0, flywheels = 0;
    for (int i = 0; i < 50; ++i) {
        int coreGears = 0;
        // The first argument runs from 1 to 5, ten times each, so none of these is the first shop
        // of a run.
        for (const auto& gear : loadout->ABGachaGenerateGears(1 + i % 5, 0, false, {})) {
            ASSERT_TRUE(gear);
            coreGears += std::ranges::count(core, gear->GearSettings) > 0;
            // Counts every producer that is offered, whether or not it belongs to the core gears.
            flywheels += gear->GearSettings->ThisGearType() == GearType::Producer;
        }
        EXPECT_GE(coreGears, 1);
        EXPECT_LE(coreGears, 2);
        allCoreGears += coreGears;
    }
    EXPECT_GT(flywheels, allCoreGears / 2) << "most of them make gears faster";
}

TEST_F(ShopTest, MultipliersComeInLaterShopsAndInEachPremiumOne) {
    // Each tuple holds the kind of shop, the tier and whether multipliers are expected. The 200
    // draws make it very unlikely that a gear which can come is missed, and give one that must not
    // come many occasions to show up.
    for (const auto& [isPremium, tier, areSold] :
         {std::tuple(false, 0, false), {false, 1, true}, {true, 0, true}}) {
        std::set<ItemNames> sold;
        for (int i = 0; i < 200; ++i)
            for (const auto& gear : GetPlayerLoadoutService()->ABGachaGenerateGears(1, tier, isPremium, {}))
                sold.insert(gear->Id());
        EXPECT_EQ(sold.contains(ItemNames::GearMultiplierOne), areSold) << isPremium << tier;
    }
}

TEST_F(ShopTest, TheNewLoadoutOffersNothingTwiceNorWhatWasLeft) {
    const auto loadout = GetPlayerLoadoutService();
    const auto first = loadout->GenerateShopGears(0, 0, false, {}, false);
    for (int i = 0; i < 30; ++i) {
        // Both lists start empty in each pass, so the 30 draws all avoid the same first offers and
        // are compared only within themselves.
        PlayerLoadoutService::Definitions unsold, offered;
        for (const auto& gear : first) unsold.push_back(gear->GearSettings);
        for (const auto& gear : loadout->GenerateShopGears(0, 0, false, unsold, true)) {
            EXPECT_EQ(std::ranges::count(unsold, gear->GearSettings), 0);
            EXPECT_EQ(std::ranges::count(offered, gear->GearSettings), 0);
            // Added after the check, or each gear would be found as its own duplicate.
            offered.push_back(gear->GearSettings);
        }
    }
}

TEST_F(ShopTest, WhatIsHiddenStaysHiddenWhenTheShopOpens) {
    const auto sellZone = GearSellingController::Instance()->Owner();
    EXPECT_TRUE(sellZone->IsActiveInHierarchy());
    // Hidden before the visit on purpose: opening a shop must not switch the reroll button and the
    // sell zone on again.
    shop->SetOffersVisible(false);
    Visit(shop);
    EXPECT_FALSE(shop->RerollButton()->Owner()->IsActive());
    EXPECT_FALSE(sellZone->IsActiveInHierarchy());
    shop->SetOffersVisible(true);
    EXPECT_TRUE(shop->RerollButton()->Owner()->IsActive());
    for (const bool isShown : {false, true}) {
        // The fight button has a switch of its own and doesn't follow the offers.
        shop->SetFightButtonVisible(isShown);
        EXPECT_EQ(shop->ActiveFightButton()->Owner()->IsActive(), isShown);
    }
}

TEST_F(ShopTest, NewOffersAreSeenAlsoWhenOneWasHeld) {
    const auto card = shop->Slots()[0]->Owner()->FindBelow("Card")->GetComponent<SpriteRenderer>();
    // The duration of 0 applies the faint look at once, as if the offer were held. The reroll has
    // to undo it, or the new gear would stand on a card that is still faint.
    shop->Slots()[0]->Fade(0.25f, 0);
    EXPECT_EQ(card->Alpha(), 0.25f);
    shop->ForceReroll(true);
    EXPECT_EQ(card->Alpha(), 1);
}

TEST_F(ShopTest, LuckHalvesThePriceButNotThatOfAMergedGear) {
    GetCurrencyService()->SkillIDDictionary[SkillID::Luck]->Value = 100;
    // A chance of 1 in this list still gives one merged gear per visit, not three, as the count
    // below shows.
    GetRemoteConfiguration<InGameShopConfig>()->PreMergeChancePerSlotByWave = {1};
    Visit(shop);
    int merged = 0;
    for (const auto& slot : shop->Slots()) {
        const auto gear = slot->GearDisplay();
        const int base = gear->GearData.Cost, tier = gear->MergeModule().MergeTier();
        merged += tier > 1;
        // A gear of cost 6 is sold for 3 by luck, but for 12 when it comes at tier 2. The half is
        // rounded down, so 5 becomes 2.
        EXPECT_EQ(gear->PurchaseModule().CurrentCost(), tier > 1 ? base << (tier - 1) : base / 2);
        EXPECT_EQ(slot->Owner()->FindBelow("DiscountTag")->IsActive(), tier == 1);
        EXPECT_EQ(slot->Owner()->FindBelow("NoAffordParent")->IsActive(),
                  gear->PurchaseModule().CurrentCost() > purse->Coins());
    }
    EXPECT_EQ(merged, 1);
    const auto lucky = *std::ranges::find_if(shop->Slots(), &GearStoreSlot::HasDiscount);
    lucky->SetPaymentMode(PaymentMode::RewardedVideo, 0);
    EXPECT_FALSE(lucky->HasDiscount()) << "there is no half a video";
}

TEST_F(ShopTest, GearsOfALessonNeverComeMerged) {
    GetRemoteConfiguration<InGameShopConfig>()->PreMergeChancePerSlotByWave = {1};
    // The merge would be certain with the chance above, so tier 1 can only come from the offers
    // being forced.
    shop->SetForcedOffers({Assets::Load<ScriptableGear>("items/Gears/Tribe")});
    Visit(shop);
    const auto offers = shop->GetCurrentGearsInSlots();
    ASSERT_TRUE(offers.at(0));
    EXPECT_EQ(offers[0]->MergeModule().MergeTier(), 1);
}

TEST_F(ShopTest, ThePaidSlotCostsAVideoAndThenMoreAndMoreDiamonds) {
    SetTypeOfShops("FOUR_SLOT");
    const auto diamonds = GetItemService()->Get<CurrencySO>(ItemNames::Diamonds);
    // Enough for all three purchases, which cost 10 + 15 + 20 = 45.
    diamonds->Add(100, TransactionLocation::None);
    const auto slot = shop->Owner()->FindBelow("PaidSlot")->GetComponent<GearStoreSlot>();
    for (const bool isFirstVisit : {true, false}) {
        Visit(shop);
        ASSERT_EQ(slot->Payment(), PaymentMode::RewardedVideo);
        slot->GearDisplay()->PurchaseModule().OnRewardedVideoPurchased.Raise(*slot->GearDisplay());
        // After the video each reroll makes the slot dearer: 10, 15, 20. The second visit skips
        // this loop and only checks that the slot starts with a video again.
        for (int price = 10; isFirstVisit && price <= 20; price += 5) {
            shop->ForceReroll(true);
            // Read after the reroll, so the difference is the price of the gear alone.
            const double before = diamonds->Amount();
            const auto gear = slot->GearDisplay();
            EXPECT_TRUE(gear->PurchaseModule().TryBuy(true));
            EXPECT_EQ(diamonds->Amount(), before - price);
            EXPECT_TRUE(gear->PurchaseModule().TryBuy(false));
            EXPECT_EQ(diamonds->Amount(), before - price) << "it is paid once, however often it is moved";
        }
    }
}

// In the variant with the new rules.
TEST_F(ShopTest, AnOfferOfAllGearsStaysUntilItIsTaken) {
    GetRemoteConfiguration<ABTestingClaimAllOverhaul>()->Enable = true;
    auto& config = BaseGameContext::Get<GameplayService>()->GetCurrentMode()->GetAllGearsRVConfig();
    config.minTurnToShow = config.minLevelToShow = 0;
    // With no basic chance, the offer can come only through the chance that builds up with the
    // rerolls.
    config.baselinePercentChance = 0;
    const auto takeAll = shop->RerollButton()->Owner()->Parent()->FindBelow("ClaimAllRewardedADButton");
    int rerolls = 0;
    // Stops at the first reroll that brings the offer. The limit of 25 keeps a chance that doesn't
    // grow from looping forever and makes the check below fail instead.
    for (config.minFightsBetweenShowing = 0; !takeAll->IsActive() && rerolls < 25; ++rerolls)
        shop->ForceReroll(true);
    EXPECT_LT(rerolls, 25);  // the chance grows with each reroll
    EXPECT_EQ(config.GetAccumulatedPity(), 0) << "and begins anew";
    // No new offer can come for 99 fights, so if the button is still there after the next rerolls
    // it is the old offer that stayed.
    config.minFightsBetweenShowing = 99;
    auto& bestGear = CurrentMode()->GetBestGeasRVConfig();
    // Makes a single gear for a video certain as well, to show that the offer of all gears keeps
    // it out.
    bestGear.minTurnToShow = bestGear.minLevelToShow = bestGear.minFightsBetweenShowing = 0;
    bestGear.baselinePercentChance = 100;
    shop->ForceReroll(true);
    EXPECT_TRUE(takeAll->IsActive());
    for (const auto& slot : shop->Slots())
        EXPECT_EQ(slot->Payment(), PaymentMode::Coins) << "one video is enough";
    bestGear.baselinePercentChance = 0;
    const auto canTakeAll = [&] { return takeAll->GetComponent<Button>()->IsInteractable(); };
    ASSERT_TRUE(StepUntil(canTakeAll)) << "its video loads";
    // With empty slots there is nothing to take. The button must be blocked then and work again
    // once new gears have come.
    for (const auto& gear : shop->GetCurrentGearsInSlots()) gear->SetCurrentGearHolder(nullptr);
    EXPECT_FALSE(canTakeAll()) << "all are sold already";
    shop->ForceReroll(true);
    EXPECT_TRUE(StepUntil(canTakeAll));
    takeAll->GetComponent<RewardedADButtonController>()->OnRewardedADCompleted->Raise(true);
    shop->ForceReroll(true);
    EXPECT_FALSE(takeAll->IsActive());

    // Fills up the built-up chance at once, so a single reroll is enough to bring the offer back.
    config.AddPity(100);
    config.minFightsBetweenShowing = 0;
    shop->ForceReroll(true);
    EXPECT_TRUE(takeAll->IsActive());
    // Keeps the coming visit from drawing an offer of its own, which would look like the old one
    // having stayed.
    config.minFightsBetweenShowing = 99;
    Visit(shop);
    EXPECT_FALSE(takeAll->IsActive()) << "it was for that visit";
}

}  // namespace
}  // namespace ombrik

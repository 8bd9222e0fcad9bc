/*
 * Checks how gears are fed, levelled and ranked up, first on the bare FeedSelection and then
 * through the upgrade screens and their popups. FeedSelection decides which gears may be eaten,
 * what they cost and what they bring; the screens let the player choose from it, pay, watch an
 * animation popup and read a result popup. Payment and upgrade happen with the click, and the
 * popups only show them afterwards. The fixture provides a full deck, coins, rank tokens and the
 * gear to be fed; tests that feed this gear several times set its rank anew in between, which
 * makes room for experience again.
 */
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearView.h"
#include "collection/gears/XpBar.h"
#include "collection/upgrade/AbilitiesModule.h"
#include "collection/upgrade/FeedPanel.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/GearScreens.h"
#include "collection/upgrade/LevelupModule.h"
#include "collection/upgrade/RankupModule.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "collection/upgrade/popups/GearUpgradePopup.h"
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Slider.h"
#include "progression/locks/InfoPopupController.h"
#include "tests/Game.h"
#include "tests/LookOf.h"

namespace ombrik {
namespace {

using DeckRule = FeedSelection::DeckRule;

class UpgradeTest : public GameTest {
protected:
    UpgradeTest() {
        // The deck fills up after the start. Tests take gears out of it by position, up to the
        // eighth, so it has to be full first.
        StepUntil([&] { return !gears->Deckbuilding().HasFreeSlot(); });
        fed = gears->Deckbuilding().CurrentDeck()->GetDeck().at(0);
        // Plenty of both, so that a purchase fails for lack of them only where a test has taken
        // them away.
        Give(ItemNames::BlueCoins, 100000);
        Give(ItemNames::RankToken, 100);
    }
    static void Give(ItemNames id, double amount) {
        GetItemService()->Reward().Claim(id, amount, TransactionLocation::Packs);
    }
    // Returns the gear that was added to the inventory. It is null if the id doesn't belong to a
    // gear, and at(0) throws if the claim gave nothing.
    static std::shared_ptr<Gear> Claim(ItemNames id) {
        return std::dynamic_pointer_cast<Gear>(
            GetItemService()->Reward().Claim(id, 1, TransactionLocation::Packs).at(0).Item);
    }
    // FeedSelection works with positions in its list of candidates, so tests have to translate a
    // gear into one. A gear that isn't a candidate gives the size of the list, which is no valid
    // position.
    static int PlaceOf(const FeedSelection& selection, const std::shared_ptr<Gear>& gear) {
        const auto& all = selection.Candidates();
        return static_cast<int>(std::ranges::find(all, gear) - all.begin());
    }
    // Builds a new page at each call; earlier ones stay. The five frames let it finish opening.
    static Ref<DeckBuildingScreen> OpenPage() {
        const auto page =
            Instantiate(Assets::Load<SceneObject>("collection/DeckPage"), UIManager::Instance()->Owner())
                ->GetComponent<DeckBuildingScreen>();
        page->Open();
        Step(5);
        return page;
    }
    // The food is claimed before the screen opens, since a screen without any would greet the test
    // with CannotSacrificePopup.
    Ref<UpgradeScreen> Open() {
        Claim(ItemNames::GearCaveman);  // a gear that can be fed
        const auto page = OpenPage();
        const auto screen = page->OpenUpgradeScreen();
        screen->Initialize(fed, [page] { page->OpenDeck(); });
        Step(5);
        return screen;
    }
    // An empty string stands for no bubble at all, so a test can also use it to check that nobody
    // was told anything.
    static std::string TextOfBubble() {
        const auto bubble = Popup::TryGetActive<InfoPopupController>();
        return bubble ? bubble->Owner()->FindBelow("DisplayText")->GetComponent<Text>()->GetText() : "";
    }
    static std::string TextIn(const Popup& popup, const char* name) {
        return popup.Owner()->FindBelow(name)->GetComponent<Text>()->GetText();
    }
    // Counts the stars that carry the sprite of an earned one. The others are there too, with
    // another picture, so their number alone would say nothing.
    static int StarsOf(const GearView& card) {
        const auto spriteOf = [](const auto& star) { return star->template GetComponent<Image>()->Sprite(); };
        return static_cast<int>(
            std::ranges::count(card.Stars, spriteOf(GetGearService()->Settings->Star), spriteOf));
    }
    static void Step(int frames) {
        for (int frame = 0; frame < frames; ++frame) Engine::Step(1.0 / 60);
    }

    Ref<GearService> gears = GetGearService();
    std::shared_ptr<Gear> fed;
};

TEST_F(UpgradeTest, SelectingAndUnselectingLeavesNoTrace) {
    const auto viking = Claim(ItemNames::GearViking), other = Claim(ItemNames::GearViking);
    FeedSelection selection(gears, fed, DeckRule::LeavesKinds);
    const int place = PlaceOf(selection, viking);
    selection.Select(place);
    // The same place again. It must not count twice, neither in the experience nor in the list of
    // selected gears.
    selection.Select(place);
    EXPECT_EQ(selection.TotalExp(), gears->UpgradeSystem().GetSacrificeExp(*fed, *viking));
    EXPECT_EQ(selection.Selected(), std::vector{viking});
    selection.Unselect(place);
    EXPECT_EQ(selection.TotalExp(), 0);
    // With nothing selected, the preview shows the gear as it is, so no experience may be left
    // behind.
    EXPECT_EQ(selection.Preview().Level, fed->Level());
    selection.Select(0);
    const auto inDeck = gears->Deckbuilding().CurrentDeck()->GetDeck().at(1);
    selection.Select(PlaceOf(selection, inDeck));
    // A gear of the current deck can't be selected as food, even while another candidate is
    // selected.
    EXPECT_EQ(selection.StatusOf(PlaceOf(selection, inDeck)), GearStatus::Locked);
}

// Enough gears to fill the deck must remain. How many that are depends on the rule.
TEST_F(UpgradeTest, KeepsWhatTheDeckStillNeeds) {
    auto& decks = gears->Deckbuilding();
    const auto free = decks.CurrentDeck()->GetDeck().at(7);
    // The deck now lacks one gear, and free is there to fill the gap.
    decks.Unequip(free);
    const auto duplicate = Claim(fed->Id());
    // For LeavesKinds, the duplicate can't fill the gap because its kind is in the deck already.
    // So free is locked and the duplicate may be eaten. For LeavesGears, either of the two can
    // fill it, so neither is locked yet.
    struct {
        DeckRule Rule;
        LockReason Lock;
        GearStatus Free, Duplicate;
    } cases[] = {
        {DeckRule::LeavesKinds, LockReason::NotEnoughGearInDeck, GearStatus::Locked, GearStatus::None},
        {DeckRule::LeavesGears, LockReason::None, GearStatus::None, GearStatus::None},
    };
    for (const auto& each : cases) {
        const FeedSelection selection(gears, fed, each.Rule);
        EXPECT_EQ(selection.Lock(), each.Lock);
        EXPECT_EQ(selection.StatusOf(PlaceOf(selection, free)), each.Free);
        EXPECT_EQ(selection.StatusOf(PlaceOf(selection, duplicate)), each.Duplicate);
    }
    FeedSelection strict(gears, fed, DeckRule::LeavesGears);
    // Once free is selected, the duplicate is the last gear that could fill the gap, and it gets
    // locked in turn.
    strict.Select(PlaceOf(strict, free));
    EXPECT_EQ(strict.Lock(), LockReason::NotEnoughGearInDeck);
    EXPECT_EQ(strict.StatusOf(PlaceOf(strict, duplicate)), GearStatus::Locked);
}

TEST_F(UpgradeTest, TheChoiceOfItselfStopsAtTheLastLevelAndAtTheLastCoin) {
    std::vector<std::shared_ptr<Gear>> duplicates;
    // More than the gear can eat before its last level, so it is the level that ends the choice
    // and not the supply.
    for (int i = 0; i < 60; ++i) duplicates.push_back(Claim(fed->Id()));
    FeedSelection rich(gears, fed, DeckRule::LeavesKinds);
    const int taken = rich.AutoSelect();
    EXPECT_GT(taken, 2);
    EXPECT_LT(taken, 60);
    EXPECT_EQ(rich.Lock(), LockReason::MaxLevel);
    EXPECT_EQ(rich.AutoSelect(), 0) << "nothing counts twice";

    // Enough coins for two and a half gears.
    rich = FeedSelection(gears, fed, DeckRule::LeavesKinds);
    rich.Select(PlaceOf(rich, duplicates[0]));
    rich.Select(PlaceOf(rich, duplicates[1]));
    const double price = dynamic_cast<CurrencyTransaction&>(*rich.Price()).Amount();
    // The price is that of two gears, so 1.25 times as much pays for two and a half. If two cost
    // 200, then 250 remain: the third, at 100, no longer fits.
    GetWallet()->Consume(ItemNames::BlueCoins, GetWallet()->GetAmount(ItemNames::BlueCoins) - price * 1.25);
    EXPECT_EQ(FeedSelection(gears, fed, DeckRule::LeavesKinds).AutoSelect(), 2);
    GetWallet()->Consume(ItemNames::BlueCoins, GetWallet()->GetAmount(ItemNames::BlueCoins));
    FeedSelection poor(gears, fed, DeckRule::LeavesKinds);
    EXPECT_EQ(poor.AutoSelect(), 0);
    // Tells the two reasons for an empty choice apart: there is food, but no money for it.
    EXPECT_TRUE(poor.HasPlainCandidate()) << "only the coins are missing";
}

TEST_F(UpgradeTest, TheChoiceOfItselfPassesOverWhatIsTooDear) {
    // Removes the spare gears of the start, so that the candidates are the ones claimed below and
    // their order is known.
    for (const auto& gear : gears->Unequipped()) gears->Remove(gear);
    Claim(ItemNames::GearDummyUncommon);  // comes first
    const auto cheap = Claim(fed->Id());
    FeedSelection selection(gears, fed, DeckRule::LeavesKinds);
    // Selected just to learn its price, and unselected again before the wallet is cut down to
    // exactly that amount.
    selection.Select(PlaceOf(selection, cheap));
    const double price = dynamic_cast<CurrencyTransaction&>(*selection.Price()).Amount();
    selection.Unselect(PlaceOf(selection, cheap));
    GetWallet()->Consume(ItemNames::BlueCoins, GetWallet()->GetAmount(ItemNames::BlueCoins) - price);
    // The dearer gear comes first in the list. The choice has to go on past it instead of stopping
    // at the first one it can't pay for.
    EXPECT_EQ(selection.AutoSelect(), 1);
    EXPECT_EQ(selection.Selected(), std::vector{cheap});
    selection.Unselect(PlaceOf(selection, cheap));
    GetWallet()->Consume(ItemNames::BlueCoins, 1);  // now it is too dear, too
    EXPECT_EQ(selection.AutoSelect(), 0);
    // The amount refers to the cheapest gear: it lacks 1 coin. Adding just that must make the next
    // choice succeed.
    EXPECT_EQ(selection.MissingCoins(), 1) << "the other gear costs more";
    GetWallet()->Add(ItemNames::BlueCoins, selection.MissingCoins());
    EXPECT_EQ(selection.AutoSelect(), 1) << "what the player is told is enough";
}

TEST_F(UpgradeTest, TheLastGearOfAKindIsNeitherSuggestedNorEatenWithoutAQuestion) {
    for (const auto& gear : gears->Unequipped()) gears->Remove(gear);
    const auto only = Claim(ItemNames::GearViking);
    // Two different questions: CanLevelup says that the player may feed something, CanLevelUpNow
    // whether the game should suggest it. The last gear of its kind is allowed but not suggested.
    EXPECT_TRUE(FeedSelection(gears, fed, DeckRule::LeavesKinds).CanLevelup());
    EXPECT_FALSE(FeedSelection::CanLevelUpNow(fed));
    const auto screen = OpenPage()->OpenUpgradeScreen();
    screen->Initialize(fed, nullptr);
    Step(5);
    EXPECT_FALSE(screen->Owner()->FindBelow("RootSelectAmount")->IsActive());
    EventSystem::Click(screen->Owner()->FindBelow("AutoSelect"));
    Step(3);
    EXPECT_EQ(TextOfBubble(), "Nothing spare to feed");
    // The automatic choice passes the gear over, so it is selected by hand, which is allowed.
    for (const auto& card : screen->Modules()->GetModule<LevelupModule>()->Feed()->GetViews()) {
        if (card->AssociatedGear() == only) card->Select();
    }
    EventSystem::Click(screen->Owner()->FindBelow("PurchaseButton"));
    Step(3);
    const auto cancelled = Popup::TryGetActive<SacrificePopup>();
    ASSERT_TRUE(cancelled);
    // The first answer holds. The confirmation arrives while the popup is closing after the
    // cancellation, and the gear must survive it.
    for (const char* tapped : {"CancelButton", "ConfirmButton"})  // the second one while it closes
        EventSystem::Click(cancelled->Owner()->FindBelow(tapped));
    EXPECT_GE(gears->Inventory().IndexOf(only), 0);
    Step(60);
    // Pressed again without another choice: cancelling keeps the selection.
    EventSystem::Click(screen->Owner()->FindBelow("PurchaseButton"));
    Step(3);
    const auto question = Popup::TryGetActive<SacrificePopup>();
    ASSERT_TRUE(question);
    EventSystem::Click(question->Owner()->FindBelow("ConfirmButton"));
    EXPECT_EQ(gears->Inventory().IndexOf(only), -1);

    gears->UpgradeSystem().SetGearRank(*fed, 1);  // it is hungry again
    // With two of the kind, one can go and one remains, so feeding is suggested.
    Claim(ItemNames::GearViking);
    Claim(ItemNames::GearViking);
    EXPECT_TRUE(FeedSelection::CanLevelUpNow(fed));
}

TEST_F(UpgradeTest, TheChoiceOfItselfLeavesOtherFactionsToThePlayer) {
    for (const auto& gear : gears->Unequipped()) gears->Remove(gear);
    // Three of a kind would leave some to spare, but they belong to another faction than fed.
    for (int i = 0; i < 3; ++i) Claim(ItemNames::GearUZI);
    // A duplicate of fed itself that has been upgraded. The automatic choice doesn't count it as
    // plain and won't eat the player's investment.
    gears->UpgradeSystem().SetGearRankAndLevel(*Claim(fed->Id()), 1, 2);  // nor is that one plain
    const auto screen = OpenPage()->OpenUpgradeScreen();
    screen->Initialize(fed, nullptr);
    Step(5);
    EventSystem::Click(screen->Owner()->FindBelow("AutoSelect"));
    Step(3);
    EXPECT_EQ(TextOfBubble(), "No plain spare gears of this faction. Pick some others!");
}

TEST_F(UpgradeTest, WhoCantFeedReadsWhyUntilHeCan) {
    const auto screen = Open();
    const auto notice = screen->Owner()->FindBelow("TooPoor");
    const auto reason = notice->FindBelow("WhyNot")->GetComponent<Text>();
    Claim(ItemNames::GearViking);
    const double coins = GetWallet()->GetAmount(ItemNames::BlueCoins);
    Claim(fed->Id());
    screen->Initialize(fed, nullptr);
    // There are food and coins, so there's no reason to show.
    EXPECT_FALSE(notice->IsActive());
    Step(2);
    EventSystem::Click(screen->Owner()->FindBelow("AutoSelect"));
    EXPECT_THAT(screen->Modules()->GetModule<LevelupModule>()->Feed()->GetViews(),
                testing::Contains(testing::Truly(
                    [](const auto& card) { return card->Owner()->FindBelow("Selected")->IsActive(); })));
    EXPECT_FALSE(screen->Owner()->FindBelow("RootSelectAmount")->IsActive()) << "he has chosen";
    // Takes the amount noted above, which leaves the player with food but without coins.
    GetWallet()->Consume(ItemNames::BlueCoins, coins);
    screen->Initialize(fed, nullptr);
    EXPECT_TRUE(notice->IsActive());
    const auto& upgrades = gears->UpgradeSystem();
    // The expected price is worked out from the first spare gear, as the notice has to name what
    // is missing for a single one.
    const auto price = upgrades.GetLevelupTransaction(
        *fed, double{upgrades.GetSacrificeExp(*fed, *gears->Unequipped().at(0))});
    EXPECT_EQ(reason->GetText(), Format("You need {0} <sprite=2> more", price->Amount()));
    Give(ItemNames::BlueCoins, 1);
    // Neither a step nor Initialize comes before this check: the notice has to follow the wallet
    // by itself.
    EXPECT_EQ(reason->GetText(), Format("You need {0} <sprite=2> more", price->Amount() - 1));
    const auto feed = screen->Modules()->GetModule<LevelupModule>()->Feed();
    Step(2);
    // Selecting works without the coins to pay for it. The notice then gives way, because the
    // price of the selection takes over its job.
    feed->GetViews().at(0)->Select();  // the price now says what is missing
    EXPECT_FALSE(notice->IsActive());
    EXPECT_TRUE(feed->GetViews().at(0)->Owner()->FindBelow("Selected")->IsActive());
    screen->ActivateRankUpModule();
    // Going to the other module and back drops the selection. Cards that stayed selected wouldn't
    // match the preview, which starts anew.
    screen->Modules()->ActivateModule(screen->Modules()->GetModule<LevelupModule>());
    EXPECT_TRUE(feed->SelectedGears().empty()) << "the preview has forgotten them, too";
    for (const auto& gear : gears->Unequipped()) gears->Remove(gear);
    screen->Initialize(fed, nullptr);
    // Without food, the coins don't matter, and the other reason is given.
    EXPECT_EQ(reason->GetText(), "Nothing that you could feed now");
}

TEST_F(UpgradeTest, PreciousGearsAreFedAfterAQuestionOnly) {
    for (const auto& [kind, isAsked] :
         {std::pair(ItemNames::GearViking, false), {ItemNames::GearAnubis, true}}) {
        for (const auto& gear : gears->Unequipped()) gears->Remove(gear);
        // Two, because the last gear of a kind is asked about in any case, which would hide
        // whether the question comes from its value.
        for (int i = 0; i < 2; ++i) Claim(kind);  // the other one stays
        const auto screen = OpenPage()->OpenUpgradeScreen();
        screen->Initialize(fed, nullptr);
        Step(5);
        screen->Modules()->GetModule<LevelupModule>()->Feed()->GetViews().at(0)->Select();
        EventSystem::Click(screen->Owner()->FindBelow("PurchaseButton"));
        Step(3);
        EXPECT_EQ(bool(Popup::TryGetActive<SacrificePopup>()), isAsked);
        gears->UpgradeSystem().SetGearRank(*fed, 1);  // it is hungry again
    }
}

// Even if the player skips the animation at once.
TEST_F(UpgradeTest, WhatIsPaidIsEatenAtOnce) {
    const auto screen = Open();
    Claim(ItemNames::GearViking);  // remains, so that nobody asks
    // The number of frames after which the animation is skipped, from at once to so late that it
    // may have ended by itself. The same result has to come out each time.
    for (const int frames : {0, 1, 20, 70, 400}) {
        const auto food = Claim(ItemNames::GearViking);
        gears->UpgradeSystem().SetGearRank(*fed, 1);
        screen->Initialize(fed, nullptr);
        const auto feed = screen->Modules()->GetModule<LevelupModule>()->Feed();
        Step(2);
        // The Viking that must remain is in the list as well, so the card is found by its gear and
        // not by its place.
        for (const auto& card : feed->GetViews()) {
            if (card->AssociatedGear() == food) card->Select();
        }
        ASSERT_EQ(feed->SelectedGears(), std::vector{food});
        const double coins = GetWallet()->GetAmount(ItemNames::BlueCoins);
        // Read before the click, since the purchase empties the selection and its preview.
        const int level = feed->Selection().Preview().Level;
        const auto button = screen->Owner()->FindBelow("PurchaseButton");
        EventSystem::Click(button);
        const double paid = coins - GetWallet()->GetAmount(ItemNames::BlueCoins);
        EXPECT_GT(paid, 0);
        // Coins, food and level are checked without a step after the click: whatever happens to
        // the animation, the player has what was paid for.
        EXPECT_EQ(gears->Inventory().IndexOf(food), -1);
        EXPECT_GT(level, 1);
        EXPECT_EQ(fed->Level(), level);
        // The screen is still there at this moment. A second click must not pay again.
        EventSystem::Click(button);
        EXPECT_EQ(coins - GetWallet()->GetAmount(ItemNames::BlueCoins), paid) << "a second tap";

        Step(2 + frames);
        // After 400 frames the animation may be over and its popup gone, hence the check.
        if (const auto show = Popup::TryGetActive<GearLevelupAnimationPopup>()) show->Skip();
        Step(3);
        const auto result = Popup::TryGetActive<GearLevelupPopup>();
        ASSERT_TRUE(result) << frames;
        EXPECT_EQ(result->View()->AssociatedGear(), fed);
        EXPECT_THAT(TextIn(*result, "Power"), testing::ContainsRegex("[(][+][0-9]"))
            << "it has become stronger";
        result->Close();
        // Lets the closing popup disappear, so the next round can't find it in place of its own.
        Step(60);
    }
    EXPECT_FALSE(log.Contains(LogLevel::Exception, ""));
    EXPECT_FALSE(log.Contains(LogLevel::Error, ""));
}

TEST_F(UpgradeTest, EachGearThatIsFedHitsTheCardInItsOwnSize) {
    const auto show = Popup::New<GearLevelupAnimationPopup>("", false).Build();
    int hits = 0;
    show->onCardHit.Add([&] {
        ++hits;
        // Each hit has to begin at scale 1. If the swelling from one hit were carried into the
        // next, the card would grow with the number of gears.
        EXPECT_EQ(show->Owner()->FindBelow("GearView")->LocalScale().X, 1) << hits;
    });
    // Enough for three levels and one point over, so rounding can't leave the gear just below the
    // third.
    const double threeLevels = gears->UpgradeSystem().GetExpToLevelUp(*fed, 3) + 1;
    // The list holds the same gear fifteen times. No more than ten fly, so ten hits have to bring
    // the whole experience: the card goes from level 1 to "Lv 4".
    show->Initialize({fed, fed->Data->Copy(), threeLevels, {15, Claim(ItemNames::GearViking)}});
    StepUntil([&] { return hits == 10; });
    EXPECT_EQ(show->Owner()->FindBelow("GearView")->FindBelow("Level")->GetComponent<Text>()->GetText(),
              "Lv 4")
        << "the ten that fly bring the experience of all";
}

TEST_F(UpgradeTest, ARankIsBoughtAtTheLastLevelOnly) {
    const auto screen = Open();
    const int lastLevel = gears->UpgradeSystem().GetMaxLevel(*fed);
    // One level below the last and the last one itself, the two sides of the limit.
    for (const int level : {lastLevel - 1, lastLevel}) {
        gears->UpgradeSystem().SetGearRankAndLevel(*fed, 1, level);
        screen->Initialize(fed, nullptr);
        screen->ActivateRankUpModule();
        Step(3);
        // The gear has rank 1 and the card shows 2 stars, as it previews the rank to be bought,
        // even when it can't be bought yet.
        EXPECT_EQ(StarsOf(*screen->Owner()->GetComponentInChildren<GearView>()), 2) << "as it will be";
        const auto button = screen->Owner()->FindBelow("PurchaseRankup");
        EventSystem::Click(button);
        // The second click must not buy another rank: 2 is expected at the last level, and 1 where
        // the purchase is refused.
        EventSystem::Click(button);
        EXPECT_EQ(fed->Rank(), level == lastLevel ? 2 : 1);
    }
    Step(10);
    Popup::TryGetActive<GearRankupAnimationPopup>()->Skip();
    Step(200);
    const auto result = Popup::TryGetActive<GearRankupPopup>();
    EXPECT_EQ(result->View()->AssociatedGear(), fed);
    // A new rank starts from its first level.
    EXPECT_EQ(TextIn(*result, "CurrentLevel"), "1");
    EXPECT_FALSE(log.Contains(LogLevel::Exception, ""));
}

TEST_F(UpgradeTest, ARankUpSaysWhatItOpens) {
    // An epic one, whose own ability waits for its third rank.
    const auto gear = Claim(ItemNames::GearJetpackMercenary);
    for (const auto& [rank, opened] : {std::pair(1, "One more slot for abilities!"),
                                       {2, "One more slot for abilities!"},
                                       {3, "New ability: Twin Shot"},
                                       {4, ""}}) {
        gears->UpgradeSystem().SetGearRank(*gear, rank - 1);
        // The data is copied before the rank-up. The popup compares this copy with the gear, and a
        // copy made later would show no difference.
        const UpgradeReport report{gear, gear->Data->Copy()};
        gears->UpgradeSystem().RankUpGear(*gear);
        Popup::New<GearRankupPopup>().OnOpen([&](GearRankupPopup& popup) { popup.Initialize(report); });
        Step(3);
        const auto popup = Popup::TryGetActive<GearRankupPopup>();
        EXPECT_EQ(TextIn(*popup, "Opened"), opened);
        // The card starts with the stars of the old rank. The new star gets its place after the
        // animation, which the 90 frames below allow for.
        EXPECT_EQ(StarsOf(*popup->View()), report.Before->Rank) << "the new one falls later";
        Step(90);
        // Places count from 0, so the old rank is the index of the new star: from rank 0 to 1, it
        // is stars.at(0).
        EXPECT_FALSE(
            popup->View()->Stars.at(static_cast<std::size_t>(report.Before->Rank))->Children().empty());
        popup->Close();
        Step(60);
    }
}

TEST_F(UpgradeTest, ARankUpShowsTheBarOfAGearThatIsFedOnly) {
    for (const bool hasCards : {false, true}) {
        GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate = hasCards;
        const auto popup = Popup::New<GearRankupPopup>("", false).Build();
        popup->Initialize({fed, fed->Data->Copy()});
        // The bar is active exactly when experience cards aren't in use, because it shows the
        // progress made by feeding. The loop ends with the cards in use, and the rest of the test
        // runs that way.
        EXPECT_NE(popup->View()->XpBar->Owner()->IsActive(), hasCards);
        popup->Close();
        Step(60);
    }
    // Written straight into the data and saved, so the gear is at its last level without a
    // purchase.
    fed->Data->Level = static_cast<std::int16_t>(gears->UpgradeSystem().GetMaxLevel(*fed));
    GetData<GearData>()->Save();
    const auto popup = Popup::New<GearLevelupPopup>("", false).Build();
    popup->Initialize({fed, fed->Data->Copy()});
    EXPECT_EQ(popup->View()->XpBar->Xp->GetText(), "Max level");
    for (const int rank : {1, gears->UpgradeSystem().GetMaxRank(*fed)}) {
        gears->UpgradeSystem().SetGearRankAndLevel(*fed, rank, fed->Level());
        popup->Initialize({fed, fed->Data->Copy()});
        // At rank 1 the notice points to the next rank. At the highest rank there is none to point
        // to, so it stays hidden although the level is at its maximum.
        EXPECT_EQ(popup->Owner()->FindBelow("MaxLevelNotif")->IsActive(), rank == 1) << "its next rank";
    }
}

TEST_F(UpgradeTest, WhoLacksRankTokensReadsAWholeSentence) {
    const auto tokens = GetWallet()->Get(ItemNames::RankToken);
    tokens->Consume(tokens->Amount());
    // The last level is what a rank-up requires, so the tokens are the one thing missing.
    gears->UpgradeSystem().SetGearRankAndLevel(*fed, 1, gears->UpgradeSystem().GetMaxLevel(*fed));
    const auto screen = Open();
    screen->ActivateRankUpModule();
    EventSystem::Click(screen->Owner()->FindBelow("PurchaseRankup"));
    Step(3);
    EXPECT_EQ(TextOfBubble(), "Not enough rank tokens");
    Popup::TryGetActive<InfoPopupController>()->Close();
    Give(ItemNames::RankToken, 100);
    GetWallet()->Consume(ItemNames::BlueCoins, GetWallet()->GetAmount(ItemNames::BlueCoins));
    // Gives the closed bubble time to go, or its old text would be read below.
    Step(60);
    EventSystem::Click(screen->Owner()->FindBelow("PurchaseRankup"));
    Step(3);
    // Missing coins are handled without this bubble, so no text is expected here, unlike with
    // missing tokens.
    EXPECT_EQ(TextOfBubble(), "") << "only coins are missing";
}

TEST_F(UpgradeTest, OnlyWhoWantsToFeedHearsThatThereIsNoFood) {
    // Built without Open(), which would claim a gear to feed.
    const auto screen = OpenPage()->OpenUpgradeScreen();
    for (const bool wantsRank : {false, true}) {
        screen->Initialize(fed, nullptr);
        if (wantsRank) screen->ActivateRankUpModule();
        Step(3);
        // The popup is expected when the player is at feeding and not when he is at ranking up.
        // The test doesn't close the first round's popup, so the second round also needs it to go
        // away with the change of module.
        EXPECT_NE(bool(Popup::TryGetActive<CannotSacrificePopup>()), wantsRank);
    }
}

TEST_F(UpgradeTest, WhoChoosesHisLastSpareGearHearsThatTheDeckNeedsTheOthers) {
    // Leaves a gap in the deck, which one of the spare gears has to fill.
    gears->Deckbuilding().Unequip(gears->Deckbuilding().CurrentDeck()->GetDeck().at(7));
    const auto spare = Claim(ItemNames::GearEmber);
    const auto dummy = Claim(ItemNames::GearDummy);
    const auto screen = OpenPage()->OpenUpgradeScreen();
    for (const bool hasDummy : {true, false}) {
        if (!hasDummy) gears->Remove(dummy);
        screen->Initialize(fed, nullptr);
        Step(5);
        // Nothing has been chosen yet, and there is still food, so the screen may not complain in
        // either round.
        EXPECT_FALSE(Popup::TryGetActive<CannotSacrificePopup>());
        for (const auto& card : screen->Modules()->GetModule<LevelupModule>()->Feed()->GetViews())
            if (card->AssociatedGear() == spare) card->Select();
        Step(5);
        // With the dummy, something can still be fed after the spare gear is chosen. Without it,
        // the deck needs what remains, and the popup says so.
        EXPECT_NE(bool(Popup::TryGetActive<CannotSacrificePopup>()), hasDummy);
    }
}

TEST_F(UpgradeTest, ThePageKeepsNothingOfTheGearsBefore) {
    const auto full = Claim(ItemNames::GearViking), finished = Claim(ItemNames::GearViking);
    for (const ItemNames food : {ItemNames::GearViking, ItemNames::GearCaveman, ItemNames::GearDummy})
        Claim(food);
    auto& upgrades = gears->UpgradeSystem();
    // One gear has reached the last level of its rank, the other the last rank, so the screen has
    // to change between quite different states.
    upgrades.SetGearRankAndLevel(*full, 1, upgrades.GetMaxLevel(*full));
    upgrades.SetGearRank(*finished, upgrades.GetMaxRank(*finished));
    const auto activate = [](const UpgradeScreen& screen, int module) {
        const auto& modules = screen.Modules();
        const Ref<UpgradeModule> all[] = {modules->GetModule<LevelupModule>(),
                                          modules->GetModule<RankupModule>(),
                                          modules->GetModule<AbilitiesModule>()};
        modules->ActivateModule(all[module]);
    };
    // This screen is used through all rounds, and each round compares it with a fresh one that has
    // shown no other gear. A difference is something left over from before.
    const auto used = OpenPage()->OpenUpgradeScreen();
    // The order repeats gears after different predecessors, since leftovers depend on what was
    // shown last.
    for (const auto& gear : {fed, full, fed, finished, full, finished, fed}) {
        for (const int module : {1, 2, 0}) {
            const auto page = OpenPage();
            const auto fresh = page->OpenUpgradeScreen();
            for (const auto& screen : {used, fresh}) screen->Initialize(gear, nullptr);
            // Selects the cards on the used screen alone, to leave as much behind as possible for
            // the switch of modules to clear.
            for (const auto& card : used->Modules()->GetModule<LevelupModule>()->Feed()->GetViews())
                card->Select();
            for (const auto& screen : {used, fresh}) {
                // Goes to another module first, so that the wanted one is really entered and not
                // found open already: for module 1 that is 2, for the others 1.
                activate(*screen, module == 1 ? 2 : 1);
                activate(*screen, module);
            }
            // Animations must have ended on both screens, or the comparison would catch them at
            // different moments.
            Step(100);
            EXPECT_EQ(SortedLookOf(*used->Owner()), SortedLookOf(*fresh->Owner())) << module;
            // Removes the page at once, so that the fresh pages of the 21 rounds don't pile up.
            DestroyNow(page->Owner());
        }
    }
}

TEST_F(UpgradeTest, TheScreensOfTheirOwnDoTheSame) {
    const auto food = Claim(ItemNames::GearCaveman);
    const auto page = OpenPage();
    const auto feeding = page->OpenLevelup();
    feeding->Initialize(fed, [page] { page->OpenDeck(); });
    feeding->Feed()->GetViews().at(0)->Select();
    EventSystem::Click(feeding->Owner()->FindBelow("PurchaseButton"));
    EXPECT_EQ(gears->Inventory().IndexOf(food), -1);
    Step(10);
    Popup::TryGetActive<GearLevelupAnimationPopup>()->Skip();
    // Follows without a step, so Skip has to bring the result popup up before it returns.
    Popup::TryGetActive<GearLevelupPopup>()->Close();
    // Closing the result calls the function given to Initialize, which leads back to the deck.
    EXPECT_TRUE(page->ScreenSystem()->IsScreenOpened<DeckScreen>());

    const auto ranking = page->OpenRankup();
    for (int rank = 1; rank <= gears->UpgradeSystem().GetMaxRank(*fed); ++rank) {
        gears->UpgradeSystem().SetGearRank(*fed, rank);
        ranking->Initialize(fed, nullptr);
        // The label appears just where no further rank can be bought, so the loop goes through the
        // ranks up to the highest.
        EXPECT_EQ(ranking->Owner()->FindBelow("AtMaxRank")->IsActive(),
                  !gears->UpgradeSystem().CanRankUp(*fed));
    }
    EXPECT_FALSE(log.Contains(LogLevel::Exception, ""));
}

// Experience cards are a variant of the game.
TEST_F(UpgradeTest, ExperienceBuysAsManyLevelsAsItCovers) {
    const auto& upgrades = gears->UpgradeSystem();
    struct {
        double Experience;
        float SliderMax;
        int Level;  // the gear's level after a purchase with the slider at its end
    } cases[] = {
        {upgrades.GetExpToLevelUp(*fed, 3), 3, 4}, {upgrades.GetExpToLevelUp(*fed, 1), 1, 2}, {0, 1, 1}};
    for (const auto& each : cases) {
        gears->UpgradeSystem().SetGearRank(*fed, 1);
        // Empties the wallet, so that nothing from the round before adds to the experience of this
        // one.
        GetWallet()->Consume(ItemNames::Gxp, GetWallet()->GetAmount(ItemNames::Gxp));
        Give(ItemNames::Gxp, each.Experience);
        const auto popup = Popup::New<GearUpgradePopup>("", false).Build();
        popup->Initialize(
            fed, [] {}, [] {});
        const auto slider = popup->Owner()->GetComponentInChildren<Slider>(true);
        EXPECT_EQ(slider->MaxValue(), each.SliderMax);
        if (each.SliderMax > 1) slider->SetValue(slider->MaxValue());
        EventSystem::Click(popup->Owner()->FindBelow("PurchaseLevelup"));
        EXPECT_EQ(fed->Level(), each.Level);
        // A purchase closes the popup. It stays open in the round where nothing could be bought.
        EXPECT_EQ(popup->IsOpen(), each.Level == 1);
        popup->Close();
        Step(10);
        while (const auto show = Popup::TryGetActive<Popup>()) show->Close();
        Step(2);
    }
}

TEST_F(UpgradeTest, TheBarPassesEachLevelBetweenTwoPreviews) {
    const auto preview = Open()->Owner()->GetComponentInChildren<GearPreview>();
    int up = 0, down = 0;
    preview->onLevelup.Add([&] { ++up; });
    preview->onLeveldown.Add([&] { ++down; });
    // Three levels and 10 points more, so the bar ends at 10 within the fourth level.
    const double threeLevels = gears->UpgradeSystem().GetExpToLevelUp(*fed, 3) + 10;
    const auto card = preview->Owner()->GetComponent<GearView>();
    const double level = gears->UpgradeSystem().GetExpToLevelUp(*fed, 1);
    const std::string full = NumberExtension::Format(level, 1) + "/" + NumberExtension::Format(level, 1);
    double pending = 0;
    // The value is the whole experience to preview, not an addition. Going from three levels to 10
    // therefore runs the bar backwards.
    for (const double experience : {threeLevels, 10.0}) {
        const bool rises = experience > pending;
        bool isSteady = true, wasFull = false;
        preview->PreviewLevelup(experience);
        for (int frame = 0; frame < 400; ++frame) {
            Step(1);
            // The text reads like "(+123)": substr(2) leaves "123)" and std::stod takes the 123.
            // exchange stores it and hands back the value of the last frame for the comparison.
            const double before =
                std::exchange(pending, std::stod(card->XpBar->PendingXP->GetText().substr(2)));
            isSteady &= rises ? pending >= before : pending <= before;
            // At some frame the bar has to stand exactly at the end of the first level, full and
            // with just that much pending. A bar that jumped over the border would never show
            // this.
            wasFull |= card->XpBar->Xp->GetText() == full && pending == level;
        }
        EXPECT_TRUE(isSteady && wasFull) << experience;
        // Both previews end 10 points into a level, the first in the fourth and the second in the
        // first.
        EXPECT_EQ(card->XpBar->Xp->GetText().substr(0, 3), "10/");
        EXPECT_EQ(card->XpBar->PendingXP->GetText(), "(+" + NumberExtension::Format(experience) + ")");
    }
    EXPECT_EQ(up, 3);
    // On the way up there is one event for each of the three levels, on the way down a single one
    // for the whole fall.
    EXPECT_EQ(down, 1);
    preview->PreviewLevelup(0);
    Step(100);
    // With nothing to preview, the addition is hidden and doesn't read "(+0)".
    EXPECT_FALSE(card->XpBar->PendingXP->Owner()->IsActive());
    preview->PreviewRankup(false);
    EXPECT_EQ(card->XpBar->Xp->GetText().substr(0, 2), "0/") << "of the next rank's first level";
}

}  // namespace
}  // namespace ombrik

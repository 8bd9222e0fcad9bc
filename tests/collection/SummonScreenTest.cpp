/*
 * Plays through the summon page as a player would, with clicks, purchases, swipes and the back
 * key, and checks the gear inventory, the wallet and the popups afterwards. The fixture waits for
 * the starting gears and opens a GachaScreen; the tests then press something on its current screen
 * and follow the SummonAnimationPopup that comes up. Popups and animations advance through
 * StepUntil and Engine::Step, so a test has to step before it looks at something that opens or
 * moves late. Where the purchase doesn't matter, a SummonResult built by hand goes straight to
 * PlayVisuals.
 */
#include "collection/reveal/SummonScreen.h"
#include "framework/Realtime.h"

#include "collection/reveal/BannerFeatureViews.h"
#include "collection/reveal/BannerNavigationBar.h"
#include "collection/reveal/DropRatesPopup.h"
#include "collection/reveal/GachaScreen.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/summon/BannerLinkedFeature.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "collection/summon/SummonTables.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardLook.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"
#include "tests/Game.h"
#include "tests/LookOf.h"

namespace ombrik {
namespace {

class SummonScreenTest : public GameTest {
protected:
    SummonScreenTest() {
        // The members below are initialized before this body runs, so gears can be used here.
        // Tests index into the inventory at once, with gears[0] for one, which needs the gears to
        // be there first.
        StepUntil([&] { return gears.Count() > 0; });
        page = Instantiate(Assets::Load<SceneObject>("collection/SummonPage"), UIManager::Instance()->Owner())
                   ->GetComponent<GachaScreen>();
        page->Open();
    }
    // Looks the button up anew at each call, below whatever screen the page shows then. The click
    // is handled within the call, without a step, so a test can check at once what a press has
    // done.
    void Press(const char* name) const {
        EventSystem::Click(page->CurrentScreen()->Owner()->FindBelow(name));
    }
    // Empty while no reveal is open, which is why conditions ask for Reveal() before they use it.
    // Don't keep the result across a repeated summon: the old popup closes and another one opens.
    static Ref<SummonAnimationPopup> Reveal() { return Popup::TryGetActive<SummonAnimationPopup>(); }
    // The button for another summon appears when the cards have been turned over, so its active
    // flag serves as the sign. A summon without a price leaves it hidden, and a test of that has
    // to wait for RevealClickTriggered instead.
    static bool AreRevealed(const SummonAnimationPopup& popup) {
        return popup.Owner()->FindBelow("PurchaseButton")->IsActive();
    }

    // A reference to the live inventory: Count() changes with each claim, so tests store the count
    // they start from.
    const Inventory<Gear>& gears = GetGearService()->Inventory();
    Ref<GachaScreen> page;
};

TEST_F(SummonScreenTest, TheSummonIsOwnedBeforeThePortalOpensAndMayBeRepeatedFromTheReveal) {
    const int before = gears.Count();
    int finished = 0;
    page->CurrentScreen()->OnAnimFinished.Add([&] { ++finished; });
    Press("SummonX1Button");  // the first summon is free
    // No step lies between the press and this check. The gear must therefore come with the
    // purchase and not with the end of the animation, or a player who quits during the show would
    // lose it.
    EXPECT_EQ(gears.Count(), before + 1);
    ASSERT_TRUE(StepUntil([] { return Reveal() && AreRevealed(*Reveal()); }));

    // The player can't pay for another one: the reveal closes, and that's all.
    Reveal()->Owner()->FindBelow("PurchaseButton")->GetComponent<PurchaseButton>()->Purchase();
    // The refused purchase must leave the inventory alone, and the page must still report the end
    // of its animation, which the handler above counts.
    EXPECT_EQ(gears.Count(), before + 1);
    EXPECT_TRUE(StepUntil([&] { return finished == 1; }));
}

// It shrank by a third there as each summon began.
TEST_F(SummonScreenTest, ThePortalKeepsItsSizeInWideWindows) {
    // The size is set and stepped once before the portal is measured, so that the measured scale
    // already belongs to the wide layout.
    Display::SetSize(1920, 1080);
    Engine::Step(0.1);
    const auto portal = page->CurrentScreen()->Owner()->FindBelow("Portal");
    const float size = portal->Scale().X;
    Press("SummonX1Button");
    Engine::Step(0.01);
    // A ratio, because the scale itself depends on the window. A portal that shrank by a third
    // would give about 0.67, far outside the tolerance of 0.05.
    EXPECT_NEAR(portal->Scale().X / size, 1, 0.05f);
}

// Changing from a summon without gems to one paid with gems needs a confirmation. The test meets
// that rule twice, after the free summon and after a video, and checks in between that a second
// gem purchase in a row isn't questioned.
TEST_F(SummonScreenTest, GemsAreNotTakenByTheTapThatSpentTheLastToken) {
    const auto wallet = GetWallet();
    // Enough for the gem purchases below, so when one of them gives nothing, the reason is the
    // question and not an empty wallet.
    wallet->Add(ItemNames::Diamonds, 1000);
    // Returns false if the purchase gave no gear at once. Otherwise it waits for the old reveal to
    // go before it waits for turned cards; without the first wait, the old reveal, whose cards are
    // turned already, would satisfy the second. On the first call no reveal is open and the first
    // wait ends immediately.
    const auto summon = [&](const Ref<PurchaseButton>& button) {
        const int before = gears.Count();
        button->Purchase();
        if (gears.Count() == before) return false;
        StepUntil([] { return !Reveal(); });
        return StepUntil([] { return Reveal() && AreRevealed(*Reveal()); });
    };
    const auto again = [] {
        return Reveal()->Owner()->FindBelow("PurchaseButton")->GetComponent<PurchaseButton>();
    };
    ASSERT_TRUE(
        summon(page->CurrentScreen()->Owner()->FindBelow("SummonX1Button")->GetComponent<PurchaseButton>()));
    EXPECT_FALSE(summon(again()));
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<ConfirmationPopup>()); }));
    // The question comes before the payment: the full 1000 must still be there while the popup is
    // open.
    EXPECT_EQ(wallet->GetAmount(ItemNames::Diamonds), 1000);
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    EXPECT_LT(wallet->GetAmount(ItemNames::Diamonds), 1000);
    // The confirmation bought the summon without the helper above, so its two waits are repeated
    // here.
    StepUntil([] { return !Reveal(); });
    ASSERT_TRUE(StepUntil([] { return Reveal() && AreRevealed(*Reveal()); }));
    EXPECT_TRUE(summon(again())) << "it has asked";

    Reveal()->Close();
    // Counted anew, since the purchases so far have added gears.
    const int before = gears.Count();
    GetRemoteConfiguration<ABGachaTimers>()->RVApparitionLevel = 0;
    const auto video = page->CurrentScreen()->Owner()->FindBelow("Video");
    ASSERT_TRUE(StepUntil([&] { return !Reveal() && video->IsActiveInHierarchy(); }));
    video->GetComponent<PurchaseButton>()->Purchase();
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<LocalAdvert>()); }));
    Scenes::FindFirst<LocalAdvert>()->Close();
    // Twenty steps of 0.1 make two seconds. A reward wrongly given for the closed advert might
    // come some frames late, and a check right after Close() would miss it.
    for (int frame = 0; frame < 20; ++frame) Engine::Step(0.1);
    EXPECT_EQ(gears.Count(), before) << "nobody has seen it to its end";
    // The first advert is used up, and the button can start another one only when one is ready.
    ASSERT_TRUE(StepUntil(&Grindle::IsRewardedVideoAvailable));
    video->GetComponent<PurchaseButton>()->Purchase();
    // This time nobody closes the advert, so stepping carries it to its end, and the gear and the
    // reveal follow.
    ASSERT_TRUE(StepUntil([&] { return gears.Count() > before && Reveal() && AreRevealed(*Reveal()); }));
    EXPECT_FALSE(summon(again())) << "nor by the tap after a video";
    Reveal()->Close();
    EXPECT_TRUE(StepUntil([&] { return !Reveal() && !video->IsActiveInHierarchy(); }))
        << "the next one has to wait";
}

// A phone may be put aside on this page for the night.
TEST_F(SummonScreenTest, TokensThatArriveLateAreTakenBeforeGems) {
    const auto button =
        page->CurrentScreen()->Owner()->FindBelow("SummonX10Button")->GetComponent<PurchaseButton>();
    GetWallet()->Add(ItemNames::Diamonds, 10000);
    // The same button is asked for its transaction again after each change of the wallet. With
    // gems and no tokens, gems are the price.
    EXPECT_TRUE(BannerSO::IsGemTransaction(button->Transaction()));
    // Ten tokens just suffice for ten summons, as the check with nine below shows. There is no
    // step before the next check, so the button has to take notice of new tokens by itself.
    GetWallet()->Add(ItemNames::MysterySummonToken, 10);
    EXPECT_FALSE(BannerSO::IsGemTransaction(button->Transaction()));
    GetWallet()->Get(ItemNames::MysterySummonToken)->Consume(1);
    Engine::Step(0.1);
    EXPECT_TRUE(BannerSO::IsGemTransaction(button->Transaction())) << "nine are too few";
}

TEST_F(SummonScreenTest, OffersTheFreeSummonAgainOnceItIsDue) {
    const auto isFree = [&] {
        return page->CurrentScreen()
            ->Owner()
            ->FindBelow("SummonX1Button")
            ->GetComponent<PurchaseButton>()
            ->IsFree();
    };
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    // Lets the date follow the engine's clock, so that stepped hours count as real ones. The time
    // stepped so far is subtracted first to avoid a jump: if 5 seconds have passed and it is
    // 12:00:05, start is 12:00:00 and the clock still says 12:00:05.
    Clock::ReplaceUtc([start = Clock::UtcNow() - TimeSpan::FromSeconds(Clock::UnscaledTime())] {
        return start + TimeSpan::FromSeconds(Clock::UnscaledTime());
    });
    ASSERT_TRUE(isFree());
    Press("SummonX1Button");
    ASSERT_TRUE(StepUntil([] { return Reveal() && AreRevealed(*Reveal()); }));
    Reveal()->Close();
    ASSERT_TRUE(StepUntil([] { return !Reveal(); }));
    EXPECT_FALSE(isFree());
    // 13 * 3600 is 46800 seconds, a night in one call. The five single steps after it give the
    // open page time to notice that the summon is due.
    Engine::Step(13 * 3600, 0.1);
    for (int i = 0; i < 5; ++i) Engine::Step(1);
    EXPECT_TRUE(isFree());
    // The page and the manager have to agree, since the manager's answer is asked for without the
    // page, too.
    EXPECT_TRUE(SummonManager::Instance()->HasFreeSummonUp());
}

TEST_F(SummonScreenTest, CardsLieFaceDownUntilATapTurnsAllOver) {
    SummonResult ten;
    // This claimed gear is meant to be the best of the ten. The nine others are taken from the
    // inventory, and the modulo starts over at gears[0] if it holds fewer than ten.
    ten.Rewards = GetItemService()->Reward().Claim(ItemNames::GearSamurai, 1, TransactionLocation::None);
    for (int i = 1; i < 10; ++i) ten.Rewards.push_back({gears[i % gears.Count()], 1, {}});
    // Both entries point to gears that are among the cards as well: gears[1] is the second card
    // and gears[2] the third.
    ten.Broken.push_back(gears[1]);
    ten.NewItems.push_back(gears[2]);
    page->CurrentScreen()->PlayVisuals(ten);
    Clock::SetTimeScale(0);  // who presses "Play" at once may have paused the run before the cards come
    // The time scale stays 0 until the test ends, so this wait and those below succeed only if the
    // reveal runs on unscaled time.
    ASSERT_TRUE(StepUntil([] { return Reveal() && Reveal()->SummonViews().size() == 10; }));
    const auto glow = page->CurrentScreen()->Owner()->FindBelow("Glow")->GetComponent<Image>();
    // The alpha is set to 1 on the glow because it may be fading just now; only the hue is
    // compared.
    EXPECT_EQ(glow->Color().WithAlpha(1), ten.Rewards[0].Item->Rarity()->Colors.CardColor)
        << "of the best one";
    const auto tap = [] { EventSystem::Click(PopupSystem::Current()->Owner()->FindBelow("Backdrop")); };
    const auto withRays = [] {
        return std::ranges::count_if(Reveal()->SummonViews(), [](const auto& card) {
            return card->Owner()->FindBelow("Burst")->IsActive();
        });
    };
    Engine::Step(0.3);
    EXPECT_EQ(withRays(), 0);
    tap();  // too early
    EXPECT_FALSE(Reveal()->RevealClickTriggered);
    // Taps are ignored for a while after the cards come, for how long is left open here. The
    // condition therefore taps again at each poll until one is accepted.
    ASSERT_TRUE(StepUntil([&] {
        tap();
        return Reveal()->RevealClickTriggered;
    }));
    ASSERT_TRUE(StepUntil([] { return AreRevealed(*Reveal()); }));
    EXPECT_EQ(withRays(), 1) << "the best one";
    // NewItems has an entry, yet with ten cards on the table a single line about a new gear
    // couldn't say which card it means.
    EXPECT_FALSE(Reveal()->Owner()->FindBelow("NewGearSummonedText")->IsActive()) << "which of them?";
    EXPECT_EQ(Reveal()->Owner()->FindBelow("BottomText")->GetComponent<Text>()->GetText(), "Tap to close");
    const auto turn = [] {
        return Reveal()->SummonViews().back()->Owner()->FindBelow("Turns")->LocalRotation().ToEuler().Y;
    };
    Engine::Step(0.5);
    const float before = turn();
    EXPECT_TRUE(StepUntil([&] { return turn() != before; })) << "they sway on";
    tap();
    EXPECT_TRUE(StepUntil([] { return !Reveal(); }));
    const Color usual = SummonManager::Instance()->GetCurrentBanners().front()->ButtonArtworkGlowColor();
    EXPECT_TRUE(StepUntil([&] { return glow->Color().WithAlpha(1) == usual; })) << "for the next summon";
}

TEST_F(SummonScreenTest, ASummonThatOthersHaveEarnedIsClaimedOnceAndLeadsBackToItsPopup) {
    const auto earned = std::dynamic_pointer_cast<AdditionalSummon>(
        SummonManager::Instance()->GetCurrentBanners().front()->Features().front());
    // One more than the target, so that something is left after the claim: 51 - 50 gives the
    // "1/50" that is read at the end.
    earned->IncrementSummonsAmount(earned->GetTargetAmount() + 1);
    const auto mark = page->CurrentScreen()->Owner()->FindBelow("AvailableRoot");
    EXPECT_TRUE(StepUntil([&] { return mark->IsActive(); }));
    Popup::New<SummonPopup>().OnOpen([&](SummonPopup& popup) { popup.Initialize(earned); });
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<SummonPopup>()); }));
    const auto window = Popup::TryGetActive<SummonPopup>()->Owner()->FindBelow("Root");
    // The popup stays open under the reveal and is hidden by its alpha, so window and group remain
    // usable for the whole test.
    const auto group = window->GetComponent<CanvasGroup>();
    const int before = gears.Count();
    // Both clicks come without a step in between, as from a quick double tap. The claim has to be
    // used up within the first one.
    for (int tap = 0; tap < 2; ++tap) EventSystem::Click(window->FindBelow("Summon"));
    EXPECT_EQ(gears.Count(), before + 1);
    ASSERT_TRUE(StepUntil([] { return Reveal() && Reveal()->RevealClickTriggered; }));
    EXPECT_EQ(group->Alpha(), 0) << "the card lies below it";
    EXPECT_FALSE(AreRevealed(*Reveal())) << "there is no price for another one";
    Reveal()->Close();
    // Alpha alone isn't enough: a window that is visible but not interactable would leave the
    // player stuck.
    EXPECT_TRUE(StepUntil([&] { return group->Alpha() == 1 && group->IsInteractable(); }));
    EXPECT_EQ(window->FindBelow("ProgressText")->GetComponent<Text>()->GetText(), "1/50");
    EXPECT_TRUE(StepUntil([&] { return !mark->IsActive(); }));
}

TEST_F(SummonScreenTest, ADuplicateIsForFeedingUnlessExperienceCardsAreInUse) {
    SummonResult one;
    one.Rewards.push_back({gears[0], 1, {}});
    // Shows the result once and returns whether the card is marked as New and as Known, in that
    // order. It waits until the reveal is gone, or the next call would read the old card.
    const auto marks = [&] {
        page->CurrentScreen()->PlayVisuals(one);
        EXPECT_TRUE(StepUntil([] { return Reveal() && AreRevealed(*Reveal()); }));
        const auto card = Reveal()->SummonViews()[0]->Owner();
        const std::pair shown(card->FindBelow("New")->IsActive(), card->FindBelow("Known")->IsActive());
        Reveal()->Close();
        EXPECT_TRUE(StepUntil([] { return !Reveal(); }));
        return shown;
    };
    EXPECT_EQ(marks(), std::pair(false, true));
    one.NewItems.push_back(gears[0]);
    EXPECT_EQ(marks(), std::pair(true, false));
    one.NewItems.clear();
    GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate = true;
    // NewItems is empty again and experience cards are switched on, so neither mark may show: the
    // gear isn't new, and duplicates aren't food in this variant.
    EXPECT_EQ(marks(), std::pair(false, false));
}

TEST_F(SummonScreenTest, ExperienceComesInTheRarityOfItsCard) {
    using enum ItemNames;
    // Counts up with the list below, which must therefore stay in ascending rarity: 0 is expected
    // for GxpCardCommon and 4 for GxpCardLegendary.
    int order = 0;
    for (const ItemNames card :
         {GxpCardCommon, GxpCardUncommon, GxpCardRare, GxpCardEpic, GxpCardLegendary}) {
        const auto reward = GetItemService()->Reward().Claim(card, 1, TransactionLocation::Packs).at(0);
        EXPECT_EQ(RarityWith(reward.Options, reward.Item->Rarity())->Order, order++);
    }
}

TEST_F(SummonScreenTest, TheBackKeyTurnsTheCardsOverAndThenLeaves) {
    // Two cards, because a single one turns over without a tap and would leave the first press
    // nothing to do.
    page->CurrentScreen()->PlayVisuals(
        {.Rewards = {{gears[0], 1, {}}, {gears[0], 1, {}}}, .NewItems = {}, .Broken = {}});
    ASSERT_TRUE(StepUntil([] { return Reveal() && Reveal()->SummonViews().size() == 2; }));
    const auto goBack = [] {
        Input::PressKey(KeyCode::Escape);
        Input::ReleaseKey(KeyCode::Escape);
        Engine::Step(1.0 / 60);
        EventSystem::Click(PopupSystem::Current()->Owner()->FindBelow("Backdrop"));  // as the key does
    };
    ASSERT_TRUE(StepUntil([&] {
        goBack();
        return Reveal()->RevealClickTriggered;
    }));
    // The reveal may have closed since the last poll, and goBack needs a current popup to click
    // on, so it's called only while there is one.
    EXPECT_TRUE(StepUntil([&] {
        if (Reveal()) goBack();
        return !Reveal();
    }));
}

TEST_F(SummonScreenTest, TheChancesThatPlayersReadAddUpToAllOfThem) {
    Press("InfosButton");
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<DropRatesPopup>()); }));
    double ofRarities = 0, ofItems = 0;
    // Adds up the percentages as they are printed. One in brackets belongs to a rarity, a bare one
    // to an item: "(29%)" is read from behind the bracket and adds 29 to ofRarities, "1.5%" is
    // read from its start and adds 1.5 to ofItems. std::stod stops at the percent sign.
    for (const auto& text : Popup::TryGetActive<DropRatesPopup>()->Owner()->GetComponentsInChildren<Text>()) {
        const std::string shown = text->GetText();
        if (!shown.ends_with('%') && !shown.ends_with("%)")) continue;
        const auto bracket = shown.rfind('(');
        (bracket == std::string::npos ? ofItems : ofRarities) +=
            std::stod(shown.substr(bracket == std::string::npos ? 0 : bracket + 1));
    }
    // The printed figures are rounded, so their sum may miss 100 by a little.
    EXPECT_NEAR(ofRarities, 100, 0.1);
    EXPECT_NEAR(ofItems, 100, 0.1);
}

TEST_F(SummonScreenTest, ASwipeLeadsToTheBannerOnItsSide) {
    std::string chosen;
    page->BannerNavigationBar()->OnBannerSelected.Add(
        [&](const Ref<BannerSO>& banner) { chosen = banner->ID; });
    // Returns the banner chosen last. If the page doesn't take the drag, chosen keeps its old
    // value, which is how the steep swipe below is recognized. The 60 frames give the banners a
    // second to move.
    const auto swipe = [&](Vec2 way) {
        PointerEvent event;
        event.Position = way;
        if (page->TakesDrag(event)) page->OnBeginDrag(event);
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
        return chosen;
    };
    // Declared in this order on purpose: the swipe to the left runs first and leads to next, then
    // the one to the right leads back to first.
    const std::string next = swipe({-50, 20}), first = swipe({50, 20});
    EXPECT_NE(next, first);
    EXPECT_EQ(swipe({20, 50}), first) << "it scrolls the page";
    EXPECT_EQ(swipe({-50, 20}), next);
}

TEST_F(SummonScreenTest, BannersGoRoundOrStandSideBySide) {
    // A second page that is never opened. Its bar gets its banners from the test, which makes
    // their number and order known.
    const auto bar =
        Instantiate(Assets::Load<SceneObject>("collection/SummonPage"), UIManager::Instance()->Owner())
            ->GetComponent<GachaScreen>()
            ->BannerNavigationBar();
    const auto& all = SummonManager::Instance()->GetAllBanners();
    std::string chosen;
    bar->OnBannerSelected.Add([&](const Ref<BannerSO>& banner) { chosen = banner->ID; });
    // Waits 40 frames, two thirds of a second, so that the bar has come to rest before the next
    // click.
    const auto click = [&](const Ref<SceneObject>& target) {
        EventSystem::Click(target);
        for (int frame = 0; frame < 40; ++frame) Engine::Step(1.0 / 60);
        return chosen;
    };
    bar->Initialize({all[0], all[1], all[2]});
    Engine::Step(0.3);
    const std::string first = SortedLookOf(*bar->Owner());
    // Clicked without stepping, so the click in the next line arrives while the bar is still
    // moving. Were both counted, all[2] would be chosen.
    EventSystem::Click(bar->RightButton()->Owner());
    EXPECT_EQ(click(bar->RightButton()->Owner()), all[1]->ID) << "two taps at once are one";
    EXPECT_EQ(click(bar->RightButton()->Owner()), all[2]->ID);
    EXPECT_EQ(click(bar->RightButton()->Owner()), all[0]->ID);
    EXPECT_EQ(SortedLookOf(*bar->Owner()), first) << "once round";
    // With all[0] chosen, the button at index 0 shows its left neighbour in the circle, all[2].
    // Two clicks on the left arrow then lead over all[1] back to all[0], and the bar must look as
    // it did at first.
    EXPECT_EQ(click(bar->GetBannerButtonAtIndex(0)->Owner()), all[2]->ID);  // the banner on the left
    for (int i = 0; i < 2; ++i) click(bar->LeftButton()->Owner());
    EXPECT_EQ(SortedLookOf(*bar->Owner()), first) << "and back";

    const auto seen = bar->Owner()->GetComponentsInChildren<BannerButton>();
    EXPECT_EQ(seen.size(), 3u);  // each banner once

    bar->Initialize({all[0], all[1]});  // too few banners to scroll in a circle
    EXPECT_EQ(chosen, all[0]->ID);
    EXPECT_EQ(click(bar->GetBannerButtonAtIndex(1)->Owner()), all[1]->ID);
    // The second Initialize must remove the three earlier buttons, not just add two.
    EXPECT_EQ(bar->Owner()->GetComponentsInChildren<BannerButton>().size(), 2u);
    EXPECT_EQ(click(bar->GetBannerButtonAtIndex(0)->Owner()), all[0]->ID);
    for (const auto& arrow : {bar->RightButton(), bar->LeftButton()}) {  // both always lead somewhere
        // With two banners both arrows do the same: each leads to the other banner, and a second
        // click leads back.
        EXPECT_EQ(click(arrow->Owner()), all[1]->ID);
        EXPECT_EQ(click(arrow->Owner()), all[0]->ID);
    }
}

}  // namespace
}  // namespace ombrik

/*
 * Plays pointing steps in the real lobby the way a player meets them: JSON steps run on the
 * lobby's TutorialSystem, fingers appear on its overlay, and simulated taps at their positions
 * drive the lesson on. Tests that need a player call Begin and then follow the fingers, while
 * steps that end by themselves go through Play. The last two tests start no lesson and call the
 * overlay directly to check where finger, dialog and highlight lie. Time passes in engine frames,
 * so a wait is a number of steps and not a sleep.
 */
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearView.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "collection/skilltree/SkillTreeViewController.h"
#include "commerce/chains/LiveOpsManager.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/IFeature.h"
#include "liveops/package/TeskerLive.h"
#include "platform/content/Assets.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/input/Input.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "run/blessings/BlessingsPopUp.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialTarget.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {
namespace {

using testing::HasSubstr;

class PointingStepsTest : public LobbyStepsTest {
protected:
    // Runs whole frames of a 60th of a second, so a remainder costs a full frame: 0.04 seconds
    // take three of them.
    static void Pass(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / 60) Engine::Step(1.0 / 60);
    }
    // Taps where the finger points, until the lesson is over. Returns the number of taps.
    int FollowFingers() const {
        // A round taps at whichever of the three fingers are active and then gives the lesson half
        // a second to react. The limit of 20 ends the loop when a finger keeps pointing although
        // the taps achieve nothing.
        int taps = 0;
        for (; !IsOver() && taps < 20; Pass(0.5)) {
            for (const auto type : {FingerType::Show, FingerType::Click, FingerType::Idle}) {
                const auto finger = system->UI()->GetFinger(type);
                if (!finger->IsActiveInHierarchy()) continue;
                Input::Tap(Vec2::Of(finger->Position()));
                ++taps;
            }
        }
        return taps;
    }
    static Ref<SceneObject> Target(const char* id) {
        return TutorialTargetRegistry::Instance()->GetTarget(id);
    }
};

TEST_F(PointingStepsTest, FingersLeadFromAnyPageIntoTheFight) {
    Play(R"([{"SimulateClickOnTab": "Deck"}, {"ShowDialogStep": {"text": "Hello", "textType": "Plain"}}])");
    EXPECT_EQ(system->UI()->Dialog()->GetText(), "Hello");
    const auto face = system->UI()->Dialog()->Owner()->FindBelow("CharacterImage")->GetComponent<Image>();
    EXPECT_EQ(face->Sprite(), Assets::Load<Sprite>("tutorial/Caveman"));
    Begin(R"(["LeadPlayerToStartFight", "CloseDialogStep"])");
    EXPECT_EQ(FollowFingers(), 2);
    EXPECT_TRUE(IsOver());
    EXPECT_FALSE(system->UI()->IsBlocking());
    EXPECT_TRUE(StepUntil([] { return GamePhase::Current() != GameState::Pregame; }));
}

TEST_F(PointingStepsTest, AFingerPointsAtTheFirstOfferOfAChainUntilItIsBought) {
    GetLiveOpsManager()->SetTrackingEventSource("badge", "main_menu");
    Tesker::TeskerLive::FeatureClient()->GetFeatureById("welcome")->TryTrigger("", true);
    Pass(1);
    // The same step is played twice. The first time one tap buys the offer; the second time there
    // is nothing left to point at, so the step has to end without a tap instead of waiting for
    // one.
    for (const int taps : {1, 0}) {
        Begin(R"([{"ChainedOfferStep": {"fingerType": "Click"}}])");
        Pass(0.5);
        EXPECT_EQ(FollowFingers(), taps);
        EXPECT_TRUE(IsOver());
    }
}

TEST_F(PointingStepsTest, ThePlayerBuysAsManySkillsAsTheLessonSays) {
    Begin(
        R"([{"AddCurrency": {"currenciesToAdd": {"items/GreenCoins": 10000}}}, {"SimulateClickOnTab": "Skill"},
              "DisableUIInteraction", {"LoopThroughSkillTreeNodes": {"fingerType": "Click", "maxSkillCount": 2}}])");
    const auto tree = [] { return GetMainMenuSubScreen<SkillTreeViewController>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(tree()); }));
    for (int frame = 0; frame < 60; ++frame) {
        // The speed is set anew before each frame, so that the tree is surely still moving when
        // the finger is checked below.
        tree()->ScrollRect()->SetVelocity({0, -10});
        Engine::Step(1.0 / 60);
    }
    EXPECT_FALSE(system->UI()->GetFinger(FingerType::Click)->IsActiveInHierarchy())
        << "the tree still glides";
    EXPECT_EQ(FollowFingers(), 2);
    int bought = 0;
    // The bought nodes are counted over all columns, because the lesson is free to choose where
    // the two skills lie.
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column)
        bought += SkillTreeManager::NodesBought(column);
    EXPECT_EQ(bought, 2);
    const auto coins = GetWallet()->Get(ItemNames::GreenCoins);
    // With an empty wallet the step has to end by itself: Play taps nothing and fails if the
    // lesson is still running.
    coins->Consume(coins->Amount());
    Play(
        R"([{"LoopThroughSkillTreeNodes": {"fingerType": "Click"}}])");  // nobody is led to what he can't pay
}

TEST_F(PointingStepsTest, AFingerGoesWithTheFreeBlessingAtWhichItPoints) {
    GetRemoteConfiguration<ABTestingFTUE>()->FreeBlessings = {BlessingType::Health};
    const auto blessings = Popup::New<BlessingsPopUp>().Build()->Owner();
    Pass(1);
    Begin(R"(["SetFreeBlessingsStep", {"LoopThroughFreeBlessingsStep": {"fingerType": "Click"}}])");
    Pass(1);
    const auto finger = system->UI()->GetFinger(FingerType::Click);
    ASSERT_TRUE(finger->IsActiveInHierarchy());
    const Vec3 before = finger->Position(), step{0, -20, 0};
    // The popup is pushed down by 20 while the finger is already shown. A finger that was placed
    // just once would stay 20 away, far beyond the tolerance of 1.
    blessings->SetPosition(blessings->Position() + step);
    Pass(0.1);
    EXPECT_LT(Distance(finger->Position(), before + step), 1);
}

TEST_F(PointingStepsTest, EachGiftOfTheShopIsReportedByItsName) {
    GetRemoteConfiguration<ABTestingFTUE>()->Activate = true;
    Play(R"([{"SimulateClickOnTab": "IAPShop"}, {"ScrollShopToPosition": "UIShop_FreeGifts"}])");
    // Read right after the scrolling step is over and compared a second later: the step may end
    // only when the list has come to rest, or a finger shown next would miss its target.
    const Vec3 place = Target("UIShop_FreeGifts")->Position();
    Pass(1);
    EXPECT_EQ(Target("UIShop_FreeGifts")->Position(), place) << "the shop still glides";
    Begin(R"([{"SimulateClickOnTab": "IAPShop"}, {"LoopThroughFreebies": {"fingerType": "Click"}}])");
    EXPECT_EQ(FollowFingers(), 3);
    // The order matters as well as the names: a record is made for each gift in the order in which
    // the fingers led to them.
    EXPECT_THAT(GetData<GameVariables>()->CompletedTutorialFunnelSteps,
                testing::ElementsAre("gem_freebie_claimed", "blue_freebie_claimed", "green_freebie_claimed"));
}

TEST_F(PointingStepsTest, ElementsCanBeSwitchedAndMoved) {
    const auto tab = Target("UIMenu_SummonTab");
    Play(R"([{"SetComponentsActive": {"targetIDs": ["UIMenu_SummonTab"], "value": false}}])");
    // This step switches off the component and not the object, so the tab keeps its place in the
    // registry and can be found again by its ID.
    EXPECT_FALSE(tab->GetComponent<Button>()->IsEnabled());
    EXPECT_EQ(Target("UIMenu_SummonTab"), tab);
    // An ID that nobody bears must not stop the step: the tab named before it is still switched
    // off, and the lesson ends.
    Play(R"([{"SetActive": {"targetIDs": ["UIMenu_SummonTab", "Nobody"], "value": false}}])");
    EXPECT_FALSE(tab->IsActive());
    const auto fight = Target("UIMenu_FightButton");
    Play(R"([{"SiblingIndex": {"targetID": "UIMenu_FightButton", "type": "SetAsFirstSibling"}}])");
    EXPECT_EQ(fight->SiblingIndex(), 0);
}

TEST_F(PointingStepsTest, CardsOfTheDeckAreFoundAndHighlighted) {
    Play(R"(["ClearAllInventory", {"SimulateClickOnTab": "Deck"}, "ScrollToDummyAndHighlight",
             {"ScrollDeckToPosition": {"itemName": "GearRock"}}])");
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::Contains(
                    HasSubstr("Gear with ID 'GearRock' not found in inventory (excluding equipped gears).")));
    // With an empty inventory there is no card to highlight, so none may have been moved onto the
    // overlay.
    EXPECT_EQ(system->UI()->Owner()->GetComponentInChildren<GearView>(), nullptr);

    Play(
        R"([{"AddGearsToInventory": {"gearsToAdd": [{"gear": "items/Dummies/EvilCorp", "quantity": 1}]}}, "ScrollToDummyAndHighlight"])");
    Pass(0.3);
    // A highlighted element hangs below the overlay for as long as it is highlighted, which is why
    // the card is looked for there and has to be gone from there in the end.
    const auto card = system->UI()->Owner()->GetComponentInChildren<GearView>();
    ASSERT_TRUE(card);
    EXPECT_TRUE(card->AssociatedGear()->IsDummy());
    Play(R"([{"HideHighlight": true}])");
    EXPECT_FALSE(card->Owner()->IsBelow(*system->UI()->Owner()));
}

// On phones, tablets and wide screens.
TEST_F(PointingStepsTest, NoFingerLeavesTheScreenAndNoDialogCoversItsTarget) {
    TutorialUISystem& ui = *system->UI();
    for (const Vec2 size : {Vec2{720, 1280}, {1080, 2340}, {1536, 2048}, {1280, 720}}) {
        Display::SetSize(int(size.X), int(size.Y));
        // Gives the layout time to settle in the new size before the rectangles of the targets are
        // read.
        Pass(0.5);
        const Rect screen{0, 0, size.X, size.Y};
        for (const auto& target : Scenes::FindAll<TutorialTarget>()) {
            const Rect area = RectTransform::Of(*target->Owner())->WorldRect();
            // Targets on other pages or beyond the edge of a list have their centre off the
            // screen. No finger could point at them without leaving it.
            if (!screen.Contains(area.Center())) continue;
            SCOPED_TRACE(Format("{0} at {1}x{2}", target->TargetID, size.X, size.Y));
            ui.ShowFinger({.Type = FingerType::Click}, target->Owner());
            ui.Say(ItemNames::GearCaveman, "Look here!");
            Pass(0.1);
            const auto finger = ui.GetFinger(FingerType::Click);
            const Rect hand = RectTransform::Of(*finger)->WorldRect();
            EXPECT_TRUE(area.Contains(Vec2::Of(finger->Position())));
            // Two opposite corners are enough: if both lie on the screen, so does the whole
            // upright rectangle between them.
            EXPECT_TRUE(screen.Contains(hand.Min()) && screen.Contains(hand.Max()));
            const auto box = RectTransform::Of(*ui.Owner()->FindBelow("Box"))->WorldRect();
            EXPECT_FALSE(box.Overlaps(area));
            EXPECT_TRUE(screen.Contains(box.Min()) && screen.Contains(box.Max()));
        }
    }
}

// It lay on the card of the dummy for a moment, and then jumped away.
TEST_F(PointingStepsTest, ADialogNeverCoversWhatIsHighlightedWithIt) {
    TutorialUISystem& ui = *system->UI();
    for (const auto& target : Scenes::FindAll<TutorialTarget>()) {
        // Taken before the highlight, which hangs the element below another parent. The dialog is
        // compared with the place where the player saw the element.
        const Rect area = RectTransform::Of(*target->Owner())->WorldRect();
        if (!Rect{0, 0, Display::Size().X, Display::Size().Y}.Contains(area.Center())) continue;
        SCOPED_TRACE(target->TargetID);
        ui.Highlight({target->Owner()}, true);
        ui.Say(ItemNames::GearCaveman, "Look here!");
        // Just three frames, so that a dialog which starts on top of the element and moves aside
        // later is caught.
        Pass(0.04);
        EXPECT_FALSE(RectTransform::Of(*ui.Owner()->FindBelow("Box"))->WorldRect().Overlaps(area));
        // Each target needs its element back in place before the next one is measured, since one
        // target may lie within another.
        ui.HideHighlight(true, true);
    }
}

}  // namespace
}  // namespace ombrik

/*
 * Checks how the lessons' overlay points, blocks, highlights and speaks, on a small screen of
 * three buttons instead of the whole game. The fixture builds the screen first and the overlay
 * after it, then counts the clicks on the second button, which is the target in most tests. Taps
 * go through the simulated input, so that blocker, interceptor, popups and buttons compete for
 * them as in the game. Several tests put the overlay into a state, change the screen beneath it
 * and check that both come back unharmed.
 */
#include "tutorial/pointing/Pointing.h"

#include <gmock/gmock.h>

#include "common/names/ItemNames.h"
#include "framework/popups/InfoPopup.h"
#include "framework/screens/UIManager.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tests/Content.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialLetterboxView.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/spare/TutorialButtonPressHelper.h"

namespace ombrik {
namespace {

// A screen with a row of buttons, and the lessons' layer above it.
class PointingTest : public testing::Test {
protected:
    PointingTest() {
        // Scene, registry and popups are shared by the whole process, so the engine is reset
        // before and after each test.
        Engine::Reset();
        Display::SetSize(720, 1280);
        MakeObject(
            R"({"children": [{"use": "ui/GameUI", "screens": [{"name": "Row", "rect": "900x200", "HorizontalLayoutGroup": {"spacing": 20}, "children": [
            {"name": "First", "rect": "200x200", "Image": {}, "Button": {}},
            {"name": "Second", "rect": "200x200", "Image": {}, "Button": {}},
            {"name": "Third", "rect": "200x200", "Image": {}, "Button": {}}
        ]}]}]})");
        _system = MakeObject(R"({"use": "tutorial/Overlay"})")->GetComponent<TutorialSystem>();
        // A few frames let the layout group place the buttons. Before that, their rectangles would
        // not be the ones that the tests tap.
        Pass(0.1);
        _row = Find("Row");
        _second = Find("Second")->GetComponent<Button>();
        _second->Clicked.Add([this] { ++_clicks; });
    }
    ~PointingTest() override { Engine::Reset(); }

    static void Pass(double seconds) {
        // Steps of 0.02 seconds: a tap's wait of 0.2 seconds is about ten frames.
        for (; seconds > 0; seconds -= 0.02) Engine::Step(0.02);
    }
    static Ref<SceneObject> Find(std::string_view name) {
        return UIManager::Instance()->Owner()->FindBelow(name);
    }
    static Vec2 PlaceOf(const SceneObject& element) {
        return RectTransform::Of(element)->WorldRect().Center();
    }
    void Tap(const Ref<Button>& button) {
        // Aims at the place and not at the button, so whatever lies on top at that point gets the
        // touch first.
        Input::Tap(PlaceOf(*button->Owner()));
        Pass(0.2);
    }
    // Looks at the finger of the type Show, the one that these tests get when they name no type.
    Vec2 Fingertip() const { return Vec2::Of(_system->UI()->GetFinger(FingerType::Show)->Position()); }
    TutorialUISystem& UI() const { return *_system->UI(); }

    Ref<TutorialSystem> _system;
    Ref<SceneObject> _row;
    Ref<Button> _second;
    int _clicks = 0;
};

// Such as the two buttons that start a fight, of which only one is shown.
TEST_F(PointingTest, ATargetThatGoesLeavesItsNameToTheNextOne) {
    const auto registry = TutorialTargetRegistry::Instance();
    const auto old = MakeObject(R"({"TutorialTarget": "Fight"})");
    const auto next = MakeObject(R"({"TutorialTarget": "Fight"})");
    // Both objects bear the same name. Switching off the older one must hand the name to the other
    // without a new registration.
    old->SetActive(false);
    EXPECT_EQ(registry->GetTarget("Fight"), next);
    // The old object goes while the name belongs to the other one. Its end must not erase an entry
    // that is no longer its own.
    DestroyNow(old);
    EXPECT_EQ(registry->GetTarget("Fight"), next);
    next->SetActive(false);
    // The object still exists, but an inactive one doesn't count as a target.
    EXPECT_FALSE(registry->HasTarget("Fight"));
}

TEST_F(PointingTest, TheChosenButtonIsPressedOnceWhateverCoversIt) {
    for (const bool isCovered : {true, false}) {
        _clicks = 0;
        int actions = 0;
        // Once with the blocker above the button and once without. Covered, the press has to come
        // through the interceptor; uncovered, button and interceptor could both react, and the
        // click must still count once.
        UI().ToggleInteractionBlocker(isCovered);
        _system->InputInterceptor()->SetTarget(_second);
        Tap(_second);
        EXPECT_EQ(_clicks, 1) << isCovered;

        // With an action of its own, the interceptor keeps the press from the button: the count of
        // clicks stays at 1 from the tap before, while the action runs once.
        _system->InputInterceptor()->SetInterceptTarget(_second, [&] { ++actions; });
        Tap(_second);
        EXPECT_EQ(_clicks, 1) << "the action takes the click's place";
        EXPECT_EQ(actions, 1);
        // A press uses up the target, so a step has to set it anew for the next one.
        EXPECT_FALSE(_system->InputInterceptor()->HasTarget());
    }
}

TEST_F(PointingTest, WhoeverPressesSomethingElseIsToldToFollowTheFinger) {
    UI().ToggleInteractionBlocker(true);
    UI().ShowFinger({}, _second->Owner());
    _system->InputInterceptor()->SetTarget(_second);
    Pass(0.5);
    const auto finger = UI().GetFinger(FingerType::Show);
    Tap(Find("First")->GetComponent<Button>());
    // The finger swells by more than 5 percent to draw the eye, and is back at its normal size
    // further below.
    EXPECT_GT(finger->LocalScale().X, 1.05f);
    const auto reminder = _system->Owner()->FindBelow("Reminder")->FindBelow("Bubble");
    EXPECT_TRUE(reminder->IsActive());
    EXPECT_EQ(reminder->GetComponentInChildren<Text>()->GetText(), "Follow the hand first!");
    const Rect target = RectTransform::Of(*_second->Owner())->WorldRect();
    Pass(1.5);
    // Heights grow upwards here, so subtracting 20 from the lower edge gives a point below the
    // button. A bubble shown at the touch would reach over the button and has to make way.
    Input::Tap({target.Center().X, target.Y - 20});  // right below
    Pass(0.2);
    EXPECT_EQ(CommonArea(RectTransform::Of(*reminder)->WorldRect(), target), 0);
    Pass(1);
    // About 2.9 seconds after the first wrong tap, but only 1.2 after the second. The bubble is
    // still there because the second tap started its time again.
    EXPECT_TRUE(reminder->IsActive()) << "its time begins anew";
    EXPECT_FLOAT_EQ(finger->LocalScale().X, 1);
    UI().HideFinger();  // as after the press that the lesson waits for
    EXPECT_FALSE(reminder->IsActive());
    // Without a finger there is nothing to follow, so a press now must bring back neither the
    // bubble nor the swelling.
    Tap(_second);
    EXPECT_FLOAT_EQ(finger->LocalScale().X, 1);
    EXPECT_FALSE(reminder->IsActive());
}

TEST_F(PointingTest, APopupThatHasNothingToDoWithTheLessonCanBeClosed) {
    UI().ToggleInteractionBlocker(true);
    UI().ShowFinger({}, _second->Owner());
    _system->InputInterceptor()->SetTarget(_second);
    Popup::New<InfoPopup>();
    Pass(1);
    // The popup doesn't contain the target, so the blocker steps aside for it. Otherwise the
    // player could neither close the popup nor go on with the lesson.
    EXPECT_FALSE(UI().IsBlocking());
    Tap(_second);
    // The interceptor still has its target here, and the popup covers it. A press must not reach a
    // button that the player can't see.
    EXPECT_EQ(_clicks, 0) << "pressed through the popup";

    Input::PressKey(KeyCode::Escape);
    Input::ReleaseKey(KeyCode::Escape);
    Pass(1);
    EXPECT_FALSE(Popup::TryGetActive<InfoPopup>());
    // The blocker comes back by itself when the popup is closed, and the target that was set
    // before still works.
    EXPECT_TRUE(UI().IsBlocking());
    Tap(_second);
    EXPECT_EQ(_clicks, 1);
}

TEST_F(PointingTest, APopupOfTheLessonStaysBehindTheBlocker) {
    UI().ToggleInteractionBlocker(true);
    const auto popup = Popup::New<InfoPopup>().Build();
    // This time the target is a button inside the popup, which makes the popup part of the lesson:
    // the blocker stays, and the back key can't close what the lesson still needs.
    _system->InputInterceptor()->SetTarget(popup->Owner()->GetComponentInChildren<Button>());
    Pass(1);
    EXPECT_TRUE(UI().IsBlocking());
    Input::PressKey(KeyCode::Escape);
    Input::ReleaseKey(KeyCode::Escape);
    Pass(1);
    EXPECT_TRUE(popup) << "the back key obeys the blocker";
}

TEST_F(PointingTest, WhoSlidesOffTheButtonOfAPopupIsStillShownIt) {
    const auto popup = Popup::New<InfoPopup>().Build();
    const auto button = popup->Owner()->GetComponentInChildren<Button>();
    _system->StartRoutine(PointAndWait(_system, button, Finger{}));
    Pass(1);  // until the popup takes touches
    // The touch begins on the button but slides, so it doesn't count as a press. The popup must
    // stay open, and the finger has to be fully visible again afterwards.
    Input::Drag(PlaceOf(*button->Owner()), {5, 5}, 4);
    Pass(1);
    ASSERT_TRUE(popup);
    EXPECT_EQ(ElementFrame::Of(*UI().GetFinger(FingerType::Show)).Alpha, 1);
}

TEST_F(PointingTest, WordsStayBesideAPopupIfTheyMayBeAboutItOrWaitForAnAnswer) {
    // Words with neither a button nor a connection to the popup give way to it. A button waits for
    // an answer, and words said after the popup was opened may be about it, so both of these stay.
    for (const auto& [button, later, stays] :
         {std::tuple(false, false, false), {true, false, true}, {false, true, true}}) {
        DialogOptions options;
        if (button) options.Button = ButtonOption{"l_confirm"};
        UI().Say(ItemNames::GearCaveman, "Hello", options);
        const auto popup = Popup::New<InfoPopup>().Build();
        Pass(0.1);
        if (later) UI().Say(ItemNames::GearCaveman, "What is this?");
        Pass(1);
        // The expected bool is compared as a number: true means an alpha of 1, false an alpha of
        // 0.
        EXPECT_EQ(ElementFrame::Of(*UI().Dialog()->Owner()).Alpha, stays) << button << later;
        popup->Close();
        Pass(0.5);
    }
}

TEST_F(PointingTest, AButtonBeyondTheEdgeOfItsListComesIntoSight) {
    const auto list =
        MakeObject(R"({"Canvas": {}, "children": [{"rect": "400x300", "ScrollRect": {}, "children": [
        {"name": "Viewport", "Mask": {}, "Image": {}, "children": [{"name": "Content", "rect": "top 400x2000 pivot 0.5,1", "children": [
            {"name": "Low", "rect": "top 300x100 0,-1500", "Image": {}, "Button": {}},
            {"name": "High", "rect": "top 300x100 0,-50", "Image": {}, "Button": {}}]}]}]}]})");
    // The order makes both directions count. Low lies 1500 down in a view of 300, so the list has
    // to scroll down to it; after that, High is out of sight above and the list has to come back.
    for (const char* name : {"Low", "High"}) {
        const auto button = list->FindBelow(name)->GetComponent<Button>();
        const auto run = _system->StartRoutine(PointAndWait(_system, button, Finger{}));
        Pass(0.2);
        const Rect area = RectTransform::Of(*button->Owner())->WorldRect();
        const Rect view = RectTransform::Of(*list->FindBelow("Viewport"))->WorldRect();
        // The part of the button within the view has to be as large as the button itself, to
        // within 1. A button that merely peeks in would fail.
        EXPECT_NEAR(CommonArea(area, view), area.Width * area.Height, 1) << name;
        Tap(button);
        EXPECT_FALSE(run.IsRunning());
    }
}

TEST_F(PointingTest, HighlightedElementsComeBackToTheirPlaces) {
    const auto element = _second->Owner();
    const auto third = Find("Third");
    const Vec2 place = PlaceOf(*element), next = PlaceOf(*third);
    // The second round highlights an element that is highlighted already. Its home must still be
    // the row then, and not the overlay on which it hangs.
    for (int round = 0; round < 2; ++round) {
        UI().Highlight({element});
        Pass(0.3);
        EXPECT_NE(element->Parent(), _row);
        EXPECT_LT(Distance(PlaceOf(*element), place), 1);
        // The row is a layout group and would close the gap of a child that was taken out, so
        // something has to hold the place.
        EXPECT_LT(Distance(PlaceOf(*third), next), 1) << "the others move up";
        // Turning the screen and back moves all places. The element has to follow, although it no
        // longer belongs to the row that sets its position.
        Display::SetSize(1280, 720);
        Pass(0.3);
        Display::SetSize(720, 1280);
        Pass(0.3);
        EXPECT_LT(Distance(PlaceOf(*element), place), 1);
    }
    UI().HideHighlight(true, true);
    Pass(0.1);
    EXPECT_EQ(element->Parent(), _row);
    EXPECT_EQ(element->SiblingIndex(), 1);
    // Three children again: whatever held the gap open must be gone too.
    EXPECT_EQ(_row->ChildCount(), 3);
    EXPECT_LT(Distance(PlaceOf(*element), place), 1);

    UI().Highlight({element});
    // Hidden within the same frame in which it was highlighted. Work left over from the highlight
    // must not take the element away afterwards.
    UI().HideHighlight(true, true);
    Pass(0.3);
    EXPECT_EQ(element->Parent(), _row) << "darkened after it was taken back";
}

TEST_F(PointingTest, AHighlightedElementGoesWithItsHome) {
    const auto element = _second->Owner();
    UI().Highlight({element});
    Pass(0.3);
    // At this moment the element isn't below the row, so destroying the row wouldn't take it along
    // by itself. It must still go, and the darkness behind it as well.
    Destroy(_row);
    Pass(0.1);
    EXPECT_FALSE(element);
    EXPECT_TRUE(EventSystem::RaycastAll(Display::Size() / 2).empty()) << "the screen stays dark";
}

TEST_F(PointingTest, AFingerStaysWhereItWasPutUnlessItIsAttachedOrTheScreenTurns) {
    const Vec3 above{0, 50, 0};
    for (const bool isAttached : {true, false}) {
        UI().ShowFinger({.Position = above, .IsAttached = isAttached}, _second->Owner());
        Pass(0.5);
        const Vec2 before = Fingertip();
        // Offsets are given for a screen 1080 wide. At a width of 720, the 50 become 50 * 720 /
        // 1080, about 33.3.
        EXPECT_LT(Distance(before, PlaceOf(*_second->Owner()) + Vec2{0, 50.0f * 720 / 1080}), 1);
        RectTransform::Of(*_row)->SetAnchoredY(-300);
        Pass(0.1);
        // The row goes down by 300 units, which are 200 at this width. An attached finger moves
        // along with the button, the other one stays where it was.
        EXPECT_LT(Distance(Fingertip(), before + Vec2{0, isAttached ? -200.0f : 0}), 1);

        Display::SetSize(1080, 2340);
        Pass(0.5);
        // After a change of size, the old point means nothing any more, so both kinds of finger
        // are placed anew at the button. The width is 1080 now, and the offset is the full 50.
        EXPECT_LT(Distance(Fingertip(), PlaceOf(*_second->Owner()) + Vec2{0, 50}), 1);
        Display::SetSize(720, 1280);
        RectTransform::Of(*_row)->SetAnchoredY(0);
        Pass(0.5);
    }
}

TEST_F(PointingTest, TheWaitForAPressEndsWhenTheButtonIsGone) {
    auto result = Press::Done;
    const auto wait = [&] {
        // The routine reports how the wait ended through the pointer to `result`, which therefore
        // has to outlive it.
        return _system->StartRoutine(PointAndWait(_system, _second, Finger{}, &result));
    };
    auto run = wait();
    Pass(2);
    EXPECT_TRUE(run.IsRunning());
    Tap(_second);
    EXPECT_FALSE(run.IsRunning());
    EXPECT_EQ(result, Press::Done);

    run = wait();
    _second->Owner()->SetActive(false);
    Pass(1.5);
    EXPECT_FALSE(run.IsRunning());
    // The first wait left Done in `result`, so Gone must come from this one. It lets a step tell a
    // missing button from a pressed one.
    EXPECT_EQ(result, Press::Gone);
    EXPECT_FALSE(UI().GetFinger(FingerType::Show)->IsActive());
    EXPECT_FALSE(_system->InputInterceptor()->HasTarget());
}

TEST_F(PointingTest, ALessonThatIsBrokenOffGivesTheScreenBack) {
    UI().ToggleInteractionBlocker(true);
    UI().FadeScreen({0, 0, 0, 1}, 0.1f);
    UI().Say(ItemNames::GearCaveman, "Hello");
    UI().ShowFinger({}, _second->Owner());
    UI().Letterbox()->SetVisible(true, 0.1f, 0.1f);
    UI().Highlight({Find("Third")});
    Pass(0.3);
    // One element rests on the overlay and another is still on its way when Release is called.
    // Both have to return, or the row would count fewer than three children.
    UI().Highlight({_second->Owner()});  // still moving when all is released
    UI().Release();
    Pass(0.5);
    EXPECT_EQ(_row->ChildCount(), 3);
    for (const Ref<SceneObject> part :
         {UI().Dialog()->Owner(), UI().GetFinger(FingerType::Show), UI().Letterbox()->Owner()->Child(0)})
        EXPECT_FALSE(part->IsActive()) << part->Name();
    const auto hits = EventSystem::RaycastAll(PlaceOf(*_second->Owner()));
    ASSERT_FALSE(hits.empty());
    // The first hit is what a touch would reach. Were any part of the overlay still in front, it
    // would come before the button.
    EXPECT_EQ(hits.front(), _second->Owner());

    UI().ToggleInteractionBlocker(true);
    // The screen was fading to black. A blocker used later must stay invisible and not bring that
    // colour back.
    EXPECT_EQ(UI().Owner()->FindBelow("InteractionBlocker")->GetComponent<Image>()->Alpha(), 0);
}

TEST_F(PointingTest, ASingleTargetIsTheOnlyOneThatAnswersAFinger) {
    const auto helper = _system->Owner()->AddComponent<TutorialButtonPressHelper>();
    const auto third = Find("Third")->GetComponent<Button>();
    int others = 0;
    third->Clicked.Add([&] { ++others; });
    helper->SetSingleTarget(_second);
    // The other button is tapped first, while the single target is set. Its tap has to be
    // swallowed, and it works again as soon as the target is cleared.
    Tap(third);
    Tap(_second);
    EXPECT_EQ(others, 0);
    EXPECT_EQ(_clicks, 1);
    helper->SetSingleTarget(nullptr);
    Tap(third);
    EXPECT_EQ(others, 1);
}

}  // namespace
}  // namespace ombrik

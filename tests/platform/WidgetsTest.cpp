/*
 * Plays a loaded scene of widgets with simulated input and checks what the controls then hold,
 * show and tell their listeners. The fixture loads the scene once per test and keeps its canvas,
 * below which the tests look up objects by name. Input calls only queue events; the widgets see
 * them while the engine is stepped, so a test queues, calls Play and then checks. Direct calls
 * such as EventSystem::Click and the setters are checked without a step. Engine and input are
 * global, so one test's leftovers would reach the next without the resets.
 */
#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/ScrollRect.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/controls/Toggle.h"
#include "tests/LookOf.h"

namespace ombrik {

// Notes the pointer events that it gets.
class Diary : public Component, public IPointerClickHandler, public IDragHandler {
    DESCRIBED_CLASS(Diary, Component)

public:
    std::string Text;
    // This is asked at the press, before anybody knows whether a drag will follow, so it notes
    // "press". The answer false doesn't rule out a drag: the test below still expects "begin" and
    // "drag" after it.
    bool OnDragPossible(const PointerEvent&) override {
        Text += "press ";
        return false;
    }
    void OnBeginDrag(const PointerEvent&) override { Text += "begin "; }
    void OnDrag(const PointerEvent&) override { Text += "drag "; }
    // A release over the object that was pressed counts as a click even after a drag, and
    // IsDragging tells the two apart. It comes before OnEndDrag, hence "dropped end".
    void OnPointerClick(const PointerEvent& event) override {
        Text += event.IsDragging ? "dropped " : "click ";
    }
    void OnEndDrag(const PointerEvent&) override { Text += "end "; }
};
DESCRIBE(Diary)

namespace {

using testing::ElementsAre;

// Uses the scene with all widgets like a player.
class WidgetsTest : public testing::Test {
protected:
    WidgetsTest() {
        Engine::Reset();
        // Loading goes on only while the engine is stepped, so waiting without Step would never
        // end.
        const auto loading = Scenes::Load("Controls");
        while (!loading->IsDone()) Engine::Step(0.02);
        loading->Done().Result();
        _canvas = Scenes::Find("Controls")->FindRoot("Canvas");
        Engine::Step(0.02);
    }
    ~WidgetsTest() override { Engine::Reset(); }

    template <class T>
    Ref<T> Find(std::string_view name) const {
        // The object found isn't checked, so the name has to exist below the canvas.
        return _canvas->FindBelow(name)->GetComponent<T>();
    }
    // The place is worked out at the time of the call. Ask again after anything has moved, as the
    // slider test does with its handle.
    Vec2 PlaceOf(std::string_view name) const { return Find<RectTransform>(name)->WorldRect().Center(); }
    void Tap(std::string_view name) const {
        Input::Tap(PlaceOf(name));
        Play();
    }
    // Until all input has been played, and a little longer.
    static void Play() {
        while (Input::IsWaiting()) Engine::Step(0.02);
        // The last event has left the queue by now, but widgets may need a few more frames to
        // react and to lay themselves out.
        for (int i = 0; i < 3; ++i) Engine::Step(0.02);
    }
    std::string TextOf(std::string_view name) const { return Find<Text>(name)->GetText(); }

    Ref<SceneObject> _canvas;
};

TEST_F(WidgetsTest, ButtonsAnswerWhileTheyAndAllGroupsAboveAreOn) {
    const auto play = Find<Button>("Play"), locked = Find<Button>("Locked");
    int clicks = 0;
    play->Clicked.Add([&] { ++clicks; });
    // Adds 100 where the other button adds 1, so the sum shows which of them answered.
    locked->Clicked.Add([&] { clicks += 100; });
    Tap("Play");
    EXPECT_EQ(clicks, 1);
    // Nothing in this test sets the text. A listener that the scene itself binds to the button
    // does.
    EXPECT_EQ(Find<TextInput>("Name")->GetText(), "Played");
    Tap("Locked");
    // The click is accepted although the button is locked; only its listeners stay silent.
    EXPECT_TRUE(EventSystem::Click(locked->Owner()));
    EXPECT_EQ(clicks, 1);

    // The group sits on an object above the button. The button's own setting isn't touched, so
    // switching the group on again is enough to revive it.
    const auto group = _canvas->FindBelow("Window")->AddComponent<CanvasGroup>();
    group->SetInteractable(false);
    Tap("Play");
    EXPECT_EQ(clicks, 1);
    group->SetInteractable(true);
    Tap("Play");
    EXPECT_EQ(clicks, 2);

    // Listeners that are bound in content aren't removed.
    play->Clicked.RemoveAll();
    // Emptied first, so that "Played" can only come from the click that follows.
    Find<TextInput>("Name")->SetText("");
    // The label has no click of its own here: the event climbs from it to the button above.
    EXPECT_TRUE(EventSystem::Click(play->Owner()->FindBelow("Label")));
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(Find<TextInput>("Name")->GetText(), "Played");
}

TEST_F(WidgetsTest, TogglesAndSlidersTellOfRealChangesOnly) {
    std::vector<float> values;
    const auto toggle = Find<Toggle>("Toggle");
    const auto slider = Find<Slider>("Volume");
    // The states are stored as numbers, 0 for off and 1 for on, in one list with the slider's
    // values.
    toggle->ValueChanged.Add([&](bool isOn) { values.push_back(isOn); });
    slider->ValueChanged.Add([&](float value) { values.push_back(value); });

    Tap("Toggle");
    EXPECT_FALSE(slider->Owner()->IsActive());
    Tap("Toggle");
    EXPECT_TRUE(slider->Owner()->IsActive());
    // The toggle is already on after two taps, so this adds nothing and the list stays at 0, 1.
    toggle->SetIsOn(true);
    const auto shown = [&] { return LookOf(*toggle->Owner()); };
    const std::string on = shown();
    // Without a notification the picture must still follow the state, so the looks are compared
    // and not only the values.
    toggle->SetIsOnWithoutNotify(false);
    EXPECT_NE(shown(), on);
    toggle->SetIsOnWithoutNotify(true);
    EXPECT_EQ(shown(), on);
    EXPECT_THAT(values, ElementsAre(0, 1));

    values.clear();
    slider->SetValue(25.3f);
    slider->SetValueWithoutNotify(10);
    slider->SetValue(200);
    // Only one of the three calls is told: 25.3 makes no difference to the value the slider
    // already has, 10 is set silently, and 200 is cut to the upper end, 100.
    EXPECT_THAT(values, ElementsAre(100));
    values.clear();
    // The last argument is the number of moves. With a single one the value goes straight from 100
    // to 50 and is told once.
    Input::Drag(PlaceOf("Handle"), PlaceOf("HandleArea"), 1);
    Play();
    EXPECT_EQ(slider->Value(), 50);
    EXPECT_THAT(values, ElementsAre(50));
    EXPECT_NEAR(PlaceOf("Handle").X, PlaceOf("HandleArea").X, 1e-2f);
    // Moves the handle away from the middle, so that the tap has something to change.
    slider->SetValueWithoutNotify(10);
    Input::Tap(PlaceOf("HandleArea"));
    Play();
    EXPECT_EQ(slider->Value(), 50) << "by a tap on its line";
}

TEST_F(WidgetsTest, TextIsTypedAndDoneBeforeThePressElsewhereIsAnswered) {
    const auto input = Find<TextInput>("Name");
    std::vector<std::string> events;
    input->ValueChanged.Add([&](std::string text) { events.push_back(text); });
    input->EndEdit.Add([&](std::string text) { events.push_back("end " + text); });
    Find<Button>("Play")->Clicked.Add([&] { events.push_back("click"); });

    Tap("Name");
    EXPECT_TRUE(input->IsFocused());
    EXPECT_TRUE(_canvas->FindBelow("Caret")->IsActive());
    Input::Type("Ørjan");
    // The caret starts behind the n. Left puts it before the n, Backspace takes the a, and the new
    // text lands in between: "Ørj" + new text + "n".
    Input::RunScript("key Left\nkey Backspace\ntype  👨‍👩‍👧é");
    Play();
    EXPECT_EQ(input->GetText(), "Ørj👨‍👩‍👧én");
    // Left steps over the é. The first Backspace removes the whole family, though it is several
    // joined code points, and the second removes the j.
    Input::RunScript("key Left\nkey Backspace\nkey Backspace");
    Play();
    EXPECT_EQ(TextOf("TextLabel"), "Ørén");
    EXPECT_FALSE(_canvas->FindBelow("Placeholder")->IsActive());
    const float end = PlaceOf("Caret").X;
    Input::RunScript("key Left");
    Play();
    EXPECT_LT(PlaceOf("Caret").X, end - 1);
    Input::RunScript("key Home");
    // The second press comes without a release and counts as a repeat, so two letters go: "Ørén",
    // "rén", "én".
    for (int i = 0; i < 2; ++i) Input::PressKey(KeyCode::Delete), Input::Wait(1);  // holds the key down
    Input::ReleaseKey(KeyCode::Delete);
    Play();
    EXPECT_EQ(input->GetText(), "én");

    events.clear();
    Tap("Play");
    // Leaving the field ends the edit before the button answers. "Played" is the field's own
    // change, made by the scene's listener, which runs before the one added here.
    EXPECT_THAT(events, ElementsAre("end én", "Played", "click"));
    input->SetText("<b>more than twelve</b>");
    // The field takes 12 characters, and the letters of a tag count like others: 3 + 4 + 1 + 4.
    EXPECT_EQ(input->GetText(), "<b>more than");
}

TEST_F(WidgetsTest, ControlAndASelectTheWholeText) {
    const auto input = Find<TextInput>("Name");
    // Control must be down while A is played, so the three calls have to stay in this order.
    const auto selectAll = [] {
        Input::PressKey(KeyCode::Control);
        Input::RunScript("key A");
        Input::ReleaseKey(KeyCode::Control);
    };
    Tap("Name");
    Input::Type("Ørjan");
    selectAll();
    Input::Type("Zo");
    // Only the first typing replaces the selection; this one must append to it.
    Input::Type("ë");
    Play();
    EXPECT_EQ(input->GetText(), "Zoë");
    selectAll();
    // End drops the selection, so Backspace takes just the last letter.
    Input::RunScript("key End\nkey Backspace");
    Play();
    EXPECT_EQ(input->GetText(), "Zo");
    selectAll();
    Input::RunScript("key Backspace");
    Play();
    EXPECT_EQ(input->GetText(), "");
}

TEST_F(WidgetsTest, APasswordShowsAStarForEachLetter) {
    const auto input = Find<TextInput>("Name");
    input->SetContentType(ContentType::Password);
    input->SetText("Käse");
    // The ä takes two bytes in UTF-8, so counting bytes would give five stars.
    EXPECT_EQ(TextOf("TextLabel"), "****");
}

TEST_F(WidgetsTest, NumberFieldsTakeNumbers) {
    const auto input = Find<TextInput>("Name");
    input->SetContentType(ContentType::IntegerNumber);
    input->SetText("-1a2.5-3");
    // The letter, the point and the second minus are dropped; a minus is kept only at the front.
    EXPECT_EQ(input->GetText(), "-1253");
    input->SetContentType(ContentType::DecimalNumber);
    input->SetText("1,2.5.3");
    // The comma is dropped and the first point stays. A second point would make it no number.
    EXPECT_EQ(input->GetText(), "12.53");
}

TEST_F(WidgetsTest, ADropdownOpensItsListOverEverythingElse) {
    const auto dropdown = Find<Dropdown>("Language");
    std::vector<int> values;
    dropdown->ValueChanged.Add([&](int value) { values.push_back(value); });
    Tap("Language");
    ASSERT_TRUE(dropdown->IsOpen());
    // An open list is the last child of the canvas, in front of the others. It is looked up on
    // each call because opening makes a new last child.
    const auto list = [&] { return RectTransform::Of(*_canvas->Child(_canvas->ChildCount() - 1)); };
    EXPECT_GT(list()->Height(), 250);
    // Child 0 of the content is no option, so option n is child n + 1: index 2 chooses value 1,
    // and index 99 chooses 98.
    const auto tapItem = [&](int index) {
        const auto item = list()->Owner()->FindBelow("Content")->Child(index);
        Input::Tap(RectTransform::Of(*item)->WorldRect().Center());
        Play();
    };
    tapItem(2);
    EXPECT_THAT(values, ElementsAre(1));
    EXPECT_FALSE(dropdown->IsOpen());
    EXPECT_EQ(dropdown->Owner()->FindBelow("Caption")->GetComponentInChildren<Text>()->GetText(), "العربية");

    Tap("Language");
    tapItem(2);
    EXPECT_THAT(values, ElementsAre(1)) << "it is the same";

    Tap("Language");
    Tap("Title");
    EXPECT_FALSE(dropdown->IsOpen());

    // A list with more options than fit opens to the side with more room, and shows the current value.
    dropdown->SetOptions(std::vector<Dropdown::Option>(100, {"option", nullptr}));
    dropdown->SetValue(99);
    Tap("Language");
    // The list reaches from the upper edge of the dropdown to 1280, so it has opened upwards.
    EXPECT_NEAR(list()->WorldRect().Max().Y, 1280, 0.01f);
    EXPECT_NEAR(list()->WorldRect().Min().Y, Find<RectTransform>("Language")->WorldRect().Max().Y, 0.01f);
    // This item is near the end of 100, so it can be tapped only if the list has opened scrolled
    // to the current value.
    tapItem(99);
    EXPECT_EQ(dropdown->Value(), 98);

    dropdown->SetOptions({{"one", nullptr}});
    // Value 98 no longer exists among the new options, so it falls back to the first.
    EXPECT_EQ(dropdown->Value(), 0);
    Tap("Language");
    // The dropdown is below the window but its list isn't, so destroying the window doesn't take
    // the list along by itself.
    Destroy(_canvas->FindBelow("Window"));
    Play();
    EXPECT_EQ(_canvas->ChildCount(), 2);  // the list has been closed, too
}

TEST_F(WidgetsTest, AScrollViewFollowsTheFingerAndKeepsItsButtonsFromClicking) {
    const auto view = Find<ScrollRect>("Items");
    int clicks = 0, scrolls = 0, drags = 0;
    Find<Button>("More")->Clicked.Add([&] { ++clicks; });
    view->ValueChanged.Add([&](Vec2) { ++scrolls; });
    view->DragBegan.Add([&] { ++drags; });
    // 1 is the top and 0 the bottom.
    EXPECT_EQ(view->VerticalNormalizedPosition(), 1);
    const auto topOf = [&](const char* part) {
        return RectTransform::Of(*view->Owner()->FindBelow(part))->WorldRect().Max().Y;
    };
    EXPECT_NEAR(topOf("Handle"), topOf("Scrollbar"), 0.1f);

    // The button is below the visible part, so something else gets the tap.
    Tap("More");
    EXPECT_EQ(clicks, 0);
    view->SetVerticalNormalizedPosition(0);
    Play();
    EXPECT_EQ(scrolls, 1);
    Tap("More");
    EXPECT_EQ(clicks, 1);

    const Vec2 start = PlaceOf("More");
    // The drag starts on the button and drops there or near it, yet it belongs to the view: it
    // scrolls and mustn't count as a click.
    Input::Drag(start, start - Vec2{0, 50}, 5);
    Input::Wait(1);
    Play();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(drags, 1);
    EXPECT_FALSE(Find<Button>("More")->IsPressed());
    EXPECT_GT(view->VerticalNormalizedPosition(), 0.2f);
    EXPECT_NE(view->Velocity().Y, 0);

    // If it is scrolled beyond its end, it moves back.
    view->SetVerticalNormalizedPosition(1);
    // Setting a position also ends the glide that the drag has left behind.
    EXPECT_EQ(view->Velocity().Y, 0);
    const Vec2 middle = PlaceOf("Items");
    Input::RunScript("press " + std::to_string(middle.X) + " " + std::to_string(middle.Y));
    // Five moves of 20 pull the content 100 down. The finger stays down, because the overshoot is
    // measured before the release.
    for (int i = 1; i <= 5; ++i) Input::Move(middle - Vec2{0, 20.f * float(i)}), Input::Wait(1);
    while (Input::IsWaiting()) Engine::Step(0.02);
    EXPECT_GT(view->VerticalNormalizedPosition(), 1.1f);
    Input::Release();
    // Gives the view 100 steps of 0.02, two seconds, to spring back to exactly 1 and come to rest.
    for (int i = 0; i < 100; ++i) Engine::Step(0.02);
    EXPECT_EQ(view->VerticalNormalizedPosition(), 1);
    EXPECT_EQ(view->Velocity(), (Vec2{0, 0}));

    Input::TurnWheel(-100);
    Play();
    EXPECT_NEAR(view->VerticalNormalizedPosition(), 0, 1e-3f);

    // It only moves along its own direction, wherever its content lies.
    view->Content()->SetAnchoredX(15);
    Input::Drag(middle, middle + Vec2{40, -40}, 5);
    Play();
    EXPECT_EQ(view->Content()->AnchoredX(), 15);
}

TEST_F(WidgetsTest, ADragIsToldFromItsBeginningToItsEnd) {
    const auto diary = _canvas->FindBelow("Intro")->AddComponent<Diary>();
    // The pointer finds only graphics that are raycast targets.
    Find<Text>("Intro")->SetRaycastTarget(true);
    const Vec2 place = PlaceOf("Intro");
    // Empties the diary as it reads, so each expectation sees just its own gesture.
    const auto read = [&] {
        Play();
        return std::exchange(diary->Text, {});
    };
    Input::Tap(place);
    EXPECT_EQ(read(), "press click ");
    Input::Drag(place, place + Vec2{4, 0}, 1);  // a finger trembles: that is no drag
    EXPECT_EQ(read(), "press click ");
    Input::Drag(place, place + Vec2{40, 0}, 2);
    EXPECT_EQ(read(), "press begin drag drag dropped end ");
    // The single move ends 400 away, off the text, so neither "click" nor "dropped" is noted, but
    // the drag is still ended.
    Input::Drag(place, place + Vec2{0, 400}, 1);
    EXPECT_EQ(read(), "press begin drag end ");
    Input::Press(place);
    // A cancelled press ends without a click.
    Input::Cancel();
    EXPECT_EQ(read(), "press ");
}

TEST_F(WidgetsTest, PointersMeetTheFrontMostTargetThatTakesThem) {
    const Vec2 place = PlaceOf("Play");
    const auto hits = [&] {
        std::vector<std::string> names;
        for (const auto& hit : EventSystem::RaycastAll(place)) names.push_back(hit->Name());
        return names;
    };
    EXPECT_THAT(hits(), ElementsAre("Play", "Window", "Sky"));
    Input::Move(place);
    Play();
    EXPECT_TRUE(EventSystem::IsPointerOverUI());

    const auto window = _canvas->FindBelow("Window");
    const auto cover = SceneObject::Create("Cover", _canvas)->AddComponent<Image>();
    EXPECT_THAT(hits(), ElementsAre("Cover", "Play", "Window", "Sky"));
    // Scaled to nothing, the cover has no area that could be hit, though it is still in front.
    cover->Owner()->SetLocalScale({0, 0, 0});
    EXPECT_THAT(hits(), ElementsAre("Play", "Window", "Sky"));
    cover->Owner()->SetLocalScale({1, 1, 1});
    cover->Owner()->SetAsFirstSibling();
    EXPECT_THAT(hits(), ElementsAre("Play", "Window", "Sky", "Cover"));
    cover->SetRaycastTarget(false);
    window->AddComponent<CanvasGroup>()->SetBlocksRaycasts(false);
    // A group of its own doesn't free the button from the one above, which lets pointers through.
    // The cover is no target any more either, so only the sky is left.
    _canvas->FindBelow("Play")->AddComponent<CanvasGroup>();
    EXPECT_THAT(hits(), ElementsAre("Sky"));

    const auto overlay = SceneObject::Create("Overlay")->AddComponent<Canvas>();
    SceneObject::Create("Front", overlay->Owner())->AddComponent<Image>();
    EXPECT_THAT(hits(), ElementsAre("Front", "Sky"));
    // A canvas asked directly tells only of its own graphics, so "Front" isn't among them.
    EXPECT_EQ(_canvas->GetComponent<Canvas>()->Raycast(place).size(), 1u);
    // A lower sorting order puts the whole overlay behind the scene's canvas.
    overlay->SetSortingOrder(-1);
    EXPECT_THAT(hits(), ElementsAre("Sky", "Front"));
    overlay->SetRaycaster(false);
    EXPECT_THAT(hits(), ElementsAre("Sky"));
}

}  // namespace
}  // namespace ombrik

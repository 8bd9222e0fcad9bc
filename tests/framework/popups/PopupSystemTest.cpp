/*
 * Exercises popups from request to end against the real game UI: order of opening, queueing,
 * reuse, the backdrop, touches, and failures. A test asks for a popup through a builder. Build
 * opens it at once, while a request that is merely made waits for a later engine step. Probe
 * popups and callbacks write to one shared list of notes, from which the tests read the order of
 * events. Time moves only when a test steps the engine, so each wait is explicit.
 */
#include "framework/popups/PopupSystem.h"

#include <gmock/gmock.h>

#include "framework/popups/APopupOpener.h"
#include "framework/popups/InfoPopup.h"
#include "framework/popups/PopupSequenceItem.h"
#include "framework/popups/ShowUntilTap.h"
#include "framework/screens/UIManager.h"
#include "platform/content/Assets.h"
#include "platform/content/TemplateReader.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/Content.h"

namespace ombrik {

namespace {
// Shared by the popups and the callbacks of the tests; the fixture empties it before each test.
std::vector<std::string> notes;
}

// The id decides how it behaves: "broken" throws while opening and "clumsy" while closing. The
// note is written before the throw, so failed attempts can be counted too.
class ProbePopup : public Popup {
    DESCRIBED_CLASS(ProbePopup, Popup)
public:
    std::string Note(const std::string& what) const { return Data()->Id + " " + what; }

protected:
    void OnOpen() override {
        notes.push_back(Note("open"));
        if (Data()->Id == "broken") throw Error("broken popup");
    }
    void OnClose() override {
        notes.push_back(Note("close"));
        if (Data()->Id == "clumsy") throw Error("clumsy popup");
    }
    void ResetState() override { notes.push_back("reset"); }
};
// Has no content to be loaded from, so that a request for it fails before any popup exists.
class PopupWithoutTemplate : public Popup {
    DESCRIBED_CLASS(PopupWithoutTemplate, Popup)
};
class InfoOpener : public APopupOpener<InfoPopup> {
    DESCRIBED_CLASS(InfoOpener, APopupOpener<InfoPopup>)
protected:
    // Extends the builder of the base class, so the note is written at each opening and not only
    // when the popup is made.
    PopupBuilder<InfoPopup> CreatePopupBuilder() override {
        return APopupOpener::CreatePopupBuilder().OnOpen([](InfoPopup&) { notes.push_back("info"); });
    }
};
DESCRIBE(ProbePopup)
DESCRIBE(InfoOpener)
DESCRIBE(PopupWithoutTemplate)

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class PopupSystemTest : public testing::Test {
protected:
    PopupSystemTest() {
        // The reset comes first, so that size and UI belong to a fresh engine. Several tests rely
        // on the height of 1920.
        Engine::Reset();
        Display::SetSize(1080, 1920);
        notes.clear();
        _ui = Instantiate(Assets::Load<SceneObject>("ui/GameUI"));
        // The template of the probe is put together here instead of being loaded. The fixture owns
        // it, and as a member it is released only after the destructor body has reset the engine.
        _templateObject =
            TemplateReader().Read(Json::Parse(R"({"ProbePopup": {}, "CanvasGroup": {}})"), "Probe");
    }
    ~PopupSystemTest() override { Engine::Reset(); }

    // The request stands even if the returned builder is thrown away, which is why many tests call
    // this as a bare statement.
    PopupBuilder<ProbePopup> Ask(const std::string& id) const {
        return Popup::New(_templateObject->GetComponent<ProbePopup>(), id);
    }
    static PopupSystem& System() { return *PopupSystem::Current(); }
    static void Close(const std::string& id) { Popup::Close(id); }
    // A "|" stands where the active backdrop lies among the popups: "c", "|", "b" means that b is
    // above the backdrop and c is covered by it.
    static std::vector<std::string> Open() {  // the names of the open popups, the lowest first
        std::vector<std::string> ids;
        for (const auto& child : System().Owner()->Children()) {
            const auto popup = child->GetComponent<Popup>();
            if (popup && popup->IsOpen()) ids.push_back(popup->Data()->Id);
            if (child->Name() == "Backdrop" && child->IsActive()) ids.push_back("|");
        }
        return ids;
    }
    // Until all input has been played, and some time longer.
    static void Play() {
        while (Input::IsWaiting()) Engine::Step(0.02);
        for (int i = 0; i < 10; ++i) Engine::Step(0.02);
    }
    // Until new popups take touches.
    static void WaitAMoment() {
        // 0.8 seconds in all. A popup that no click has asked for ignores touches at first.
        for (int i = 0; i < 8; ++i) Engine::Step(0.1);
    }
    // Leaves the list empty, so the next call gives only what has happened since.
    static std::vector<std::string> Take() { return std::exchange(notes, {}); }

    Ref<SceneObject> _ui;

private:
    std::unique_ptr<SceneObject> _templateObject;
};

// The builder must not hold on to the popup system it was first used with: the second Build has to
// find the system of the new UI.
TEST_F(PopupSystemTest, ARequestOutlivesARestart) {
    const auto request = Ask("kept").SetReusable();
    EXPECT_TRUE(request.Build());
    // Destroyed at once, not at the end of a step, so that the old UI is gone before the new one
    // is made.
    DestroyNow(_ui);
    Instantiate(Assets::Load<SceneObject>("ui/GameUI"));
    EXPECT_TRUE(request.Build());
    EXPECT_THAT(Open(), ElementsAre("|", "kept"));
}

// Requests without a priority don't wait for each other. The single backdrop lies right below the
// topmost popup and moves down as soon as that one closes, without a step in between.
TEST_F(PopupSystemTest, IndependentOnesOpenTogetherTheEarliestOnTopOverTheBackdrop) {
    Ask("a"), Ask("b"), Ask("c");
    EXPECT_THAT(Open(), IsEmpty());
    // Requests that still wait for the next step count as well.
    EXPECT_FALSE(System().IsEmpty());
    Engine::Step(0.1);
    EXPECT_THAT(Open(), ElementsAre("c", "b", "|", "a"));
    Close("a");
    EXPECT_THAT(Open(), ElementsAre("c", "|", "b"));
    Close("b");
    Close("c");
    EXPECT_THAT(Open(), IsEmpty());
    EXPECT_TRUE(System().IsEmpty());
}

// The lower number goes first, and among equals the later request: "1 late" opens before "1
// early". The popup without a priority opens ahead of them all, and the queue stands still until
// it closes.
TEST_F(PopupSystemTest, QueuedOnesOpenOneAtATimeByPriorityAndOnlyWhileNothingIsOpen) {
    Ask("now");
    Ask("2").SetPriority(2), Ask("1 early").SetPriority(1), Ask("1 late").SetPriority(1);
    for (const std::string id : {"now", "1 late", "1 early", "2"}) {
        Engine::Step(0.1);
        EXPECT_THAT(Open(), ElementsAre("|", id));
        Close(id);
    }
    EXPECT_THAT(Open(), IsEmpty());
}

// No step follows the Close, so the second popup opens inside that call, and the callback of the
// first runs after it. A callback that looks for open popups will already find the next one.
TEST_F(PopupSystemTest, TheNextInTheQueueIsOpenBeforeTheCloserHearsOfTheEnd) {
    Ask("first").SetPriority(0).OnClose([](ProbePopup&) { notes.push_back("closed"); });
    Ask("second").SetPriority(1);
    Engine::Step(0.1);
    Close("first");
    EXPECT_THAT(Take(), ElementsAre("first open", "first close", "second open", "closed"));
}

// A reusable popup is only hidden when it closes. The same object is reset before it opens again,
// and it stays alive until Destroy is called with its id.
TEST_F(PopupSystemTest, AReusablePopupIsKeptAndComesBackOnTop) {
    const auto builder = Ask("kept").SetReusable();
    const auto popup = builder.Build();
    const auto other = Ask("other").Build();
    EXPECT_EQ(builder.Build(), popup);  // it is open, so it is closed first
    EXPECT_THAT(Take(), ElementsAre("kept open", "other open", "kept close", "reset", "kept open"));
    EXPECT_THAT(Open(), ElementsAre("other", "|", "kept"));

    other->Close();
    // Checked without a step: a popup that isn't reusable must vanish at the moment it closes.
    EXPECT_FALSE(other->Owner()->IsActive()) << "it would be seen once more, with what it has cleared away";
    popup->Close();
    Engine::Step(0.1);
    EXPECT_FALSE(popup->Owner()->IsActive());
    Popup::Destroy("kept");
    Engine::Step(0.1);
    // The reference turns null once the object is gone.
    EXPECT_FALSE(popup);
}

// Escape does what a tap could do: press the close button or tap a backdrop that reacts. The last
// popup offers neither, so it stays.
TEST_F(PopupSystemTest, EscapeClosesTheTopmostOneIfATapCould) {
    const auto goBack = [] {
        // The script only queues the key; Play steps the engine until it has been used.
        Input::RunScript("key Escape");
        Play();
        return Open();
    };
    Popup::New<InfoPopup>("with a close button").Build();
    Ask("closed by a tap beside it").SetBackdrop(BackdropUsage::TriggerEvent).Build();
    WaitAMoment();
    EXPECT_THAT(goBack(), ElementsAre("|", "with a close button"));
    EXPECT_THAT(goBack(), IsEmpty());
    Ask("wants an answer").Build();
    WaitAMoment();
    EXPECT_THAT(goBack(), ElementsAre("|", "wants an answer"));
}

// The two failing requests have priorities 0 and 1, ahead of the good one, so a failure that
// blocked the queue would keep "good" from opening. Everyone who waits must be released as well:
// end callbacks, routines and the sequence item, even the routine that waits for an opening that
// never comes.
TEST_F(PopupSystemTest, WhatCannotBeBuiltIsLoggedAndHoldsUpNobody) {
    LogCapture log;
    const auto missing = Popup::New<PopupWithoutTemplate>("missing").SetPriority(0);
    const auto broken = Ask("broken").SetPriority(1);
    Ask("good").SetPriority(2);
    int ended = 0;
    missing.OnEnd([&] { ++ended; });
    broken.OnEnd([&] { ++ended; });
    // Both start before the first step, while the requests are still pending.
    const auto waitsForMissing = System().StartRoutine(missing.WaitUntilClosed());
    const auto waitsForBroken = System().StartRoutine(broken.WaitUntilOpened());
    const auto step = std::make_shared<PopupSequenceItem<PopupWithoutTemplate>>("step");
    const auto sequence = step->StartAsync();
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_THAT(Open(), ElementsAre("|", "good"));
    EXPECT_EQ(ended, 2);
    EXPECT_FALSE(waitsForMissing.IsRunning());
    EXPECT_FALSE(waitsForBroken.IsRunning());
    EXPECT_TRUE(sequence.IsDone());
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "popups/PopupWithoutTemplate"));
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "broken popup"));
}

TEST_F(PopupSystemTest, AnOpenerShowsTheSamePopupAtEachClick) {
    const auto button = MakeObject(R"({"use": "ui/Button", "InfoOpener": {}})");
    EventSystem::Click(button);
    const auto popup = Popup::TryGetActive<InfoPopup>();
    ASSERT_TRUE(popup);
    popup->Close();
    Engine::Step(0.1);
    // Switching the button off and on must not make the opener forget its popup; the next click
    // has to show the same object.
    for (const bool isActive : {false, true}) button->SetActive(isActive);  // as with its page
    EventSystem::Click(button);
    EXPECT_EQ(Popup::TryGetActive<InfoPopup>(), popup);
    EXPECT_THAT(Take(), ElementsAre("info", "info"));
}

// Or else whoever is about to press "Play" buys the offer that has just opened there.
TEST_F(PopupSystemTest, ATouchThatWasMeantForSomethingElseDoesNothing) {
    // Stands for any button that can ask for a popup; its handlers are set further down.
    const auto asker = MakeObject(R"({"use": "ui/Button"})")->GetComponent<Button>();
    // Gives the popup only 0.1 seconds before the tap, far less than WaitAMoment. The reference is
    // null if closing has destroyed the popup, so that counts as closed too.
    const auto isClosedByATap = [] {  // on the button that has just appeared
        Engine::Step(0.1);
        const auto popup = Popup::TryGetActive<InfoPopup>();
        Input::Tap(RectTransform::Of(*popup->Owner()->FindBelow("Button"))->WorldRect().Center());
        Play();
        return !popup || !popup->IsOpen();
    };
    Popup::New<InfoPopup>();
    EXPECT_FALSE(isClosedByATap());
    WaitAMoment();
    EXPECT_TRUE(isClosedByATap());

    // A popup that is opened by a click takes touches straight away, because the player expects
    // it.
    asker->Clicked.Add([] { Popup::New<InfoPopup>(); });
    EventSystem::Click(asker->Owner());
    EXPECT_TRUE(isClosedByATap()) << "the player has asked for this one";
    const auto opener = MakeObject(R"({"use": "ui/Button", "InfoOpener": {}})");
    // The second round shows the popup again after it was closed, and that too must count as asked
    // for.
    for (int time : {1, 2}) {
        EventSystem::Click(opener);
        EXPECT_TRUE(isClosedByATap()) << "and for this one, time " << time;
    }

    Ask("first").Build();
    // The earlier handler would open a popup without a priority at the same click, and that one
    // wouldn't wait for "first".
    asker->Clicked.RemoveAll();
    // The priority puts this one in the queue behind "first". By the time it opens, the click is
    // long past, so it ignores early touches like an unasked one.
    asker->Clicked.Add([] { Popup::New<InfoPopup>().SetPriority(0); });
    EventSystem::Click(asker->Owner());
    WaitAMoment();
    Close("first");
    EXPECT_FALSE(isClosedByATap()) << "it has waited for the end of another one";
}

TEST_F(PopupSystemTest, ALongTextScrollsBetweenTheTitleAndTheButton) {
    const auto popup = Popup::New<InfoPopup>("long", false).Build();
    const auto window = RectTransform::Of(*popup->Owner()->FindBelow("Window"));
    const auto body = popup->Owner()->GetComponentInChildren<ScrollRect>();
    // Play gives the layout time to settle before anything is measured. Five repeats make 70
    // characters and 300 make 4200.
    const auto show = [&](int words) {
        std::string text;
        for (int i = 0; i < words; ++i) text += "several words ";
        popup->SetTexts("Title", text);
        Play();
    };
    show(5);
    EXPECT_LT(window->Height(), 700);
    // Equal heights mean that there is nothing to scroll.
    EXPECT_EQ(body->Content()->Height(), body->Viewport()->Height());
    show(300);
    const Rect place = window->WorldRect(),
               button = RectTransform::Of(*popup->Owner()->FindBelow("Button"))->WorldRect();
    // Y grows upwards, so this is the lower edge. Even with the long text the window keeps more
    // than 50 units free at both ends of the screen.
    EXPECT_GT(place.Y, 50);
    EXPECT_LT(place.Max().Y, 1920 - 50);
    EXPECT_GT(button.Y, place.Y);
    EXPECT_GT(body->Content()->Height(), body->Viewport()->Height() + 100);
    // 1 is the top of the text, where reading starts. The drag upwards below must bring the value
    // down.
    EXPECT_EQ(body->VerticalNormalizedPosition(), 1);
    WaitAMoment();
    Input::Drag(place.Center(), place.Center() + Vec2{0, 300}, 5);
    Play();
    EXPECT_LT(body->VerticalNormalizedPosition(), 0.95f);
}

TEST_F(PopupSystemTest, APopupNeverFlashesBeforeItsAnimation) {
    Ref<InfoPopup> popup;
    // Builds the popup in the middle of a step. The loop stops right after that step, so the very
    // first frame must already show the window almost transparent.
    Tween::DelayedCall(0.01f, [&] { popup = Popup::New<InfoPopup>("late", false).Build(); });
    while (!popup) Engine::Step(0.02);
    EXPECT_LT(popup->Owner()->FindBelow("Window")->GetComponent<CanvasGroup>()->Alpha(), 0.1f);
}

TEST_F(PopupSystemTest, APopupAppearsWhileTheGameIsPaused) {
    // At scale 0 game time stands still, so the window can reach full alpha only if its animation
    // doesn't depend on that scale.
    Clock::SetTimeScale(0);
    const auto popup = Popup::New<InfoPopup>().Build();
    for (int i = 0; i < 5; ++i) Engine::Step(0.1);
    EXPECT_EQ(popup->Owner()->Find("Window")->GetComponent<CanvasGroup>()->Alpha(), 1);
}

// A "reset" between the two notes would mean that the failed object had been taken up again; there
// must be none.
TEST_F(PopupSystemTest, AReusablePopupThatFailedToOpenIsNotUsedAgain) {
    LogCapture log;
    const auto builder = Ask("broken").SetReusable();
    EXPECT_FALSE(builder.Build());
    EXPECT_FALSE(builder.Build());
    EXPECT_THAT(Take(), ElementsAre("broken open", "broken open"));
}

// The second Close must not call OnClose again, and the exception thrown there is logged without
// keeping the popup open.
TEST_F(PopupSystemTest, APopupClosesOnceAndWhateverItDoesMeanwhile) {
    LogCapture log;
    const auto popup = Ask("clumsy").Build();
    popup->Close();
    popup->Close();
    EXPECT_THAT(Open(), IsEmpty());
    EXPECT_THAT(Take(), ElementsAre("clumsy open", "clumsy close"));
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "clumsy popup"));
}

// Here the owners are destroyed without any call to Close. The system must still release those who
// wait and let the queue go on, but only when "under" is gone too, since "waiting" opens only
// while nothing else is open.
TEST_F(PopupSystemTest, APopupDestroyedByOthersMakesRoom) {
    Ask("under").Build();
    const auto builder = Ask("lost");
    const auto waitsForLost = System().StartRoutine(builder.WaitUntilClosed());
    const auto lost = builder.Build();
    Ask("waiting").SetPriority(0);
    Engine::Step(0.1);
    EXPECT_TRUE(waitsForLost.IsRunning());
    Destroy(lost->Owner());
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_FALSE(waitsForLost.IsRunning());
    EXPECT_THAT(Open(), ElementsAre("|", "under"));
    // "under" is the only probe open now, so this finds it.
    Destroy(Popup::TryGetActive<ProbePopup>()->Owner());
    Engine::Step(0.1);
    Engine::Step(0.1);
    EXPECT_THAT(Open(), ElementsAre("|", "waiting"));
}

// An end callback usually carries the game on, so tearing down the engine must not run it, unlike
// a popup that fails to open.
TEST_F(PopupSystemTest, NobodyGoesOnAfterAPopupWhenTheGameEnds) {
    bool goesOn = false;
    Ask("open").OnEnd([&] { goesOn = true; }).Build();
    Engine::End();
    EXPECT_FALSE(goesOn);
}

// Covers the three states of a request: not yet looked at, open, and waiting in the queue. The
// last two are cancelled by id, without their builder.
TEST_F(PopupSystemTest, ARequestCanBeTakenBackWhereverItIs) {
    const auto pending = Ask("pending");
    pending.Cancel();
    Ask("open").Build();
    Ask("queued").SetPriority(0);
    Engine::Step(0.1);
    EXPECT_THAT(Open(), ElementsAre("|", "open"));
    Popup::Cancel("queued");
    Popup::Cancel("open");
    EXPECT_TRUE(System().IsEmpty());
}

// "free" has no backdrop, so the first tap goes to that of "tappable" below it and closes that
// one. The backdrop then belongs to "modal", which only holds the tap back, and "free" stays open
// throughout.
TEST_F(PopupSystemTest, ATapBesideAPopupDoesWhatItsBackdropIsFor) {
    Engine::Step(0.1);
    const auto tapBeside = [] {
        Input::Tap({5, 5});
        for (int i = 0; i < 4; ++i) Engine::Step(0.1);
    };
    Ask("modal").Build();
    Ask("tappable").SetBackdrop(BackdropUsage::TriggerEvent).Build();
    Ask("free").SetBackdrop(BackdropUsage::None).Build();
    WaitAMoment();
    tapBeside();
    EXPECT_THAT(Open(), ElementsAre("|", "modal", "free"));
    tapBeside();
    EXPECT_THAT(Open(), ElementsAre("|", "modal", "free"));
}

// After a summon it opened another page.
TEST_F(PopupSystemTest, ADoubleTapClosesAPopupAndPressesNothingBelowIt) {
    // The sorting order of -1 puts the page below the popups, where a tap that slips through would
    // press its button.
    const auto page = TemplateReader().Read(Json::Parse(R"({"Canvas": {"sortingOrder": -1}, "children": [
        {"name": "Page", "Image": {}, "Button": {}}]})"),
                                            "Page");
    const auto scene = Instantiate(Ref<SceneObject>(page.get()));
    int presses = 0;
    scene->Find("Page")->GetComponent<Button>()->Clicked.Add([&] { ++presses; });
    // Leaves 0.16 seconds between the taps, so the second one lands where the popup has just
    // closed.
    const auto tapTwice = [](Vec2 place) {
        for (int i = 0; i < 2; ++i) {
            Input::Tap(place);
            for (int frame = 0; frame < 8; ++frame) Engine::Step(0.02);
        }
    };
    Ask("tappable").SetBackdrop(BackdropUsage::TriggerEvent).Build();
    WaitAMoment();
    tapTwice({100, 100});
    EXPECT_THAT(Open(), ElementsAre());

    const auto info = Popup::New<InfoPopup>().Build();
    WaitAMoment();
    tapTwice(RectTransform::Of(*info->Owner()->FindBelow("Button"))->WorldRect().Center());
    EXPECT_FALSE(Popup::TryGetActive<InfoPopup>());
    EXPECT_EQ(presses, 0);
    // After a while the same place works again, which proves that the page could be pressed and
    // that the zero above means something.
    WaitAMoment();
    Input::Tap({100, 100});
    Play();
    EXPECT_EQ(presses, 1);
}

TEST_F(PopupSystemTest, TheTapThatEndsATooltipStillReachesWhatItWasMeantFor) {
    // From the bottom left corner, Explained spans 0 to 200 and Other 400 to 600, so the taps at x
    // 100 and 500 hit one each.
    const auto page = TemplateReader().Read(Json::Parse(R"({"Canvas": {"sortingOrder": -1}, "children": [
        {"name": "Hint", "active": false},
        {"name": "Explained", "rect": "bottom left 200x200 0,0", "Image": {}, "Button": {}},
        {"name": "Other", "rect": "bottom left 200x200 400,0", "Image": {}, "Button": {}}]})"),
                                            "Page");
    const auto scene = Instantiate(Ref<SceneObject>(page.get()));
    const Ref<SceneObject> hint = scene->Find("Hint");
    int others = 0;
    scene->Find("Explained")->GetComponent<Button>()->Clicked.Add([&] { ShowUntilTap(hint); });
    scene->Find("Other")->GetComponent<Button>()->Clicked.Add([&] { ++others; });
    const auto tap = [](Vec2 place) {
        Input::Tap(place);
        Play();
    };
    Engine::Step(0.1);
    tap({100, 100});
    ASSERT_TRUE(hint->IsActive());
    // If this tap both ended the hint and pressed the button, the hint would be back at once.
    tap({100, 100});
    EXPECT_FALSE(hint->IsActive()) << "a second tap on the same takes it away";
    tap({100, 100});
    // The same tap must hide the hint and press Other, so the player needn't tap twice.
    tap({500, 100});
    EXPECT_FALSE(hint->IsActive());
    EXPECT_EQ(others, 1);
    tap({100, 100});
    Input::PressKey(KeyCode::Escape);
    Input::ReleaseKey(KeyCode::Escape);
    Play();
    EXPECT_FALSE(hint->IsActive());
    EXPECT_EQ(others, 1);
}

}  // namespace
}  // namespace ombrik

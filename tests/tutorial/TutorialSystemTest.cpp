/*
 * Tests how the TutorialSystem chooses, plays, saves and breaks off whole lessons. Lessons are
 * written as JSON and handed over by Enter; each has a handler that registers itself by name,
 * through which the test launches, cancels or leaves it as the game would. The steps write their
 * names into a shared list, and so do their clean-up and the completion of a lesson, so most tests
 * compare one list with the expected course. Global variables decide which step hangs and what a
 * step does, and have to be set before the step is reached.
 */
#include "tutorial/TutorialSystem.h"

#include <map>

#include "common/names/ItemNames.h"
#include "framework/popups/InfoPopup.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/TutorialHelpers.h"
#include "tutorial/TutorialSystemSO.h"
#include "tutorial/pointing/Pointing.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

std::vector<std::string> notes;  // of the steps that were played
std::string holds;               // the note of a step that doesn't end
std::function<void()> acts;      // what the step "act" does

// Notes its name and ends after a frame, unless `holds` names it.
class NotingStep : public ATutorialStep {
    DESCRIBED_CLASS(NotingStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        // Noted before anything can fail or hang, so the list shows that a step was begun, not
        // that it ended.
        notes.push_back(_note);
        if (_note == "act") acts();
        // Fails in the routine itself, whereas "doubt" fails later within the condition it waits
        // for. The system has to survive both.
        if (_note == "error") throw InvalidOperationError("broken");
        co_await wait::Until([this, isLater = false]() mutable {
            // The flag lives in the lambda and is false at the first check, which answers false
            // for "doubt"; the second check throws. So the error comes when the step is already
            // waiting.
            if (std::exchange(isLater, true) && _note == "doubt") throw InvalidOperationError("nobody knows");
            return holds != _note && _note != "doubt";
        });
    }
    void CleanUp(TutorialSystem&) override { notes.push_back("clean " + _note); }

private:
    std::string _note;
};
DESCRIBE(NotingStep, _note)

// Raises an error while it points at something.
class LostStep : public APointingStep {
    DESCRIBED_CLASS(LostStep, APointingStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        // The finger is shown before the error, so it would stay on the screen if nobody cleaned
        // up after the step.
        system->UI()->ShowFinger(Look(), GetMainMenuScreen()->Owner());
        throw InvalidOperationError("lost");
    }
};
DESCRIBE(LostStep)

// Lets the test call its callbacks.
class ObedientHandler : public ATutorialHandler {
    DESCRIBED_CLASS(ObedientHandler, ATutorialHandler)

public:
    // Plain pointers that own nothing. A handler enters itself when it is initialized and leaves
    // in Dispose, so a missing name means that its lesson is no longer on offer.
    static inline std::map<std::string, ObedientHandler*> Known;
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        // The base class has to get the callbacks first, because an eager handler calls one of
        // them right away.
        ATutorialHandler::Initialize(launch, cancel, dispose);
        Known[_name] = this;
        if (_isEager) _launch();
    }
    void Dispose() override { Known.erase(_name); }
    void Launch() const { _launch(); }
    void Cancel() const { _cancel(); }
    void Leave() const { _dispose(); }

private:
    std::string _name;
    bool _isEager = false;
};
DESCRIBE(ObedientHandler, _name, _isEager)

class TutorialSystemTest : public LobbyStepsTest {
protected:
    TutorialSystemTest() {
        // These variables outlive a test, so what the last one left behind is removed before the
        // first lesson.
        notes.clear();
        holds.clear();
        ObedientHandler::Known.clear();
        CheatSettings::PlayWithoutLessons(false);
        // Listens to this system only. After a restart of the game there is a new one without the
        // listener, and a completed lesson leaves no "done" note.
        system->TutorialCompleted.Add([](TutorialId id) { notes.push_back("done " + NameOf(id)); });
    }

    void Enter(const std::vector<std::string>& lessons) {
        const auto settings = Assets::Create<TutorialSystemSO>();
        for (const std::string& lesson : lessons) {
            // The settings get a plain pointer into the template, so the templates are kept until
            // the end of the test, even those of an earlier Enter.
            _templates.push_back(
                TemplateReader().Read(Json::Parse("{\"Tutorial\": " + lesson + "}"), "lesson"));
            settings->Add(_templates.back()->GetComponent<Tutorial>());
        }
        system->Initialize(settings);
    }
    // As if the player left the lobby and came back: running lessons are gone.
    void EnterAgain(const std::vector<std::string>& lessons) {
        Enter(lessons);
        // Cleared after Enter and not before it, because the end of the old lessons may still
        // write "clean" notes.
        notes.clear();
    }
    // Throws if the handler is unknown, so a test can't launch a lesson by mistake that was never
    // offered.
    static void Launch(const std::string& name) { ObedientHandler::Known.at(name)->Launch(); }
    static void Play(int frames = 30) {
        for (int i = 0; i < frames; ++i) Engine::Step(1.0 / 60);
    }
    // The index of the checkpoint that was saved for a lesson. It throws if nothing was saved for
    // the lesson yet.
    static int Step(TutorialId id) { return GetData<TutorialData>()->Tutorials.at(id); }

private:
    std::vector<std::unique_ptr<SceneObject>> _templates;
};

std::string Lesson(const std::string& id, int priority, const std::string& steps,
                   const std::string& more = R"(, "version": "0.1")") {
    // Doubled braces stand for single ones in the format. The handler gets the lesson's ID as its
    // name, so Launch("Deck") starts the lesson Deck. Whatever `more` holds replaces the version,
    // so a caller who passes something has to repeat the version if he needs one.
    return Format(
        R"({{"id": "{0}", "priority": {1}, "handler": {{"ObedientHandler": "{0}"}}, "steps": {2}{3}}})", id,
        priority, steps, more);
}
std::string Notes(const std::string& id) { return "[{\"NotingStep\": \"" + id + "\"}]"; }

TEST_F(TutorialSystemTest, TheMostImportantLessonComesNextAndOneAtATime) {
    Enter({Lesson("Deck", 10, Notes("deck")), Lesson("Summon", 5, Notes("summon")),
           Lesson("Shop", 5, Notes("shop")), Lesson("Core", 20, Notes("core"))});
    holds = "core";
    Launch("Core");
    Play();
    // All of these come while Core is held. Deck is launched twice and Core is already running,
    // yet neither may be played a second time.
    for (const char* id : {"Deck", "Summon", "Shop", "Deck", "Core"}) Launch(id);
    Play();
    EXPECT_THAT(notes, ElementsAre("core"));
    // A lesson that waits for its turn already counts as being in a tutorial.
    EXPECT_TRUE(TutorialHelpers::IsInTutorial(TutorialId::Summon));
    EXPECT_FALSE(TutorialHelpers::IsTutorialCompleted(TutorialId::Deck));
    holds.clear();
    Play();
    // The smaller number goes first: Summon and Shop with 5 before Deck with 10. The two equal
    // ones keep the order in which they were launched.
    EXPECT_THAT(notes, ElementsAre("core", "done Core", "summon", "done Summon", "shop", "done Shop", "deck",
                                   "done Deck"));
    EXPECT_FALSE(TutorialHelpers::IsInTutorial(TutorialId::Summon));
    EXPECT_TRUE(TutorialHelpers::IsTutorialCompleted(TutorialId::Deck));
    // Completed lessons dispose of their handlers, so nothing can launch them again.
    EXPECT_TRUE(ObedientHandler::Known.empty());
}

TEST_F(TutorialSystemTest, ALessonLetsOthersGoFirstUntilThePlayerCanDoWhatItShows) {
    Enter(
        {R"({"id": "Deck", "version": "0.1", "priority": 1, "handler": {"ObedientHandler": {"name": "Deck", "isEager": true}},
             "needs": ["HomePageStepCondition", "OwnedGearStepCondition"], "steps": [{"NotingStep": "deck"}]})",
         Lesson("Shop", 2, Notes("shop"))});
    // Deck has the smaller number and has launched itself, but its needs aren't met. It must not
    // hold up Shop in the meantime.
    Launch("Shop");
    Play();
    EXPECT_THAT(notes, ElementsAre("shop", "done Shop"));
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Deck, true);
    // Now the player owns a gear, but he is on the Deck page. One need is met and the other isn't,
    // so the lesson keeps waiting.
    GetItemService()->Reward().Claim(ItemNames::GearDummy, 1, TransactionLocation::Freebies);
    Play();
    EXPECT_THAT(notes, ElementsAre("shop", "done Shop")) << "he would be taken away from his gears";
    Popup::New<InfoPopup>("over the page");
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Root, true);
    Play();
    EXPECT_THAT(notes, ElementsAre("shop", "done Shop")) << "the lesson would go on behind the popup";
    Popup::TryGetActive<InfoPopup>()->Close();
    Play();
    // Nobody launched Deck again: the waiting lesson is checked anew and begins as soon as its
    // needs are met and no popup is in the way.
    EXPECT_THAT(notes, ElementsAre("shop", "done Shop", "deck", "done Deck"));
}

TEST_F(TutorialSystemTest, ALessonGoesOnBehindItsLastCheckpoint) {
    const std::string steps =
        R"([{"NotingStep": "a"}, "Checkpoint", {"NotingStep": {"note": "b", "isSkippable": true}},
        {"NotingStep": "c"}, "Checkpoint", {"NotingStep": {"note": "d", "isSkippable": true}}])";
    // The steps count from 0: a is 0, the checkpoints are 1 and 4, b is 2, c is 3 and d is 5. Held
    // at b, the lesson has saved index 1.
    holds = "b";
    Enter({Lesson("Deck", 1, steps)});
    Launch("Deck");
    Play();
    EXPECT_THAT(notes, ElementsAre("a", "b"));
    EXPECT_EQ(Step(TutorialId::Deck), 1);
    holds = "d";
    EnterAgain({Lesson("Deck", 1, steps)});
    Launch("Deck");
    Play();
    // The lesson goes on behind index 1. There b is skippable and is left out on the return, so c
    // comes first.
    EXPECT_THAT(notes, ElementsAre("c", "d"));
    EXPECT_EQ(Step(TutorialId::Deck), 4);
    // Only d lies behind index 4, and it is skippable. The lesson is completed at once without
    // playing it, though `holds` still names d.
    EnterAgain({Lesson("Deck", 1, steps)});
    Launch("Deck");
    Play();
    EXPECT_THAT(notes, ElementsAre("done Deck"));  // no important step is left
    // The completed lesson doesn't come again. With a new version, only the new steps are played, or all of them.
    EnterAgain({Lesson("Deck", 1, steps)});
    EXPECT_TRUE(ObedientHandler::Known.empty());
    // Cuts off the closing bracket and adds a step at index 6. From 0.1 to 0.2 only the second
    // number grows, so just this new step is played.
    const std::string grown = steps.substr(0, steps.size() - 1) + R"(, {"NotingStep": "e"}])";
    EnterAgain({Lesson("Deck", 1, grown, R"(, "version": "0.2")")});
    Launch("Deck");
    Play();
    EXPECT_THAT(notes, ElementsAre("e", "done Deck"));
    // Version 1.0 plays all steps again, including d, which would hang if it were still held.
    holds.clear();
    EnterAgain({Lesson("Deck", 1, steps, R"(, "version": "1.0")")});
    Launch("Deck");
    Play();
    EXPECT_THAT(notes, ElementsAre("a", "b", "c", "d", "done Deck"));
}

TEST_F(TutorialSystemTest, AGiftIsNeverSavedWithoutTheCheckpointBehindIt) {
    const auto coins = GetWallet()->Get(ItemNames::GreenCoins);
    const double before = coins->Amount();
    Enter({Lesson("Deck", 1,
                  R"([{"AddCurrency": {"currenciesToAdd": {"items/GreenCoins": 40}}}, "Checkpoint"])")});
    Launch("Deck");
    while (coins->Amount() == before) Play(1);
    // The loop goes frame by frame and stops at the first one in which the coins have changed. The
    // checkpoint must be there by then: a save between the two would give the gift again after a
    // restart.
    EXPECT_EQ(Step(TutorialId::Deck), 1);
}

TEST_F(TutorialSystemTest, ALessonGoesOnAtItsCheckpointOnAnotherDevice) {
    const auto manager = NakamaManager::Instance();
    const auto logIn = [&] {
        manager->SetEmailCredentials("a@ombrik.example", "secret");
        // The lambda keeps the result of the login for as long as it is asked, and LogIn is called
        // just once.
        return StepUntil([login = manager->LogIn(ELoginType::Email)] { return login.IsDone(); });
    };
    // The game reloads after a change of account. Until that is over, a TutorialSystem may be
    // missing or about to go.
    const auto hasLobby = [] { return !NakamaManager::ReloadingGame() && TutorialSystem::Instance(); };
    const std::string steps =
        R"([{"NotingStep": "a"}, "Checkpoint", {"NotingStep": "b"}, {"NotingStep": "c"}])";
    holds = "b";
    Enter({Lesson("Deck", 1, steps)});
    Launch("Deck");
    Play();
    ASSERT_TRUE(logIn());
    const std::string player = manager->UserId();
    manager->LogOut().Forget();  // a new device has the same records as after a logout
    ASSERT_TRUE(StepUntil([&] { return manager->UserId() != player && hasLobby(); }));
    // Read with brackets and not with Step, since the new account may have no record of the lesson
    // and at() would throw.
    EXPECT_NE(GetData<TutorialData>()->Tutorials[TutorialId::Deck], 1);

    ASSERT_TRUE(logIn());
    ASSERT_TRUE(StepUntil([&] { return manager->UserId() == player && hasLobby(); }));
    // The reload has replaced the system, and Enter has to work on the new one.
    system = TutorialSystem::Instance();
    holds.clear();
    EnterAgain({Lesson("Deck", 1, steps)});
    Launch("Deck");
    Play();
    // The lesson goes on behind checkpoint 1 of the first login. There is no "done Deck", because
    // the listener belonged to the system before the reload.
    EXPECT_THAT(notes, ElementsAre("b", "c"));
}

TEST_F(TutorialSystemTest, VersionsSayWhatIsLeftOfALesson) {
    // A result of 2 means that nothing is left, 1 that only new steps are played, and 0 that the
    // lesson starts from the beginning. Parts are compared as numbers: 1.10 is newer than 1.9,
    // though it would sort before it as text. Whatever can't be read as a version gives 0, even
    // "1" against "1".
    const struct {
        const char *Completed, *Current;
        int Result;
    } cases[] = {{"1.2", "1.2", 2}, {"1.2", "1.3", 1}, {"1.2", "1.2.0", 1}, {"1.2", "2.0", 0},
                 {"1.2", "1.1", 0}, {"0.0", "0.1", 1}, {"0.0", "1.0", 0},   {"1.10", "1.9", 0},
                 {"", "1.0", 0},    {"1.0", "1.x", 0}, {"1", "1", 0},       {"1.-2", "1.3", 0}};
    for (const auto& each : cases)
        EXPECT_EQ(Tutorial::CompareVersions(each.Completed, each.Current), each.Result)
            << each.Completed << " " << each.Current;
}

TEST_F(TutorialSystemTest, AStepThatFailsIsNamedAndTheRestIsPlayed) {
    Enter({Lesson(
        "Deck", 1,
        R"([{"NotingStep": "a"}, {"NotingStep": "error"}, {"NotingStep": "doubt"}, {"NotingStep": "b"}])")});
    Launch("Deck");
    Play();
    // Only the two failed steps are cleaned up. Steps that ended as planned keep their effect when
    // the lesson is completed.
    EXPECT_THAT(notes, ElementsAre("a", "error", "clean error", "doubt", "clean doubt", "b", "done Deck"));
    // The numbers count from 0. The failure within a wait appears twice: as an error that names
    // step 2, and as the exception itself, which knows nothing of the lesson.
    EXPECT_THAT(log.Messages(LogLevel::Error), ElementsAre(HasSubstr("Tutorial Deck, step 2 (NotingStep)")));
    EXPECT_THAT(log.Messages(LogLevel::Exception),
                ElementsAre(HasSubstr("Tutorial Deck, step 1 (NotingStep)"), HasSubstr("nobody knows")));
}

TEST_F(TutorialSystemTest, AFailureLeavesNeitherBlockerNorFinger) {
    for (const char* failure : {"error", "doubt"}) {
        // The failure takes the rest of the inner steps with it, including the one that would lift
        // the blocker, so the system has to lift it. The lesson is replayable because the first
        // round completes it, and it would not be offered in the second.
        EnterAgain({Lesson("Deck", 1,
                           R"([{"ConditionalStep": {"steps": ["DisableUIInteraction", {"NotingStep": ")" +
                               std::string(failure) + R"("}, "EnableUIInteraction"]}}])",
                           R"(, "version": "0.1", "replayable": true)")});
        Launch("Deck");
        Play();
        EXPECT_THAT(notes, ElementsAre(failure, "clean " + std::string(failure), "done Deck"));
        EXPECT_FALSE(TutorialUISystem::Instance()->IsBlocking());
    }
    EnterAgain({Lesson("Shop", 1, R"(["DisableUIInteraction", "LostStep"])")});
    Launch("Shop");
    Play();
    // No step of this lesson lifts the blocker or hides the finger, so both have to go with the
    // lesson.
    EXPECT_FALSE(TutorialUISystem::Instance()->IsBlocking());
    EXPECT_FALSE(TutorialUISystem::Instance()->GetFinger(FingerType::Show)->IsActive());
}

TEST_F(TutorialSystemTest, AButtonThatIsDestroyedUnderTheFingerIsNamedAndTheRestIsPlayed) {
    Enter({Lesson("Deck", 1, R"(["DisableUIInteraction",
        {"ShowFingerAndWaitForButton": {"fingerType": "Click", "targetID": "UIMenu_SkillsTab"}},
        {"NotingStep": "b"}, "EnableUIInteraction"])")});
    Launch("Deck");
    Play();
    const auto tab = TutorialTargetRegistry::Instance()->GetTarget("UIMenu_SkillsTab");
    ASSERT_TRUE(system->UI()->GetFinger(FingerType::Click)->IsActive());
    // Forgets earlier messages, so that the warning about the lost button has to be the only one.
    log.Clear();
    Destroy(tab);
    Play();
    // The wait for the button ends instead of hanging forever. The lesson goes on with b, and its
    // last step can give the screen back.
    EXPECT_THAT(notes, ElementsAre("b", "done Deck"));
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                ElementsAre(HasSubstr("Tutorial Deck, step 1 (ShowFingerAndWaitForButton)")));
    EXPECT_FALSE(system->UI()->GetFinger(FingerType::Click)->IsActive());
    EXPECT_FALSE(system->UI()->IsBlocking());
    EXPECT_FALSE(system->InputInterceptor()->HasTarget());
}

TEST_F(TutorialSystemTest, ABrokenOffLessonGivesBackWhatItHolds) {
    const std::string steps =
        R"([{"NotingStep": "a"}, "Checkpoint", {"NotingStep": "hold"}, {"NotingStep": "b"}])";
    for (const bool isCancelled : {true, false}) {
        holds = "hold";
        EnterAgain({Lesson("Deck", 1, steps, R"(, "version": "0.1", "replayable": true)"),
                    Lesson("Shop", 2, Notes("shop"), "")});
        Launch("Deck");
        Play();
        // Set by hand, as a step might have done it, so that the end of the lesson has something
        // to undo.
        TutorialUISystem::Instance()->ToggleInteractionBlocker(true);
        const auto& handler = *ObedientHandler::Known.at("Deck");
        isCancelled ? handler.Cancel() : handler.Leave();
        Play();
        // The held step is cleaned up first, then the one before it: backwards, so that what was
        // done last is undone first. The step b was never begun and has nothing to clean.
        EXPECT_THAT(notes, ElementsAre("a", "hold", "clean hold", "clean a"));
        EXPECT_FALSE(TutorialUISystem::Instance()->IsBlocking());
        // Cancelling forgets the checkpoint and starts over, so the second round plays a again.
        // Leaving keeps index 1 for the next visit.
        EXPECT_EQ(Step(TutorialId::Deck), isCancelled ? 0 : 1);
        // A cancelled lesson is still on offer and counts as being in a tutorial, though it isn't
        // running. One that was left no longer does.
        EXPECT_EQ(TutorialHelpers::IsInTutorial(TutorialId::Deck), isCancelled);
        EXPECT_FALSE(system->IsTutorialRunning());
    }
}

TEST_F(TutorialSystemTest, ALessonThatMissesTheLobbyLeavesTheRunInPeace) {
    holds = "hold";
    Enter({Lesson("Deck", 1, R"(["DisableUIInteraction", {"NotingStep": "hold"}])")});
    Launch("Deck");
    Play();
    EXPECT_TRUE(TutorialUISystem::Instance()->IsBlocking());
    // The step never ends by itself, so the system has to notice that the lobby is over and break
    // the lesson off. Otherwise the blocker would lie over the run.
    GameStateManager::Instance()->SetGameState(GameState::Store);  // the player has just pressed "Play"
    Play(60);
    EXPECT_FALSE(TutorialUISystem::Instance()->IsBlocking());
    EXPECT_FALSE(system->IsTutorialRunning());
}

TEST_F(TutorialSystemTest, AStepMayBreakOffItsOwnLesson) {
    Enter({Lesson("Deck", 1, R"([{"NotingStep": "act"}, {"NotingStep": "b"}])")});
    // Cancels from within Execute, while the routine of the lesson is still on the stack. The step
    // is cleaned up once, and b must not follow.
    acts = [] { ObedientHandler::Known.at("Deck")->Cancel(); };
    Launch("Deck");
    Play();
    EXPECT_THAT(notes, ElementsAre("act", "clean act"));
}

TEST_F(TutorialSystemTest, WhoLeavesWhileHeWaitsNeverBegins) {
    Enter(
        {Lesson("Deck", 1, Notes("deck")), Lesson("Shop", 2, Notes("shop")),
         R"({"id": "Summon", "version": "1.0", "handler": {"ObedientHandler": {"name": "Summon", "isEager": true}}, "steps": [{"NotingStep": "summon"}]})"});
    Launch("Deck");
    Launch("Shop");
    // Deck has launched and waits with a smaller number than Shop. Leaving has to take it out of
    // the queue, or it would begin before Shop. Summon has launched itself during Enter and comes
    // first.
    ObedientHandler::Known.at("Deck")->Leave();
    Play();
    EXPECT_THAT(notes, ElementsAre("summon", "done Summon", "shop", "done Shop"));
}

TEST_F(TutorialSystemTest, TheEndOfTheSceneOrOfTheAccountIsTheEndOfTheLesson) {
    for (const bool leavesAccount : {false, true}) {
        holds = "deck";
        // The first round destroys the system, so the second has to fetch the new one before it
        // enters its lesson.
        system = TutorialSystem::Instance();
        EnterAgain({Lesson("Deck", 1, Notes("deck"))});
        Launch("Deck");
        Play();
        if (leavesAccount)
            NakamaManager::Instance()->LogOut().Forget();
        else
            BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        // The reference turns empty when the system is destroyed with its scene.
        ASSERT_TRUE(StepUntil([&] { return !system; }));
        // Even then, the step that was held gets its clean-up, and the lesson isn't noted as
        // completed.
        EXPECT_THAT(notes, ElementsAre("deck", "clean deck"));
        EXPECT_TRUE(ObedientHandler::Known.empty());
        EXPECT_THAT(log.Messages(LogLevel::Exception), IsEmpty());
        // Waits for the next lobby, without which the second round would have no system to work
        // on.
        ASSERT_TRUE(StepUntil([] { return TutorialSystem::Instance() && !NakamaManager::ReloadingGame(); }));
    }
}

}  // namespace
}  // namespace ombrik

/*
 * Plays lessons written as JSON whose steps wait for something, and checks when each wait ends.
 * ExpectWait begins a lesson of a single step, sees that it still holds after a few frames, makes
 * the awaited thing happen and steps on until the lesson is over. The waits of the first test
 * share one scene, so their order matters: what one of them switches off, registers or closes
 * stays so for the next.
 */
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/LiveOpsManager.h"
#include "framework/popups/InfoPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/ScreenSystem.h"
#include "framework/screens/UIManager.h"
#include "platform/content/Assets.h"
#include "platform/input/Input.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "tests/tutorial/LobbySteps.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"

namespace ombrik {
namespace {

using testing::HasSubstr;

class WaitStepsTest : public LobbyStepsTest {
protected:
    static void Steps(int frames) {
        for (int frame = 0; frame < frames; ++frame) Engine::Step(1.0 / 60);
    }
    static Ref<SceneObject> Target(const char* id) {
        return TutorialTargetRegistry::Instance()->GetTarget(id);
    }
    // Checks that the step waits until `happens` was called, and then ends.
    void ExpectWait(const std::string& step, const std::function<void()>& happens) {
        SCOPED_TRACE(step);
        Begin("[" + step + "]");
        // Five frames are about 0.08 seconds, so even the waits of 0.2 seconds below, which are 12
        // frames, must still hold here.
        Steps(5);
        EXPECT_FALSE(IsOver());
        happens();
        EXPECT_TRUE(StepUntil([&] { return IsOver(); }));
    }
};

TEST_F(WaitStepsTest, EachStepHoldsTheLessonUntilItsMomentHasCome) {
    const auto tap = [] { Input::Tap({1, 1}); };
    const auto press = [] { EventSystem::Click(Target("UIMenu_SummonTab")); };
    ExpectWait(R"({"WaitUntilTargetDisabled": "UIMenu_FightButton"})",
               [] { Target("UIMenu_FightButton")->SetActive(false); });
    ExpectWait(R"("WaitForTouch")", tap);
    Steps(2);
    // 1000 seconds would be 60000 frames: the tap has to end this wait, not the time.
    ExpectWait(R"({"WaitOrTouch": 1000})", tap);
    ExpectWait(R"({"WaitFor": 0.2})", [] { Steps(12); });
    ExpectWait(R"({"WaitForButton": "UIMenu_SummonTab"})", press);
    ExpectWait(R"({"WaitOrClick": {"targetID": "UIMenu_SummonTab", "time": 1000}})", press);
    ExpectWait(R"({"WaitOrClick": {"targetID": "UIMenu_SummonTab", "time": 0.2}})", [] { Steps(12); });
    ExpectWait(R"({"WaitForFeatureToBeUnlocked": "Anything"})",
               [] { GetFeatureUnlockerService()->StoreUnlock("Anything"); });
    // The tab is registered already, as the presses above need it, so "Other" alone is lacking,
    // and the same object may serve for both names.
    ExpectWait(R"({"WaitUntilAllTargetsRegistered": ["UIMenu_SummonTab", "Other"]})",
               [] { TutorialTargetRegistry::Instance()->Register("Other", Target("UIMenu_SummonTab")); });
    ExpectWait(R"({"WaitForLiveOpsPopupOpening": "popups/ChainedOfferPopup"})", [] {
        GetLiveOpsManager()->DisplayedPopup(Assets::Load<ChainedOfferPopup>("popups/ChainedOfferPopup"));
    });
    Popup::New<InfoPopup>();
    ExpectWait(R"("WaitForPopupsToClose")", [] { Popup::TryGetActive<InfoPopup>()->Close(); });
    // The popup was closed by the wait before, so here the game state has to hold the step: 60
    // frames in Combat, a whole second, must not end it, and the return to Pregame must.
    ExpectWait(R"("WaitForPopupsToClose")", [&] {  // the player has begun a run meanwhile
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        Steps(60);
        EXPECT_FALSE(IsOver());
        GameStateManager::Instance()->SetGameState(GameState::Pregame);
    });
    // The state is Pregame again since the wait before. Without closing the screen the next step
    // would have nothing to wait for.
    UIManager::Instance()->ScreenSystem()->CloseCurrentScreen();  // as at the beginning of a run
    ExpectWait(R"({"WaitForGameState": "Pregame"})", [] { UIManager::Instance()->Open<MainMenuScreen>(); });
    // Waits for things that have already happened or can't happen end at once.
    Play(R"(["WaitForGameState", {"WaitUntilTargetRegistered": "UIMenu_SummonTab"}, {"WaitOrTouch": 0},
             {"WaitUntilTargetDisabled": "Nobody"}, {"WaitUntilAllTargetsRegistered": []}])");
    // Covers the whole test: unlike the button steps in the next one, waiting for "Nobody" to be
    // disabled must not log an error.
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(WaitStepsTest, AButtonThatIsNotThereOrGoesEndsTheWait) {
    // All three steps are in one lesson, so the second and third messages can come only if the
    // missing button has ended the step before, without waiting out the 1000 seconds.
    Play(R"([{"WaitForButton": "Nobody"}, {"WaitOrClick": {"targetID": "Nobody", "time": 1000}},
             {"WaitForButtonClickWithoutAction": "Nobody"}])");
    EXPECT_THAT(log.Messages(LogLevel::Error),
                testing::ElementsAre(
                    HasSubstr("WaitForButton: Button with ID 'Nobody' not found in TutorialTargetRegistry."),
                    HasSubstr("WaitOrClick: Button with ID 'Nobody' not found in TutorialTargetRegistry."),
                    HasSubstr("WaitForButtonClickWithoutAction: Button with ID 'Nobody' not found.")));
    for (const char* step : {"WaitForButton", "WaitForButtonClickWithoutAction"}) {
        const auto button = Target("UIMenu_FightButton");
        ExpectWait(Format(R"({{"{0}": "UIMenu_FightButton"}})", step), [=] { button->SetActive(false); });
        // The second pass uses the same button and has to find it active, or its wait would not
        // hold.
        button->SetActive(true);
    }
}

TEST_F(WaitStepsTest, APressCanBeTakenInPlaceOfTheButton) {
    const auto button = Target("UIMenu_FightButton")->GetComponent<Button>();
    bool hasClicked = false;
    const ScopedConnection click = button->Clicked.Add([&] { hasClicked = true; });
    ExpectWait(R"({"WaitForButtonClickWithoutAction": "UIMenu_FightButton"})",
               [&] { Input::Tap(RectTransform::Of(*button->Owner())->WorldRect().Center()); });
    // A click that arrives some frames late would be missed if the flag were checked right after
    // the tap.
    Steps(3);
    EXPECT_FALSE(hasClicked);
}

}  // namespace
}  // namespace ombrik

/*
 * Points at the pegs of a test board with the tutorial's overlay, and checks where the finger is
 * on the screen or which marks can be seen, found by their names. The fixture creates the overlay
 * and takes the finger from it; the tests place gears, show a cue and then look, after some frames
 * or after raising a drag event or a game state.
 */
#include "platform/content/Assets.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "tests/Board.h"
#include "tutorial/firstlevel/TutorialHints.h"
#include "tutorial/pointing/TutorialInstructionText.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {
namespace {

class BoardPointingTest : public BoardTest {
protected:
    static Ref<GearPeg> Peg(int x, int y) { return Board().AllPegs[{x, y}]; }
    // Turns the peg's world position into screen coordinates, in which Fingertip gives its result
    // too, so that the two can be compared.
    static Vec2 PlaceOf(const Ref<GearPeg>& peg) {
        return Vec2::Of(Camera::Main()->WorldToScreen(peg->RestingPosition()));
    }
    static bool IsSeen(std::string_view mark) {
        return std::ranges::any_of(Scenes::FindAll<SpriteRenderer>(), [=](const auto& picture) {
            return picture->Name() == mark && picture->IsActiveAndEnabled();
        });
    }
    Vec2 Fingertip() const { return Vec2::Of(finger->Owner()->FindBelow("Root")->Position()); }

    Ref<TutorialUISystem> ui =
        Instantiate(Assets::Load<SceneObject>("tutorial/Overlay"))->GetComponent<TutorialUISystem>();
    // Must stay below ui, since members are initialized in the order of their declaration.
    Ref<TutorialWorldFinger> finger = ui->WorldFinger();
};

TEST_F(BoardPointingTest, TheFingerFollowsTheBoardOnAnyScreen) {
    for (const Vec2 size : {Vec2{720, 1280}, {1280, 720}}) {
        Display::SetSize(int(size.X), int(size.Y));
        Wait(0.3);
        finger->ShowAt(Peg(2, 1));
        Wait(0.1);
        EXPECT_LT(Distance(Fingertip(), PlaceOf(Peg(2, 1))), 1);
    }
    Place(". . . .");
    finger->ShowDrag(Peg(0, 0)->RestingPosition(), Peg(3, 0));
    // In 70 frames, about 1.17 seconds, the finger must be seen at the start (least) and get as
    // far as the goal but not beyond it (most), with a tolerance of 2.
    float least = 1e9f, most = 0;  // of the distance from the start
    for (int frame = 0; frame < 70; ++frame) {
        Engine::Step(1.0 / 60);
        const float way = Distance(Fingertip(), PlaceOf(Peg(0, 0)));
        least = std::min(least, way);
        most = std::max(most, way);
    }
    EXPECT_LT(least, 2);
    EXPECT_NEAR(most, Distance(PlaceOf(Peg(0, 0)), PlaceOf(Peg(3, 0))), 2);
}

TEST_F(BoardPointingTest, OnlyAFreePegGlows) {
    Place("Caveman . .");
    const auto glows = [] { return IsSeen("TargetGlow"); };
    // Peg 0 holds the Caveman, so pointing at it brings no glow. The free peg 1 gets one, and its
    // cue takes the place of the finger.
    finger->ShowAt(Peg(0, 0));
    EXPECT_FALSE(glows());
    finger->ShowTargetCue(Peg(1, 0));
    EXPECT_TRUE(glows());
    EXPECT_FALSE(finger->IsShown());
    finger->Hide();
    EXPECT_FALSE(glows());
}

TEST_F(BoardPointingTest, WhoHoldsTheGearSeesItsGoalAndWhoDropsItSeesTheGearAgain) {
    Place("Caveman . .");
    const auto gear = Peg(0, 0)->GearDisplay();
    const FTUE::TutorialGearCue cue(finger, gear, Peg(1, 0));
    EXPECT_TRUE(IsSeen("Partner"));
    // The event is raised by hand, first as picked up, then as dropped. The marks must swap both
    // times: the glow belongs to the held gear, the partner mark to the resting one.
    for (const bool isHeld : {true, false}) {
        GearGridController::Instance()->OnAnyGearDragStateChanged.Raise(*gear, isHeld);
        EXPECT_EQ(IsSeen("TargetGlow"), isHeld);
        EXPECT_EQ(IsSeen("Partner"), !isHeld);
    }
}

TEST_F(BoardPointingTest, AnInstructionEndsWithTheRun) {
    const auto text = ui->Instruction();
    text->Show("Fill the board");
    text->Show("Fill the board!");
    // Combat leaves the instruction on the screen; winning the game ends it.
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    EXPECT_TRUE(text->IsShown());
    GameStateManager::Instance()->SetGameState(GameState::WinGame);
    EXPECT_FALSE(text->IsShown());
}

}  // namespace
}  // namespace ombrik

/*
 * Checks that a chapter's backdrop fills the view however far the camera travels, and that the
 * right music plays in each phase of a run. A test enters a chapter, triggers a phase on the
 * chapter controller and waits; then it reads the sprites' bounds or the audio source. Music
 * changes take time, so a clip or volume read straight after the call would still be the old one.
 */
#include "run/generation/ChapterSetupController.h"

#include <algorithm>

#include "battlefield/stage/GameplayMusicController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/sound/AudioSource.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/EnvironmentThemeView.h"
#include "tests/modes/Run.h"

namespace ombrik {
namespace {

class ChapterSetupControllerTest : public RunTest {
protected:
    // The chapter is written to the parameters first, because setting the mode is what builds the
    // run from them. The wait covers the change of scenery and music.
    void EnterChapter(int chapter) {
        params->SceneOn = chapter;
        service->SetModeAsync(GameplayMode::Default);
        Wait(0.4);
    }
    // Steps in frames of a sixtieth of a second instead of one long step, so that changes spread
    // over time pass through their stages as in play.
    static void Wait(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Engine::Step(1.0 / 60);
    }

    Ref<ChapterSetupController> chapters = ChapterSetupController::Instance();
    Ref<GameplayMusicController> music = GameplayMusicController::Instance();
    Ref<AudioSource> source = music->Owner()->GetComponent<AudioSource>();
};

TEST_F(ChapterSetupControllerTest, TheBackdropNeverEnds) {
    constexpr float widestSight = 25.9f;
    const auto camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->SetOrthographicSize(2.4f);  // above the shop on a wide screen
    for (const int chapter : {1, 2, 3}) {
        EnterChapter(chapter);
        const auto& backdrops = chapters->EnvironmentThemeContainer()->Children();
        ASSERT_EQ(backdrops.size(), 1u);
        backdrops[0]->GetComponent<EnvironmentThemeView>()->SetCamera(camera);
        // Goes ahead in steps, then takes a long leap and finally returns to the start, so the
        // layers must follow sudden moves in both directions within one frame.
        for (const float way : {15.0f, 30.0f, 45.0f, 60.0f, 165.0f, 0.0f}) {
            camera->Owner()->SetPosition({way, 0, 0});
            Engine::Step(1.0 / 60);
            for (const auto& layer : backdrops[0]->Children()) {
                // This layer is exempt from covering the whole width.
                if (layer->Name() == "Castles") continue;
                // Both edges start at the camera, so a layer without pictures has a reach of 0 and
                // fails.
                float left = way, right = way;
                for (const auto& picture : layer->GetComponentsInChildren<SpriteRenderer>()) {
                    left = std::min(left, picture->Bounds().X);
                    right = std::max(right, picture->Bounds().Max().X);
                }
                // The nearer edge counts: half of 25.9, that is 12.95, must be covered on either
                // side of the camera.
                EXPECT_GE(std::min(way - left, right - way), widestSight / 2)
                    << layer->Name() << " of chapter " << chapter << " at " << way;
            }
        }
    }
}

TEST_F(ChapterSetupControllerTest, EachPhaseHasItsMusic) {
    EnterChapter(2);
    const auto chapter = ChapterSetupController::GetCurrentChapterSettings();
    EXPECT_EQ(source->Clip(), chapter->MainMusic);
    chapters->EnterShopMusic();
    Wait(0.4);
    // Shop and fight share one clip and differ in volume, so entering a fight from the shop
    // needn't start another piece.
    EXPECT_EQ(source->Clip(), chapter->FightMusic);
    EXPECT_FLOAT_EQ(source->Volume(), chapter->FightMusicShopVolume);

    EnterChapter(1);
    chapters->EnterShopMusic();
    // Stops in the middle of the change, long before the 0.4 seconds that it is given elsewhere.
    Wait(0.05);
    music->EnsurePlaying();  // an advertisement ends just when the music changes
    Wait(0.4);
    EXPECT_EQ(source->Clip(), ChapterSetupController::GetCurrentChapterSettings()->FightMusic);
    EXPECT_FLOAT_EQ(source->Volume(), chapter->FightMusicShopVolume);

    music->Mute();  // a mini-boss has his own music
    // The phase changes while the music is muted. That must not make it sound, but must be
    // remembered, as unmuting brings the fight's volume.
    chapters->EnterFightMusic();
    Wait(0.4);
    EXPECT_FALSE(source->IsPlaying());
    music->Unmute();
    Wait(0.4);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_FLOAT_EQ(source->Volume(),
                    ChapterSetupController::GetCurrentChapterSettings()->FightMusicCombatVolume);
}

TEST_F(ChapterSetupControllerTest, BossesHaveTheirOwnMusic) {
    EnterChapter(1);
    const auto chapter = ChapterSetupController::GetCurrentChapterSettings();
    const auto& fight = Progress().CurrentFight();
    fight->Structure = Assets::Load<ScriptableTroop>("battle/troops/WolfBoss");
    // Enters the fight music anew, so that the choice is made again from the fight and chapter as
    // they are now.
    const auto played = [&] {
        chapters->EnterFightMusic();
        Wait(0.4);
        return source->Clip();
    };
    EXPECT_EQ(played(), chapter->FightMusic) << "no boss lives in this chapter";
    chapter->BossMusic = Assets::Load<AudioClip>("battle/sounds/BossMusic");
    EXPECT_EQ(played(), chapter->BossMusic);
    // A structure that is no boss gets the usual fight music, even though the chapter now has a
    // piece for bosses.
    fight->Structure = Assets::Load<ScriptableTroop>("battle/troops/Structure");
    EXPECT_EQ(played(), chapter->FightMusic);
    // The chapter settings are a shared asset, so the piece set above is taken out again.
    chapter->BossMusic = nullptr;
}

}  // namespace
}  // namespace ombrik

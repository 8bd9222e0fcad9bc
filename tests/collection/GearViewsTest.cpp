/*
 * Drives the gear card, the gear slot, the sorting bar and the card tilt as a player would, and
 * checks what they then show or report. Most tests instantiate an asset below the UIManager, call
 * the view and step the engine where a change needs frames to arrive. The slot unlocker is tested
 * without a view, by leading the game through its states. The tilt runs on a bare engine with a
 * canvas built from JSON and a fixed display size, so that pixel positions can be compared with
 * the card's edges.
 */
#include "battlefield/stage/GameStateManager.h"
#include "collection/gears/CardTilt.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearSortingView.h"
#include "collection/gears/GearView.h"
#include "collection/spare/GearSlotLevelBaseUnlocker.h"
#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/gears/Gear.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/JsonReader.h"
#include "platform/draw/Display.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class GearViewsTest : public GameTest {
protected:
    static Ref<SceneObject> Show(const char* path) {
        return Instantiate(Assets::Load<SceneObject>(path), UIManager::Instance()->Owner());
    }
};

TEST_F(GearViewsTest, ACardShowsWhatItIsGivenLast) {
    const auto card = Show("ui/GearCard")->GetComponent<GearView>();
    const auto viking = Assets::Load<ScriptableGear>("items/Gears/Viking");
    card->Initialize(viking->AsGear(3, 2));
    // This has to be a copy of the list. SetStars gives the card other stars, and the old ones
    // must stay reachable here to see them go.
    const auto stars = card->Stars;
    EXPECT_EQ(std::ssize(stars), viking->Rarity->Stars);
    card->SetStars(2, 5);
    EXPECT_EQ(card->Stars.size(), 5);
    // Replaced stars have until the end of this frame to disappear.
    Engine::Step(1.0 / 60);
    EXPECT_FALSE(stars[0]) << "the old stars stay behind the new ones";
    card->Initialize(viking, viking->Rarity, viking->Icon);
    EXPECT_EQ(card->GearName(), ItemNames::GearViking);
}

TEST_F(GearViewsTest, ASlotKeepsItsLockUntilItIsSeenOpening) {
    const auto slot = Show("ui/GearSlot")->GetComponent<GearSlotView>();
    const auto lock = slot->Owner()->Find("LockRoot");
    slot->SetLocked();
    // Setting the content after the lock must not take the lock away; that is left to
    // UnlockAnimation.
    slot->SetContent(-1);
    EXPECT_TRUE(lock->IsActive());
    slot->UnlockAnimation();
    EXPECT_FALSE(lock->IsActive());
    // The lock goes at once but the light fades in, so its alpha is read after ten frames, a sixth
    // of a second.
    for (int frame = 0; frame < 10; ++frame) Engine::Step(1.0 / 60);
    EXPECT_GT(slot->Owner()->Find("Light")->GetComponent<CanvasGroup>()->Alpha(), 0);
}

TEST_F(GearViewsTest, SlotsOpenWithTheVictoryThatTheirLevelAsksFor) {
    GearSlotLevelBaseUnlocker unlocker;
    JsonReader().Read(unlocker, Json::Parse(R"({"unlockLevel": 3})"));
    unlocker.Initialize();
    // Level 2 is won first to show that a victory alone doesn't open the slot. Combat comes before
    // WinGame in both passes, so that the second victory is a change of state again.
    for (const int level : {2, 3}) {
        GetData<GameParams>()->AnalyticsTracking = level;
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        GameStateManager::Instance()->SetGameState(GameState::WinGame);
        EXPECT_EQ(unlocker.IsUnlocked(), level == 3);
    }
}

TEST_F(GearViewsTest, SortingBeginsAnewWhenItIsShown) {
    const auto deck = Show("collection/DeckScreen");
    const auto sorting = deck->GetComponentInChildren<GearSortingView>();
    std::string told;
    // Writes each report as the number of the behaviour, v for descending or ^ for ascending, and
    // ! if it isn't animated.
    sorting->onSortSettingChanged.Add([&](SortBehaviour behaviour, bool descending, bool animated) {
        told +=
            std::to_string(static_cast<int>(behaviour)) + (descending ? "v" : "^") + (animated ? " " : "! ");
    });
    for (const char* button : {"SortBehaviour", "SortDirection", "SortBehaviour", "SortBehaviour"})
        EventSystem::Click(deck->FindBelow(button));
    deck->SetActive(false);
    deck->SetActive(true);
    // The clicks go from 0 to 1, turn the direction, then go on to 2 and around to 0. Showing the
    // deck again brings back the descending order and reports it without animation, as 0v!.
    EXPECT_EQ(told, "1v 1^ 2^ 0^ 0v! ");
}

TEST(CardTiltTest, LeansTowardsTheFingerThatPressesIt) {
    Engine::Reset();
    Display::SetSize(1080, 1920);
    const auto card = MakeObject(R"({"Canvas": {}, "children": [{"rect": "400x400", "CardTilt": {}}]})")
                          ->GetComponentInChildren<CardTilt>();
    // Reads the angles after one second, while the finger is still down, then leaves the card two
    // seconds to lie flat so that the next press starts from rest.
    const auto press = [&](Vec2 from, Vec2 to) {
        card->OnPointerDown({.Position = from});
        card->OnPointerMove({.Position = to});
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
        const Vec3 angles = card->Owner()->LocalRotation().ToEuler();
        card->OnPointerUp({});
        for (int frame = 0; frame < 120; ++frame) Engine::Step(1.0 / 60);
        return angles;
    };
    // The finger moves 200 pixels, half the card's width. Angles are read from 0 to 360, so 330 is
    // a lean of -30 degrees.
    EXPECT_NEAR(press({540, 960}, {740, 960}).Y, 330, 0.1);
    // A move of 940 pixels, far past the card's edge, still gives 30 degrees: the lean is limited.
    EXPECT_NEAR(press({540, 960}, {540, 1900}).X, 30, 0.1);
    // The card spans x from 340 to 740. A press that begins at 100 is outside it and doesn't tilt
    // it, even if the finger then moves onto it.
    EXPECT_NEAR(press({100, 960}, {740, 960}).Y, 0, 0.1);
}

}  // namespace
}  // namespace ombrik

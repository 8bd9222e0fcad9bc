/*
 * Checks how screens replace each other, how they are found, and how the game UI scales and blocks
 * input. The fixture builds a small system with two screens, which note whether they are visible
 * when their hooks run, while event handlers note what the system announces. Comparing the list of
 * notes fixes the order of hooks and events. The later tests use the real game UI in place of that
 * small system.
 */
#include "framework/screens/ScreenSystem.h"

#include <gmock/gmock.h>

#include "framework/popups/PopupSystem.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/ResolutionScaler.h"
#include "framework/screens/UIManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/CanvasScaler.h"
#include "tests/Content.h"

namespace ombrik {

namespace {
std::vector<std::string> notes;
}

// Notes whether its object is active in each hook. The tests expect plain "opens" and "closes":
// the object is shown before OnOpen and hidden before OnClose.
class MapScreen : public Screen {
    DESCRIBED_CLASS(MapScreen, Screen)
protected:
    void OnOpen() override { notes.push_back(Name() + (Owner()->IsActive() ? " opens" : " opens hidden")); }
    void OnClose() override { notes.push_back(Name() + (Owner()->IsActive() ? " closes shown" : " closes")); }
};
// Derives from MapScreen so that a lookup which also accepted derived classes would give itself
// away.
class ShopScreen : public MapScreen {
    DESCRIBED_CLASS(ShopScreen, MapScreen)
};
DESCRIBE(MapScreen)
DESCRIBE(ShopScreen)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ScreenSystemTest : public testing::Test {
protected:
    ScreenSystemTest() {
        Engine::Reset();
        notes.clear();
        _system = MakeObject(R"({
            "ScreenSystem": {},
            "children": [{"name": "Map", "MapScreen": {}}, {"name": "Shop", "ShopScreen": {}}]
        })")
                      ->GetComponent<ScreenSystem>();
        // Added after the system is made, so these notes follow those of the hook of the same
        // screen.
        _system->OnScreenOpened.Add([](Ref<Screen> screen) { notes.push_back(screen->Name() + " opened"); });
        _system->OnScreenClosed.Add([](Ref<Screen> screen) { notes.push_back(screen->Name() + " closed"); });
    }
    ~ScreenSystemTest() override { Engine::Reset(); }
    static std::vector<std::string> Take() { return std::exchange(notes, {}); }

    Ref<ScreenSystem> _system;
};

// The old screen is closed completely, hook and event, before the new one opens. Opening Shop a
// second time leaves no notes.
TEST_F(ScreenSystemTest, OpeningAScreenClosesTheOneBefore) {
    EXPECT_FALSE(_system->TryGetScreen<MapScreen>()->Owner()->IsActive());
    _system->Open<MapScreen>();
    _system->Open<ShopScreen>();
    _system->Open<ShopScreen>();
    EXPECT_THAT(Take(), ElementsAre("Map opens", "Map opened", "Map closes", "Map closed", "Shop opens",
                                    "Shop opened"));
    EXPECT_TRUE(_system->IsScreenOpened<ShopScreen>());
    EXPECT_FALSE(_system->IsScreenOpened<MapScreen>());  // only the exact class counts

    // Goes back from Shop to Map. Once Map is closed, it counts as the previous screen itself, so
    // the next call brings back Map and not Shop.
    _system->OpenPreviousScreen();
    _system->CloseCurrentScreen();
    EXPECT_FALSE(_system->IsScreenOpened<MapScreen>());
    _system->OpenPreviousScreen();
    EXPECT_TRUE(_system->IsScreenOpened<MapScreen>());
}

// The handler opens Banner while Map is making way for Shop. The later choice wins: Shop is given
// up without a trace in the notes, so two screens are never open together. Banner is a plain
// Screen and leaves only the note of the event.
TEST_F(ScreenSystemTest, AScreenOpenedWhileAnotherOneClosesIsTheOnlyOne) {
    const auto banner = MakeObject(R"({"name": "Banner", "Screen": {}})")->GetComponent<Screen>();
    _system->Open<MapScreen>();
    _system->OnScreenClosed.Add([&](Ref<Screen>) { _system->Open(banner); });
    _system->Open<ShopScreen>();
    EXPECT_TRUE(_system->IsScreenOpened<Screen>());
    EXPECT_THAT(Take(), ElementsAre("Map opens", "Map opened", "Map closes", "Map closed", "Banner opened"));
}

// A failed search must not close the current screen, so no notes may appear until a screen is
// found. Ids work only for screens passed to AddScreens, and the error differs between an empty
// dictionary and an unknown id.
TEST_F(ScreenSystemTest, ScreensMadeAtRunTimeAreFoundByIdAndAMissingOneChangesNothing) {
    LogCapture log;
    _system->Open<MapScreen>();
    // Drops the notes from opening Map.
    Take();
    EXPECT_FALSE(_system->Open("banner"));
    const auto banner = MakeObject(R"({"name": "Banner", "MapScreen": {}})")->GetComponent<Screen>();
    _system->AddScreens({{"banner", banner}});
    EXPECT_FALSE(_system->Open("other"));
    EXPECT_FALSE(_system->Open<GameplayScreen>());
    EXPECT_THAT(Take(), IsEmpty());
    EXPECT_TRUE(_system->Open("banner"));
    EXPECT_THAT(log.Messages(LogLevel::Error),
                ElementsAre("No screens have been added to the ScreenSystem.",
                            "Screen with ID other not found in the dictionary."));
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                ElementsAre("Screen of type GameplayScreen not found in the dictionary."));
}

TEST_F(ScreenSystemTest, TheLobbyHasScreensOfItsOwn) {
    // The fixture has a MapScreen of its own, but that one isn't inside a main menu and must not
    // be found.
    EXPECT_FALSE(GetMainMenuSubScreen<MapScreen>());
    // The main menu carries a second ScreenSystem among its children, apart from the one that
    // shows the main menu itself.
    MakeObject(R"({"use": "ui/GameUI", "screens": [
        {"MainMenuScreen": {}, "children": [{"name": "ScreenSystem", "ScreenSystem": {}, "children": [{"name": "Map", "MapScreen": {}}]}]}
    ]})");
    EXPECT_FALSE(UIManager::Instance()->IsScreenOpened<MainMenuScreen>());
    UIManager::Instance()->Open<MainMenuScreen>();
    EXPECT_TRUE(UIManager::Instance()->IsScreenOpened<MainMenuScreen>());
    EXPECT_EQ(GetMainMenuSubScreen<MapScreen>()->Name(), "Map");
}

// A match of 0 scales by width and 1 by height. The border is a ratio of exactly 2: 2160 / 1080
// still goes by width, 2159 / 1080 is just below and goes by height, as does 2048 / 1536 with
// 1.33.
TEST_F(ScreenSystemTest, TheUiFitsPhonesByWidthAndOthersByHeight) {
    const auto ui = Instantiate(Assets::Load<SceneObject>("ui/GameUI"));
    const auto scaler = ui->GetComponentInChildren<CanvasScaler>();
    for (const auto& [width, height, match] :
         {std::tuple(1080, 2160, 0.0f), {1080, 2159, 1.0f}, {1080, 2520, 0.0f}, {1536, 2048, 1.0f}}) {
        Display::SetSize(width, height);
        // The scaler needs a step to take in the new size.
        Engine::Step(0.1);
        EXPECT_EQ(scaler->MatchWidthOrHeight, match) << width << "x" << height;
        EXPECT_EQ(Vec2::Of(UIManager::ScreenCenter), Display::Size() * 0.5f) << "rewards fly from there";
    }
}

TEST_F(ScreenSystemTest, ThereIsOneUiAndItTakesNoInputWhileItIsInvisible) {
    LogCapture log;
    const auto ui = Instantiate(Assets::Load<SceneObject>("ui/GameUI"));
    const auto second = Instantiate(Assets::Load<SceneObject>("ui/GameUI"));
    Engine::Step(0.1);
    EXPECT_EQ(UIManager::Instance(), ui->GetComponentInChildren<UIManager>());
    EXPECT_FALSE(second->GetComponentInChildren<UIManager>());
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Instance of this singleton already exists!"));

    const auto group = UIManager::Instance()->ScreenSystem()->Owner()->GetComponent<CanvasGroup>();
    UIManager::Instance()->SetCanvasGroupAlpha(0);
    EXPECT_FALSE(group->IsInteractable());
    UIManager::Instance()->SetCanvasGroupAlpha(0.5f);
    EXPECT_TRUE(group->IsInteractable());
}

}  // namespace
}  // namespace ombrik

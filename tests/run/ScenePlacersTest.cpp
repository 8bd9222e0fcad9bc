/*
 * Builds small scenes from JSON text, moves the game through its phases and compares the scene
 * before and after. The first test switches both experiments off and then on, so the same scene
 * proves that outsiders keep the plain look and participants get the changed one. The second ties
 * an object's visibility to one phase. Both work through the single GameStateManager, so the phase
 * has to be set before the scene is made and changed only after a frame has passed.
 */
#include "battlefield/stage/GameStateManager.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "framework/RemoteConfigService.h"
#include "framework/localization/Translator.h"
#include "items/config/RunSettings.h"
#include "platform/content/Assets.h"
#include "platform/draw/VirtualCamera.h"
#include "platform/ui/Image.h"
#include "tests/Battle.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

TEST_F(BattlefieldTest, TheSceneIsOnlyChangedForThoseWhoAreInTheTest) {
    const char* const content = R"({
        "VirtualCamera": {"follow": "Place"},
        "ABHeroBuildingCameraOffset": {"storeCamera": "VirtualCamera"},
        "ABHeroBuildingPixelPerfectPPU": {"camera": "PixelPerfectCamera", "gameplayAssetsPPU": 80}, "PixelPerfectCamera": {},
        "ABHeroBuildingPosition": {"target": "Place", "position": [1, 2, 3]},
        "ABHeroBuildingScaler": {"target": "Place", "scale": [2, 2, 2]},
        "ABHeroBuildingTranslatorKey": {"translator": "Text", "heroBuildingKey": "l_siegeTowerHeal"},
        "ABHeroBuildingCameraOrthoSize": {"camera": "VirtualCamera", "orthoSize": 7},
        "ABTestToggleBehaviour": {"abTest": "ABLeaderboard", "imagesToToggle": [{"image": "Picture", "enabledSprite": "icons/Sword", "disabledSprite": "icons/Heart"}]},
        "ABShopPlacer": {"purchaseShop": "Shop", "purchaseShopYOffset": 4},
        "children": [{"name": "Place"}, {"name": "Shop"}, {"name": "Text", "Text": {}, "Translator": "l_shop"}, {"name": "Picture", "Image": {}}]
    })";
    for (const bool isEnabled : {false, true}) {
        SCOPED_TRACE(isEnabled);
        GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable = isEnabled;
        GetRemoteConfiguration<ABLeaderboard>()->Activate = isEnabled;
        // The first pass ends in Store, so the phase goes back here; otherwise the second pass
        // would have no change into Store to react to.
        GameStateManager::Instance()->SetGameState(GameState::Pregame);
        const auto scene = MakeObject(content);
        Wait(Frame);
        const auto camera = scene->GetComponent<PixelPerfectCamera>();
        EXPECT_EQ(camera->PixelsPerUnit, 100);
        GameStateManager::Instance()->SetGameState(GameState::Store);
        EXPECT_EQ(camera->PixelsPerUnit, isEnabled ? 80 : 100);
        // The scene text names no offset, so the 5 doesn't come from the JSON above.
        EXPECT_EQ(scene->GetComponent<VirtualCamera>()->FollowOffset.Y, isEnabled ? 5 : 0);
        EXPECT_EQ(scene->Find("Place")->LocalPosition(), (isEnabled ? Vec3{1, 2, 3} : Vec3{}));
        EXPECT_EQ(scene->Find("Place")->LocalScale().X, isEnabled ? 2 : 1);
        // For the pass without the experiment this only says that the size isn't 7, whatever the
        // camera's own default may be.
        EXPECT_EQ(scene->GetComponent<VirtualCamera>()->OrthographicSize == 7, isEnabled);
        EXPECT_EQ(scene->Find("Text")->GetComponent<Translator>()->Key == "l_siegeTowerHeal", isEnabled);
        EXPECT_EQ(scene->Find("Picture")->GetComponent<Image>()->Sprite(),
                  Assets::Load<Sprite>(isEnabled ? "icons/Sword" : "icons/Heart"));
        // Expected in both passes: the shop's offset of 4 doesn't depend on either experiment.
        EXPECT_EQ(scene->Find("Shop")->LocalPosition().Y, 4);
        Destroy(scene);
    }
}

TEST_F(BattlefieldTest, ContentFollowsThePhasesOfTheGame) {
    GameStateManager::Instance()->SetGameState(GameState::Store);
    const auto scene = MakeObject(R"({
        "OnGameStateChangedComponent": {"events": [{"targetedState": "Combat",
            "onStateEntered": {"call": "Fire.SetActive", "argument": true}, "onStateExited": {"call": "Fire.SetActive", "argument": false}}]},
        "children": [{"name": "Fire"}]
    })");
    Wait(Frame);
    // The game hasn't been in Combat, yet Fire must be off already: starting outside the targeted
    // phase counts like having left it.
    EXPECT_FALSE(scene->Find("Fire")->IsActive());
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    EXPECT_TRUE(scene->Find("Fire")->IsActive());
}

}  // namespace
}  // namespace ombrik

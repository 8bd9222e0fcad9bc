/*
 * Checks how the managers of both sides pick units, choose places for newcomers and send the
 * allies off after a fight. The fixture takes both managers from the shared container, and units
 * released by a test are then looked up through the manager of their side.
 */
#include "battlefield/stage/CharacterManager.h"

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "platform/data/Random.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class CharacterManagerTest : public BattlefieldTest {
protected:
    AllyManager& allies = *CharacterManagerContainer::Instance()->AllyManager;
    EnemyManager& enemies = *CharacterManagerContainer::Instance()->EnemyManager;
};

TEST_F(CharacterManagerTest, FindsWhoIsNearestAndWhoIsFurthestForward) {
    std::vector<Ref<TroopController>> units;
    // Enemies head to the left, so the smaller x is further forward, and what lies left of the
    // given X counts as behind.
    for (const float x : {3.0f, 1.0f, -2.0f, 1.0f}) units.push_back(ReleaseDummy(false, {x, 0, 0}));
    EXPECT_EQ(enemies.GetNearest({.X = 0}), units[3]);  // the later one of two at the same distance
    EXPECT_EQ(enemies.GetFurthestForward({.X = 0}), units[1]);
    EXPECT_EQ(enemies.GetFurthestForward({.X = 0, .AllowBehind = true}), units[2]);
    EXPECT_EQ(enemies.GetNearest({.X = 0, .Ignored = &*units[3]}), units[1]);
    EXPECT_EQ(enemies.GetNearest({.X = 0, .Mobility = TroopMobility::Air}), nullptr);
    units[1]->FreezeThis(1);
    units[3]->SetTargetable(false);
    // With units 1 and 3 ruled out, the one at x 3 wins over the one at -2, which is closer but
    // behind.
    EXPECT_EQ(enemies.GetNearest({.X = 0, .AllowFrozen = false}), units[0]);
    EXPECT_EQ(allies.GetNearest({.X = 0}), nullptr);

    enemies.ClearNow(false);
    const auto structure = ReleaseDummy(false, {-3, 0, 0});
    structure->Data.TroopCategory = TroopCategory::Structure;
    structure->SetTargetable(false);
    EXPECT_EQ(enemies.GetNearest({.X = 0}), structure);  // a structure that is alone is always found
}

TEST_F(CharacterManagerTest, LetsUnitsComeInOutsideOfTheViewAndAwayFromTheLastOne) {
    enemies.SetSpawnRange({-2, 2});
    // Scripted draws make the three rows exact. The twenty places further down are only held to
    // their bounds.
    Random::Shared().Script({0, 0.5, 1.0});
    EXPECT_EQ(enemies.GetYSpawnAwayFromLast(), 0);
    EXPECT_EQ(enemies.GetYSpawnAwayFromLast(), -1.5f);
    EXPECT_EQ(enemies.GetYSpawnAwayFromLast(), 0);
    const float edge = CameraManager2D::Instance()->GetRightBound();
    EXPECT_NEAR(edge, 5, 0.01f);
    for (int i = 0; i < 20; ++i) {
        const Vec2 place = enemies.GetSpawnPositionAwayFromLast();
        EXPECT_GE(place.X, edge + 0.5f);
        EXPECT_LE(std::abs(place.Y), 2);
    }
}

TEST_F(CharacterManagerTest, AlliesCheerWhereTheyStandBeforeTheyGo) {
    const auto unit = Release(true, {}, "Caveman");
    Wait(0.5);
    const float place = unit->Owner()->Position().X;
    EXPECT_GT(place, 0);
    allies.OnFightFinished();
    // The manager lets go of its units at once, though the unit itself stays in the scene for
    // between 1.5 and 2.2 seconds more.
    EXPECT_TRUE(allies.AllCharacters().empty());
    GameStateManager::Instance()->SetGameState(GameState::WinGame);
    Wait(1.5);
    ASSERT_TRUE(unit);
    EXPECT_EQ(unit->Owner()->Position().X, place);
    Wait(0.7);
    EXPECT_FALSE(unit);
}

TEST_F(CharacterManagerTest, AlliesCheerLongerWhereABossHasFallen) {
    const auto unit = Release(true, {}, "Caveman");
    // The remains must be there before the fight is declared finished. The unit then outlasts the
    // 2.2 seconds after which it is gone in the test above.
    SceneObject::Create("Fallen")->AddComponent<Remains>();
    allies.OnFightFinished();
    Wait(2.7);
    EXPECT_TRUE(unit);
}

}  // namespace
}  // namespace ombrik

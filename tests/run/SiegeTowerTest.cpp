/*
 * Plays real runs of the siege tower mode from boot to the next shop, stepping the engine instead
 * of mocking it. The fixture boots with the "SiegeTowers" remote values and looks up both towers
 * once; the tests keep these references from fight to fight. They end fights by killing a tower,
 * by killing the enemy's troops or by letting time pass, and then check the game state and fight
 * index. The last test follows the paid healing through its video, its rising diamond price and
 * its reset for a new attempt.
 */
#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopController.h"
#include "board/grid/GearGridController.h"
#include "common/names/ItemNames.h"
#include "framework/screens/GameplayScreen.h"
#include "items/currencies/CurrencyService.h"
#include "modes/modules/HealthModules.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/ui/controls/Button.h"
#include "run/WorldSettingsManager.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/towers/SiegeTowerEnemy.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

class SiegeTowerTest : public VariantTest {
protected:
    SiegeTowerTest() {
        Start("SiegeTowers");
        // The towers can only be looked up after Start, which resets the engine and waits for the
        // first shop.
        player = GetSiegeTowerService()->PlayerTower();
        enemy = Scenes::FindFirst<SiegeTowerEnemy>();
    }
    static GameState State() { return GameStateManager::Instance()->CurrentGameState(); }
    static int FightIndex() { return GameProgressManager::Instance()->FightIndex(); }

    Ref<SiegeTowerPlayer> player;
    Ref<SiegeTowerEnemy> enemy;
};

TEST_F(SiegeTowerTest, WhoseTowerFallsFirstHasLost) {
    Fight();
    Play(0.2);
    const double power = GameProgressManager::Instance()->CurrentFight()->FightGearPower;
    // Health is rounded twice: a power of 12.34 gives 123.4, then 123, then 861, while rounding
    // once at the end would give 864.
    EXPECT_EQ(enemy->HealthController->MaxHealth(), std::nearbyint(std::nearbyint(power * 10) * 7));
    EXPECT_EQ(player->HealthController->Health(), 50000);
    enemy->HealthController->InstantKillThis();
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(FightIndex(), 1);

    // In the next fight both towers have moved on, and are healthy again.
    Fight();
    Play(0.2);
    EXPECT_TRUE(enemy->IsAlive() && enemy->IsTargetable());
    const auto& allies = CharacterManagerContainer::Instance()->AllyManager->AllCharacters();
    // The player's tower counts as an ally itself, and is the only one left at the start of the
    // second fight.
    EXPECT_THAT(allies, testing::ElementsAre(player));
    player->HealthController->InstantKillThis();
    ASSERT_TRUE(StepUntil([] { return State() == GameState::FailGame; }));
    // The state changes first and the popup follows later, so it must still be absent here and
    // present 2.2 seconds on.
    EXPECT_FALSE(Popup::TryGetActive<FailGameCanvasController>());
    Play(2.2);
    EXPECT_TRUE(Popup::TryGetActive<FailGameCanvasController>());

    Run().Revive(false);
    ASSERT_TRUE(StepUntil(IsInShop));
    // A revive repeats the same fight, so the index stays 1, and the tower returns with half of
    // its 50000.
    EXPECT_EQ(player->HealthController->Health(), 25000);
    EXPECT_EQ(FightIndex(), 1);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(SiegeTowerTest, TheLastFightIsAgainstAKeep) {
    // Fights count from zero, so the last one has the index FightCount() - 1.
    GoToShopOf(GameProgressManager::Instance()->FightCount() - 1);
    Fight();
    Play(0.2);
    std::vector<std::string> pictures;
    // The keep may be drawn by whichever child, so all renderers are searched; those without a
    // sprite have no path to read.
    for (const auto& part : enemy->Owner()->GetComponentsInChildren<SpriteRenderer>())
        if (part->Sprite()) pictures.push_back(part->Sprite()->Path());
    EXPECT_THAT(pictures, testing::Contains(testing::EndsWith("Keep")));
}

TEST_F(SiegeTowerTest, TheEnemysTowerFallsWithItsLastEnemy) {
    Fight();
    const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
    // The enemy's tower is in this list too, so a size above 1 means that a troop has come out.
    EXPECT_TRUE(StepUntil([&] { return enemies->AllCharacters().size() > 1; }));
    // Troops keep coming, so each round kills those released since the last one, until the fight
    // ends or 40 rounds have passed.
    for (int second = 0; second < 40 && State() == GameState::Combat; ++second) {
        // The loop walks a copy, so a kill that changes the manager's list cannot break the
        // iteration. The tower itself is spared, so that its fall can only follow from the loss of
        // its troops.
        for (const auto& unit : std::vector(enemies->AllCharacters())) {
            if (unit != enemy) unit->HealthController->InstantKillThis();
        }
        Play(1);
    }
    EXPECT_EQ(FightIndex(), 1);
}

// The player's gears release nobody.
TEST_F(SiegeTowerTest, AFightThatDragsOnIsWonByTheFirmerTower) {
    const auto enemies = CharacterManagerContainer::Instance()->EnemyManager;
    // The order matters, as both rounds share one run: the win moves the index from 0 to 1, and
    // the loss leaves it there.
    for (const bool isWon : {true, false}) {
        Fight();
        ASSERT_TRUE(StepUntil([&] { return enemies->AllCharacters().size() > 1; }));
        GearGridController::Instance()->SetAllGearsVisible(false);
        // With a tenth of its health left the enemy's tower is the weaker one. Without this cut,
        // in the second round, the player loses.
        if (isWon) enemy->HealthController->IncrementHealth(-0.9 * enemy->HealthController->MaxHealth());
        Play(200);
        EXPECT_EQ(State() == GameState::FailGame, !isWon);
        EXPECT_EQ(FightIndex(), 1);
    }
}

TEST_F(SiegeTowerTest, AHurtTowerIsMendedForAVideoAndThenForDiamonds) {
    const auto service = GetSiegeTowerService();
    // Takes 51 % of the current health, so a full tower drops from 50000 to 24500, just under
    // half. Damageable is set first because a heal leaves the tower invulnerable for a while.
    const auto hurt = [&] {
        player->HealthController->Damageable = true;
        player->HealthController->IncrementHealth(-0.51 * player->HealthController->Health());
        return service->GetAvailableHealOption();
    };
    EXPECT_EQ(hurt(), SiegeTowerHealOption::NONE);  // healing isn't possible in the shop
    Fight();
    Play(0.2);
    // The damage done in the shop carries over into the fight, so the offer is there without
    // another hit.
    EXPECT_EQ(service->GetAvailableHealOption(), SiegeTowerHealOption::RV);
    const auto offer = GameplayScreen::Current()->Owner()->FindBelow("SiegeTower_HP_Replenishment");
    offer->FindBelow("RvVariant")->GetComponent<Button>()->Clicked.Raise();
    EXPECT_TRUE(WorldSettingsManager::IsPaused());
    EXPECT_TRUE(StepUntil([] { return !WorldSettingsManager::IsPaused(); }));
    EXPECT_EQ(player->HealthController->Health(), 50000);
    player->HealthController->DamageThis(1000);
    EXPECT_EQ(player->HealthController->Health(), 50000);  // invulnerable for some seconds
    // Going through the shop ends the invulnerability early; the return to combat is needed
    // because healing is only offered there.
    GameStateManager::Instance()->SetGameState(GameState::Store);
    EXPECT_EQ(player->HealthController->GetReceivedDamageMultiplier(), 1) << "the next fight";
    GameStateManager::Instance()->SetGameState(GameState::Combat);

    // The wallet is emptied so that the later sums are exact. The video is used up and nothing can
    // be paid, hence no offer.
    GetWallet()->Consume(ItemNames::Diamonds, GetWallet()->GetAmount(ItemNames::Diamonds));
    EXPECT_EQ(hurt(), SiegeTowerHealOption::NONE);
    // No heal was bought, so health is restored by hand; otherwise the next hurt() would cut what
    // little is left.
    player->HealToFull();
    GetWallet()->Add(ItemNames::Diamonds, 100);
    for (const int price : {15, 25, 25}) {
        EXPECT_EQ(hurt(), SiegeTowerHealOption::DIAMOND);
        EXPECT_EQ(service->GetCurrentDiamondCost(), price);
        EXPECT_TRUE(service->TryHealWithDiamonds());
    }
    // The 35 diamonds left of 100 after 15 + 25 + 25 would still pay for another heal at 25, so it
    // is the number of heals that ends the offer.
    EXPECT_EQ(hurt(), SiegeTowerHealOption::NONE);
    EXPECT_FALSE(service->TryHealWithDiamonds());
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), 35);
    service->StartAttempt(player);
    // The result is ignored because the next video may still be loading; the wait below covers
    // that.
    hurt();
    EXPECT_TRUE(StepUntil([&] { return service->GetAvailableHealOption() == SiegeTowerHealOption::RV; }))
        << "as soon as the next video has loaded";
    EXPECT_EQ(service->GetCurrentDiamondCost(), 15) << "in the next run";

    // The blessing must be active before the health is set up: 50000 * 1.3 = 65000.
    GetBlessingsService()->ActivateHPBlessing();
    HeroBuildingHealthModeModule().InitializeTowerHP(player, 50000);
    EXPECT_EQ(player->HealthController->Health(), 65000) << "30 % more";
}

}  // namespace
}  // namespace ombrik

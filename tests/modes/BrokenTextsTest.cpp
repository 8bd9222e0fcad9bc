/*
 * Runs the game on a variant whose content has damaged texts, and checks that the damage is logged
 * by name while everything built on it still works. A perk with such a text is first claimed and
 * put on a gear, then the tower is opened and its perks and fights are counted.
 */
#include "actions/perks/PerkService.h"
#include "actions/perks/gear/GearPerkService.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "modes/tower/TowerMode.h"
#include "persistence/records/ProgressSaves.h"
#include "platform/content/Assets.h"
#include "run/rules/GameplayService.h"
#include "tests/modes/Tower.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

// Some texts of bosses, tower and perks end too early, others lack numbers.
TEST_F(VariantTest, BrokenTextsAreNamedAndLeaveTowerAndAbilitiesAsTheyAre) {
    Start("BrokenTexts");
    GetData<GameVariables>()->FirstTutorial = true;
    LeaveRun();
    const auto caveman = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman);
    // The same gear is added, equipped and instantiated, so the broken perk is on it when it is
    // built.
    const auto owned = caveman->AsGear(1, 1);
    GetGearService()->Add(owned);
    GetItemService()->Reward().Claim(ItemNames::AbilityLifesteal, 1, TransactionLocation::Packs);
    GetGearPerkService()->EquipPerkOnGear(owned, 0, ItemNames::AbilityLifesteal);
    EXPECT_TRUE(caveman->InstantiateGear(owned, nullptr));

    OpenTower();
    BaseGameContext::Get<GameplayService>()->SetModeAsync(std::make_shared<TowerMode>());
    auto& perks = CurrentMode()->TryGetModuleOfType<IPerkModeModule>()->PerkService();
    // Equal sizes mean that no perk has dropped out of the pool because of its text.
    EXPECT_EQ(perks.GetPerksFromDropPool(100).size(),
              Assets::Load<PerksSet>("campaign/tower/Perks/All")->Perks.size());
    EXPECT_EQ(GameProgressManager::Instance()->AllFights().size(), 5u);
    // Either level will do, as long as the log names the culprit.
    for (const char* name :
         {"Perk_AttackAll", "Perk_AttackUndead", "AbilityLifesteal", "ABTowerModeDifficulty"})
        EXPECT_TRUE(log.Contains(LogLevel::Warning, name) || log.Contains(LogLevel::Error, name)) << name;
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik

/*
 * Plays whole runs of a level against the chip drop and measures what each one adds to the wallet:
 * start the run, raise the enemy side's kill event by hand for one dummy troop, end the run,
 * compare the amounts. Save, config and fight number are shared by the cases, so each one starts
 * from the pity counter and level totals that the earlier ones left.
 */
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/ChipDropSave.h"
#include "progression/chests/ChipDropService.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using ChipDropTest = GameTest;

TEST_F(ChipDropTest, TheFirstChipIsCertainAndEachLevelHasFew) {
    const auto chips = BaseGameContext::Get<ChipDropService>();
    const auto config = GetRemoteConfiguration<ChipDropConfig>();
    const auto save = GetData<ChipDropSave>();
    int explained = 0, fight = 0;
    chips->OnFirstChip.Add([&] { ++explained; });
    const auto enemy = Assets::Load<ScriptableTroop>("battle/troops/DummyTarget")
                           ->InstantiateAndInitializeTroop(false, 1000, 1, 1, SuperHyperTier::None);
    const auto play = [&](int level, int kills, float place = 0) {
        GetData<GameParams>()->AnalyticsTracking = level;
        const double before = GetWallet()->GetAmount(ItemNames::BossGem);
        chips->OnGameplayStart([&] { return fight; });
        enemy->Owner()->SetPosition({place, 0, 0});
        for (int i = 0; i < kills; ++i)
            TroopHelper::GetCharacterManager(false)->OnCharacterKilled.Raise(*enemy);
        chips->OnGameplayEnd();
        TroopHelper::GetCharacterManager(false)->OnCharacterKilled.Raise(*enemy);  // outside of a run
        return GetWallet()->GetAmount(ItemNames::BossGem) - before;
    };
    EXPECT_EQ(play(6, 5), 0);
    EXPECT_EQ(play(7, 5), 0) << "not in the first fight";
    fight = 1;
    constexpr float behindTheCastle = -1e9f;
    EXPECT_EQ(play(7, 5, behindTheCastle), 0) << "not by those who get through";
    EXPECT_EQ(play(7, 1), 1);
    EXPECT_EQ(explained, 1);
    // One short of the base rate makes a single kill certain to pay, and paying sets the counter
    // back to 0.
    save->ChipPityCounter = config->ChipDropBaseRate - 1;
    EXPECT_EQ(play(7, 1), 1);
    EXPECT_EQ(save->ChipPityCounter, 0) << "the next one would be certain, too";
    config->ChipDropBaseRate = 1'000'000;
    play(7, 4);
    EXPECT_EQ(save->ChipPityCounter, 4) << "each enemy without one brings it nearer";
    // At a rate of 1 each kill is due, so only the cap limits the gain. Level 7 has already paid 1
    // + 1, so nine kills add just the third; level 8 starts afresh and pays 3, even in fight 0.
    config->ChipDropBaseRate = 1;
    EXPECT_EQ(play(7, 9), 1) << "three for each level";
    fight = 0;
    EXPECT_EQ(play(8, 9), 3);
    EXPECT_EQ(explained, 1);

    chips->OnGameplayStart([&] { return fight; });
    NakamaManager::Instance()->Data()->ClearData();  // the player leaves his account in a run
    NakamaManager::Instance()->ReloadGame();
    // Drops what the reload itself has logged, so that only the kill's messages are checked.
    log.Clear();
    TroopHelper::GetCharacterManager(false)->OnCharacterKilled.Raise(*enemy);
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    EXPECT_NO_THROW(chips->OnGameplayEnd());
}

}  // namespace
}  // namespace ombrik

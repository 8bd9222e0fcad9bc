/*
 * Plays runs of the tower without fighting: tests report floors as won or lost through the mode or
 * the events of its fights, then read the save and the mode's modules. CurrentFloor is the last
 * checkpoint won, or -1 at the foot, and a new TowerMode starts from there; BestFloorReached also
 * counts the floors between. An event has to be open before a TowerMode can be made, and the mode
 * stays tied to that event even when another one follows. Remote settings are therefore read
 * before the run starts wherever its fights depend on them.
 */
#include "modes/tower/TowerMode.h"

#include "actions/perks/PerkService.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/FactionService.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "items/skills/CurrencyService.h"
#include "modes/tower/TowerFightModeModule.h"
#include "modes/tower/TowerModeService.h"
#include "run/generation/ScriptableLevel.h"
#include "tests/modes/Run.h"
#include "tests/modes/Tower.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// EventDay stands first among the bases, so the server's clock is set before RunTest starts the
// game, and it is put back only after the game has been taken down.
class TowerModeTest : EventDay, public RunTest {
protected:
    // The packaged tower: 15 floors, each fifth one a checkpoint.
    void SetTower() {
        OpenTower();
        service->SetModeAsync(std::make_shared<TowerMode>());
    }
    // Looked up on each call, because another event brings another save.
    TowerModeSave& Save() const { return tower->Save(); }

    Ref<TowerModeService> tower = GetTowerModeService();
};

TEST_F(TowerModeTest, IsThereWhileItsEventRuns) {
    // No run can begin before the tower is open, nor after it has closed, as the second check
    // shows.
    EXPECT_THROW(TowerMode(), InvalidOperationError);
    SetTower();
    EXPECT_EQ(Mode().GetProgressionLevel(), -1);
    tower->Deactivate();
    EXPECT_THROW(TowerMode(), InvalidOperationError);
    service->GetCurrentMode()->OnLoseFight();  // the run may end after the event
    // A run that outlives its event goes on, but without anything that costs gems.
    EXPECT_EQ(Get<IReviveModeModule>().GetReviveOption(), ReviveOption::NO_REVIVE);
    EXPECT_FALSE(Get<IPerkModeModule>().Enable()) << "others cost gems";
}

// A phone may sleep in a run until the next tower is open.
TEST_F(TowerModeTest, ARunCountsForNoOtherEventThanItsOwn) {
    SetTower();
    const auto run = service->GetCurrentMode();
    // Replaces the event under a run that is still going on.
    tower->Activate({"next tower", Realtime::UtcNow() + TimeSpan::FromDays(1)});
    EXPECT_EQ(run->GetMission(), "tower");  // so that nobody can take it up there
    dynamic_cast<TowerMode&>(*run).UpdateProgression(CompletionStatus::SUCCESS, 1);
    run->OnWinFight();
    // These are the values of a new save: neither the floor nor the win reported by the old run
    // has reached the next tower.
    EXPECT_EQ(Save().BestFloorReached, 0);
    EXPECT_EQ(Save().CurrentFloor, -1);
}

TEST_F(TowerModeTest, ARunThatSleepsUntilTheNextEventKnowsThatItsOwnIsOver) {
    // Starts an event that ends after the given seconds; the minus sign makes it an end still to
    // come.
    const auto begin = [&](const char* id, int seconds) {
        FeatureInstance instance;
        instance.ContainerId = id;
        instance.TimingData = {0, -seconds};
        tower->TowerModeInstanceHandle().SetActive(std::make_shared<TowerModeInstance>(
            instance, nullptr, R"({"Tiers": [1], "Tracks": [{"ID": "free"}]})"));
    };
    // Waits for the event of the local server and then removes it, so that it cannot turn up later
    // in place of the two made here.
    StepUntil([&] { return tower->IsActive(); });
    tower->TowerModeInstanceHandle().SetInactive();
    begin("tower-77", 3600);
    // Made while "tower-77" is open, and thereby bound to the end of that event.
    const TowerMode run;
    // Two hours pass, one more than the event lasts.
    Engine::Step(2 * 3600, 0.1);
    EXPECT_TRUE(run.IsEventOver());
    begin("tower-78", 86400);  // the server says nothing of the other one any more
    EXPECT_TRUE(StepUntil([&] { return tower->IsActive(); }));
    EXPECT_NE(tower->EventId(), "tower-77");
    // An open tower is not enough for the run: it has to judge by its own event, or it would take
    // the new one for its own.
    EXPECT_TRUE(run.IsEventOver());
}

TEST_F(TowerModeTest, HasRulesThatOtherModesDoNotHave) {
    // Gives the skill a power that can be told apart, so that its loss in the tower shows in the
    // damage.
    GetCurrencyService()->SkillIDDictionary.at(SkillID::Damage)->SetValue(10);
    EXPECT_EQ(GetCurrencyService()->GetSkillPower(SkillID::Damage), 10);
    const auto spellDamage = [] {
        return GetDataProvider()->Gears().GetTotalDamage(ItemNames::GearKnife, 100, false);
    };
    // Measured in the default mode, before SetTower(), to have a value to compare with.
    const double damage = spellDamage();
    SetTower();
    EXPECT_EQ(GetCurrencyService()->GetSkillPower(SkillID::Damage), 0);
    // Exactly the 10 of the skill are missing; the gear's own damage stays the same.
    EXPECT_EQ(spellDamage(), damage - 10);
    EXPECT_EQ(Get<IFreeRerollModeModule>().GetFreeRerollsCount(), 1);
    EXPECT_TRUE(Get<IFreeRerollModeModule>().ForceFreeRerollInPremiumShop());
    EXPECT_TRUE(Get<IAutoRerollModeModule>().ShouldAutoReroll());
    EXPECT_TRUE(Get<IPerkModeModule>().Enable());
    // The run may draw from the whole set, and has no perk yet.
    EXPECT_EQ(Get<IPerkModeModule>().PerkService().DropPool().size(),
              Assets::Load<PerksSet>("campaign/tower/Perks/All")->Perks.size());
    EXPECT_THAT(Get<IPerkModeModule>().PerkService().Perks(), testing::IsEmpty());
    EXPECT_EQ(Get<IReviveModeModule>().GetReviveOption(), ReviveOption::REVIVE_GEMS);
    EXPECT_EQ(BaseGameContext::Get<FactionService>()->Modifiers(FactionName::SAVAGE).size(), 1u);
}

TEST_F(TowerModeTest, ARunIsCalledByWhereItLed) {
    // From floor 4 a run leads to the checkpoint at 9, and from 9 to the top at 14, which has a
    // title of its own.
    for (const auto& [from, key] : {std::pair(4, "l_checkpoint"), {9, "l_tower"}}) {
        OpenTower();
        // Has to be set before the mode is made, because the run fixes its destination then.
        Save().CurrentFloor = from;
        service->SetModeAsync(std::make_shared<TowerMode>());
        // Moves the save on to 9 or 14. A title worked out from the save at this point would
        // belong to the next run.
        Save().CurrentFloor = from + 5;  // as if it had been won
        EXPECT_EQ(Get<IEndgameTitleModeModule>().GetLocalizationKeyOverride(), key);
    }
}

TEST_F(TowerModeTest, EachWayBetweenCheckpointsHasItsOwnBoard) {
    SetTower();
    std::set<std::string> questions;
    // The three starting points of the tower: they lead to the floors 0 to 4, 5 to 9 and 10 to 14.
    for (const int floor : {-1, 4, 9}) {
        // The run stays the same and only the save changes, so the board is chosen when it is
        // asked for.
        Save().CurrentFloor = floor;
        questions.insert(Mode().GetLevelOn()->hintKey);
    }
    EXPECT_EQ(questions.size(), 3u);
}

TEST_F(TowerModeTest, ARevivePriceGoesByFloorAndDeaths) {
    SetTower();
    const auto revives = GetRemoteConfiguration<ABTowerModeRevive>();
    // Each entry holds from its floor upwards, and the number of deaths picks the cost from its
    // list.
    revives->ReviveJson = R"({"ReviveOption": 2, "ReviveEntries": [{"Floor": 0, "Costs": [10, 20, 40]},
                                                                   {"Floor": 10, "Costs": [20, 40, 80]}]})";
    revives->OnRead();
    EXPECT_EQ(Get<IReviveModeModule>().GetReviveOption(), ReviveOption::REVIVE_GEMS);
    Save().CurrentFloor = 10;
    Progress().IncrementFailCount();
    // Floor 10 uses the second entry, and one death picks the cost at index 1: 40.
    EXPECT_EQ(Get<IReviveModeModule>().GetPrice(), 40);
    Save().CurrentFloor = 3;
    for (int death = 0; death < 4; ++death) Progress().IncrementFailCount();
    // Floor 3 uses the first entry. Five deaths by now go past its three costs, so the last one,
    // 40, stays.
    EXPECT_EQ(Get<IReviveModeModule>().GetPrice(), 40);
}

TEST_F(TowerModeTest, EachFloorIsAnEndlessFightOfItsOwn) {
    SetTower();
    const auto& fights = Progress().AllFights();
    // One run has a fight for each floor up to the next checkpoint: the indexes 0 to 4.
    ASSERT_EQ(fights.size(), 5u);
    EXPECT_TRUE(fights[3]->IsEndless);
    EXPECT_TRUE(fights[3]->HasStructure());
    // Floor 3 has the component too, so its presence alone does not make a checkpoint.
    EXPECT_FALSE(fights[3]->TryGetExtraFightRule<FightCheckpointComponent>()->IsCheckpoint());
    EXPECT_TRUE(fights[4]->TryGetExtraFightRule<FightCheckpointComponent>()->IsCheckpoint());
    EXPECT_TRUE(fights[4]->TryGetExtraFightRule<FightShopComponent>()->IsPremiumShop());
    EXPECT_FALSE(fights[4]->Enemies.empty());
    const auto* power = fights[4]->TryGetExtraFightRule<FightEnemyPowerComponent>();
    EXPECT_GT(power->GetPowerEvolution(20), power->GetPowerEvolution(0)) << "nobody can stay for ever";
}

TEST_F(TowerModeTest, DevelopersReadHowStrongTheNextFloorsAre) {
    SetTower();
    const auto& floors =
        dynamic_cast<TowerFightModeModule&>(Get<IFightModeModule>()).BalancingValuesPerFloor();
    // The next floor has the index 3. The text counts from 1 and calls it 4, while the list of
    // values counts from 0.
    Save().CurrentFloor = 2;  // still on the way to its checkpoint
    const std::string text = Get<ICheatWaveInfoModeModule>().GenerateGameplayInfo();
    EXPECT_TRUE(text.starts_with("[\nFLOOR: 4\n")) << text;
    EXPECT_THAT(text, testing::HasSubstr(Format("Floor Inc: {0:F4}\n", floors.at(3).FloorXMultiplier)));
    Save().CurrentFloor = 14;
    // Above the top floor there is nothing to describe, and only the line break is left.
    EXPECT_EQ(Get<ICheatWaveInfoModeModule>().GenerateGameplayInfo(), "\n");
}

TEST_F(TowerModeTest, ARemoteTowerWithoutFloorsLeavesThePackagedOne) {
    const auto config = GetRemoteConfiguration<ABTowerModeDifficulty>();
    config->TowerModeNakamaConfigJson = R"({"Remote": {"TowerModeJson": {"Chapters": [{"Floors": []}]}}})";
    config->OnRead();
    // The chapter without floors is still in the configuration, so it is the service that has to
    // pass it over.
    ASSERT_THAT(config->TowerModeNakamaConfig().Remote.TowerModeConfig.Chapters, testing::SizeIs(1));
    SetTower();
    EXPECT_THAT(Progress().AllFights(), testing::SizeIs(5));
}

TEST_F(TowerModeTest, EnemiesAreAsStrongAsTheDeckWas) {
    const auto config = GetRemoteConfiguration<ABTowerModeDifficulty>();
    config->TowerModeNakamaConfigJson =
        R"({"Difficulty": {"FloorXMultiplierJson": [500], "FloorXMinPowerMultiplier": [0.8],
                           "FloorXMaxPowerMultiplier": [1.5]}})";
    // Read before SetTower(), so that the run is built with these multipliers.
    config->OnRead();
    SetTower();
    const double now = GetGearService()->GetTotalPower();
    const auto& module = dynamic_cast<TowerFightModeModule&>(Get<IFightModeModule>());
    // Puts another snapshot in the save, has the fights worked out again and returns a copy of the
    // first floor's values.
    const auto finalPower = [&](double snapshot) {
        Save().DifficultySnapshot = snapshot;
        Progress().RecalculateFightPower(Mode());
        return module.BalancingValuesPerFloor().at(0);
    };
    auto values = finalPower(now - 600);
    // The deck has gained 600 since this snapshot, which is enough for the weakest enemies.
    EXPECT_EQ(values.FinalFightPower, values.FloorXMinEnemyPower);
    values = finalPower(now - 400);  // half of the required power is missing
    // A gain of 400 falls short, and the power lies midway between the two bounds.
    EXPECT_DOUBLE_EQ(values.FinalFightPower, (values.FloorXMinEnemyPower + values.FloorXMaxEnemyPower) / 2);
    EXPECT_EQ(Progress().AllFights()[0]->FightGearPower, values.FinalFightPower);
    // The upper bound is 1.5 times the lower one, as set above. Both sides are cut to float, so
    // that rounding beyond its precision does not count.
    EXPECT_FLOAT_EQ(float(values.FloorXMaxEnemyPower), float(1.5 * values.FloorXMinEnemyPower));
}

TEST_F(TowerModeTest, AWonCheckpointIsWhereTheNextRunBegins) {
    SetTower();
    auto& mode = dynamic_cast<TowerMode&>(*service->GetCurrentMode());
    // Reports the end of a floor through the event of its fight, so the link from the fight to the
    // mode is tested as well.
    const auto finish = [&](int wave, CompletionStatus status) {
        const FightDetail& fight = *Progress().AllFights()[wave];
        fight.TryGetExtraFightRule<FightWaveEventComponent>()->OnWaveFinished(status, fight.FightIndex());
    };
    // Asks the current mode anew, and index 0 is the first floor of its run: floor 0 now, floor 5
    // after the next start.
    const auto power = [&] {
        return dynamic_cast<TowerFightModeModule&>(Get<IFightModeModule>())
            .BalancingValuesPerFloor()
            .at(0)
            .FloorRequiredPower;
    };
    const double below = power();
    finish(0, CompletionStatus::SUCCESS);
    finish(1, CompletionStatus::SUCCESS);
    // The best floor moves with each win, but the starting point waits for a checkpoint: after two
    // floors it is still -1.
    EXPECT_EQ(Save().BestFloorReached, 1);
    EXPECT_EQ(Save().CurrentFloor, -1);
    // A reward that is not paid yet; the lost floor has to take it away.
    tower->AddTowerReward(0);
    finish(2, CompletionStatus::FAIL);
    EXPECT_TRUE(Save().TowerRewardsPerFloor.empty());
    // A status outside the enumeration is refused instead of being taken for a win or a defeat.
    EXPECT_THROW(mode.UpdateProgression(static_cast<CompletionStatus>(5), 1), OutOfRangeError);

    tower->AddTowerReward(0);
    mode.OnLoseFight();
    EXPECT_TRUE(Save().TowerRewardsPerFloor.empty()) << "nor at a checkpoint";

    // Added once more, since both defeats have cleared the list and the win needs something to
    // pay.
    tower->AddTowerReward(0);
    bool isTold = false;
    // The connection lasts as long as this variable, so it must not be dropped before the win.
    const ScopedConnection pass = tower->OnProgressChanged.Add([&] { isTold = true; });
    mode.OnWinFight();
    EXPECT_TRUE(isTold) << "the tower's pass";
    // The won checkpoint is floor 4, so the next run leads over the floors 5 to 9.
    EXPECT_EQ(Save().CurrentFloor, 4);
    EXPECT_THAT(tower->GetNextFloorIndexes(), ElementsAre(5, 6, 7, 8, 9));
    Get<IRewardModeModule>().GivePendingRewards(1);
    EXPECT_THAT(GetItemService()->Reward().GetPendingRewards(),
                ElementsAre(PendingReward{ItemNames::BlueCoins, 100,
                                          static_cast<int>(TransactionLocation::TowerModeRewards)}));

    // The old mode was made for the floors 0 to 4; only a new one starts from the save's
    // checkpoint.
    service->SetModeAsync(std::make_shared<TowerMode>());
    EXPECT_GT(power(), below);
    EXPECT_EQ(Progress().AllFights()[0]->StructureHealthMultiplier(),
              tower->GetFloorData(5).PortalHealthMultiplier);
    // The first fight of this run is floor 5, not floor 0.
    finish(0, CompletionStatus::SUCCESS);
    EXPECT_EQ(Save().BestFloorReached, 5);
    service->GetCurrentMode()->OnWinFight();
    EXPECT_EQ(Save().CurrentFloor, 9);
    // Nothing lies above the top floor, so the list is empty and does not run past the last one.
    Save().CurrentFloor = 14;
    EXPECT_TRUE(tower->GetNextFloorIndexes().empty());
}

// The index of the lowest floor, 0, is also the initial value of the best floor.
TEST_F(TowerModeTest, TheLowestFloorCountsToo) {
    SetTower();
    auto& floors = const_cast<std::vector<TowerModeFloorData>&>(tower->GetCurrentChapterData().Floors);
    // Makes the lowest floor a checkpoint, so a win can end there.
    floors[0].IsCheckpoint = true;
    service->GetCurrentMode()->OnWinFight();
    // The start moves from -1 to 0 although the best floor is 0 before and after, so a rise of the
    // best floor cannot be the sign of a win.
    EXPECT_EQ(Save().CurrentFloor, 0);
}

}  // namespace
}  // namespace ombrik

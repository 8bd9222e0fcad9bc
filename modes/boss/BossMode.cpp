/*
 * Plays a boss mission as a run of its own, with the campaign's fight and analytics modules as a
 * base and the boss's numbers on top. OnModeEnter takes the mission from its arguments, and the
 * getters and modules then ask the boss progression for that mission's level, waves and rewards.
 * After a run the reward module hands out the rewards and, on a victory, raises the boss's level,
 * while OnWinFight starts the lock. The mission has to be set before the getters that need it are
 * called.
 */
#include "modes/boss/BossMode.h"

#include <cmath>

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "modes/boss/BossModeService.h"
#include "modes/modules/CampaignModules.h"
#include "modes/modules/FightModules.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ScriptableLevel.h"

namespace ombrik {

DESCRIBE(BossGameplayImplementationSettings, BonusLevelCurveOverride)

namespace {

BossModeProgressionSubService& Progression() { return GetBossModeService()->ProgressionSubService(); }

}  // namespace

// The modules that are used instead of the campaign's

// How strong the enemies are, and how much the boss himself bears, is written with each level.
class BossFightModeModule : public DefaultFightModeModule {
public:
    explicit BossFightModeModule(const BossMode& mode) : DefaultFightModeModule(mode), _bossMode(mode) {}

    std::vector<std::shared_ptr<FightDetail>> GetAllFights() override {
        auto fights = DefaultFightModeModule::GetAllFights();
        for (const auto& fight : fights) {
            // The last fight counts as the boss's even without a structure; earlier ones get the
            // mini boss's factor only if they have one. Of 5 fights with structures in the 3rd and
            // 5th, the 3rd gets MiniBossHealth and the 5th BossHealth.
            const bool isBoss = fight == fights.back();
            if (!isBoss && !fight->HasStructure()) continue;
            fight->AddExtraFightRule(std::make_shared<StructureHealthMultiplierComponent>(
                isBoss ? LevelOfTier().BossHealth : LevelOfTier().MiniBossHealth));
        }
        return fights;
    }

    GearPowerRange CalculateWavesPower(const IMode& mode,
                                       const std::vector<std::shared_ptr<FightDetail>>& fights) override {
        // The base goes first, and the factors apply to the fights as it leaves them:
        // FightGearPower 100 with EnemyPower 1.5 and a FightPower entry of 1.2 becomes 180. The
        // returned range is still the base's, without these factors.
        const auto range = DefaultFightModeModule::CalculateWavesPower(mode, fights);
        const auto& level = LevelOfTier();
        for (int i = 0; i < std::ssize(fights); ++i)
            fights[i]->SetPower(fights[i]->FightGearPower * level.EnemyPower * EntryAt(level.FightPower, i));
        return range;
    }

protected:
    std::vector<int> GetStructureWaves() const override {
        return GetRemoteConfiguration<WaveGenerationConfig>()->GetBossStructureWaves(_mode.GetNumberOfWave());
    }

private:
    const BossLevel& LevelOfTier() const {
        return Progression().GetBossLevelOfTier(_bossMode.CurrentMission());
    }

    // The base knows the mode only by a more general type, so this second reference gives access
    // to CurrentMission. The mode has to outlive the module.
    const BossMode& _bossMode;
};

class BossCoinModeModule : public ICoinModeModule {
public:
    explicit BossCoinModeModule(const BossMode& mode) : _mode(mode) {}

    int GetStartingCoins() const override {
        // With an empty table the level's own StartingCoins count; otherwise the entry goes by the
        // progression level.
        const auto& table = GetRemoteConfiguration<BossModeDifficultyByLevel>()->StartingCoin;
        return table.empty() ? _mode.GetLevelOn()->StartingCoins
                             : EntryAt(table, _mode.GetProgressionLevel());
    }

private:
    const BossMode& _mode;
};

class BossRewardModeModule : public IRewardModeModule {
public:
    BossRewardModeModule(const BossMode& mode, Ref<BossGameplayImplementationSettings> settings)
        : _bossMode(mode), _settings(std::move(settings)) {}
    std::string GetRewardedAdButtonId() const override { return "Boss"; }

    // A victory also leads to the boss's next level.
    void GivePendingRewards(float fightPercent) override {
        const bool isWon = fightPercent >= 1;
        const auto& mission = _bossMode.CurrentMission();
        // Has to come before IncrementBossLevel, or the victory would be paid by the next level's
        // rewards.
        const auto rewards = Progression().GetRewards(mission, isWon);
        if (isWon) Progression().IncrementBossLevel(mission);
        for (const auto& reward : rewards) {
            // Rounded down: an amount of 25 at a fightPercent of 0.5 is 12.5 and gives 12; an
            // amount of 1 gives 0 and is still passed on.
            GetItemService()->Reward().AddPending(
                reward.Item, std::floor(reward.Amount * fightPercent),
                isWon ? TransactionLocation::BossRewards : TransactionLocation::LevelLosingRewards);
        }
    }

    float GetRewardProgress() const override {
        return _settings->BonusLevelCurveOverride.Evaluate(
            GameProgressManager::Instance()->GetFightProgress());
    }

    bool IsCollectX2Activated() const override { return false; }
    bool IsMultipleRewardRvDailyActivated() const override { return true; }

private:
    const BossMode& _bossMode;
    Ref<BossGameplayImplementationSettings> _settings;
};

class BossAnalyticsModeModule : public DefaultAnalyticsModeModule {
public:
    explicit BossAnalyticsModeModule(const BossMode& mode) : _mode(mode) {}

    std::string AnalyticsTrackingID() const override { return "boss"; }
    void SendEndGameNotification(bool isWin) override { Notify(isWin, true); }

    Json CollectExtraEventData() const override {
        const auto service = GetBossModeService();
        const auto& mission = _mode.CurrentMission();
        const auto& progression = service->ProgressionSubService();
        // This object goes into the event as text, so the event has a single string under "boss".
        // The level is sent one higher than GetCurrentLevel, so a 0 arrives as 1.
        const Json boss =
            Json::Members{{"id", mission.LevelID},
                          {"current_level", progression.GetCurrentLevel(mission) + 1},
                          {"max_level", progression.GetBossInfo(mission).NbLevelsPerHardcoreMode},
                          {"revive_count", GameProgressManager::Instance()->FailCount()},
                          {"ng_level", progression.GetHardModeLevel(mission)}};
        Json data =
            Json::Members{{"chapter", progression.GetBossLevelIndex(mission)}, {"boss", boss.ToText()}};
        // Without the ticket system the two fields are left out, not sent as 0.
        if (service->AB_BossTicketSystemActivated()) {
            data.Set("boss_ticket_count", GetWallet()->GetAmount(ItemNames::BossModeTicket));
            data.Set("boss_ticket_max", static_cast<double>(service->Config().MaxTicketCapping));
        }
        return data;
    }

private:
    const BossMode& _mode;
};

class BossGearDiscountModeModule : public IGearDiscountModeModule {
public:
    // For players who keep losing.
    int ComputeExtraDiscountChance() const override { return GetData<GameParams>()->NumFails >= 2 ? 10 : 0; }
};

// The mode

void BossMode::OnModeEnter(const IModeArgs* args) {
    // Null arguments or ones of another type fail the cast and leave the mission as it was, which
    // after OnExit is none.
    if (const auto* bossArgs = dynamic_cast<const BossModeArgs*>(args))
        _currentMission = bossArgs->BossMission;
}

// Fills the same interfaces as DefaultMode::CreateModule, so code that asks for a module works in
// both modes. The modules that need the mission get the mode itself and ask it later.
void BossMode::CreateModule() {
    RegisterModule<ICheatWaveInfoModeModule>(std::make_unique<CheatWaveInfoModeModule>());
    RegisterModule<IFightModeModule>(std::make_unique<BossFightModeModule>(*this));
    RegisterHealthModule();
    RegisterModule<IAnalyticsModeModule>(std::make_unique<BossAnalyticsModeModule>(*this));
    RegisterModule<IRewardModeModule>(std::make_unique<BossRewardModeModule>(*this, _settings));
    RegisterModule<IGearDiscountModeModule>(std::make_unique<BossGearDiscountModeModule>());
    RegisterModule<ICoinModeModule>(std::make_unique<BossCoinModeModule>(*this));
    RegisterLastModules();
}

std::string BossMode::GetMission() const { return CurrentMission().LevelID; }
int BossMode::GetProgressionLevel() const { return Progression().GetLevelEquivalent(CurrentMission()); }
int BossMode::GetChapterLevel() const { return Progression().GetCurrentLevel(CurrentMission()); }
// Comes with the boss's level; the campaign takes it from the board that GetLevelOn returns.
int BossMode::GetNumberOfWave() const { return Progression().GetBossLevel(CurrentMission()).NumberOfFights; }
Ref<ChapterSettings> BossMode::GetChapterSettings() const { return CurrentMission().ChapterSettings; }

// His boards take turns, so that neither the next level nor the same one of the next tier has that of the last time.
Ref<ScriptableLevel> BossMode::GetLevelOn() const {
    const auto& levels = GetChapterSettings()->Levels;
    // With 3 boards, a count of 7 gives 7 % 3 = 1, the second board. BossMissionSO::OnLoaded makes
    // sure that a playable boss has boards, so the divisor isn't 0.
    const int level = Progression().GetLevelThroughTiers(CurrentMission());
    return levels.at(static_cast<std::size_t>(level) % levels.size());
}

void BossMode::SaveExitStateInfos(GameState state) {
    const auto variables = GetData<GameVariables>();
    variables->LastCombatState = -1;
    variables->LastBossCombatState = static_cast<int>(state);
    variables->Save();
}

void BossMode::OnWinFight() {
    ReportWonRun();
    // The timer bears the ID of the chapter settings, so whatever looks for this lock has to use
    // the same ID.
    Timer::New(Progression().GetLockDuration(CurrentMission()), GetChapterSettings()->ID);
    const auto params = GetData<GameParams>();
    // The count lies in GameParams, which the campaign resets as well, so a win in either mode
    // ends the streak that gives BossGearDiscountModeModule its extra chance from 2 fails on.
    params->NumFails = 0;
    params->Save();
}

std::optional<std::string> BossMode::ShouldShowFailHints(const Ref<LocalizationParameter>& parameter) const {
    return HintAfterDefeat(GetBossModeService()->GetRequiredPlayerPower(CurrentMission()), parameter);
}

}  // namespace ombrik

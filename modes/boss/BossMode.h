/*
 * Declares the boss mode, which, unlike the campaign, remembers what is being played: BossModeArgs
 * brings a mission in, OnModeEnter keeps it and OnExit drops it. In between, the level, waves and
 * chapter are worked out for that mission. The boss's progress isn't stored here but comes from
 * the boss progression. The settings asset is handed on to the reward module.
 */
#pragma once

#include "modes/ALevelMode.h"
#include "modes/boss/BossModeDifficultySettings.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class BossMissionSO;

class BossGameplayImplementationSettings : public Asset {
    DESCRIBED_CLASS(BossGameplayImplementationSettings, Asset)

public:
    Curve BonusLevelCurveOverride;  // which part of its rewards a lost run gives, by its progress
};

class BossModeArgs : public IModeArgs {
public:
    explicit BossModeArgs(Ref<ombrik::BossMissionSO> bossMission) : BossMission(std::move(bossMission)) {}
    const Ref<ombrik::BossMissionSO> BossMission;
};

// A boss mission: one level, harder each time.
class BossMode : public ALevelMode {
public:
    explicit BossMode(Ref<BossGameplayImplementationSettings> settings) : _settings(std::move(settings)) {}

    const BossMissionSO& CurrentMission() const { return *_currentMission; }  // raises an error without one

    void OnModeEnter(const IModeArgs* args) override;
    // Until the next mission is set, getters that go through CurrentMission raise an error.
    void OnExit() override { _currentMission = nullptr; }

    GameplayMode Kind() const override { return GameplayMode::Boss; }
    std::string GetMission() const override;
    int GetProgressionLevel() const override;
    int GetChapterLevel() const override;
    int GetTotalLevels() const override { return 1; }
    int GetNumberOfWave() const override;
    Ref<ChapterSettings> GetChapterSettings() const override;
    Ref<ScriptableLevel> GetLevelOn() const override;
    const ModeDifficultySettings& GetDifficultySettings() const override { return _modeDifficultySettings; }

    void SaveExitStateInfos(GameState state) override;
    void OnWinFight() override;

    bool ShouldUseAlternativeRevive() const override { return true; }
    std::optional<std::string> ShouldShowFailHints(
        const Ref<LocalizationParameter>& parameter) const override;
    bool ShouldDelaySpawnGemGearLevel() const override { return false; }

private:
    void CreateModule() override;

    Ref<BossGameplayImplementationSettings> _settings;
    Ref<BossMissionSO> _currentMission;
    // Gets the mode while that is still being built and has no mission, so its constructor can't
    // ask for one.
    BossModeDifficultySettings _modeDifficultySettings{*this};
};

}  // namespace ombrik

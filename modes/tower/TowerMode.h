#pragma once

#include "modes/tower/TowerModeDifficultySettings.h"
#include "run/flow/IWave.h"
#include "run/rules/ABaseMode.h"

namespace ombrik {

// A climb from the last checkpoint to the next one: each floor is a fight. One is made for each event of the tower, and can't
// be made while there is none.
class TowerMode : public ABaseMode {
public:
    void OnModeEnter(const IModeArgs*) override {}
    void OnExit() override {}

    int GetProgressionLevel() const override;
    int GetChapterLevel() const override { return 0; }
    int GetTotalLevels() const override { return 1; }
    int GetNumberOfWave() const override;
    Ref<ChapterSettings> GetChapterSettings() const override;
    Ref<ScriptableLevel> GetLevelOn() const override;
    const TowerModeDifficultySettings& GetDifficultySettings() const override {
        return _modeDifficultySettings;
    }

    void SaveExitStateInfos(GameState) override {}
    void OnWinFight() override;
    void OnLoseFight() override;
    void UpdateProgression(CompletionStatus status, int waveIndex);  // a floor below the checkpoint is over

    bool ShouldUseAlternativeRevive() const override { return false; }
    std::optional<std::string> ShouldShowFailHints(
        const Ref<LocalizationParameter>& parameter) const override {
        return WeakGearHint(parameter);
    }
    bool ShouldDelaySpawnGemGearLevel() const override { return false; }
    ABTestingGetAllGearsRVConfig& GetAllGearsRVConfig() const override;
    ABTestingGetBestGearRVConfig& GetBestGeasRVConfig() const override;

private:
    void CreateModule() override;
    static void OnWinWave(int floor);

    TowerModeDifficultySettings _modeDifficultySettings;
};

}  // namespace ombrik

#pragma once

#include "modes/tower/TowerModeDifficultySettings.h"
#include "run/flow/IWave.h"
#include "run/rules/ABaseMode.h"

namespace ombrik {

// A run through the tower, from the last checkpoint to the next one. Each floor is a fight. There is one
// object for each event, and none can be created without an event.
class TowerMode : public ABaseMode {
public:
    TowerMode();
    void OnModeEnter(const IModeArgs*) override {}
    void OnExit() override {}

    GameplayMode Kind() const override { return GameplayMode::Tower; }
    std::string GetMission() const override { return _event; }
    int GetProgressionLevel() const override;
    int GetChapterLevel() const override { return 0; }
    int GetTotalLevels() const override { return 1; }
    int GetNumberOfWave() const override;
    Ref<ChapterSettings> GetChapterSettings() const override;
    Ref<ScriptableLevel> GetLevelOn() const override;
    const TowerModeDifficultySettings& GetDifficultySettings() const override {
        return _modeDifficultySettings;
    }

    // Whether nothing counts any more. After a long sleep the next event may run already.
    bool IsEventOver() const;
    void SaveExitStateInfos(GameState) override;
    void OnWinFight() override;
    void OnLoseFight() override;
    void UpdateProgression(CompletionStatus status, int waveIndex);  // after each floor below the checkpoint

    bool ShouldUseAlternativeRevive() const override { return false; }
    std::optional<std::string> ShouldShowFailHints(
        const Ref<LocalizationParameter>& parameter) const override;
    bool ShouldDelaySpawnGemGearLevel() const override { return false; }
    ABTestingGetAllGearsRVConfig& GetAllGearsRVConfig() const override;
    ABTestingGetBestGearRVConfig& GetBestGeasRVConfig() const override;

private:
    void CreateModule() override;
    static void OnWinWave(int floor);

    const std::string _event;
    TowerModeDifficultySettings _modeDifficultySettings;
};

}  // namespace ombrik

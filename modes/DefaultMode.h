/*
 * Declares the campaign as a mode with no mission of its own to remember: entering and leaving it
 * do nothing, since its position lies in the saved player data. Level, chapter and waves are
 * therefore worked out in the getters, and only the difficulty settings are kept as a member.
 */
#pragma once

#include "modes/ALevelMode.h"
#include "modes/difficulty/DefaultModeModeDifficultySettings.h"

namespace ombrik {

// The rules of the campaign: a won run unlocks the next level, and the last level of a chapter the next chapter.
class DefaultMode : public ALevelMode {
public:
    void OnModeEnter(const IModeArgs*) override {}
    void OnExit() override {}

    GameplayMode Kind() const override { return GameplayMode::Default; }
    int GetProgressionLevel() const override;
    int GetChapterLevel() const override;
    int GetTotalLevels() const override;
    int GetNumberOfWave() const override;
    Ref<ChapterSettings> GetChapterSettings() const override;
    Ref<ScriptableLevel> GetLevelOn() const override;
    const ModeDifficultySettings& GetDifficultySettings() const override { return _modeDifficultySettings; }

    void SaveExitStateInfos(GameState state) override;
    void OnWinFight() override;

    bool ShouldUseAlternativeRevive() const override { return false; }
    std::optional<std::string> ShouldShowFailHints(const Ref<LocalizationParameter>&) const override {
        return std::nullopt;
    }
    bool ShouldDelaySpawnGemGearLevel() const override { return true; }

private:
    void CreateModule() override;
    // Static because it works on saved data and the current campaign alone, not on the mode.
    static void EnterNextChapter();

    DefaultModeModeDifficultySettings _modeDifficultySettings;
};

}  // namespace ombrik

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <typeinfo>

#include "battlefield/stage/GameStateManager.h"
#include "platform/core/Ref.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

class ABTestingGetAllGearsRVConfig;
class ABTestingGetBestGearRVConfig;
class ChapterSettings;
class LocalizationParameter;
class ModeDifficultySettings;
class ScriptableLevel;

// Unfinished runs keep these numbers. The tower has none of its own: its mode is only ever passed as an object.
enum class GameplayMode { NotDefined, Tower = NotDefined, Default, Boss };

// Arguments for entering a mode.
class IModeArgs {
public:
    virtual ~IModeArgs() = default;
};

// The rules of one kind of run: campaign, boss or tower. It answers questions about the level; all other
// rules are modules.
class IMode {
public:
    virtual ~IMode() = default;

    // Finds a module only by the interface that it was registered with; null if there is none. The reference
    // reads as null after the next SetModeAsync.
    template <class Interface>
    Ref<Interface> TryGetModuleOfType() const {
        return static_cast<Interface*>(FindModule(typeid(Interface)));
    }

    virtual void OnModeEnter(const IModeArgs* args) = 0;  // `args` may be null
    virtual void OnExit() = 0;
    virtual void PreInit() = 0;  // creates the modules
    virtual void Dispose() = 0;  // destroys the modules

    virtual GameplayMode Kind() const = 0;
    virtual std::string GetMission() const { return {}; }  // which boss or event, where there are several
    virtual int GetProgressionLevel() const = 0;           // determines difficulty and rewards
    virtual int GetChapterLevel() const = 0;               // the level in its chapter
    virtual int GetTotalLevels() const = 0;                // number of levels in the chapter
    virtual int GetNumberOfWave() const = 0;
    virtual Ref<ChapterSettings> GetChapterSettings() const = 0;  // may be null
    virtual Ref<ScriptableLevel> GetLevelOn() const = 0;
    virtual const ModeDifficultySettings& GetDifficultySettings() const = 0;

    virtual void SaveExitStateInfos(GameState state) = 0;  // will be stored by the next save
    // Called when the whole run is won, not after each fight. It doesn't save: the rewards are granted next,
    // and both are saved together, so that a killed game has both or neither.
    virtual void OnWinFight() = 0;
    virtual void OnLoseFight() = 0;

    virtual bool ShouldUseAlternativeRevive() const = 0;
    // A hint for a player who has lost; empty if the mode has none.
    virtual std::optional<std::string> ShouldShowFailHints(
        const Ref<LocalizationParameter>& parameter) const = 0;
    virtual bool ShouldDelaySpawnGemGearLevel() const = 0;
    virtual ABTestingGetAllGearsRVConfig& GetAllGearsRVConfig() const = 0;
    virtual ABTestingGetBestGearRVConfig& GetBestGeasRVConfig() const = 0;

protected:
    virtual IModeModule* FindModule(const std::type_info& interface) const = 0;
};

}  // namespace ombrik

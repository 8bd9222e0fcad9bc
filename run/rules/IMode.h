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

// What a mode is told when it is entered.
class IModeArgs {
public:
    virtual ~IModeArgs() = default;
};

// The rules of one kind of game: campaign, boss or tower. It answers what the run asks about its level; everything else lies in
// its modules.
class IMode {
public:
    virtual ~IMode() = default;

    // Only under the interface that it was registered with; null when there is none. It reads as null after the next
    // SetModeAsync.
    template <class Interface>
    Ref<Interface> TryGetModuleOfType() const {
        return static_cast<Interface*>(FindModule(typeid(Interface)));
    }

    virtual void OnModeEnter(const IModeArgs* args) = 0;  // null without any
    virtual void OnExit() = 0;
    virtual void PreInit() = 0;  // makes the modules
    virtual void Dispose() = 0;  // ends them

    virtual int GetProgressionLevel() const = 0;  // decides difficulty and rewards
    virtual int GetChapterLevel() const = 0;      // in the chapter
    virtual int GetTotalLevels() const = 0;       // of the chapter
    virtual int GetNumberOfWave() const = 0;
    virtual Ref<ChapterSettings> GetChapterSettings() const = 0;  // may be null
    virtual Ref<ScriptableLevel> GetLevelOn() const = 0;
    virtual const ModeDifficultySettings& GetDifficultySettings() const = 0;

    virtual void SaveExitStateInfos(GameState state) = 0;  // stored with the next save
    // The run, not one fight of it. Its rewards are given next, and only then both are stored: so that a killed game has both or
    // neither.
    virtual void OnWinFight() = 0;
    virtual void OnLoseFight() = 0;

    virtual bool ShouldUseAlternativeRevive() const = 0;
    // The hint for whoever has lost; nothing when the mode gives none.
    virtual std::optional<std::string> ShouldShowFailHints(
        const Ref<LocalizationParameter>& parameter) const = 0;
    virtual bool ShouldDelaySpawnGemGearLevel() const = 0;
    virtual ABTestingGetAllGearsRVConfig& GetAllGearsRVConfig() const = 0;
    virtual ABTestingGetBestGearRVConfig& GetBestGeasRVConfig() const = 0;

protected:
    virtual IModeModule* FindModule(const std::type_info& interface) const = 0;
};

}  // namespace ombrik

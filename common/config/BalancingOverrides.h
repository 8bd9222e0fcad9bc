/*
 * Holds the remote settings of a fight, with defaults that leave the override flags off. Wave and
 * balancing tables stay here as unparsed text beside a ShouldOverride flag, so their users have to
 * check the flag and parse the text themselves. The layouts record differs: its OnRead turns the
 * text into a map, and the getter has nothing to give before that.
 */
#pragma once

#include <map>
#include <string>

#include "common/IRemoteConfig.h"
#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Remote balancing: tables in place of the packaged ones, and switches of the rules of a fight.

class BalancingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BalancingConfig, IRemoteConfig)

public:
    bool ShouldOverride = false;
    std::string Values;  // the table

protected:
    // Protected, so that only derived records can be created, each with a type of its own.
    BalancingConfig() = default;
};
class GearBalancingConfig : public BalancingConfig {
    DESCRIBED_CLASS(GearBalancingConfig, BalancingConfig)
};
class EnemyBalancingConfig : public BalancingConfig {
    DESCRIBED_CLASS(EnemyBalancingConfig, BalancingConfig)
};

class BalancingProcessConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BalancingProcessConfig, IRemoteConfig)

public:
    bool EvaluateProgressOnStart = false;
};

class WavesConfig : public IRemoteConfig {
    DESCRIBED_CLASS(WavesConfig, IRemoteConfig)

public:
    bool ShouldOverride = false;
    std::string WaveConfigurationsJson, LevelWavesJson;
};

class LevelLayoutsOverrideConfig : public IRemoteConfig {
    DESCRIBED_CLASS(LevelLayoutsOverrideConfig, IRemoteConfig)

public:
    // Names of grid presets by level.
    const std::map<int, std::string>& GetGridPresetOverridesByLevel() const { return _presets; }
    // Replaces the map with what the text holds. An empty text empties it; an unreadable one
    // leaves the earlier map and a line in the log.
    void OnRead();

    std::string GridPresetOverridesByLevelJson;

private:
    std::map<int, std::string> _presets;
};

class DeckbuildingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(DeckbuildingConfig, IRemoteConfig)

public:
    std::string Upgrade;
};

class RPSConfig : public IRemoteConfig {
    DESCRIBED_CLASS(RPSConfig, IRemoteConfig)

public:
    bool Enabled = false;
};

class GameplayConfig : public IRemoteConfig {
    DESCRIBED_CLASS(GameplayConfig, IRemoteConfig)

public:
    static Ref<GameplayConfig> GetConfig();

    bool ShowHealthBarText = true;
};

DESCRIBED_ENUM(UnitTargetingMode, CONTROL, IDEAL)
DESCRIBED_ENUM(SpellTargetingMode, CONTROL, IDEAL, BELOW)

class TargetingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(TargetingConfig, IRemoteConfig)

public:
    // The member has the same name as its type and hides it within the class, so the type needs
    // the namespace in front.
    ombrik::UnitTargetingMode UnitTargetingMode = ombrik::UnitTargetingMode::CONTROL;
    ombrik::SpellTargetingMode SpellTargetingMode = ombrik::SpellTargetingMode::CONTROL;
    bool IsOverkillAvoidanceEnabled = false;
    float SpellBelowRangeDistance = 3;
};

}  // namespace ombrik

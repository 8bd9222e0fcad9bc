#pragma once

#include <map>
#include <memory>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "run/generation/FightDetail.h"
#include "run/generation/TroopSetSO.h"

namespace ombrik {

class DailyChestService;
class IMode;
class Random;
class RemoteConfigService;
class ScriptableDifficultyProfile;
class ScriptableLevel;
class WaveTacticsDataProvider;
struct LevelEntry;

using TroopDictionary = std::map<TroopCategory, std::vector<TroopSetSO::SpawnDetail>>;

// The facts from which a fight is generated.
struct FightGenerationArgs {
    float LevelPercent = 0;  // its place in the run, from 0 to 1
    Ref<ScriptableDifficultyProfile> DifficultyProfile;
    int EnemySpawnModifier = 0;  // added to the number of enemies
    int FightPayout = 0;
    int FightIndex = 0;
    int Seed = 0;
    Ref<ScriptableTroop> Structure;
    const ombrik::TroopDictionary* TroopDictionary = nullptr;
    bool SpawnTroops = true;
    TroopCategory DefaultTroopCategory{};  // replaces a category that the troop set doesn't have
};

// Creates all fights of a run before it begins: from wave tactics, from the level's authored fights, or by
// drawing from the level's troop set.
class FightGeneratorService : public Service {
    DESCRIBED_CLASS(FightGeneratorService, Service)

public:
    static constexpr int BASE_FIGHT_PAYOUT = 20;
    static constexpr int FIGHT_PAYOUT_INCREMENT = 2;
    static constexpr int MAX_ELITES = 3;  // in a fight, until the player has reached a certain level
    static constexpr int ELITE_LEVEL_ACTIVATION = 4;

    using Fights = std::vector<std::shared_ptr<FightDetail>>;

    // `structureWaves` are the indexes of the fights with a structure.
    // If the level has fewer structures, the first one comes several times.
    Fights GenerateWaves(const IMode& mode, const std::vector<int>& structureWaves) const;

    // For the tower, which creates its own fights.
    static TroopDictionary GenerateTroopDictionary(const TroopSetSO& troopSet);
    static int SeedOf(const ScriptableLevel& level, int fightIndex);
    // Draws the enemies, elites included, by the weights of the difficulty profile.
    static void DrawEnemies(FightDetail& fight, const FightGenerationArgs& args, bool allowsElites);

private:
    Fights GenerateTacticWaves(const IMode& mode, const LevelEntry& tactics,
                               const std::vector<int>& structureWaves) const;
    Fights GenerateProceduralWaves(const IMode& mode, const std::vector<int>& structureWaves) const;
    std::shared_ptr<FightDetail> GenerateWave(const FightGenerationArgs& args, bool allowsElites) const;
    void TryInjectMiniBoss(const IMode& mode, Fights& fights) const;

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<WaveTacticsDataProvider> _waveTacticsDataProvider;
    Inject<DailyChestService> _dailyChestService;
};

Ref<FightGeneratorService> GetFightGeneratorService();

}  // namespace ombrik

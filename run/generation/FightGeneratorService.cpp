/*
 * Builds the list of fights for a run. GenerateWaves picks one of three sources: wave tactics,
 * copies of the authored fights, or enemies drawn from the level's troop set. The tactic and drawn
 * paths hand out structures first, because a structure can keep a fight's troops away. Their
 * fights then pass through the mini boss step and the health step, in that order, while authored
 * fights skip both. Drawn enemies depend on a seed made from level and fight index, so the order
 * of the random draws is part of the result.
 */
#include "run/generation/FightGeneratorService.h"

#include <algorithm>

#include "common/utility/MiscUtility.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/StableHash.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/DailyChestService.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/FightRules.h"
#include "run/generation/ProgressService.h"
#include "run/generation/ScriptableDifficultyProfile.h"
#include "run/generation/ScriptableLevel.h"
#include "run/generation/SpawnSchedules.h"
#include "run/generation/WaveTacticsDataProvider.h"
#include "run/rules/IMode.h"
#include "run/rules/ModeDifficultySettings.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(FightGeneratorService, _remoteConfigService, _waveTacticsDataProvider, _dailyChestService)

namespace {

// Grows linearly from the first fight: index 0 pays 20, index 5 pays 20 + 2 * 5 = 30.
int PayoutOf(int fightIndex) {
    return FightGeneratorService::BASE_FIGHT_PAYOUT +
           FightGeneratorService::FIGHT_PAYOUT_INCREMENT * fightIndex;
}

// Gives each of these fights its structure: the last fight the last structure, the fight before it the one
// before, and so on; all remaining fights get the first one.
std::vector<Ref<ScriptableTroop>> AssignStructures(const ScriptableLevel& level, int fights,
                                                   std::vector<int> structureWaves) {
    // Entries start as null, which means no structure, and stay so for fights outside
    // structureWaves or when the level has no structures.
    std::vector<Ref<ScriptableTroop>> assigned(static_cast<std::size_t>(fights));
    if (level.allStructures.empty()) return assigned;
    // Going from the last wave backwards lets the structures be dealt out from the end. With
    // structures A, B and waves 4, 9, 14, fight 14 gets B, and fights 9 and 4 both get A. Repeated
    // waves are removed first, since each repetition would use up another structure.
    std::ranges::sort(structureWaves, std::greater());
    const auto repeated = std::ranges::unique(structureWaves);
    structureWaves.erase(repeated.begin(), repeated.end());
    auto next = level.allStructures.end() - 1;
    for (const int wave : structureWaves) {
        // Skipped before `next` moves, so a wave outside the run costs no structure and the last
        // valid wave still gets the last one.
        if (wave < 0 || wave >= fights) continue;
        assigned[wave] = *next;
        if (next != level.allStructures.begin()) --next;
    }
    return assigned;
}

// An authored payout applies even if the fight's enemies come from tactics or the troop set.
// Fights beyond the end of the authored list use the formula.
int PayoutOf(const ScriptableLevel& level, int fightIndex) {
    const bool isPlanned = level.DoUseCustomFights && fightIndex < std::ssize(level.allFights);
    return isPlanned ? level.allFights[fightIndex]->ValueOfFight : PayoutOf(fightIndex);
}

// Planned enemies come in the first round of the campaign. In later rounds the level's troop set gives them.
bool HasOtherEnemies(const IMode& mode) {
    // Without a campaign or a troop set the answer is no, and the authored fights stay. With 50
    // levels in total, progression level 49 is still in the first round and 50 is not.
    const auto campaign = CurrentChaptersProgression();
    return mode.GetLevelOn()->TroopSet() && campaign && mode.GetProgressionLevel() >= campaign->TotalLevels();
}

// The fight must have a structure, which is dereferenced here. An empty curve adds no rule, so the
// health is left as it is.
void MultiplyStructureHealth(FightDetail& fight, const ScriptableDifficultyProfile& profile) {
    const auto& curve =
        fight.Structure->IsMiniBoss ? profile.miniBossHealthCurve : profile.structureHealthCurve;
    if (curve.Keys.empty()) return;
    fight.AddExtraFightRule(std::make_shared<StructureHealthMultiplierComponent>(
        curve.Evaluate(static_cast<float>(fight.FightIndex()))));
}

TroopDictionary TroopsAt(const TroopDictionary& troops, float levelPercent) {
    // Filters a copy, because the dictionary is shared by the fights of the run and a later fight
    // may need what this one leaves out. A category can end up with an empty list.
    TroopDictionary present = troops;
    for (auto& [category, spawns] : present)
        std::erase_if(spawns, [&](const auto& spawn) { return !spawn.IsInPercent(levelPercent); });
    return present;
}

// One of those with the highest priority; null if none of them may be an elite.
const TroopSetSO::SpawnDetail* PickElite(const std::vector<TroopSetSO::SpawnDetail>& candidates,
                                         Random& random) {
    // Neutral candidates count only if there is no High one. The returned pointer points into
    // `candidates` and is valid only as long as that vector is unchanged.
    for (const auto priority : {ElitePriories::High, ElitePriories::Neutral}) {
        std::vector<const TroopSetSO::SpawnDetail*> chosen;
        for (const auto& candidate : candidates) {
            if (candidate.ElitePriority == priority) chosen.push_back(&candidate);
        }
        if (!chosen.empty()) return MiscUtility::GetRandom(chosen, random);
    }
    return nullptr;
}

}  // namespace

FightGeneratorService::Fights FightGeneratorService::GenerateWaves(
    const IMode& mode, const std::vector<int>& structureWaves) const {
    const auto config = _remoteConfigService->GetRemoteConfiguration<WaveGenerationConfig>();
    const auto level = mode.GetLevelOn();
    Fights fights;
    // The configuration must allow tactics for this level and an entry must exist; otherwise the
    // choice falls through to the other two sources.
    const auto* tactics = config->ShouldLevelUseNewWaveGeneration(mode.GetProgressionLevel())
                              ? _waveTacticsDataProvider->TryGetLevelEntry(mode.GetProgressionLevel())
                              : nullptr;
    if (tactics) {
        fights = GenerateTacticWaves(mode, *tactics, structureWaves);
    } else if (level->DoUseCustomFights && !HasOtherEnemies(mode)) {
        // Copies, because the run changes its fights.
        for (const auto& authored : level->allFights)
            fights.push_back(std::make_shared<FightDetail>(*authored, static_cast<int>(fights.size())));
        return fights;
    } else {
        fights = GenerateProceduralWaves(mode, structureWaves);
    }
    // Must run before the loop below: it may replace a structure, and the health curve depends on
    // whether the final structure is a mini boss.
    TryInjectMiniBoss(mode, fights);
    for (const auto& fight : fights) {
        if (fight->HasStructure()) MultiplyStructureHealth(*fight, *level->difficultyProfile);
    }
    return fights;
}

FightGeneratorService::Fights FightGeneratorService::GenerateTacticWaves(
    const IMode& mode, const LevelEntry& tactics, const std::vector<int>& structureWaves) const {
    const auto level = mode.GetLevelOn();
    const auto structures = AssignStructures(*level, mode.GetNumberOfWave(), structureWaves);
    Fights fights;
    for (int wave = 0; wave < mode.GetNumberOfWave(); ++wave) {
        const auto fight = std::make_shared<FightDetail>(PayoutOf(*level, wave), wave);
        // Added before its configuration is looked up, so a fight with an unknown configuration
        // stays in the list without enemies and positions still match fight indexes.
        fights.push_back(fight);
        fight->Structure = structures[wave];
        fight->SkipProductionBasedDelayMultiplier = true;

        const auto* entry = _waveTacticsDataProvider->GetWaveEntry(tactics, wave);
        const std::string configId = entry ? entry->ConfigId : std::string();
        const auto* configuration = _waveTacticsDataProvider->TryGetWaveConfiguration(configId);
        if (!configuration) {
            Log::Error(Format("Level {0} wave {1} references unknown wave configuration '{2}'.",
                              tactics.LevelIndex, wave, configId));
            continue;
        }
        fight->ConfiguredPower = configuration->Power;
        // A fight with a structure gets troops only if the level asks for both together.
        if (level->SpawnTroopsWithStructures || !fight->HasStructure())
            fight->PopulateTacticWave(configuration->SpawnRules, "Wave configuration '" + configId + "'");
    }
    return fights;
}

FightGeneratorService::Fights FightGeneratorService::GenerateProceduralWaves(
    const IMode& mode, const std::vector<int>& structureWaves) const {
    const auto level = mode.GetLevelOn();
    const int count = mode.GetNumberOfWave();
    const int progression = mode.GetProgressionLevel();
    const auto structures = AssignStructures(*level, count, structureWaves);
    const auto troopSet = level->TroopSet();
    // Built once and passed to each fight by pointer, so it has to outlive the loop. The level
    // needs a troop set here.
    const auto troops = GenerateTroopDictionary(*troopSet);
    const bool allowsElites = _remoteConfigService->GetRemoteConfiguration<WaveGenerationConfig>()
                                  ->ShouldUseElitesOnMainProgression(progression);
    Fights fights;
    for (int wave = 0; wave < count; ++wave) {
        // LevelPercent runs from 0 for the first fight to 1 for the last: with 11 fights, wave 5
        // gets 0.5. A single fight gets 0, which avoids dividing by zero.
        fights.push_back(GenerateWave(
            {.LevelPercent = count > 1 ? static_cast<float>(wave) / static_cast<float>(count - 1) : 0,
             .DifficultyProfile = level->difficultyProfile,
             .EnemySpawnModifier = mode.GetDifficultySettings().GetEnemySpawnModifier(progression, wave),
             .FightPayout = PayoutOf(*level, wave),
             .FightIndex = wave,
             .Seed = SeedOf(*level, wave),
             .Structure = structures[wave],
             .TroopDictionary = &troops,
             .SpawnTroops = level->SpawnTroopsWithStructures || !structures[wave],
             .DefaultTroopCategory = troopSet->DefaultCategory},
            allowsElites));
    }
    return fights;
}

std::shared_ptr<FightDetail> FightGeneratorService::GenerateWave(const FightGenerationArgs& args,
                                                                 bool allowsElites) const {
    const auto fight = std::make_shared<FightDetail>(args.FightPayout, args.FightIndex);
    fight->Structure = args.Structure;
    if (args.SpawnTroops) DrawEnemies(*fight, args, allowsElites);
    return fight;
}

void FightGeneratorService::DrawEnemies(FightDetail& fight, const FightGenerationArgs& args,
                                        bool allowsElites) {
    const auto& profile = *args.DifficultyProfile;
    const auto index = static_cast<float>(fight.FightIndex());
    // The cap covers only the value from the curve; the structure's share and the modifier come on
    // top. An uncapped 20 becomes 23 with a structure, and 25 with a modifier of 2.
    int count = std::min(RoundToInt(profile.troopNumberCurve.Evaluate(index)), profile.MostEnemies);
    if (args.Structure) count = RoundToInt(static_cast<float>(count) * 1.15f);
    count += args.EnemySpawnModifier;

    // One generator serves categories, elite rolls, picks and delays. Adding, removing or
    // reordering a draw changes the enemies that follow for the same seed.
    Random random(static_cast<std::uint64_t>(args.Seed));
    auto troops = TroopsAt(*args.TroopDictionary, args.LevelPercent);
    const float elitePercent = profile.GroupOf(fight.FightIndex()).ElitePercent01;
    int elites = 0;
    for (const auto category : profile.DrawCategories(fight.FightIndex(), count, random)) {
        // A category without troops at this point of the run falls back to the default one. The
        // second lookup may insert an entry, but std::map keeps `own` valid when that happens.
        const auto& own = troops[category];
        const auto& candidates = own.empty() ? troops[args.DefaultTroopCategory] : own;
        // The enemy is left out, so the fight ends up with fewer than `count`.
        if (candidates.empty()) {
            Log::Error(Format("Fight {0} wants a {1}, but nobody of that kind can come.", fight.FightIndex(),
                              NameOf(category)));
            continue;
        }
        // Below player level 4 a fourth elite is refused; from level 4 on there is no limit.
        const bool canAddElite = elites < MAX_ELITES || PlayerLevel() >= ELITE_LEVEL_ACTIVATION;
        const TroopSetSO::SpawnDetail* elite = nullptr;
        // The roll comes before canAddElite, so it is used up even when the limit is reached.
        // Swapping the two would shift the draws after it.
        if (allowsElites && random.Double() <= elitePercent && canAddElite)
            elite = PickElite(candidates, random);
        // A lucky roll without an eligible candidate gives an ordinary enemy and doesn't count
        // towards the limit.
        elites += elite != nullptr;
        const auto& pick = elite ? *elite : MiscUtility::GetRandom(candidates, random);
        // The delay grows with the enemies already in the fight. With base 2, 0.5 per troop, four
        // enemies present and a draw of 0.3, it is 2 + 2 - 0.5 + 0.3 = 3.8.
        float delay = 0;
        if (!fight.IsEndless)  // endless fights have their own pauses
            delay = profile.baseDelayCurve.Evaluate(index) +
                    profile.delayPerTroopCurve.Evaluate(index) * static_cast<float>(fight.Enemies.size()) -
                    0.5f + static_cast<float>(random.Double());
        fight.Enemies.push_back({.Character = pick.Enemy, .Delay = delay, .IsBeast = elite != nullptr});
    }
}

TroopDictionary FightGeneratorService::GenerateTroopDictionary(const TroopSetSO& troopSet) {
    TroopDictionary troops;
    // Creates an empty list for each of these categories. The loop below uses find, so spawns of
    // another category are dropped instead of opening a new entry.
    for (const auto category : {TroopCategory::Grunt, TroopCategory::Ranger, TroopCategory::Brute,
                                TroopCategory::Healer, TroopCategory::Special})
        troops[category];
    for (const auto& spawn : troopSet.EnemySpawns) {
        const auto found = troops.find(spawn.Enemy->GetEnemyCategory());
        if (found != troops.end()) found->second.push_back(spawn);
    }
    return troops;
}

// The seed of a fight's random enemies, which are the same on every device.
int FightGeneratorService::SeedOf(const ScriptableLevel& level, int fightIndex) {
    // Added as unsigned numbers, because signed overflow would be undefined: a hash of 2147483647
    // plus index 1 wraps to -2147483648. A changed level ID changes the level's drawn enemies.
    return static_cast<int>(static_cast<std::uint32_t>(StableHash(level.ID)) +
                            static_cast<std::uint32_t>(fightIndex));
}

void FightGeneratorService::TryInjectMiniBoss(const IMode& mode, Fights& fights) const {
    const auto chapter = mode.GetChapterSettings();
    if (!chapter || chapter->AllMiniBosses.empty()) return;
    // True if the daily chest is disabled or can still drop upgrade gems. Forced mini bosses don't
    // ask this.
    const auto canPay = [this] {
        return !_remoteConfigService->GetRemoteConfiguration<DailyChestConfig>()->Enable ||
               _dailyChestService->CanDropUpgradeGems();
    };
    if (!(MiniBossSpawningController::ForceMiniboss && AccessProcess::IsGranted()) &&
        !(MiniBossSpawningController::IsCurrentLevelAMiniBossLevel() && canPay()))
        return;
    // The mini boss replaces an existing structure, so a run without structures gets none. These
    // are shared pointers, so setting Structure here changes the fight in `fights` too.
    Fights withStructure;
    std::ranges::copy_if(fights, std::back_inserter(withStructure),
                         [](const auto& fight) { return fight->HasStructure(); });
    if (withStructure.empty()) return;
    // Drawn from the shared generator and not from SeedOf, so the boss isn't fixed by the level.
    const auto& miniBoss = MiscUtility::GetRandom(chapter->AllMiniBosses, Random::Shared());
    MiscUtility::GetRandom(withStructure)->Structure = miniBoss;
}

Ref<FightGeneratorService> GetFightGeneratorService() {
    return BaseGameContext::Get<FightGeneratorService>();
}

}  // namespace ombrik

/*
 * Decides whether the player's current level has a mini-boss or a gem gear. Both controllers pass
 * their configured numbers and a saved seed to SpecialLevels, which builds the same pattern of
 * fifty places each time it gets the same input. Nothing but the seed is stored, so changed
 * configuration values also change the schedule of players who already have a seed.
 */
#include "run/generation/SpawnSchedules.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "framework/RemoteConfigService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "run/generation/LevelVariants.h"

namespace ombrik {

namespace {

constexpr int PatternLength = 50;

bool IsSpecial(const SpecialLevels& levels, int seed) {
    const int level = PlayerLevel() - levels.First;
    // Levels before the first one stop at the comparison, so the index is never negative. With a
    // first level of 6, level 58 is 52 levels on and uses place 2.
    return level >= 0 && levels.Pattern(seed)[level % PatternLength];
}

}  // namespace

std::vector<bool> SpecialLevels::Pattern(int seed) const {
    std::vector<bool> pattern(PatternLength);
    // The limits keep the fill inside the pattern, whatever number the configuration has.
    std::fill_n(pattern.begin(), std::clamp(PerFifty, 0, PatternLength), true);
    Random random(static_cast<std::uint64_t>(seed));
    MiscUtility::Shuffle(pattern, random);

    int lost = 0;
    for (int i = 1; i < PatternLength - 1; ++i) {  // moves neighbours apart
        if (!pattern[i - 1] || !pattern[i]) continue;
        // Three in a row, 1 1 1, become 1 0 1 and one is lost. For 1 1 0 the second only moves on,
        // and none is.
        lost += pattern[i + 1];
        pattern[i + 1] = true;
        pattern[i] = false;
    }
    for (int i = 1; i < PatternLength - 1 && lost > 0; ++i) {
        if (pattern[i - 1] || pattern[i + 1]) continue;
        pattern[i] = true;
        --lost;
    }
    // This comes last, so that no later step moves a forced level. With a first level of 6, level
    // 10 is place 4 and clears places 3 and 5. As the pattern repeats, level 60 is then special
    // too.
    for (const int level : Forced) {
        const int at = level - First;
        if (at < 0 || at >= PatternLength) continue;
        if (at > 0) pattern[at - 1] = false;
        if (at + 1 < PatternLength) pattern[at + 1] = false;
        pattern[at] = true;
    }
    return pattern;
}

bool MiniBossSpawningController::IsCurrentLevelAMiniBossLevel() {
    const auto config = GetRemoteConfiguration<ABTestingMiniBossesConfig>();
    return config->useMiniBosses &&
           IsSpecial({config->miniBossStartingLevel, config->numberOfBossesPerFiftyLevels,
                      config->forcedMiniBossLevels},
                     GetMiniBossSeed());
}

int MiniBossSpawningController::GetMiniBossSeed() {
    const auto params = GetData<GameParams>();
    // -1 means that no seed has been chosen. It is saved at once, because a new seed at the next
    // start would change the schedule.
    if (params->MiniBossSeed == -1) {
        params->MiniBossSeed = static_cast<int>(Clock::FrameCount());
        params->Save();
    }
    return params->MiniBossSeed;
}

bool GemGearSpawningController::IsCurrentLevelAGemGearLevel() {
    const auto config = GetRemoteConfiguration<ABTestingGemGears>();
    // While gem gears are off, this stops before a seed is created.
    return config->useGemGears &&
           IsSpecial({config->gemGearStartingLevel, config->numberOfGemGearsPerFiftyLevels,
                      config->forcedGemGearLevels},
                     GetGemGearSeed());
}

int GemGearSpawningController::GetGemGearSeed() {
    const auto gears = GetData<GearData>();
    if (gears->GemGearSeed == -1) {
        gears->GemGearSeed = static_cast<int>(Clock::FrameCount());
        gears->Save();
    }
    return gears->GemGearSeed;
}

ItemNames GemGearSpawningController::GetRandomGear() {
    const auto& names = GetRemoteConfiguration<ABTestingGemGears>()->potentialGearGUIDS;
    if (names.empty()) return ItemNames::UNDEFINED;
    // A new generator from level and seed makes repeated calls agree on the gear, without saving
    // it.
    Random random(static_cast<std::uint64_t>(PlayerLevel() + GetGemGearSeed()));
    return EnumFromName<ItemNames>(MiscUtility::GetRandom(names, random)).value_or(ItemNames::UNDEFINED);
}

}  // namespace ombrik

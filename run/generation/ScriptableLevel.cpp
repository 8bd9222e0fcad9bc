/*
 * Answers what a level brings, and checks its content when it is loaded. The troop set and the
 * board are looked up at each call, first in the variants or the setup for new players, then in
 * the level's own or remote values. OnLoaded throws a JsonError that names the wrong member, so
 * the other methods can rely on what it has checked.
 */
#include "run/generation/ScriptableLevel.h"

#include <fmt/format.h>

#include <set>

#include "board/grid/BoardText.h"
#include "board/grid/ScriptableGridData.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/FightDetail.h"
#include "run/generation/FtueLevelSetupSO.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/generation/LevelVariants.h"
#include "run/generation/ProgressService.h"
#include "run/generation/ScriptableDifficultyProfile.h"
#include "run/generation/TroopSetSO.h"

namespace ombrik {

DESCRIBE(ScriptableLevel::ItemCollection, AllItems)
DESCRIBE(ScriptableLevel, ID, numLevels, hintKey, hintAbout, troopSet, abTroopSets, difficultyProfile,
         allStructures, SpawnTroopsWithStructures, DoUseCustomFights, allFights, StartingCoins,
         NumberOfSpinners, CustomLevelGrids, DoUseCustomGears, allGearStoreCollections,
         addOnlyIfGearsAvailableInDeck, gearsToCheckInDeck)

Ref<TroopSetSO> ScriptableLevel::TroopSet() const {
    const auto test = GetRemoteConfiguration<ABLevelTroopSet>();
    if (test->Enabled && test->Index >= 0 && test->Index < std::ssize(abTroopSets)) {
        // A missing or empty set in the test falls through to the level's own, so that a variant
        // can't leave the fights without enemies.
        if (const auto& set = abTroopSets[test->Index]; set && !set->EnemySpawns.empty()) return set;
    }
    return troopSet;
}

namespace {

Ref<FtueLevelSetupSO> SetupForNewPlayers(int levelIndex) {
    // The service is optional: without it there is no setup, and callers go on as for any other
    // player.
    const auto service = BaseGameContext::TryGet<FtueLevelSetupService>();
    return service ? service->TryGetActiveSetup(levelIndex) : nullptr;
}

}  // namespace

bool ScriptableLevel::HidesLowProductionOnFirstWave(int levelIndex) {
    const auto setup = SetupForNewPlayers(levelIndex);
    return setup && setup->HideLowProductionOnFirstWave;
}

Ref<ScriptableGridData> ScriptableLevel::GetGridDataOverride(int levelIndex) const {
    // The board for new players comes before the remote presets. A setup without a board doesn't
    // end the search.
    if (const auto setup = SetupForNewPlayers(levelIndex); setup && setup->Board) return setup->Board;
    const auto& presets =
        GetRemoteConfiguration<LevelLayoutsOverrideConfig>()->GetGridPresetOverridesByLevel();
    // Without presets the campaign isn't needed, so it is asked for only after this.
    if (presets.empty()) return nullptr;
    const auto campaign = BaseGameContext::Get<ProgressService>()->ProgressionSettings();
    // The presets are found by the normalized index, not by the one that was passed in.
    const auto preset = presets.find(campaign->NormalizeLevelIndex(levelIndex));
    if (preset == presets.end()) return nullptr;
    const std::string path = "board/grids/" + preset->second;
    // The name comes from remote text, so it is checked before loading. An unknown board gives a
    // warning and then counts as no override.
    if (Assets::Exists(path, "ScriptableGridData")) return Assets::Load<ScriptableGridData>(path);
    Log::Warning(
        Format("LevelLayoutsOverrideConfig: level {0} has no board \"{1}\"", preset->first, preset->second));
    return nullptr;
}

void ScriptableLevel::OnLoaded() {
    constexpr int mostFights = 1000;  // all of them are created when a run begins
    if (numLevels < 0) throw JsonError("numLevels: a level has no fewer fights than none");
    // 1000 passes and 1001 is refused, even if custom fights are used instead of this number.
    if (numLevels > mostFights)
        throw JsonError(fmt::format("numLevels: a level has at most {} fights", mostFights));
    const auto expectText = [](const std::string& member, const std::string& key) {
        // An empty key means that there is no text, and passes.
        if (!key.empty() && !Localization::KeyExist(key))
            throw JsonError(Format("{0}: there is no text \"{1}\"{2}", member, key,
                                   DidYouMean(key, Localization::TranslationKeys())));
    };
    expectText("hintKey", hintKey);
    // Collects the words of all custom boards, so a hint's word needs to be on only one of them.
    std::set<std::string> drawn;
    for (const auto& grid : CustomLevelGrids) {
        for (const PegGears& cell : grid->AllPegGears) drawn.insert(BoardText::WordOf(cell));
    }
    // Cells may give an empty word. Without this, an empty entry in hintAbout would pass the check
    // below.
    drawn.erase("");
    for (const std::string& word : hintAbout) {
        if (!drawn.contains(word))
            throw JsonError(Format("hintAbout: its board has no \"{0}\"{1}", word,
                                   DidYouMean(word, {drawn.begin(), drawn.end()})));
    }
    // Without the flag these fights would be ignored silently, because FightCount then returns
    // numLevels.
    if (!DoUseCustomFights && !allFights.empty()) throw JsonError("allFights: doUseCustomFights isn't set");
    for (std::size_t i = 0; i < allFights.size(); ++i) {
        const auto& fight = allFights[i];
        expectText(fmt::format("allFights[{}].nameKey", i), fight->NameKey);
        // A structure alone is enough for a fight.
        if (fight->Enemies.empty() && !fight->Structure)
            throw JsonError(fmt::format("allFights[{}]: nobody comes to it", i));
    }
    // A level without fights or with custom ones may therefore lack both the troop set and the
    // profile.
    if (numLevels == 0 || DoUseCustomFights) return;  // only generated fights need the rest
    if (!troopSet) throw JsonError("troopSet: nobody would come");
    if (!difficultyProfile) throw JsonError("difficultyProfile: nobody would come");
}

int ScriptableLevel::FightCount() const {
    // With 3 custom fights and a numLevels of 10, the level has 3 fights.
    return DoUseCustomFights ? static_cast<int>(allFights.size()) : numLevels;
}

}  // namespace ombrik

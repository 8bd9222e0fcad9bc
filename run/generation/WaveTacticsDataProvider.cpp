/*
 * Loads the authored fights and the levels that use them, then answers lookups from memory.
 * InitializeAsync fills a map by ConfigId and a sorted list of levels; the lookups need both. A
 * caller goes from the level to its wave entry, and with that entry's ConfigId to the fight. The
 * returned pointers lead into these containers, so they don't own anything.
 */
#include "run/generation/WaveTacticsDataProvider.h"

#include <algorithm>

#include "common/utility/PackagedDocument.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "run/generation/LevelVariants.h"

namespace ombrik {

DESCRIBE(WaveConfigurationData, ConfigId, Power, SpawnRules)
DESCRIBE(WaveConfigurationsData, Configurations)
DESCRIBE(WaveEntry, WaveIndex, ConfigId)
DESCRIBE(LevelEntry, LevelIndex, Waves)
DESCRIBE(WaveLevelsData, Levels)
DESCRIBE(WaveTacticsDataProvider, _remoteConfigService)

namespace {

// Returns the remote document if there is a valid one, otherwise the packaged one.
template <class Document>
Document LoadDocument(const std::string& remoteText, const char* packagedFile) {
    if (!remoteText.empty()) {
        try {
            // A text that is just a JSON null counts as absent and leads to the packaged document
            // without a warning.
            if (const Json json = Json::Parse(remoteText); !json.IsNull()) {
                // Each attempt fills its own document, so a remote text that fails halfway leaves
                // nothing behind in the result.
                Document document;
                JsonReader({.IgnoreCase = true}).Read(document, json);
                return document;
            }
        } catch (const Error& error) {
            Log::Warning(
                Format("The remote text in place of {0} cannot be read: {1}", packagedFile, error.what()));
        }
    }
    // Errors here aren't caught: without a readable packaged document the initialization fails.
    return ReadPackagedDocument<Document>(packagedFile, {.IgnoreCase = true, .RefuseUnknown = true});
}

// Returns the last entry that has begun.
template <class Entry>
const Entry* LastOf(const std::vector<Entry>& entries, int Entry::*index, int value) {
    // Finds the first entry beyond the value; the one before it is wanted. With entries at 1, 5
    // and 9, the value 7 finds 9 and returns 5, while 0 returns null.
    const auto after = std::ranges::upper_bound(entries, value, {}, index);
    return after == entries.begin() ? nullptr : &after[-1];
}

}  // namespace

Task<> WaveTacticsDataProvider::InitializeAsync() {
    const auto remote = _remoteConfigService->GetRemoteConfiguration<WavesConfig>();
    const auto textOf = [&](const std::string& text) {
        return remote->ShouldOverride ? text : std::string();
    };
    // If a ConfigId occurs twice, the later configuration replaces the earlier one.
    for (auto& configuration : LoadDocument<WaveConfigurationsData>(textOf(remote->WaveConfigurationsJson),
                                                                    "campaign/WaveConfigurations.txt")
                                   .Configurations)
        _configurations[configuration.ConfigId] = configuration;
    _sortedLevels =
        LoadDocument<WaveLevelsData>(textOf(remote->LevelWavesJson), "campaign/LevelWaves.txt").Levels;
    // LastOf needs sorted entries. The sort is stable, so among levels with the same index the
    // last one in the text is used.
    std::ranges::stable_sort(_sortedLevels, {}, &LevelEntry::LevelIndex);
    for (auto& level : _sortedLevels) std::ranges::stable_sort(level.Waves, {}, &WaveEntry::WaveIndex);
    return Service::InitializeAsync();
}

const LevelEntry* WaveTacticsDataProvider::TryGetLevelEntry(int progressionLevel) const {
    return LastOf(_sortedLevels, &LevelEntry::LevelIndex, progressionLevel);
}

const WaveEntry* WaveTacticsDataProvider::GetWaveEntry(const LevelEntry& level, int fightIndex) const {
    if (level.Waves.empty()) return nullptr;
    const auto entry = LastOf(level.Waves, &WaveEntry::WaveIndex, fightIndex);
    // Waves before the first entry use that entry, so null means that the level has no waves at
    // all. Levels before the first one have no such fallback.
    return entry ? entry : &level.Waves.front();
}

const WaveConfigurationData* WaveTacticsDataProvider::TryGetWaveConfiguration(
    const std::string& configId) const {
    const auto found = _configurations.find(configId);
    return found == _configurations.end() ? nullptr : &found->second;
}

}  // namespace ombrik

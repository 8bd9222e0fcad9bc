#pragma once

#include <utility>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "platform/content/Asset.h"

namespace ombrik {

class ChaptersProgressionSettings;
class RemoteConfigService;

// The campaign, and those that players of two tests get instead.
class ProgressServiceSettings : public Asset {
    DESCRIBED_CLASS(ProgressServiceSettings, Asset)

public:
    Ref<ChaptersProgressionSettings> ProgressionSettings, ProgressionSettingsAbFtux,
        ProgressionSettingsWaveGeneration;
};

// Chooses the player's campaign, once for each start of the game.
class ProgressService : public Service {
    DESCRIBED_CLASS(ProgressService, Service)

public:
    ProgressService();  // raises for a mistake in any level, which ends the start of the game
    Task<> InitializeAsync() override;

    // Null when there is none.
    Ref<ChaptersProgressionSettings> ProgressionSettings() const { return _progression; }
    // Convert a chapter and a mission in it to the level index, and back. GetIndex takes chapters that are
    // counted on through all rounds of the campaign; the other function returns those of the first round.
    // Both raise an OutOfRangeError for values outside of the campaign.
    int GetIndex(int chapter, int mission) const;
    std::pair<int, int> GetIndex(int levelIndex) const;

private:
    Inject<RemoteConfigService> _remoteConfigService;
    const Ref<ProgressServiceSettings> _settings;
    Ref<ChaptersProgressionSettings> _progression;
};

// The player's campaign; null if there is none.
Ref<ChaptersProgressionSettings> CurrentChaptersProgression();

}  // namespace ombrik

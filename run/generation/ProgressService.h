#pragma once

#include <utility>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "platform/content/Asset.h"

namespace ombrik {

class ChaptersProgressionSettings;
class RemoteConfigService;

// The campaign, and what players of two tests have in its place.
class ProgressServiceSettings : public Asset {
    DESCRIBED_CLASS(ProgressServiceSettings, Asset)

public:
    Ref<ChaptersProgressionSettings> ProgressionSettings, ProgressionSettingsAbFtux,
        ProgressionSettingsWaveGeneration;
};

// Chooses the campaign of this player, for as long as the game runs.
class ProgressService : public Service {
    DESCRIBED_CLASS(ProgressService, Service)

public:
    Task<> InitializeAsync() override;

    // Null when there is none.
    Ref<ChaptersProgressionSettings> ProgressionSettings() const { return _progression; }
    // From a chapter and a mission in it to the level index, and back. The first form takes chapters that count
    // on when the campaign begins anew, the second one gives those of the first time. Both raise an
    // OutOfRangeError for what is outside.
    int GetIndex(int chapter, int mission) const;
    std::pair<int, int> GetIndex(int levelIndex) const;

private:
    Inject<RemoteConfigService> _remoteConfigService;
    Ref<ChaptersProgressionSettings> _progression;
};

// The campaign that this player has; null when there is none.
Ref<ChaptersProgressionSettings> CurrentChaptersProgression();

}  // namespace ombrik

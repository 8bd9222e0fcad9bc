/*
 * Picks one of three campaigns when the service starts, and converts between a level's running
 * index and its chapter and mission. The constructor loads the asset and InitializeAsync sets the
 * campaign. Until then the campaign is null and both conversions throw, so they have to come after
 * it.
 */
#include "run/generation/ProgressService.h"

#include "common/config/FirstTimeExperience.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/ChaptersProgressionSettings.h"

namespace ombrik {

DESCRIBE(ProgressServiceSettings, ProgressionSettings, ProgressionSettingsAbFtux,
         ProgressionSettingsWaveGeneration)
DESCRIBE(ProgressService, _remoteConfigService)

ProgressService::ProgressService() : _settings(Assets::Load<ProgressServiceSettings>("campaign/Campaigns")) {}

Task<> ProgressService::InitializeAsync() {
    // The order matters for a player who is in both tests: this one wins.
    if (_remoteConfigService->GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled)
        _progression = _settings->ProgressionSettingsAbFtux;
    else if (_remoteConfigService->GetRemoteConfiguration<WaveGenerationConfig>()->UseNewWaveGeneration)
        _progression = _settings->ProgressionSettingsWaveGeneration;
    else
        _progression = _settings->ProgressionSettings;
    return Service::InitializeAsync();
}

int ProgressService::GetIndex(int chapter, int mission) const {
    const int chapters = _progression ? _progression->TotalChapters() : 0;
    // A null campaign counts as one without chapters. That test stands before the modulo, which
    // would otherwise divide by zero.
    if (chapter < 0 || chapters == 0 || mission < 0 ||
        mission >= _progression->Chapters[chapter % chapters]->LevelCount())
        throw OutOfRangeError("Should never get here");
    // With 3 chapters of 60 levels in all, chapter 7 gives 2 whole rounds, 120, plus the index of
    // the mission in chapter 1.
    return chapter / chapters * _progression->TotalLevels() +
           _progression->GetIndexForChapter(chapter % chapters, mission);
}

std::pair<int, int> ProgressService::GetIndex(int levelIndex) const {
    if (levelIndex < 0 || !_progression || _progression->TotalLevels() == 0)
        throw OutOfRangeError("Should never get here");
    return _progression->RetrieveChapterAndLevelFrom(levelIndex);
}

Ref<ChaptersProgressionSettings> CurrentChaptersProgression() {
    return BaseGameContext::Get<ProgressService>()->ProgressionSettings();
}

}  // namespace ombrik

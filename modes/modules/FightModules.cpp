#include "modes/modules/FightModules.h"

#include "framework/RemoteConfigService.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/flow/WaveImplementations.h"
#include "run/generation/FightDetail.h"
#include "run/generation/FightGeneratorService.h"
#include "run/rules/ModeDifficultySettings.h"

namespace ombrik {

std::vector<std::shared_ptr<FightDetail>> DefaultFightModeModule::GetAllFights() {
    return GetFightGeneratorService()->GenerateWaves(_mode, GetStructureWaves());
}

std::unique_ptr<IWaveImplementation> DefaultFightModeModule::GetWaveImplementation() const {
    return std::make_unique<DefaultWaveImplementation>();
}

std::vector<int> DefaultFightModeModule::GetStructureWaves() const {
    return GetRemoteConfiguration<WaveGenerationConfig>()->GetStructureWaves(_mode.GetNumberOfWave());
}

GearPowerRange DefaultFightModeModule::CalculateWavesPower(
    const IMode& mode, const std::vector<std::shared_ptr<FightDetail>>& fights) {
    const auto& difficulty = mode.GetDifficultySettings();
    const int level = mode.GetProgressionLevel();
    const GearPowerRange range{difficulty.GetMinimumGearPower(level), difficulty.GetMaximumGearPower(level)};
    const double power = difficulty.GetEnemyPower(level);
    for (int i = 0; i < std::ssize(fights); ++i) {
        const double usual = power * difficulty.GetMultiplier(level, mode.GetChapterLevel(), i);
        fights[i]->SetPower(fights[i]->ConfiguredPower.value_or(usual));
    }
    return range;
}

}  // namespace ombrik

/*
 * Wraps one season's feature instance together with its typed configuration, which is read once in
 * the constructor.
 */
#pragma once

#include "liveops/instances/FeatureInstanceWrapper.h"
#include "progression/battlepass/BattlePassConfig.h"

namespace ombrik {

// One season.
class MainBattlePassInstance : public FeatureInstanceWrapper {
    DESCRIBED_CLASS(MainBattlePassInstance, FeatureInstanceWrapper)

public:
    using Configuration = MainBattlePassConfig;

    MainBattlePassInstance(const FeatureInstance& instance, const Ref<NakamaServer>& server,
                           const std::string& config);

    // Refers into the instance, so it must not outlive it.
    const MainBattlePassConfig& Config() const { return _config; }
    // A season has no mode to offer, so callers must expect null.
    std::shared_ptr<IMode> GetMode() const override { return nullptr; }

private:
    MainBattlePassConfig _config;
};

}  // namespace ombrik

#pragma once

#include "liveops/instances/FeatureInstanceWrapper.h"
#include "progression/battlepass/BattlePassConfig.h"

namespace ombrik {

struct TowerModeNakamaConfig;

// An event of the tower, with its battle pass.
class TowerModeInstance : public FeatureInstanceWrapper {
    DESCRIBED_CLASS(TowerModeInstance, FeatureInstanceWrapper)

public:
    using Configuration = BattlePassConfig;

    TowerModeInstance(const FeatureInstance& instance, const Ref<NakamaServer>& server,
                      const std::string& config);

    // The settings of the remote configuration. All events share them.
    const ombrik::TowerModeNakamaConfig& TowerModeNakamaConfig() const;
    const BattlePassConfig& BattlePassRemoteConfig() const { return _battlePassRemoteConfig; }
    std::shared_ptr<IMode> GetMode() const override;

private:
    BattlePassConfig _battlePassRemoteConfig;
};

}  // namespace ombrik

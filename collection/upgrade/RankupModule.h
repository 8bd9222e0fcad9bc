/*
 * Declares the upgrade module for ranks, which holds one view for a gear that can still rise and
 * another for a gear at its last rank.
 */
#pragma once

#include "collection/upgrade/UpgradeModule.h"

namespace ombrik {

class GearPreview;
class GearView;
class RankupOffer;

// The next rank for coins and tokens.
class RankupModule : public UpgradeModule {
    DESCRIBED_CLASS(RankupModule, UpgradeModule)

public:
    void Initialize(const std::shared_ptr<Gear>& gear) override;
    void Activate() override;

private:
    Ref<GearPreview> _preview;
    Ref<RankupOffer> _offer;
    Ref<GearView> _maxRankGearView;
    std::vector<Ref<SceneObject>> _activateOnMaxRank, _deactivateOnMaxRank;
};

}  // namespace ombrik

#pragma once

#include <vector>

#include "framework/screens/Screen.h"

namespace ombrik {

class LegacyRewardView;
class RewardView;

// The gallery's page of rewards: a view for each rarity and kind, the popup, and the flight to the counters.
class RewardPage : public Screen {
    DESCRIBED_CLASS(RewardPage, Screen)

public:
    void Receive();
    void Burst();
    void BurstToBag();
    void ReceiveOffer();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<SceneObject> _views;
    Ref<LegacyRewardView> _plainView;
    std::vector<Ref<RewardView>> _shown;
    std::vector<Ref<LegacyRewardView>> _plainOnes;
};

}  // namespace ombrik

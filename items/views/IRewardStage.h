#pragma once

namespace ombrik {

struct RewardData;

// A popup on which a single reward comes in, larger than among others. Content names it for RewardPopup.
class IRewardStage {
public:
    virtual ~IRewardStage() = default;
    virtual void Present(const RewardData& reward) = 0;
};

}  // namespace ombrik

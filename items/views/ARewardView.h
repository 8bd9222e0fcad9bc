#pragma once

#include <memory>

#include "items/views/ShownRewards.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A row of rewards. Derived classes say which.
class ARewardView : public Component {
    DESCRIBED_CLASS(ARewardView, Component)

public:
    virtual void Initialize() { InstantiateRewards(); }
    void InstantiateRewards();  // in place of those that are shown
    void ReleaseRewardViews() { _rewardViewHandles.Release(); }

    void OnDestroyed() override { ReleaseRewardViews(); }

protected:
    virtual std::vector<std::shared_ptr<ItemDrop>> GetRewardViews() = 0;
    virtual std::vector<Ref<RewardView>> GetAdditionalRewardViews() { return {}; }  // templates

    const std::vector<Ref<RewardView>>& RewardViews() const { return _rewardViewHandles.Items(); }

private:
    Ref<SceneObject> _levelRewardContainer;
    Vec2 _rewardViewsSize{50, 50};
    ShownRewards _rewardViewHandles;
};

}  // namespace ombrik

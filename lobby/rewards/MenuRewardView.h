#pragma once

#include "items/views/ARewardView.h"

namespace ombrik {

class IMode;

// Shows the rewards of the campaign's next level, and what it unlocks.
class MenuRewardView : public ARewardView {
    DESCRIBED_CLASS(MenuRewardView, ARewardView)

public:
    void Initialize() override;

protected:
    std::vector<std::shared_ptr<ItemDrop>> GetRewardViews() override;
    std::vector<Ref<RewardView>> GetAdditionalRewardViews() override;

private:
    void EnableFinalChest();

    Ref<SceneObject> _finalChestContainer;  // shown if the level is the last one of its chapter
    std::shared_ptr<IMode> _defaultMode;
};

}  // namespace ombrik

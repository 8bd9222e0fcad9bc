#pragma once

#include "items/views/ARewardView.h"

namespace ombrik {

class IMode;

// What the next level of the campaign gives, and what opens with it.
class MenuRewardView : public ARewardView {
    DESCRIBED_CLASS(MenuRewardView, ARewardView)

public:
    void Initialize() override;

protected:
    std::vector<std::shared_ptr<ItemDrop>> GetRewardViews() override;
    std::vector<Ref<RewardView>> GetAdditionalRewardViews() override;

private:
    void EnableFinalChest();

    Ref<SceneObject> _finalChestContainer;  // the chapter ends with that level
    std::shared_ptr<IMode> _defaultMode;
};

}  // namespace ombrik

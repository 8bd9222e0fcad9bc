#pragma once

#include <vector>

#include "items/ItemService.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class RewardView;

// The reward views that a screen shows. Call Release before the screen closes.
class ShownRewards {
public:
    // Reward is an ItemDrop, an IReward or a RewardData.
    template <class Reward>
    Ref<RewardView> Add(const Reward& reward, const Ref<SceneObject>& parent, Vec2 size) {
        return Keep(GetItemService()->RewardViewProvider().GetView(reward, parent), size);
    }
    // Shows something that is no item, such as a feature that opens, with a copy of its template.
    void AddCopy(const Ref<RewardView>& of, const Ref<SceneObject>& parent, Vec2 size);
    void Release();

    const std::vector<Ref<RewardView>>& Items() const { return _pooled; }

private:
    Ref<RewardView> Keep(const Ref<RewardView>& view, Vec2 size);

    std::vector<Ref<RewardView>> _pooled;
    std::vector<Ref<RewardView>> _copies;
};

}  // namespace ombrik

#pragma once

#include <vector>

#include "items/ItemService.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class RewardView;

// The rewards that a view shows. Whoever has one calls Release at the latest when it closes.
class ShownRewards {
public:
    // An ItemDrop, an IReward or a RewardData.
    template <class Reward>
    Ref<RewardView> Add(const Reward& reward, const Ref<SceneObject>& parent, Vec2 size) {
        return Keep(GetItemService()->RewardViewProvider().GetView(reward, parent), size);
    }
    // What is no item, such as a feature that opens: a copy of its template.
    void AddCopy(const Ref<RewardView>& of, const Ref<SceneObject>& parent, Vec2 size);
    void Release();

    const std::vector<Ref<RewardView>>& Items() const { return _pooled; }

private:
    Ref<RewardView> Keep(const Ref<RewardView>& view, Vec2 size);

    std::vector<Ref<RewardView>> _pooled;
    std::vector<Ref<RewardView>> _copies;
};

}  // namespace ombrik

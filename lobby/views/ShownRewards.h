#pragma once

#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class ItemDrop;
struct IReward;
class RewardView;
class SceneObject;

// The rewards that a view shows. Whoever has one calls Release at the latest when it closes.
class ShownRewards {
public:
    Ref<RewardView> Add(const ItemDrop& drop, const Ref<SceneObject>& parent, Vec2 size);
    Ref<RewardView> Add(const IReward& reward, const Ref<SceneObject>& parent, Vec2 size);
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

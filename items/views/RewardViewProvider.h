#pragma once

#include <memory>
#include <unordered_map>

#include "items/rewards/RewardSO.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class Pool;
class RewardView;

// How each kind of item looks as a reward.
class RewardViewDatabaseSO : public Asset {
    DESCRIBED_CLASS(RewardViewDatabaseSO, Asset)

public:
    // The template for an item. Raises a NotFoundError if its kind has none.
    const Ref<RewardView>& GetView(const ItemSO& item) const;

private:
    OrderedMap<Types, Ref<RewardView>> _views;
    OrderedMap<ItemNames, Ref<RewardView>> _viewsOverride;  // for single items
};

// Gives screens the views of their rewards, from pools. Call Despawn on a view when it is no longer shown.
class RewardViewProvider {
public:
    explicit RewardViewProvider(Ref<RewardViewDatabaseSO> settings);
    ~RewardViewProvider();

    // Shows the amount. All kinds of rewards convert to IReward.
    Ref<RewardView> GetView(const IReward& reward, const Ref<SceneObject>& parent);
    Ref<RewardView> GetView(const RewardData& reward, const Ref<SceneObject>& parent);
    Ref<RewardView> GetView(const ItemDrop& drop, const Ref<SceneObject>& parent);
    // Shows no amount.
    Ref<RewardView> GetView(const Ref<ItemSO>& item, const RewardOptionList& options,
                            const Ref<SceneObject>& parent);
    Ref<RewardView> GetRewardView(const Ref<ItemSO>& item, const Ref<RaritySO>& rarity,
                                  const Ref<SceneObject>& parent);

    void Release(const Ref<RewardView>& view);

private:
    Ref<SceneObject> Take(const Ref<SceneObject>& of, const Ref<SceneObject>& parent);

    Ref<RewardViewDatabaseSO> _settings;
    // Of views and backgrounds, by template.
    std::unordered_map<Ref<SceneObject>, std::shared_ptr<Pool>> _pools;
};

}  // namespace ombrik

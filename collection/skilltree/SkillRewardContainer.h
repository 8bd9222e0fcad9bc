/*
 * Declares the place for one reward, which owns at most one view at a time and releases it when
 * destroyed.
 */
#pragma once

#include "common/names/ItemId.h"
#include "items/rewards/RewardSO.h"
#include "platform/scene/Component.h"

namespace ombrik {

class RewardView;

// One reward of a step.
class SkillRewardContainer : public Component {
    DESCRIBED_CLASS(SkillRewardContainer, Component)

public:
    void Initialize(const Ref<ItemSO>& item, int amount, int rarity);
    void Hide();
    Vec2 GetIconPosition() const;  // on the screen
    // Static, so that a drop can be built in the same way without a container.
    static SimpleDrop GetItemDrop(const Ref<ItemSO>& item, int amount, int rarity);

    void OnDestroyed() override { Release(); }

private:
    void Release();

    bool _canShowAmount = true;
    Vec2 _rewardViewSize{200, 200};
    Ref<RewardView> _rewardViewHandle;
};

}  // namespace ombrik

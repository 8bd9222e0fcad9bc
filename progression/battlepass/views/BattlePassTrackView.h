#pragma once

#include <functional>
#include <vector>

#include "framework/widgets/UIStatesComponent.h"
#include "items/views/ShownRewards.h"
#include "platform/scene/Component.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class Button;
class Image;
class Sprite;
class Text;

// The rewards of one track for one tier. They are created only once.
class BattlePassTierView : public Component {
    DESCRIBED_CLASS(BattlePassTierView, Component)

public:
    void Initialize(const std::vector<PendingReward>& rewards, std::function<void()> claimAll);
    // `isNext` is true for the first locked tier.
    void SetState(UIStateId state, bool isAvailable, bool isNext);

    void OnCreated() override;
    void OnDestroyed() override { _rewardViewsHandles.Release(); }

private:
    Ref<Button> _button;
    Ref<SceneObject> _lock, _claimed, _rewardsContainer;
    Ref<Image> _separator;
    Ref<Sprite> _goldSeparator, _plainSeparator;
    Vec2 _rewardViewsSize{50, 50}, _sizeOfTwo{60, 60};  // the first size is for more than two rewards
    ShownRewards _rewardViewsHandles;
    std::function<void()> _claimAllDelegate;
};

// The number of a tier, between the tracks.
class BattlePassTierVisualView : public Component {
    DESCRIBED_CLASS(BattlePassTierVisualView, Component)

public:
    void Initialize(const ABattlePass& pass, int index);

private:
    Ref<Text> _index;
    std::vector<Ref<SceneObject>> _lock, _claimed;
    Ref<Image> _separator;
    Ref<Sprite> _goldSeparator, _plainSeparator;
};

// A track. Its first tier stands at the bottom.
class BattlePassTrackView : public Component {
    DESCRIBED_CLASS(BattlePassTrackView, Component)

public:
    void Initialize(const Ref<ABattlePass>& pass, int track, const std::function<void()>& claimAllDelegate);
    void Refresh();
    int GetNextLockedElementIndex() const { return _nextLockedElementIndex; }

private:
    Ref<BattlePassTierView> _tierViewPrefab;
    Ref<SceneObject> _lock;
    std::vector<Ref<BattlePassTierView>> _tierViewsInstances;
    Ref<ABattlePass> _battlePass;
    int _track = 0;
    int _nextLockedElementIndex = 0;
};

// Whether the tier is claimed, can be claimed, or hasn't been reached.
UIStateId StateOf(const ABattlePass& pass, int track, int tier);

}  // namespace ombrik

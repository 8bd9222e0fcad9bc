#pragma once

#include <memory>
#include <vector>

#include "items/rewards/Rewards.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class BossChestMenuRewardView;
class Button;
class Image;
class RaritySO;
class RectTransform;
class Sprite;
class Text;

struct ChestGraphicsRaritySet {
    DESCRIBED_RECORD(ChestGraphicsRaritySet)
    Ref<RaritySO> Rarity;
    Ref<Sprite> ClosedChestSprite, OpenChestSprite;
};

class ChestViewConfig : public Asset {
    DESCRIBED_CLASS(ChestViewConfig, Asset)

public:
    std::vector<ChestGraphicsRaritySet> ChestsGraphicsRaritySets;  // the first is also used for missing ones
    Color ChestLevelBackgroundColorForPreviousLevel, ChestLevelBackgroundColorForCurrentLevel,
        ChestLevelBackgroundColorForNextLevel;
};

// A chest of a track, for one level. A tap shows its rewards; those of the track's last chest are shown in a popup.
class ChestView : public Component {
    DESCRIBED_CLASS(ChestView, Component)

public:
    virtual void Initialize(const std::vector<IReward>& rewards, int currentProgression, bool isCurrentLevel,
                            bool isLastChest, int associatedLevel, bool isOpened);
    void CloseRewardView();
    Event<> RewardButtonClickEvent;  // raised before the chest itself reacts

    // The highest rarity among the rewards, which decides the chest's look. Null if none has any.
    static Ref<RaritySO> GetMostRareItem(const std::vector<IReward>& rewards);

    void OnCreated() override;

protected:
    virtual void OnLastChestButtonClicked();
    virtual bool TryClaim() { return false; }                        // by a tap on an open chest
    virtual std::vector<IReward> PaidRewards() const { return {}; }  // what else there would be for money
    const Ref<Text>& LevelText() const { return _levelText; }
    Ref<RectTransform> RewardBubble() const;
    int AssociatedLevel() const { return _associatedLevel; }

private:
    const ChestGraphicsRaritySet& GetGraphicsConfig(const Ref<RaritySO>& rarity) const;
    void RefreshLevelTextBackground();
    void OnButtonClicked();

    Ref<ChestViewConfig> _chestViewConfig;
    Ref<BossChestMenuRewardView> _bossChestRewardView;
    Ref<Button> _rewardButton;
    Ref<Text> _levelText;
    Ref<Image> _openChestImage, _closedChestImage;
    Ref<SceneObject> _openedView, _closedView;
    Ref<Image> _levelTextBackground;
    float _currentChestRewardOpeningDelay = 0.75f;

    std::vector<IReward> _rewards;
    int _nextLevel = 0, _associatedLevel = 0;
    bool _isLastChest = false;
    bool _isOpened = false;  // the chest
    bool _isOpen = false;    // its popup
};

// For the tower, whose pass gives the rewards: a tap on an open chest claims them. What its paid track holds stands apart
// until that is bought. Before the rewards of the last chest are shown, the picture scrolls up to it.
class TowerChestView : public ChestView {
    DESCRIBED_CLASS(TowerChestView, ChestView)

public:
    void Initialize(const std::vector<IReward>& rewards, int currentProgression, bool isCurrentLevel,
                    bool isLastChest, int associatedLevel, bool isOpened) override;
    static int GetCheckpointIndex(int checkpoint);                    // the floor of that checkpoint
    const Ref<SceneObject>& Claimable() const { return _claimable; }  // a mark, seen while the chest is open
    void ShowWhetherClaimed() const;                                  // another one

    void LateUpdate() override;

protected:
    void OnLastChestButtonClicked() override;
    bool TryClaim() override;
    std::vector<IReward> PaidRewards() const override;

private:
    Ref<BossChestMenuRewardView> _paidRewardView;
    Ref<SceneObject> _claimable, _claimed;
    Ref<RectTransform> _arrow;  // of the bubble with the rewards
    std::optional<Tween> _scrollEverything;
};

}  // namespace ombrik

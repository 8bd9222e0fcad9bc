#pragma once

#include <string>
#include <vector>

#include "items/rewards/Rewards.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ChestView;
struct PointerEvent;
class RectTransform;
class ScrollRect;
class Text;
class UIDragListener;
class UIProgressBar;

// Whether the player can play a mode.
DESCRIBED_ENUM(ScreenUIState, Locked, LockedTimer, Unlocked, Maxed, Foreshadowed)

// The chests of a mode, one for each level, above a bar that is
// filled up to the player's level. It scrolls to the next chest.
class ScrollableChestMissionPanel : public Component {
    DESCRIBED_CLASS(ScrollableChestMissionPanel, Component)

public:
    // `allRewards` has one list for each level. The last one must not be empty.
    void RefreshPanel(bool isVisible, ScreenUIState state, int currentLevel, int maxLevel,
                      const std::string& levelText, const std::vector<std::vector<IReward>>& allRewards,
                      bool isWin);
    void CloseChestRewards();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void InstantiateChests(int currentLevel, const std::vector<std::vector<IReward>>& allRewards);
    static Routine RefreshProgressBarAndAnimateScrollRect(Ref<ScrollableChestMissionPanel> self,
                                                          int currentLevel, int maxLevel, bool isWin);
    void RefreshProgressBar(int currentLevel, int maxLevel, bool isWin);
    float NormalizedPositionOf(int level, float offset) const;
    void ScrollToRewardsOf(int chest);
    void ScrollTo(float position);
    void DragBegan(const PointerEvent&) { CloseChestRewards(); }

    Ref<ChestView> _chestPrefab;
    Ref<Text> _levelText;  // may be null
    Ref<SceneObject> _scrollViewRoot;
    Ref<RectTransform> _chestContainer;
    Ref<ChestView> _lastChest;
    Ref<UIProgressBar> _progressBar;
    Ref<ScrollRect> _scrollRect;
    Ref<UIDragListener> _uiDragListener;
    float _scrollOffset = -160;    // of the chest, from the middle of the view
    float _progressBarOffset = 0;  // how far the bar is filled at level 0
    int _fromLevelOffset = 3;      // the scrolling begins this many levels away from the current one
    float _animationDelay = 1, _animationDuration = 0.2f;
    Easing _animationEase = Ease::InOutSine;
    bool _verticalLayout = false;

    ScreenUIState _screenUIState{};
    std::vector<Ref<ChestView>> _instances;
    Tween _scrollRectTween;
    RoutineHandle _refresh;
};

}  // namespace ombrik

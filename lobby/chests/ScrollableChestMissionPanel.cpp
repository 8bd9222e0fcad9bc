/*
 * Builds a row or column of chests from the reward lists and moves the bar and the scroll position
 * to the player's level. RefreshPanel stores the state, makes the chests and starts a routine that
 * fills the bar a frame later and then scrolls. All but the last chest are made from the prefab
 * and kept in _instances, where the index is the level counted from 0; _lastChest stays in the
 * scene. The routine and the taps on chests share _scrollRectTween, so each kills the running
 * tween before it starts another.
 */
#include "lobby/chests/ScrollableChestMissionPanel.h"

#include <algorithm>

#include "framework/widgets/PointerListeners.h"
#include "framework/widgets/UIProgressBar.h"
#include "lobby/chests/ChestView.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(ScrollableChestMissionPanel, _chestPrefab, (_levelText, Optional), _scrollViewRoot, _chestContainer,
         _lastChest, _progressBar, _scrollRect, _uiDragListener, _scrollOffset, _progressBarOffset,
         _fromLevelOffset, _animationDelay, _animationDuration, _animationEase, _verticalLayout)

void ScrollableChestMissionPanel::OnEnabled() {
    _uiDragListener->OnBeginDragEvent.Add(this, &ScrollableChestMissionPanel::DragBegan);
}

// Undoes OnEnabled, so that enabling the panel again doesn't register the handler a second time.
void ScrollableChestMissionPanel::OnDisabled() {
    _uiDragListener->OnBeginDragEvent.Remove(this, &ScrollableChestMissionPanel::DragBegan);
}

void ScrollableChestMissionPanel::RefreshPanel(bool isVisible, ScreenUIState state, int currentLevel,
                                               int maxLevel, const std::string& levelText,
                                               const std::vector<std::vector<IReward>>& allRewards,
                                               bool isWin) {
    _scrollViewRoot->SetActive(isVisible);
    // This comes before the early return, so the text follows the state even while the chests are
    // hidden.
    if (_levelText) {
        _levelText->Owner()->SetActive(state != ScreenUIState::Foreshadowed);
        _levelText->SetText(levelText);
    }
    if (!isVisible) return;
    _screenUIState = state;
    InstantiateChests(currentLevel, allRewards);
    // An earlier refresh may still be waiting for its frame or its delay, and would go on with old
    // levels.
    _refresh.Stop();
    _refresh = StartRoutine(RefreshProgressBarAndAnimateScrollRect(this, currentLevel, maxLevel, isWin));
}

void ScrollableChestMissionPanel::CloseChestRewards() {
    for (const auto& chest : _instances) chest->CloseRewardView();
    // It isn't in _instances, so the loop misses it.
    _lastChest->CloseRewardView();
}

void ScrollableChestMissionPanel::InstantiateChests(int currentLevel,
                                                    const std::vector<std::vector<IReward>>& allRewards) {
    // Only chests of this refresh may be in the list, because the scrolling uses a level as its
    // index.
    Discard(_instances);
    // Five reward lists give last = 4: four chests from the prefab, numbered 1 to 4, and the last
    // chest as number 5. With no list at all, last is -1 and at() below throws.
    const int last = static_cast<int>(allRewards.size()) - 1;
    for (int i = 0; i < last; ++i) {
        const auto chest = Instantiate(_chestPrefab, _chestContainer->Owner());
        const bool isCurrent = i == currentLevel && _screenUIState == ScreenUIState::Unlocked;
        chest->Initialize(allRewards[i], currentLevel, isCurrent, false, i + 1, i < currentLevel);
        // Here a handler can be added without a check, as the chest is new. It takes i by value,
        // since it runs long after the loop.
        chest->RewardButtonClickEvent.Add(this, [this, i] {
            CloseChestRewards();
            ScrollToRewardsOf(i);
        });
        _instances.push_back(chest);
    }
    _lastChest->Initialize(allRewards.at(last), currentLevel, false, true, last + 1,
                           _screenUIState == ScreenUIState::Maxed);
    auto& tapped = _lastChest->RewardButtonClickEvent;
    // This chest outlives each refresh, so without the check every refresh would add the handler
    // again.
    if (!tapped.Has(this, &ScrollableChestMissionPanel::CloseChestRewards))
        tapped.Add(this, &ScrollableChestMissionPanel::CloseChestRewards);
}

// Waits, because the chests have their places only after the layout.
Routine ScrollableChestMissionPanel::RefreshProgressBarAndAnimateScrollRect(
    Ref<ScrollableChestMissionPanel> self, int currentLevel, int maxLevel, bool isWin) {
    co_await wait::EndOfFrame();
    self->RefreshProgressBar(currentLevel, maxLevel, isWin);
    // At level 4, with an offset of 3, the view moves from the chest at index 7 to that at index
    // 6. Near the end both may be clamped to the same chest, and then nothing moves.
    const float from = self->NormalizedPositionOf(currentLevel + self->_fromLevelOffset, self->_scrollOffset);
    const float to = self->NormalizedPositionOf(currentLevel + 2, self->_scrollOffset);
    // The view is already at the start while the delay runs, so the tween begins without a jump.
    self->ScrollTo(from);
    co_await wait::Seconds(self->_animationDelay);
    // Stopping the routine in RefreshPanel doesn't end a tween that it or a tap has already
    // started.
    self->_scrollRectTween.Kill();
    self->_scrollRectTween =
        Tween::Value(from, to, self->_animationDuration, [self](float position) { self->ScrollTo(position); })
            .SetEase(self->_animationEase)
            .BindTo(self);
}

void ScrollableChestMissionPanel::RefreshProgressBar(int currentLevel, int maxLevel, bool isWin) {
    if (_screenUIState == ScreenUIState::Maxed) {
        _progressBar->SetProgress(1);
        _progressBar->SetBackgroundProgress(1);
        return;
    }
    // At least 1, because it is a divisor.
    const auto levels = static_cast<float>(std::max(1, maxLevel));
    // The bar may reach beyond the last chest.
    const auto bar = RectTransform::Of(*_progressBar->Owner());
    // If the bar is 1000 long and reaches 100 too far, beyond is 0.1, and level 5 of 10 fills 0.9
    // * 0.5 = 0.45 of it.
    const float beyond =
        _verticalLayout ? bar->OffsetMax().Y / bar->Size().Y : bar->OffsetMax().X / bar->Size().X;
    const auto part = [&](int level) { return (1 - beyond) * static_cast<float>(level) / levels; };
    const float filled = part(currentLevel);
    // The background shows the next goal. At level 0 that is a fixed part, and one level before
    // the maximum it is the whole bar, with the piece beyond the last chest.
    const float next = currentLevel == 0              ? _progressBarOffset
                       : currentLevel + 1 == maxLevel ? 1
                                                      : part(currentLevel + 1);
    if (isWin) {
        _progressBar->AnimateFillTo(static_cast<float>(std::max(0, currentLevel - 1)) / levels, filled);
        _progressBar->AnimateFillBackgroundTo(filled, next);
    } else {
        _progressBar->SetProgress(filled);
        _progressBar->SetBackgroundProgress(next);
    }
}

// Scrolling

void ScrollableChestMissionPanel::ScrollTo(float position) {
    if (_verticalLayout)
        _scrollRect->SetVerticalNormalizedPosition(position);
    else
        _scrollRect->SetHorizontalNormalizedPosition(position);
}

// They are shown above the chest and wider than it is, so those at the edge would be cut off.
void ScrollableChestMissionPanel::ScrollToRewardsOf(int chest) {
    const float from = _verticalLayout ? _scrollRect->VerticalNormalizedPosition()
                                       : _scrollRect->HorizontalNormalizedPosition();
    // Otherwise a refresh that still waits would start its own tween later and pull the view away
    // from the tapped chest.
    _refresh.Stop();
    _scrollRectTween.Kill();
    _scrollRectTween =
        Tween::Value(from, NormalizedPositionOf(chest, 0), 0.2f, [self = Ref(this)](float position) {
            self->ScrollTo(position);
        }).BindTo(this);
}

// Turns a chest into a scroll position from 0 to 1. Levels outside the list are clamped, so the
// last chest of the scene counts as the one before it.
float ScrollableChestMissionPanel::NormalizedPositionOf(int level, float offset) const {
    if (_instances.empty()) return 0;
    const int index = std::clamp(level, 0, static_cast<int>(_instances.size()) - 1);
    // Relative to the upper left corner.
    const Vec3 center = _instances[index]->Owner()->LocalPosition();
    const Rect area = _chestContainer->Area();
    // Y grows upwards in the container but is needed from its top: with area.Y = -1000, a height
    // of 1000 and a center at -300, place.Y is 300.
    const Vec2 place{center.X - area.X, area.Y + area.Height - center.Y};
    const Vec2 content = _chestContainer->Size(), view = _scrollRect->Viewport()->Size();
    if (_verticalLayout) {
        // Everything fits, so it stays at the top, which is 1. This also keeps the divisor below
        // above zero.
        if (content.Y <= view.Y) return 1;
        return Clamp01(1 - (place.Y - (view.Y * 0.5f + offset)) / (content.Y - view.Y));
    }
    if (content.X <= view.X) return 0;
    // With a content of 2000, a view of 800 and a chest at 1000, offset 0 gives (1000 - 400) /
    // 1200 = 0.5, which centers the chest. Offset -160 gives 440 / 1200, about 0.37, and the chest
    // stands 160 right of the middle.
    return Clamp01((place.X - (view.X * 0.5f - offset)) / (content.X - view.X));
}

}  // namespace ombrik

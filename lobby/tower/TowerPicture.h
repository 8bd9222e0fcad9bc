#pragma once

#include <functional>
#include <vector>

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class Image;
class RectTransform;

// The tower behind its page: from near, where the next run begins, or from afar with the chest at its top.
class TowerPicture : public Component {
    DESCRIBED_CLASS(TowerPicture, Component)

public:
    void ResetAnim();  // shows the floor of the next run, at rest
    void SetAsSky();   // for a finished tower: shows the top, with its chest open
    // Scrolls to the top, where the chest opens.
    Tween ScrollSkyPart(std::function<void()> onOpened);
    // Scrolls from the bottom to the top.
    Tween ScrollEverything(std::function<void()> onComplete);
    void KillAnim();
    void OpenChestAnim();

private:
    static constexpr float FLOORS_BASE_Y = 478, FLOORS_STEP_Y = 2306;  // of the lowest floor, and between two
    static constexpr float FLOORS_END_Y = -1828;  // a floor below this place is moved to the top
    static constexpr float SKY_START_Y = 827, SKY_END_Y = -1797;
    static constexpr float DEFAULT_SCROLL_DISTANCE = 7500, DEFAULT_SCROLL_DURATION = 1;

    void Show(bool floors, bool sky, bool chest);
    void ShowChest(bool isOpen);
    void MoveFloors(float distance);
    void AddSkyPart(const TweenSequence& sequence);
    Tween Begin(const TweenSequence& sequence);

    std::vector<Ref<RectTransform>> _floors;  // the lowest first
    Ref<SceneObject> _enemies;                // stand on the floors
    Ref<Image> _foreground;                   // covers the picture while it changes
    Ref<RectTransform> _sky;
    Ref<SceneObject> _skyChest;
    Ref<Animator> _skyChestAnimator;
    Ref<SceneObject> _skyChestParticles, _closedChest, _openedChest;
    Ref<SceneObject> _mainTower;
    float _startZoom = 1.87f, _unzoomDuration = 0.8f;
    Easing _unzoomEase = Ease::OutQuad;
    Tween _sequence;
};

}  // namespace ombrik

#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "platform/core/Event.h"

namespace ombrik {

class BossMissionSO;
class CanvasGroup;
class Text;
class Translator;
class UIAnimation;

// Stands for a tier of a boss that the player has finished.
class BossHardModeSkull : public Component {
    DESCRIBED_CLASS(BossHardModeSkull, Component)

public:
    void PlaySkullAnimation() const;

private:
    Ref<UIAnimation> _animation;
    Ref<SceneObject> _particle;
};

// Presents a skull that the player has just won. A tap sends it to its place.
class BossHardModeSkullSequencePopup : public Popup {
    DESCRIBED_CLASS(BossHardModeSkullSequencePopup, Popup)

public:
    void Initialize(Ref<BossHardModeSkull> target);
    void TellThatItWasTheLast();  // otherwise it says that the boss comes back
    Event<> SkullSequenceCompleted;

private:
    void StartSequence();

    Ref<SceneObject> _skullRect;
    Ref<Button> _tapButton;
    Ref<CanvasGroup> _objToHide;
    Ref<Translator> _info;
    float _moveDuration = 1;
    Ref<BossHardModeSkull> _skull;
    bool _isRunning = false;
};

// Shows a skull for each finished tier, or one with their number. If the boss has just entered a new tier,
// the last skull flies in.
class BossHardModeSkullContainer : public Component {
    DESCRIBED_CLASS(BossHardModeSkullContainer, Component)

public:
    void Initialize(const BossMissionSO& mission);  // replaces the skulls that are shown
    void Release();

private:
    Ref<BossHardModeSkull> AddSkull();
    void ShowCount(int tier) const;
    void PlayLastSkullAnimation(int tier, bool isBossBeaten);

    Ref<BossHardModeSkull> _skullPrefab;
    Ref<SceneObject> _container;
    std::vector<Ref<SceneObject>> _extraSkulls;  // shown beside single skulls
    Ref<Text> _skullCountText;                   // may be null
    bool _forceOnlyCount = false;
    int _maxSkullCount = 3;  // if there are more, one skull with a number is shown
    float _delayedAnimationDuration = 0.2f;
    std::vector<Ref<BossHardModeSkull>> _skulls;
};

}  // namespace ombrik

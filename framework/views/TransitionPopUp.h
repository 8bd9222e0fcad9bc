#pragma once

#include "framework/views/BaseView.h"

namespace ombrik {

class AudioSource;

// Covers the screen while the scene below it changes. Its animation says when the screen is covered, and when
// it is free again.
class TransitionPopUp : public BasePopUp {
    DESCRIBED_CLASS(TransitionPopUp, BasePopUp)

public:
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void Hide(const Action& onHideStarted = {}, const Action& onHideCompleted = {}) override;

    // For the animation.
    void ShowAnimationCompleted();
    void HideAnimationCompleted();
    void PlayOpenSound();   // the screen gets free
    void PlayCloseSound();  // it is covered

private:
    Ref<Animator> _animator;
    Ref<AudioSource> _openAudioSource;
    Ref<AudioSource> _closeAudioSource;
    Action _onShowCompleted;
    Action _onHideCompleted;
};

}  // namespace ombrik

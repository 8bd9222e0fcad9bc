#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class AudioSource;

// Plays something of its object whenever that is switched on.
template <class T>
class APlayer : public Component {
public:
    void OnEnabled() override { Play(*_target); }
    void OnDisabled() override {
        if (_target) Stop(*_target);
    }

protected:
    virtual void Play(T& target) = 0;
    virtual void Stop(T& target) = 0;

    Ref<T> _target;
};

class AudioSourcePlayer : public APlayer<AudioSource> {
    DESCRIBED_CLASS(AudioSourcePlayer, Component)
    void Play(AudioSource& target) override;
    void Stop(AudioSource& target) override;
};

// Detaches a part from an object that is about to go, so that it is seen or heard for some seconds more.
void LeaveBehind(const Ref<SceneObject>& part, float seconds = 3);

}  // namespace ombrik

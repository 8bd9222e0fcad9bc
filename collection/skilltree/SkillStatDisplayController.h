#pragma once

#include <map>

#include "items/skills/ScriptableSkill.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class ParticleAttractor;
class ParticleSystem;
class Text;
class UIProgressBar;

// A stat beside the tree: what it is worth now, and how much of it the player has of all there is.
class SkillStatDisplayController : public Component {
    DESCRIBED_CLASS(SkillStatDisplayController, Component)

public:
    // Where a stat was raised last: its sparks begin there.
    static std::map<std::string, Vec3> activationPosition;

    void OnFirstFrame() override;
    void OnEnabled() override { UpdateProgressBar(); }

private:
    void ValueChanged(double value);
    void UpdateProgressBar();

    Ref<ScriptableSkill> _skill;
    Ref<Text> _valueDisplay;
    Ref<ParticleSystem> _particleBurst;  // from here on all may be null
    Ref<ParticleAttractor> _attractor;
    Ref<Animator> _anim;
    Ref<UIProgressBar> _progressBar;
    Ref<Text> _progressText;
    bool _hasInitialized = false;
};

}  // namespace ombrik

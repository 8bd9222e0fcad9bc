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

// A stat beside the tree: its present value, and which part of all its nodes the player has bought.
class SkillStatDisplayController : public Component {
    DESCRIBED_CLASS(SkillStatDisplayController, Component)

public:
    // By stat, the place of the node that raised it last: there its sparks begin.
    static std::map<std::string, Vec3> activationPosition;

    void OnFirstFrame() override;
    void OnEnabled() override { UpdateProgressBar(); }

private:
    void ValueChanged(double value);
    void UpdateProgressBar();

    Ref<ScriptableSkill> _skill;
    Ref<Text> _valueDisplay;
    Ref<ParticleSystem> _particleBurst;  // this and all members below may be null
    Ref<ParticleAttractor> _attractor;
    Ref<Animator> _anim;
    Ref<UIProgressBar> _progressBar;
    Ref<Text> _progressText;
    bool _hasInitialized = false;
};

}  // namespace ombrik

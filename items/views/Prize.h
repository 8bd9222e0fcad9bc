#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Routine.h"

namespace ombrik {

class Image;
class ParticleSystem;
class Sprite;

// What a victory has left: a chest, or the head of a mini-boss. It bursts open before its rewards are dealt.
class Prize : public Component {
    DESCRIBED_CLASS(Prize, Component)

public:
    void Initialize(const Ref<Sprite>& picture, bool isChest);
    Routine Open();  // a chest rattles first

private:
    Ref<Image> _picture;
    Ref<Sprite> _openChest;
    Ref<SceneObject> _burst;
    Ref<ParticleSystem> _sparks;
    bool _isChest = false;
};

}  // namespace ombrik

#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class SpriteRenderer;

// Lets the picture of the sprite beside it run round and round: clouds, belts, water.
class UVscroll : public Component {
    DESCRIBED_CLASS(UVscroll, Component)

public:
    void OnFirstFrame() override;
    void Update() override;

private:
    Vec2 _scrollSpeed{0.5f, 0.5f};  // pictures a second
    Ref<SpriteRenderer> _rend;
};

// Lets clouds drift sideways, once round in 1 / speed seconds.
class CloudScroller : public Component {
    DESCRIBED_CLASS(CloudScroller, Component)

public:
    void Update() override;

private:
    float _scrollSpeed = 0.1f;
};

}  // namespace ombrik

#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class TextLabel;

// Small components that content gives to scene objects. Times are in seconds of game time.

// Turns its object about its own axes.
class Rotator : public Component {
    DESCRIBED_CLASS(Rotator, Component)

public:
    void Update() override;

private:
    Vec3 _rotation;  // degrees a second
};

// Shows the version of the game in a text.
class GameVersionDisplay : public Component {
    DESCRIBED_CLASS(GameVersionDisplay, Component)

public:
    void OnCreated() override;

private:
    Ref<TextLabel> _text;
};

// Gives its object the rotation that content sets.
class ItemRescaleRotationController : public Component {
    DESCRIBED_CLASS(ItemRescaleRotationController, Component)

public:
    void DoRotate();

private:
    Vec3 _rotation;  // degrees
};

}  // namespace ombrik

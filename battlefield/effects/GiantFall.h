#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

enum class GameState;

// What lies on the battlefield until the fight is over: it goes once the field is out of sight.
class Remains : public Component {
    DESCRIBED_CLASS(Remains, Component)

public:
    void OnFirstFrame() override;

private:
    void OnStateChanged(GameState state);
};

// The end of a boss: he staggers, topples over and lies there.
class GiantFall : public Component {
    DESCRIBED_CLASS(GiantFall, Component)

public:
    // Takes the body out of its unit, which is about to vanish.
    void Begin(const Ref<SceneObject>& body);

private:
    Routine Fall(Ref<SceneObject> body);

    Ref<SceneObject> _impact;  // shown where he hits the ground
};

}  // namespace ombrik

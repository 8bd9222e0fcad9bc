#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// The end of a boss: the last blow throws him into the foreground, where he lies before everybody's eyes.
class GiantFall : public Component {
    DESCRIBED_CLASS(GiantFall, Component)

public:
    // Takes the body out of its unit, which is about to vanish.
    void Begin(const Ref<SceneObject>& body);

private:
    Routine Fall(Ref<SceneObject> body);
    Vec3 Landing() const;

    Ref<SceneObject> _ink;     // bursts where he was hit
    Ref<SceneObject> _impact;  // shown where he lands
};

}  // namespace ombrik

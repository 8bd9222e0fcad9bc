#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class LineRenderer;

// An anchor on a straight chain.
class Anchor : public Component {
    DESCRIBED_CLASS(Anchor, Component)

public:
    Vec3 Launch();  // returns where the anchor's head is: the chain begins there
    void SetStartPoint(Vec3 point);
    void Hit() { _onHit.Raise(); }

    void OnCreated() override;
    void Update() override;

private:
    Ref<LineRenderer> _lineRenderer;
    Ref<SceneObject> _endPoint;
    AuthoredEvent<> _onHit;
};

}  // namespace ombrik

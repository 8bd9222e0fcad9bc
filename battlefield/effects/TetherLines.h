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

// A line that sways between two points, as long as the first one is there.
class BezierLineDrawer : public Component {
    DESCRIBED_CLASS(BezierLineDrawer, Component)

public:
    static Vec3 CalculateQuadraticBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2) {
        return p0 * ((1 - t) * (1 - t)) + p1 * (2 * (1 - t) * t) + p2 * (t * t);
    }

    void LateUpdate() override;

private:
    Ref<LineRenderer> _lineRenderer;
    Ref<SceneObject> _startPoint, _endPoint;
    int _segmentCount = 20;
    float _timeHeightMultiplier = 2;
    float _timeOffset = 0;
    float _timeMultiplier = 2;
    float _defaultHeight = 3;
};

}  // namespace ombrik

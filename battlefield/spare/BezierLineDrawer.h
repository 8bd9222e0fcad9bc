#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class LineRenderer;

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

/*
 * Redraws a curved line between two objects in each late update. The control point of a quadratic
 * Bezier curve circles with the clock around a place _defaultHeight above the middle of both ends,
 * and samples of the curve go to the line renderer. Once the start object is gone, the owner is
 * destroyed instead.
 */
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/LineRenderer.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// A line that sways between two points, as long as the first one is there.
class BezierLineDrawer : public Component {
    DESCRIBED_CLASS(BezierLineDrawer, Component)

public:
    static Vec3 CalculateQuadraticBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2) {
        // The weights add up to 1. At t = 0.5 they are 0.25, 0.5 and 0.25, so a control point 3
        // above level ends lifts the middle by 1.5.
        return p0 * ((1 - t) * (1 - t)) + p1 * (2 * (1 - t) * t) + p2 * (t * t);
    }

    void LateUpdate() override {
        if (!_startPoint) return Destroy(Owner());
        const Vec3 start = _startPoint->Position(), end = _endPoint->Position();
        const float angle = static_cast<float>(Clock::Time()) * _timeMultiplier + _timeOffset;
        const Vec3 control =
            (start + end) * 0.5f + Vec3{_timeHeightMultiplier * std::cos(angle),
                                        _defaultHeight + _timeHeightMultiplier * std::sin(angle), 0};
        std::vector<Vec3> points;
        // Both ends are included, so 20 segments need 21 points.
        for (int i = 0; i <= _segmentCount; ++i) {
            Vec3 point = CalculateQuadraticBezierPoint(
                static_cast<float>(i) / static_cast<float>(_segmentCount), start, control, end);
            // The whole line lies at one depth, taken from the end object. The depth of the start
            // has no effect.
            point.Z = end.Z + 0.01f;
            points.push_back(point);
        }
        _lineRenderer->SetPoints(std::move(points));
    }

private:
    Ref<LineRenderer> _lineRenderer;
    Ref<SceneObject> _startPoint, _endPoint;
    int _segmentCount = 20;
    float _timeHeightMultiplier = 2;
    float _timeOffset = 0;
    float _timeMultiplier = 2;
    float _defaultHeight = 3;
};
DESCRIBE(BezierLineDrawer, _lineRenderer, (_startPoint, Optional), (_endPoint, Optional), _segmentCount,
         _timeHeightMultiplier, _timeOffset, _timeMultiplier, _defaultHeight)

}  // namespace ombrik

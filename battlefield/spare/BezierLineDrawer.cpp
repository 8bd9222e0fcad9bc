#include "battlefield/spare/BezierLineDrawer.h"

#include <cmath>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/LineRenderer.h"

namespace ombrik {

DESCRIBE(BezierLineDrawer, _lineRenderer, (_startPoint, Optional), (_endPoint, Optional), _segmentCount,
         _timeHeightMultiplier, _timeOffset, _timeMultiplier, _defaultHeight)

void BezierLineDrawer::LateUpdate() {
    if (!_startPoint) return Destroy(Owner());
    const Vec3 start = _startPoint->Position(), end = _endPoint->Position();
    const float angle = static_cast<float>(Clock::Time()) * _timeMultiplier + _timeOffset;
    const Vec3 control =
        (start + end) * 0.5f + Vec3{_timeHeightMultiplier * std::cos(angle),
                                    _defaultHeight + _timeHeightMultiplier * std::sin(angle), 0};
    std::vector<Vec3> points;
    for (int i = 0; i <= _segmentCount; ++i) {
        Vec3 point = CalculateQuadraticBezierPoint(static_cast<float>(i) / static_cast<float>(_segmentCount),
                                                   start, control, end);
        point.Z = end.Z + 0.01f;
        points.push_back(point);
    }
    _lineRenderer->SetPoints(std::move(points));
}

}  // namespace ombrik

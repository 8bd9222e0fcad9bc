/*
 * Hands a line of points to the painter and says how much room it takes. Drawing and bounds treat
 * `_isInWorld` alike: world points are used as they are, others first go through the object's
 * plane.
 */
#include "platform/draw/LineRenderer.h"

#include <algorithm>

#include "platform/data/Around.h"
#include "platform/data/Describe.h"
#include "platform/draw/Painter.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(LineRenderer, _points, _startWidth, _endWidth, _startColor, _endColor, (_isInWorld, "inWorld"))

void LineRenderer::SetPoint(int index, Vec3 point) {
    // Tested before the cast, which would turn -1 into a huge number.
    if (index < 0 || index >= int(_points.size())) throw OutOfRangeError("The line has no such point.");
    _points[std::size_t(index)] = point;
}

void LineRenderer::SetPointCount(int count) { _points.resize(std::size_t(std::max(count, 0))); }

void LineRenderer::SetWidth(float start, float end) {
    _startWidth = start;
    _endWidth = end;
}

void LineRenderer::SetColor(Color start, Color end) {
    _startColor = start;
    _endColor = end;
}

void LineRenderer::Draw(Painter& painter, const Affine& toScreen) const {
    std::vector<Vec2> points;
    for (const Vec3& point : _points) points.push_back(Vec2::Of(point));
    painter.DrawLine(points, _startWidth, _endWidth, _startColor, _endColor,
                     _isInWorld ? toScreen : toScreen * Plane());
}

Rect LineRenderer::Bounds() const {
    if (_points.empty()) return {};
    // Half of the greater width lies on either side of the points: 0.1 and 0.3 give 0.15.
    const Rect area = Around(_points, std::max(_startWidth, _endWidth) / 2);
    return _isInWorld ? area : BoundsOf(area, Plane());
}

}  // namespace ombrik

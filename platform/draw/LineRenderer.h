#pragma once

#include <vector>

#include "platform/draw/Renderer.h"

namespace ombrik {

// Draws a line through points, which may change in every frame.
class LineRenderer : public Renderer {
    DESCRIBED_CLASS(LineRenderer, Renderer)

public:
    const std::vector<Vec3>& Points() const { return _points; }
    void SetPoints(std::vector<Vec3> points) { _points = std::move(points); }
    // Raises an OutOfRangeError when there is no such point.
    void SetPoint(int index, Vec3 point);
    void SetPointCount(int count);  // new ones lie at the origin

    void SetWidth(float start, float end);
    void SetColor(Color start, Color end);

    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;

private:
    std::vector<Vec3> _points;
    float _startWidth = 0.1f;
    float _endWidth = 0.1f;
    Color _startColor;
    Color _endColor;
    bool _isInWorld = true;  // or else the points are those of the object
};

}  // namespace ombrik

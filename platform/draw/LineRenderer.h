#pragma once

#include <deque>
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

protected:
    std::vector<Vec3> _points;
    float _startWidth = 0.1f;
    float _endWidth = 0.1f;
    Color _startColor;
    Color _endColor;
    bool _isInWorld = true;  // or else the points are those of the object
};

// The line that a moving object leaves behind. It vanishes from its far end.
class TrailRenderer : public LineRenderer {
    DESCRIBED_CLASS(TrailRenderer, LineRenderer)

public:
    void Clear();
    void LateUpdate() override;

private:
    float _seconds = 0.5f;      // how long each point of the line stays
    float _minimumStep = 0.1f;  // between two points
    std::deque<double> _ends;   // of each point, the newest first
};

}  // namespace ombrik

/*
 * Draws a chain as a line of two points: the caller sets the start, and each update moves the
 * other end to the head.
 */
#include "battlefield/effects/TetherLines.h"

#include "platform/data/Describe.h"
#include "platform/draw/LineRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Anchor, _lineRenderer, _endPoint, _onHit)

void Anchor::OnCreated() { _lineRenderer->SetPointCount(2); }

Vec3 Anchor::Launch() {
    const Vec3 head = _endPoint->Position();
    _lineRenderer->SetPoints({head, head});
    return head;
}

void Anchor::SetStartPoint(Vec3 point) {
    // Takes the depth that the head has now.
    _lineRenderer->SetPoint(0, {point.X, point.Y, _endPoint->Position().Z});
}

void Anchor::Update() { _lineRenderer->SetPoint(1, _endPoint->Position()); }

}  // namespace ombrik

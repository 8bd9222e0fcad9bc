#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
class PixelPerfectCamera;

// Turns an element of the world toward the camera.
class CameraLookAt : public Component {
    DESCRIBED_CLASS(CameraLookAt, Component)

public:
    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    bool _constrainY = true;  // turns only about the vertical axis
    bool _flipY = true;       // turns its back to the camera, since elements of a canvas are read from there
    bool _hardCameraClamp = false;  // takes over the camera's rotation instead
    bool _scaleWithDistance = false;
    float _distanceScale = 25;  // from this distance on it has the second size
    Vec2 _scaleRange{1, 1};
    Ref<Camera> _cam;  // the canvas's, or the main one
    Vec3 _baseScale;
};

// Keeps the scale of the artwork when the camera fills only a part of the screen.
class PixelPerfectCameraHelper : public Component {
    DESCRIBED_CLASS(PixelPerfectCameraHelper, Component)

public:
    void OnFirstFrame() override { StartRoutine(SetReferenceResolution()); }

private:
    Routine SetReferenceResolution();

    Ref<PixelPerfectCamera> _cameraReference;
    Ref<Camera> _cam;
};

}  // namespace ombrik

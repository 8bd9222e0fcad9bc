#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

// One view of the world: where the main camera stands and how much it shows. Of the enabled views the one
// with the highest priority has the camera; among equals, the one that was enabled last. The camera glides
// from one view to the next.
class VirtualCamera : public Component {
    DESCRIBED_CLASS(VirtualCamera, Component)

public:
    // After everything has moved.
    static constexpr int Order = 1000;

    Ref<SceneObject> Follow;  // none: the view stands where its own object is
    Vec3 FollowOffset{0, 0, -10};
    Vec3 Offset;  // on top of that
    float OrthographicSize = 5;
    int Priority = 10;
    float BlendTime = 0.5f;  // seconds that the camera takes to get here from another view

    void OnEnabled() override;
    void LateUpdate() override;

private:
    static Ref<VirtualCamera> Winner();
    Vec3 Position() const;

    // From where the camera came.
    Vec3 _startPosition;
    float _startSize = 0;
    double _startTime = 0;
};

// Makes a camera show as much as its sizes mean on any screen. They are meant for one of the reference
// resolution and for pictures of 100 pixels per unit: on a narrower screen it shows more in height, so that
// nothing is lost at the sides, and with fewer pixels per unit it shows more of everything.
class PixelPerfectCamera : public Component {
    DESCRIBED_CLASS(PixelPerfectCamera, Component)

public:
    static constexpr int Order = VirtualCamera::Order + 1;

    int ReferenceWidth = 1080;
    int ReferenceHeight = 1920;
    int PixelsPerUnit = 100;

    void LateUpdate() override;

private:
    float _meantSize = 0;
    float _givenSize = 0;
};

}  // namespace ombrik

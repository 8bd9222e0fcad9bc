#pragma once

#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/draw/Renderer.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

class Camera;

DESCRIBED_ENUM(CanvasMode, Overlay,  // over everything else: places in the world are pixels of the screen
               Camera,               // fills what the camera shows, between the things of the world
               World)  // stands in the world with a size of its own, such as the health bar of a unit

// Draws the UI elements below its object, each over those before it in the tree, and says which of them a
// pointer meets. Sprites, texts and particles of the world below it are drawn in their turn.
//
// A canvas below another one is a part of it, with pointers and a list of hits of its own.
class Canvas : public Renderer {
    DESCRIBED_CLASS(Canvas, Renderer)

public:
    using Requires = RectTransform;
    Canvas();
    ~Canvas() override;

    CanvasMode Mode() const { return _mode; }
    void SetMode(CanvasMode mode) { _mode = mode; }
    Ref<ombrik::Camera> ViewingCamera() const;  // by default the main one

    // Whether pointers meet its elements.
    bool IsRaycaster() const { return _isRaycaster; }
    void SetRaycaster(bool isOn) { _isRaycaster = isOn; }
    // What lies under a point of the screen, the front-most first; nothing when it is no raycaster.
    std::vector<Ref<SceneObject>> Raycast(Vec2 screenPoint) const;

    // Pixels for each unit, or units of the world.
    float ScaleFactor() const;
    Affine WorldToScreen() const;

    // All active ones that are no part of another, in the order in which they are drawn.
    static std::vector<Ref<Canvas>> Active();

    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    bool DrawsRenderersBelow() const override { return true; }

    // For its rectangle: what it fills unless it stands in the world. The place is that of the middle.
    bool FillsScreen() const { return _mode != CanvasMode::World; }
    Vec2 ScreenSize() const;
    Vec3 ScreenCenter() const;

private:
    static std::vector<Canvas*>& All();

    CanvasMode _mode = CanvasMode::Overlay;
    bool _isRaycaster = true;
    Ref<ombrik::Camera> _camera;
    float _planeDistance = 10;  // from the camera
};

}  // namespace ombrik

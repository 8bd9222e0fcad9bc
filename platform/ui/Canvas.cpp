/*
 * Draws a canvas with all its elements and finds the elements under a point. Both are walks from
 * the canvas's owner down the tree, in which each child's frame is derived from its parent's and
 * one matrix leads to the screen, so that what is hit agrees with what is drawn. A canvas inside
 * another belongs to the outer one's walk and takes its matrix. Active gives the outer canvases in
 * order, and the layer at the end draws the overlays among them.
 */
#include "platform/ui/Canvas.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Painter.h"
#include "platform/draw/SceneDrawing.h"
#include "platform/ui/CanvasScaler.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Mask.h"

namespace ombrik {

DESCRIBE(Canvas, _mode, (_isRaycaster, "raycaster"), (_camera, Optional), _planeDistance)

namespace {

bool HasMask(const SceneObject& object) {
    const auto mask = object.GetComponent<Mask>();
    return mask && mask->IsActiveAndEnabled();
}

class Drawing {
public:
    Drawing(Painter& painter, const Affine& toScreen) : _painter(painter), _toScreen(toScreen) {}

    void Draw(const SceneObject& object, const ElementFrame& frame, const Rect& visible) {
        // Leaves out the children as well.
        if (frame.Alpha <= 0) return;
        const Affine place = _toScreen * frame.Plane();
        const Rect pixels = Renderer::BoundsOf({0, 0, frame.Area.Width, frame.Area.Height}, place);
        // Decides only about this object's own graphics: children may lie outside their parent, so
        // they are visited anyway unless a mask cuts them off.
        const bool isVisible = pixels.Overlaps(visible);
        _painter.SetOpacity(frame.Alpha);
        for (const auto& component : object.Components()) {
            if (!component->IsActiveAndEnabled()) continue;
            const auto* graphic = component->As<Graphic>();
            // A Canvas is left out, because its Draw would walk this same object again without
            // end. Other renderers are drawn even if the element is out of sight, since they get
            // the matrix of the canvas and not the place of the element.
            const auto* renderer = graphic || component->As<Canvas>() ? nullptr : component->As<Renderer>();
            if (!renderer && !(graphic && isVisible)) continue;
            // An exception in one component stops neither the others nor the PopClip that belongs
            // to a PushClip further up.
            Guarded(component->GetType().Name() + ".Draw", [&] {
                if (graphic)
                    graphic->Draw(_painter, place, frame.Area.Size());
                else
                    renderer->Draw(_painter, _toScreen);
            });
        }
        if (object.ChildCount() == 0) return;
        const bool isMask = HasMask(object);
        if (isMask && !isVisible) return;
        if (isMask) _painter.PushClip(pixels);
        for (const auto& child : object.Children()) {
            if (!child->IsActiveInHierarchy()) continue;
            const auto& components = child->Components();
            // A canvas that is switched off hides its whole branch, while one that is on is drawn
            // here as part of the outer one.
            if (std::ranges::any_of(components, [](const auto& each) {
                    return each->template As<Canvas>() && !each->IsActiveAndEnabled();
                }))
                continue;
            Draw(*child, frame.Below(*child), isMask ? pixels : visible);
        }
        if (isMask) _painter.PopClip();
    }

private:
    Painter& _painter;
    Affine _toScreen;
};

// Lists what lies under a point, in the order of drawing.
class Casting {
public:
    Casting(Vec2 point, const Affine& toScreen) : _point(point), _toScreen(toScreen) {}

    void Cast(const SceneObject& object, const ElementFrame& frame) {
        if (!object.IsActiveInHierarchy()) return;
        const Affine place = _toScreen * frame.Plane();
        if (place.ScaleX() == 0 || place.ScaleY() == 0) return;  // what is scaled to nothing is nowhere
        // The point is taken into the element's own coordinates, which also suits a rotated one.
        // With scale 2 and the corner at (10, 10), the point (70, 30) becomes (30, 10), which is
        // inside an area of 100 by 50.
        const Vec2 local = place.Inverse().Apply(_point);
        const bool isInside = Rect{0, 0, frame.Area.Width, frame.Area.Height}.Contains(local);
        bool isHit = false;
        for (const auto& component : object.Components()) {
            const auto* canvas = component->As<Canvas>();
            // Returns before anything is listed, so neither this object nor what is below it can
            // be hit.
            if (canvas && !(canvas->IsActiveAndEnabled() && canvas->IsRaycaster())) return;
            const auto* graphic = component->As<Graphic>();
            isHit |= graphic && graphic->IsActiveAndEnabled() && graphic->IsRaycastTarget();
        }
        // Listed once, however many graphics it has, and before its children, which are drawn over
        // it.
        if (isHit && isInside && frame.BlocksRaycasts) Hits.push_back(const_cast<SceneObject*>(&object));
        // Without a mask the children are still tried, because they may stick out of their parent.
        if (!isInside && HasMask(object)) return;
        for (const auto& child : object.Children()) Cast(*child, frame.Below(*child));
    }

    std::vector<Ref<SceneObject>> Hits;

private:
    Vec2 _point;
    Affine _toScreen;
};

bool IsPart(const Canvas& canvas) {
    // Starts at the parent, so that a canvas doesn't count as its own outer one.
    const Ref<SceneObject> parent = canvas.Owner()->Parent();
    return parent && parent->GetComponentInParent<Canvas>();
}

}  // namespace

std::vector<Ref<Canvas>> Canvas::Active() {
    std::vector<Ref<Canvas>> active;
    for (Canvas* canvas : All()) {
        if (canvas->IsActiveAndEnabled() && !IsPart(*canvas)) active.push_back(canvas);
    }
    const auto place = [](const Ref<Canvas>& canvas) {
        // The identifier comes last and settles ties: of three canvases in one mode with the
        // orders 0, 5 and 0, the two with 0 come first, always in the same sequence, and the one
        // with 5 is drawn over them.
        return std::tuple(-int(canvas->_mode), canvas->SortingOrder(), canvas.TargetId());
    };
    std::ranges::sort(active, [&](const auto& a, const auto& b) { return place(a) < place(b); });
    return active;
}

// All canvases, those of templates too. Active() is called too often to search the scenes.
std::vector<Canvas*>& Canvas::All() {
    static std::vector<Canvas*> all;
    return all;
}

Canvas::Canvas() { All().push_back(this); }
// The list holds bare pointers, so a canvas has to leave it before it is gone.
Canvas::~Canvas() { std::erase(All(), this); }

Ref<Camera> Canvas::ViewingCamera() const { return _camera ? _camera : Camera::Main(); }

float Canvas::ScaleFactor() const {
    const auto scaler = Owner()->GetComponent<CanvasScaler>();
    const float pixels = scaler ? scaler->ScaleFor(Display::Size()) : 1;
    if (_mode != CanvasMode::Camera) return pixels;
    const Ref<ombrik::Camera> camera = ViewingCamera();
    // In camera mode a canvas unit is measured in the world's units. With a scale of 2 and a
    // camera that shows 10 units on 1000 pixels, the factor is 2 * 10 / 1000 = 0.02. ScreenSize
    // then gives a height of 10 / 0.02 = 500, the same as 1000 pixels / 2.
    return camera ? pixels * camera->Bounds().Height / camera->ScreenArea().Height : pixels;
}

Vec2 Canvas::ScreenSize() const {
    const Ref<ombrik::Camera> camera = _mode == CanvasMode::Camera ? ViewingCamera() : nullptr;
    return (camera ? camera->Bounds().Size() : Display::Size()) / ScaleFactor();
}

Vec3 Canvas::ScreenCenter() const {
    const Ref<ombrik::Camera> camera = _mode == CanvasMode::Camera ? ViewingCamera() : nullptr;
    return camera ? camera->Owner()->Position() + Vec3{0, 0, _planeDistance} : Vec3(Display::Size() / 2);
}

Affine Canvas::WorldToScreen() const {
    const Ref<SceneObject> parent = Owner()->Parent();
    // Goes up to the outermost canvas, whose mode and camera count for all those inside it.
    if (const auto outer = parent ? parent->GetComponentInParent<Canvas>() : nullptr)
        return outer->WorldToScreen();
    const Ref<ombrik::Camera> camera = _mode == CanvasMode::Overlay ? nullptr : ViewingCamera();
    // An overlay, or a canvas without a camera, is placed in pixels already and needs no change.
    return camera ? camera->ToScreen() : Affine();
}

std::vector<Ref<SceneObject>> Canvas::Raycast(Vec2 screenPoint) const {
    Casting casting(screenPoint, WorldToScreen());
    casting.Cast(*Owner(), ElementFrame::Of(*Owner()));
    // Turns the order of drawing around, so that the front-most element comes first.
    std::ranges::reverse(casting.Hits);
    return std::move(casting.Hits);
}

// Cameras never see an overlay.
Rect Canvas::Bounds() const {
    // An empty area at infinity overlaps no view.
    constexpr float nowhere = std::numeric_limits<float>::infinity();
    return _mode == CanvasMode::Overlay ? Rect{nowhere, nowhere, 0, 0}
                                        : RectTransform::Of(*Owner())->WorldRect();
}

void Canvas::Draw(Painter& painter, const Affine& toScreen) const {
    const Vec2 screen = Display::Size();
    Drawing(painter, toScreen).Draw(*Owner(), ElementFrame::Of(*Owner()), {0, 0, screen.X, screen.Y});
    // The last element's opacity would otherwise stay for whatever is painted next.
    painter.SetOpacity(1);
}

static const ScreenLayer layer(0, [](Painter& painter) {
    for (const Ref<Canvas>& canvas : Canvas::Active()) {
        if (canvas->Mode() == CanvasMode::Overlay) canvas->Draw(painter, Affine());
    }
});

}  // namespace ombrik

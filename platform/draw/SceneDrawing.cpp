/*
 * Draws one frame in steps. Search walks the loaded scenes and turns renderers and sorting groups
 * into a tree of items, Sort puts that tree in order, and Draw paints it for each camera, clipped
 * to that camera's part of the screen. The layers that ScreenLayer put into a shared list are
 * painted afterwards and so cover the world. Search and Sort run once a frame and serve all
 * cameras, so whatever depends on a camera, such as the shift of the ground, is worked out while
 * drawing.
 */
#include "platform/draw/SceneDrawing.h"

#include <algorithm>
#include <deque>
#include <vector>

#include "platform/core/Log.h"
#include "platform/data/Type.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Renderer.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

namespace {

struct Layer {
    int Order;
    std::function<void(Painter&)> Draw;
};

// Layers register before main, from any source file: the list has to be there first.
std::vector<Layer>& Layers() {
    static std::vector<Layer> layers;
    return layers;
}

// Where on its way through the scene the search is.
struct Branch {
    const SceneObject* Root;
    Vec2 Aside{0, 0};  // of the groups above
};

// A renderer, or a group of them that counts as one.
struct Item {
    int Order;
    float Depth;
    const Renderer* Single;
    std::vector<Item> Group;
    Branch From;
};

class Search {
public:
    std::vector<Item> Run() {
        for (const Ref<Scene>& scene : Scenes::Loaded()) {
            for (const auto& root : scene->Roots()) Collect(*root, {root.get()}, _items);
        }
        // These join the outermost items before sorting, so their order and depth count against
        // the whole world and not inside the group they were found in.
        for (Item& item : _apart) _items.push_back(std::move(item));
        return std::move(_items);
    }

private:
    void Collect(const SceneObject& object, Branch branch, std::vector<Item>& around) {
        if (!object.IsActiveInHierarchy()) return;
        const auto depth = [&] { return object.Position().Z; };
        std::vector<Item>* items = &around;
        bool isCanvas = false;
        // Groups are looked for before renderers, so that a renderer on the same object lands
        // inside the group whichever component comes first. The first enabled group counts, and a
        // hidden one drops the object with all below it.
        for (const auto& component : object.Components()) {
            const auto* group = component->As<SortingGroup>();
            if (!group || !group->IsActiveAndEnabled() || items != &around) continue;
            if (group->IsHidden) return;
            branch.Aside += group->Aside;
            const Item item{group->SortingOrder(), depth(), nullptr, {}, branch};
            // The pointer into around stays valid because nothing more is added to around until
            // this call returns.
            items = group->IsApart ? &_apart.emplace_back(item).Group : &around.emplace_back(item).Group;
        }
        for (const auto& component : object.Components()) {
            const auto* renderer = component->As<Renderer>();
            if (!renderer) continue;
            isCanvas |= renderer->DrawsRenderersBelow();
            if (renderer->IsActiveAndEnabled())
                items->push_back({renderer->SortingOrder(), depth(), renderer, {}, branch});
        }
        if (isCanvas) return;
        for (const auto& child : object.Children()) Collect(*child, branch, *items);
    }

    std::vector<Item> _items;
    std::deque<Item> _apart;  // found in the middle of other groups, whose places have to last meanwhile
};

// Lower orders come first, and within one order the greater Z, so nearer things cover farther
// ones. Equal items keep the order in which the scene was walked. Each group is sorted by itself,
// so nothing from outside can get between its parts.
void Sort(std::vector<Item>& items) {
    std::ranges::stable_sort(items, [](const Item& a, const Item& b) {
        return a.Order != b.Order ? a.Order < b.Order : a.Depth > b.Depth;
    });
    for (Item& item : items) Sort(item.Group);
}

// What of the world is seen, and where on the screen.
struct View {
    const Camera& From;
    Affine ToScreen;
    Rect Seen;
};

void Draw(const Item& item, const View& view, Painter& painter) {
    for (const Item& part : item.Group) Draw(part, view, painter);
    if (!item.Single || !view.From.Shows(item.Single->Owner()->Layer())) return;
    Guarded(item.Single->GetType().Name() + ".Draw", [&] {
        if (item.Single->Bounds().Overlaps(view.Seen)) item.Single->Draw(painter, view.ToScreen);
    });
}

void Draw(const std::vector<Item>& items, const Camera& camera, Painter& painter) {
    const Affine toScreen = camera.ToScreen();
    const Rect view = camera.Bounds();
    // Outlines, shadows and shaking reach a little further.
    const float margin = camera.OrthographicSize() * 0.1f;
    for (const Item& item : items) {
        Vec2 by = item.From.Aside;
        // The shift follows the height of the root, not of the item, so that all below one root
        // shifts by the same amount.
        if (!camera.Owner()->IsBelow(*item.From.Root))
            by.Y += camera.GroundShift(item.From.Root->Position().Y);
        // Bounds are compared before the shift, so the seen area moves the opposite way: with by.X
        // = 2, a view from X = 10 and a margin of 1, it starts at 7.
        Draw(item,
             {camera,
              toScreen * Affine::Moved(by),
              {view.X - margin - by.X, view.Y - margin - by.Y, view.Width + 2 * margin,
               view.Height + 2 * margin}},
             painter);
    }
}

const FrameHook hook(FramePhase::Drawing, 0, SceneDrawing::DrawFrame);

}  // namespace

ScreenLayer::ScreenLayer(int order, std::function<void(Painter& painter)> draw) {
    auto& layers = Layers();
    // Behind those of the same order, so that of two equal layers the one registered later is
    // drawn on top.
    const auto place = std::ranges::upper_bound(layers, order, {}, &Layer::Order);
    layers.insert(place, {order, std::move(draw)});
}

void SceneDrawing::DrawFrame() {
    if (!Display::IsDrawing()) return;
    const std::vector<Ref<Camera>> cameras = Camera::Active();
    std::vector<Item> items = Search().Run();
    Sort(items);

    Painter& painter =
        Display::BeginFrame(cameras.empty() ? Color{0, 0, 0, 1} : cameras.front()->Background());
    for (const Ref<Camera>& camera : cameras) {
        painter.PushClip(camera->ScreenArea());
        Draw(items, *camera, painter);
        painter.PopClip();
    }
    for (const Layer& layer : Layers()) {
        Guarded("a layer of the screen", [&] { layer.Draw(painter); });
    }
    Display::EndFrame();
}

}  // namespace ombrik

#include "platform/draw/SceneDrawing.h"

#include <algorithm>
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

// A renderer, or a group of them that counts as one.
struct Item {
    int Order;
    float Depth;
    const Renderer* Single;
    std::vector<Item> Group;
};

void Collect(const SceneObject& object, std::vector<Item>& items) {
    if (!object.IsActiveInHierarchy()) return;
    const auto depth = [&] { return object.Position().Z; };
    std::vector<Item>* target = &items;
    bool isCanvas = false;
    for (const auto& component : object.Components()) {
        const auto* group = component->As<SortingGroup>();
        if (!group || !group->IsActiveAndEnabled() || target != &items) continue;
        items.push_back({group->SortingOrder(), depth(), nullptr, {}});
        target = &items.back().Group;
    }
    for (const auto& component : object.Components()) {
        const auto* renderer = component->As<Renderer>();
        if (!renderer) continue;
        isCanvas |= renderer->DrawsRenderersBelow();
        if (renderer->IsActiveAndEnabled())
            target->push_back({renderer->SortingOrder(), depth(), renderer, {}});
    }
    if (isCanvas) return;
    for (const auto& child : object.Children()) Collect(*child, *target);
}

void Sort(std::vector<Item>& items) {
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) {
        return a.Order != b.Order ? a.Order < b.Order : a.Depth > b.Depth;
    });
    for (Item& item : items) Sort(item.Group);
}

void Draw(const std::vector<Item>& items, const Camera& camera, Painter& painter) {
    const Affine toScreen = camera.ToScreen();
    const Rect view = camera.Bounds();
    // Outlines, shadows and shaking reach a little further.
    const float margin = camera.OrthographicSize() * 0.1f;
    const Rect seen{view.X - margin, view.Y - margin, view.Width + 2 * margin, view.Height + 2 * margin};
    for (const Item& item : items) {
        if (!item.Single) {
            Draw(item.Group, camera, painter);
        } else if (camera.Shows(item.Single->Owner()->Layer())) {
            Guarded(item.Single->GetType().Name() + ".Draw", [&] {
                if (item.Single->Bounds().Overlaps(seen)) item.Single->Draw(painter, toScreen);
            });
        }
    }
}

const FrameHook hook(FramePhase::Drawing, 0, SceneDrawing::DrawFrame);

}  // namespace

ScreenLayer::ScreenLayer(int order, std::function<void(Painter& painter)> draw) {
    auto& layers = Layers();
    const auto place = std::upper_bound(layers.begin(), layers.end(), order,
                                        [](int value, const Layer& layer) { return value < layer.Order; });
    layers.insert(place, {order, std::move(draw)});
}

void SceneDrawing::DrawFrame() {
    if (!Display::IsDrawing()) return;
    const std::vector<Ref<Camera>> cameras = Camera::Active();
    std::vector<Item> items;
    for (const Ref<Scene>& scene : Scenes::Loaded()) {
        for (const auto& root : scene->Roots()) Collect(*root, items);
    }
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

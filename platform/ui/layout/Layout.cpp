/*
 * Finds what has changed since the last arrangement and arranges the groups around it again.
 * Changed objects gather in one list, from explicit marks and from texts and controllers that
 * report a change. Update traces each to its outermost group and runs each such root once per
 * pass: sizes are gathered from the inside out, then places are given from the outside in.
 * Controllers and texts sit in the lists as bare pointers, so each OnEnabled needs its OnDisabled.
 */
#include "platform/ui/layout/Layout.h"

#include <algorithm>
#include <bit>
#include <unordered_set>
#include <vector>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(LayoutController)

namespace {

std::vector<LayoutController*> controllers;  // the active ones
std::vector<Text*> texts;                    // likewise
// Refs, tested again in Update, since an object can be gone between its mark and its turn.
std::vector<Ref<SceneObject>> changed;

void ForEachController(const SceneObject& object, auto action) {
    for (const auto& component : object.Components()) {
        auto* controller = component->As<LayoutController>();
        if (controller && controller->IsActiveAndEnabled()) action(*controller);
    }
}

bool HasController(const SceneObject& object) {
    bool has = false;
    ForEachController(object, [&](LayoutController&) { has = true; });
    return has;
}

// Only a parent's active controllers that arrange children count; one that merely sizes the parent
// itself does not make a group.
bool IsInGroup(const SceneObject& object) {
    bool isIn = false;
    if (const Ref<SceneObject> parent = object.Parent())
        ForEachController(*parent, [&](const LayoutController& each) { isIn |= each.ArrangesChildren(); });
    return isIn;
}

// The outermost object whose arrangement a change may reach.
SceneObject* RootOf(SceneObject& object) {
    SceneObject* root = &object;
    while (IsInGroup(*root)) root = root->Parent().Get();
    return root;
}

// Groups inside an object that takes no part in the layout are on their own: they notice when their size
// changes.
class Arrangement {
public:
    explicit Arrangement(bool isWhole) : _isWhole(isWhole) {}

    void Run(SceneObject& root) {
        for (const LayoutAxis axis : {LayoutAxis::Horizontal, LayoutAxis::Vertical}) {
            Measure(root, axis);
            Arrange(root, axis);
        }
        // Comes last because arranging alters the very sizes that State covers; remembered
        // earlier, they would look like a new change in the next pass.
        RememberStates(root);
    }

private:
    void ForEachChild(const SceneObject& object, auto action) {
        // A partial run ends at an object without an active controller, while a whole one also
        // goes through it to groups further down.
        if (!_isWhole && !HasController(object)) return;
        for (const auto& child : object.Children()) {
            if (child->IsActive()) action(*child);
        }
    }

    void Measure(SceneObject& object, LayoutAxis axis) {
        ForEachChild(object, [&](SceneObject& child) { Measure(child, axis); });
        ForEachController(object, [&](LayoutController& each) { each.UpdateSize(axis); });
    }

    void Arrange(SceneObject& object, LayoutAxis axis) {
        // Controllers that size their own object go first, so that a group on the same object
        // divides the final length among its children.
        for (const bool arrangesChildren : {false, true}) {
            ForEachController(object, [&](LayoutController& each) {
                if (each.ArrangesChildren() == arrangesChildren) each.Arrange(axis);
            });
        }
        ForEachChild(object, [&](SceneObject& child) { Arrange(child, axis); });
    }

    void RememberStates(SceneObject& object) {
        ForEachController(object, [](LayoutController& each) { each.RememberState(); });
        ForEachChild(object, [&](SceneObject& child) { RememberStates(child); });
    }

    bool _isWhole;
};

const FrameHook hook(FramePhase::Layout, 0, Layout::Update);
const ResetHook reset([] {
    controllers.clear();
    texts.clear();
    changed.clear();
});

}  // namespace

StateHash& StateHash::Add(Vec2 value) {
    // Compares bits, not numbers: the smallest difference counts, and even 0 and -0 differ.
    return Add(std::bit_cast<std::uint32_t>(value.X)).Add(std::bit_cast<std::uint32_t>(value.Y));
}

void Layout::MarkChanged(const SceneObject& object) {
    if (object.IsActiveInHierarchy()) changed.push_back(const_cast<SceneObject*>(&object));
}

void Layout::Rebuild(const Ref<RectTransform>& rectangle) {
    Arrangement(true).Run(*RootOf(*rectangle->Owner()));
}

void Layout::Update() {
    for (Text* text : texts) {
        if (text->HasChanged()) MarkChanged(*text->Owner());
    }
    // What is arranged may change the size of groups further inside, which then have their turn.
    constexpr int deepestNesting = 16;
    // Ends as soon as a pass finds nothing changed. A controller that still differs after the last
    // pass is found again at the next Update.
    for (int pass = 0; pass < deepestNesting; ++pass) {
        for (LayoutController* controller : controllers) {
            if (controller->HasChanged()) MarkChanged(*controller->Owner());
        }
        if (changed.empty()) return;
        std::vector<SceneObject*> roots;
        std::unordered_set<const SceneObject*> known;
        // The list is emptied before anything runs, so that marks made during the arrangement are
        // kept for the next pass.
        for (const Ref<SceneObject>& object : std::exchange(changed, {})) {
            if (!object) continue;
            SceneObject* root = RootOf(*object);
            // Two changed children of one column share a root, and the second insert fails, so the
            // column is arranged once.
            if (HasController(*root) && known.insert(root).second) roots.push_back(root);
        }
        for (SceneObject* root : roots) Guarded("the layout", [&] { Arrangement(false).Run(*root); });
    }
}

// Min, Preferred and Flexible are each decided on their own. With a text that prefers 120 at
// priority 0 and an element at priority 1 that sets only Flexible to 1, the result is 120 and 1.
LayoutSize Layout::SizeOf(const SceneObject& object, LayoutAxis axis) {
    constexpr float LayoutSize::*parts[] = {&LayoutSize::Min, &LayoutSize::Preferred, &LayoutSize::Flexible};
    LayoutSize size;
    int priorities[] = {-1, -1, -1};
    for (const auto& component : object.Components()) {
        const auto* element = dynamic_cast<const ILayoutElement*>(component.get());
        if (!element || !component->IsEnabled()) continue;
        const LayoutSize asked = element->Measure(axis);
        for (int i = 0; i < 3; ++i) {
            const int priority = element->LayoutPriority();
            if (asked.*parts[i] < 0 || priority < priorities[i]) continue;
            size.*parts[i] =
                priority > priorities[i] ? asked.*parts[i] : std::max(size.*parts[i], asked.*parts[i]);
            priorities[i] = priority;
        }
    }
    // Preferred never falls below Min: with a Min of 50 and no Preferred, 50 is preferred.
    if (size.Min >= 0) size.Preferred = std::max(size.Preferred, size.Min);
    return size;
}

Ref<RectTransform> LayoutController::Rectangle() const { return RectTransform::Of(*Owner()); }

void LayoutController::OnEnabled() {
    controllers.push_back(this);
    MarkChanged();
}

void LayoutController::OnDisabled() {
    std::erase(controllers, this);
    Layout::MarkChanged(*Owner());
}

// Defined here because the list of texts is local to this file.
void Text::OnEnabled() { texts.push_back(this); }
void Text::OnDisabled() { std::erase(texts, this); }

}  // namespace ombrik

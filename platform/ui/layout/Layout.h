#pragma once

#include "platform/ui/RectTransform.h"
#include "platform/ui/layout/ILayoutElement.h"

namespace ombrik {

// Arranges the UI, once a frame after all updates, and only where something has changed: then the outermost
// of the nested groups around the change arranges all of its own. Code that needs a place earlier asks for a
// rebuild.
class Layout {
public:
    // Now, for that rectangle and all below it, and for the groups that it belongs to.
    static void Rebuild(const Ref<RectTransform>& rectangle);
    // Now, wherever something has changed.
    static void Update();

    // The size that an object asks for, or its place in a group, may have changed.
    static void MarkChanged(const SceneObject& object);
    // What the components of that object ask for together. Negative where none of them asks for anything.
    static LayoutSize SizeOf(const SceneObject& object, LayoutAxis axis);
};

// A component that sets sizes and places of the UI: its own, or those of its children.
class LayoutController : public Component {
    DESCRIBED_CLASS(LayoutController, Component)

public:
    using Requires = RectTransform;

    // For the layout. Widths are settled before heights; along each axis the inner ones measure first and the
    // outer ones arrange first.
    virtual void UpdateSize(LayoutAxis axis) {}
    virtual void Arrange(LayoutAxis axis) = 0;
    virtual bool ArrangesChildren() const { return false; }
    // A number that differs when it has to arrange anew.
    virtual std::size_t State() const { return 0; }
    bool HasChanged() const { return State() != _arrangedState; }
    void RememberState() { _arrangedState = State(); }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    Ref<RectTransform> Rectangle() const;
    void MarkChanged() const { Layout::MarkChanged(*Owner()); }

private:
    std::size_t _arrangedState = 0;
};

// For State.
class StateHash {
public:
    StateHash& Add(std::size_t value) {
        _hash = (_hash ^ value) * 0x9E3779B97F4A7C15u;
        _hash ^= _hash >> 32;
        return *this;
    }
    StateHash& Add(Vec2 value);
    operator std::size_t() const { return _hash; }

private:
    std::size_t _hash = 0;
};

}  // namespace ombrik

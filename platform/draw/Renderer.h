#pragma once

#include <optional>
#include <string_view>

#include "platform/draw/Affine.h"
#include "platform/motion/Animated.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Painter;

// Something that is seen in the world: a sprite, a line, a text, particles. Cameras draw the active ones in
// this order: lower sorting orders first; in one order those that lie deeper (greater z); then those that
// come first in the tree. The renderers below a SortingGroup keep together.
class Renderer : public Component {
    DESCRIBED_CLASS(Renderer, Component)

public:
    // `toScreen` leads from the world to pixels of the screen.
    virtual void Draw(Painter& painter, const Affine& toScreen) const = 0;
    // What it takes of the world, upright. Cameras leave out what they do not see.
    virtual Rect Bounds() const = 0;
    // Whether it draws the renderers below its object itself, as a canvas does.
    virtual bool DrawsRenderersBelow() const { return false; }

    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order) { _sortingOrder = order; }

    // Where the plane of an object lies in the world: half a turn about the vertical axis mirrors it.
    static Affine PlaneOf(const SceneObject& object);
    // The upright rectangle around one that lies in a plane.
    static Rect BoundsOf(const Rect& area, const Affine& plane);

protected:
    Affine Plane() const { return PlaneOf(*Owner()); }
    // "color" and "alpha", for renderers with a colour that animators may change.
    static std::optional<AnimatedProperty> AnimatedColor(Color& color, std::string_view property);

private:
    int _sortingOrder = 0;
};

// Holds all renderers of its object and below it together: to the others they are one, with the order of the
// group and the depth of its object. Disabled, it changes nothing.
class SortingGroup : public Component {
    DESCRIBED_CLASS(SortingGroup, Component)

public:
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order) { _sortingOrder = order; }
    // Draws the group, with all below it, that far from its place. Only the picture moves.
    Vec2 Aside{0, 0};
    bool IsHidden = false;  // with all below it
    // Inside another group it has an order among all groups nevertheless, as a shadow that lies below everybody.
    bool IsApart = false;

private:
    int _sortingOrder = 0;
};

}  // namespace ombrik

#pragma once

#include "platform/data/Geometry.h"

namespace ombrik {

// A component that knows better than its object where that stands: the rectangles of the UI, which follow
// their parents and the screen. The object asks it whenever somebody wants to know, so that every answer is
// up to date.
class IPlacement {
public:
    virtual ~IPlacement() = default;
    virtual Vec3 LocalPosition() const = 0;
    virtual void SetLocalPosition(Vec3 position) = 0;
    virtual Vec3 LocalScale(Vec3 own) const = 0;  // `own` is what was set at the object

    virtual Vec2 Size() const = 0;
    virtual void SetSize(Vec2 size) = 0;
    // What those below can fill, seen from the object.
    virtual Rect Area() const = 0;
};

}  // namespace ombrik

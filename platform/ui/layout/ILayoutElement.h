#pragma once

namespace ombrik {

enum class LayoutAxis { Horizontal, Vertical };

// How much room something asks for along one axis. Negative numbers ask for nothing and leave the answer to
// others.
struct LayoutSize {
    float Min = -1;
    float Preferred = -1;
    float Flexible = -1;  // its share of what is left over
};

// A component that layout groups ask how large its object wants to be. Of several on one object the highest
// priority counts, and among equals the largest number.
class ILayoutElement {
public:
    virtual ~ILayoutElement() = default;
    // The vertical size may depend on the width, which is settled by then.
    virtual LayoutSize Measure(LayoutAxis axis) const = 0;
    virtual int LayoutPriority() const { return 0; }
};

}  // namespace ombrik

#pragma once

#include "platform/ui/RectTransform.h"
#include "platform/ui/layout/ILayoutElement.h"

namespace ombrik {

// Says by hand how much room its object gets in a layout group, in place of what it would ask for itself.
//
//     "LayoutElement": {"preferredWidth": 200, "flexibleWidth": 1}
class LayoutElement : public Component, public ILayoutElement {
    DESCRIBED_CLASS(LayoutElement, Component)

public:
    using Requires = RectTransform;

    // The object stays out of the layout of its group, which leaves it where it is.
    bool IgnoresLayout() const { return _ignoreLayout; }
    void SetIgnoresLayout(bool ignores);

    // Negative numbers leave the answer to the other components.
    void SetSize(LayoutAxis axis, LayoutSize size);
    LayoutSize Measure(LayoutAxis axis) const override;
    int LayoutPriority() const override { return 1; }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool _ignoreLayout = false;
    float _minWidth = -1, _minHeight = -1;
    float _preferredWidth = -1, _preferredHeight = -1;
    float _flexibleWidth = -1, _flexibleHeight = -1;
};

}  // namespace ombrik

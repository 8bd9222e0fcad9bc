/*
 * Holds the sizes set by hand and reports them through Measure, marking its object whenever they
 * may count differently.
 */
#include "platform/ui/layout/LayoutElement.h"

#include "platform/data/Describe.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

DESCRIBE(LayoutElement, _preferredWidth, _preferredHeight, _minWidth, _minHeight, _flexibleWidth,
         _flexibleHeight, _ignoreLayout)

void LayoutElement::SetIgnoresLayout(bool ignores) {
    if (ignores == _ignoreLayout) return;
    _ignoreLayout = ignores;
    // The State of a LayoutGroup does not cover this flag, so without the mark the group would not
    // notice.
    Layout::MarkChanged(*Owner());
}

void LayoutElement::SetSize(LayoutAxis axis, LayoutSize size) {
    const bool isHorizontal = axis == LayoutAxis::Horizontal;
    (isHorizontal ? _minWidth : _minHeight) = size.Min;
    (isHorizontal ? _preferredWidth : _preferredHeight) = size.Preferred;
    (isHorizontal ? _flexibleWidth : _flexibleHeight) = size.Flexible;
    Layout::MarkChanged(*Owner());
}

LayoutSize LayoutElement::Measure(LayoutAxis axis) const {
    if (axis == LayoutAxis::Horizontal) return {_minWidth, _preferredWidth, _flexibleWidth};
    return {_minHeight, _preferredHeight, _flexibleHeight};
}

// Switching the component on or off can also bring the object into its group or take it out, as a
// disabled one cannot ignore the layout.
void LayoutElement::OnEnabled() { Layout::MarkChanged(*Owner()); }
void LayoutElement::OnDisabled() { Layout::MarkChanged(*Owner()); }

}  // namespace ombrik

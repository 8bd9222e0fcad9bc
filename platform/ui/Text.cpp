/*
 * Completes a text's own style from its role in the theme, and lays the text out to draw it, to
 * measure it and to find links in it.
 */
#include "platform/ui/Text.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Sprite.h"
#include "platform/ui/Theme.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

DESCRIBE(Text, TEXT_LABEL_MEMBERS, _role, SetText)

Text::Text() {
    Size = 0;  // that of the role
    Horizontal = HorizontalAlignment::Center;
    Vertical = VerticalAlignment::Middle;
    _isRaycastTarget = false;
}

// Looks the role up only for the error that TextOf() raises when it is missing.
void Text::OnRead() const { Theme::Current().TextOf(_role); }

TextStyle Text::Style() const {
    const Theme::TextRole& role = Theme::Current().TextOf(_role);
    TextStyle style = *this;
    if (style.Size <= 0) style.Size = role.Size;
    // Has to follow the line that takes the role's size, or the maximum could become 0.
    if (style.IsSizeAutomatic) style.MaximumSize = style.Size;
    if (style.Font.empty()) style.Font = role.Family;
    style.IsBold |= role.Bold;
    if (!style.Material) style.Material = role.Material;
    return style;
}

void Text::SetRole(std::string role) {
    _role = std::move(role);
    Layout::MarkChanged(*Owner());
}

Vec2 Text::PreferredSize() const { return LayoutIn({TextLayout::Unlimited, TextLayout::Unlimited}).Size(); }

std::string Text::LinkAt(Vec2 screenPoint) const {
    const Ref<RectTransform> rectangle = Rectangle();
    // Local points count from the pivot, the layout from the lower left corner.
    return LayoutNow().LinkAt(rectangle->ScreenToLocal(screenPoint) - rectangle->Area().Min());
}

bool Text::HasChanged() {
    const TextStyle& style = *this;
    // Compares what is set here, not what the role adds; SetRole() marks the layout itself.
    if (_text == _seenText && style == _seenStyle) return false;
    _seenText = _text;
    _seenStyle = style;
    return true;
}

void Text::Draw(Painter& painter, const Affine& toScreen, Vec2 size) const {
    LayoutIn(size).Draw(painter, toScreen, Color() * Tint());
}

// Rounded up, since a text has to fit into what it asked for.
LayoutSize Text::Measure(LayoutAxis axis) const {
    if (axis == LayoutAxis::Horizontal) return {0, std::ceil(PreferredSize().X)};
    // The height depends on where lines break at the current width, so the width has to be settled
    // first.
    return {0, std::ceil(LayoutIn({Rectangle()->Width(), TextLayout::Unlimited}).Size().Y)};
}

}  // namespace ombrik

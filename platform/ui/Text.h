#pragma once

#include "platform/draw/TextLabel.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/layout/ILayoutElement.h"

namespace ombrik {

// A text in a canvas. Its role says how it looks: "title", "heading", "button", "body" or whatever else the
// theme has; what is set here goes before that. Pointers go through it unless it is made their target.
//
//     "Text": "Hello"
//     "Text": {"text": "<color=gold>Win!</color>", "role": "title", "align": "Left"}
class Text : public Graphic, public TextLabel, public ILayoutElement {
    DESCRIBED_CLASS(Text, Graphic)

public:
    Text();

    ombrik::Color Color() const override { return TextLabel::Color(); }
    void SetColor(ombrik::Color color) override { TextLabel::SetColor(color); }
    using Graphic::Alpha;
    using Graphic::SetAlpha;

    const std::string& Role() const { return _role; }
    void SetRole(std::string role);

    Vec2 PreferredSize() const;  // without any line break of its own
    // The text as it stands in its rectangle, whose lower left corner is the origin.
    const TextLayout& LayoutNow() const { return LayoutIn(Rectangle()->Size()); }
    std::string LinkAt(Vec2 screenPoint) const;  // the id of the link there, or empty

    void Draw(Painter& painter, const Affine& toScreen, Vec2 size) const override;
    LayoutSize Measure(LayoutAxis axis) const override;

    // For the layout: tells whether the text has changed since the last call.
    bool HasChanged();
    void OnRead() const;  // refuses a role that the theme lacks
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    TextStyle Style() const override;

private:
    std::string _role = "body";
    std::string _seenText;
    TextStyle _seenStyle;
};

}  // namespace ombrik

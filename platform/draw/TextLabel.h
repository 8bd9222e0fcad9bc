#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "platform/draw/TextLayout.h"

namespace ombrik {

// What components that show a text have in common, those of the UI and those of the world: game code may
// refer to either as a Ref<TextLabel>. The style's members may be changed at any time.
class TextLabel : public TextStyle {
public:
    virtual ~TextLabel() = default;

    const std::string& GetText() const { return _text; }
    void SetText(std::string text) { _text = std::move(text); }
    ombrik::Color Color() const { return _color; }
    void SetColor(ombrik::Color color) { _color = color; }
    float Alpha() const { return _color.A; }
    void SetAlpha(float alpha) { _color.A = alpha; }

protected:
    // The text as it stands now in that area; made anew only after a change. Good until the next call.
    const TextLayout& LayoutIn(Vec2 area) const;
    // What the text is set in.
    virtual TextStyle Style() const { return *this; }

    std::string _text;
    ombrik::Color _color;

private:
    // Several, because a text is often measured for different areas in turn.
    struct Made {
        std::string Text;
        TextStyle Style;
        std::vector<std::pair<Vec2, TextLayout>> Layouts;
    };
    mutable std::optional<Made> _made;
};

// The members that content can set, for the DESCRIBE line of a class that derives from TextLabel.
#define TEXT_LABEL_MEMBERS                                                                         \
    _text, _color, (Size, "size"), (Font, "font"), (IsBold, "bold"), (IsItalic, "italic"),         \
        (Material, Optional), (Sprites, Optional), (IsRich, "rich"), (Horizontal, "align"),        \
        (Vertical, "verticalAlign"), (Overflow, "overflow"), (IsWrapped, "wrap"),                  \
        (LineSpacing, "lineSpacing"), (IsSizeAutomatic, "autoSize"), (MinimumSize, "minimumSize"), \
        (MaximumSize, "maximumSize")

}  // namespace ombrik

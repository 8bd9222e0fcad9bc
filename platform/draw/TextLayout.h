#pragma once

#include <limits>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"
#include "platform/draw/Affine.h"

namespace ombrik {

class Material;
class Painter;
class SpriteSheet;

DESCRIBED_ENUM(HorizontalAlignment, Left, Center, Right)
DESCRIBED_ENUM(VerticalAlignment, Top, Middle, Bottom)
DESCRIBED_ENUM(TextOverflow, Show, Ellipsis, Cut)

struct TextStyle {
    std::string Font;  // a family of assets/fonts.json; empty for the game's own
    float Size = 36;
    bool IsBold = false;
    bool IsItalic = false;
    Ref<ombrik::Material> Material;  // outline and shadow
    Ref<SpriteSheet> Sprites;        // for <sprite=n>; null for the game's own, "fonts/Icons"
    bool IsRich = true;              // or else tags are text like any other: for what a player types
    bool IsRightToLeft = false;      // the language; a text of Arabic letters runs so in any case
    HorizontalAlignment Horizontal = HorizontalAlignment::Left;
    VerticalAlignment Vertical = VerticalAlignment::Top;
    TextOverflow Overflow = TextOverflow::Show;
    bool IsWrapped = true;
    float LineSpacing = 1;
    // Takes the largest size between these bounds at which all of the text fits its area.
    bool IsSizeAutomatic = false;
    float MinimumSize = 10;
    float MaximumSize = 72;

    bool operator==(const TextStyle&) const = default;
};

// A text, broken into lines and placed in an area whose bottom left corner is the origin. Make it once and
// draw it in every frame; make it anew when the text, the style or the area changes.
//
// Tags of a rich text: <color=#RRGGBB[AA]>, <color=red>, <size=80%>, <size=20>, <b>, <i>, <uppercase>, <br>,
// <sprite=n>, <font="Family" material="Name">, <link="id">. They last until </color> and so on, or to the
// end. What is no tag stays as it is.
class TextLayout {
public:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    TextLayout(std::string_view text, const TextStyle& style, Vec2 area = {Unlimited, Unlimited});
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;
    ~TextLayout();

    // What the lines take; the outline and shadow of the letters may stand out.
    Vec2 Size() const;
    float FontSize() const;  // after the automatic choice
    int LineCount() const;
    bool IsCut() const;  // not all of it is shown

    // The id of the link there, or empty.
    std::string LinkAt(Vec2 point) const;
    // For text input, with a text that is not rich. Places in it are counted in bytes and lie between
    // letters.
    Vec2 CaretAt(int place) const;  // the bottom of the caret
    int PlaceAt(Vec2 point) const;

    // The colour is that of letters without a <color>; its alpha fades everything.
    void Draw(Painter& painter, const Affine& transform, Color color = {}) const;

    // The text without its tags; inline pictures leave no trace.
    static std::string PlainTextOf(std::string_view richText);

private:
    struct Content;
    std::unique_ptr<Content> _content;
};

}  // namespace ombrik

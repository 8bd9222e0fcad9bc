#pragma once

#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/draw/Affine.h"

namespace ombrik {

class Material;
class Painter;
class SpriteSheet;

enum class HorizontalAlignment { Left, Center, Right };
enum class VerticalAlignment { Top, Middle, Bottom };
enum class TextOverflow { Show, Ellipsis, Cut };

struct TextStyle {
    std::string Font;  // a family of assets/fonts.json; empty for the game's own
    float Size = 36;   // height of a line, roughly
    bool IsBold = false;
    bool IsItalic = false;
    Ref<ombrik::Material> Material;  // outline and shadow
    Ref<SpriteSheet> Sprites;        // for <sprite=n>; null for the game's own
    HorizontalAlignment Horizontal = HorizontalAlignment::Left;
    VerticalAlignment Vertical = VerticalAlignment::Top;
    TextOverflow Overflow = TextOverflow::Show;
    bool IsWrapped = true;
    bool IsRightToLeft = false;
    float LineSpacing = 1;
    // The largest size between these bounds at which the text fits. Works in an area with both sizes.
    bool IsSizeAutomatic = false;
    float MinimumSize = 10;
    float MaximumSize = 72;
};

// A rich text, broken into lines and placed in an area whose bottom left corner is the origin. Make it once
// and draw it in every frame; it is made anew when the text, the style or the area changes.
//
// Tags: <color=#RRGGBB[AA]>, <color=red>, <size=80%>, <size=20>, <b>, <i>, <uppercase>, <br>, <sprite=n>,
// <font="Family" material="Name">, <link="id">. They end with </color> and so on, or with the text. What is
// no tag is text.
class TextLayout {
public:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    TextLayout(std::string_view richText, const TextStyle& style, Vec2 area = {Unlimited, Unlimited});
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;
    ~TextLayout();

    // What the lines take; the style's outline and shadow may stand out.
    Vec2 Size() const;
    float FontSize() const;  // after the automatic choice
    int LineCount() const;
    bool IsCut() const;  // not all of it fits

    // The id of the link there, or empty.
    const std::string& LinkAt(Vec2 point) const;
    // For text input: characters are those of the plain text, 0 stands before the first one.
    Vec2 CaretAt(int character) const;  // bottom of the caret
    int CharacterAt(Vec2 point) const;

    // The colour is that of letters without a <color>; its alpha fades everything.
    void Draw(Painter& painter, const Affine& transform, Color color = {}) const;

    // The text without its tags; inline pictures leave no trace.
    static std::string PlainTextOf(std::string_view richText);

private:
    struct Content;
    std::unique_ptr<Content> _content;
};

}  // namespace ombrik

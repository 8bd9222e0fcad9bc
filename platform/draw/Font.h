#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/draw/Bitmap.h"

namespace ombrik {

// How letters are drawn. Lengths are pixels.
struct Lettering {
    float Size = 0;
    float Outline = 0;           // how much fatter than the letters themselves
    bool IsOutlineOnly = false;  // leaves out what the letters cover
    bool IsItalic = false;
    bool IsRightToLeft = false;
};

// One font file. Lengths that depend on no size are parts of it: a font of size 20 has an ascent of 20 times
// `Ascent()`.
class Font {
public:
    // Raises a NotFoundError that names the file.
    explicit Font(const std::string& file);
    ~Font();

    // Never 0, and negative, so that it differs from the ids of objects.
    int Id() const;
    bool Has(char32_t letter) const;
    float Ascent() const;   // above the baseline
    float Descent() const;  // below it

    // How far each unit of the text moves the pen. Letters that melt into one count at the first of them.
    std::vector<float> Advances(std::u16string_view text, bool isRightToLeft) const;

    // White letters on a transparent picture. The baseline begins at `OriginOf` in it, seen from its top left
    // corner.
    Bitmap Draw(std::u16string_view text, const Lettering& lettering) const;
    Vec2 OriginOf(const Lettering& lettering) const;

private:
    struct Glyph;
    struct Picture;
    std::vector<Glyph> Shape(std::u16string_view text, bool isRightToLeft) const;
    const Picture& PictureOf(unsigned glyph, float phase, float outline, const Lettering& lettering) const;

    struct Face;
    std::unique_ptr<Face> _face;
};

}  // namespace ombrik

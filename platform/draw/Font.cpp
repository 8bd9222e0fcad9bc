/*
 * Turns text into a white picture whose alpha is the shape of the letters. HarfBuzz picks and
 * places the glyphs in Shape(), in parts of the font size, so one shaping holds for any size;
 * FreeType renders each glyph in PictureOf(), which keeps the results in the face. Draw() walks a
 * pen along the shaped glyphs and merges their pictures into one bitmap. Advances() uses the same
 * shaping, so measured and drawn widths agree.
 */
#include "platform/draw/Font.h"

#include <ft2build.h>
#include <hb-ft.h>
#include <hb.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "platform/core/Error.h"

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace ombrik {

namespace {

// Started at the first use and shared by all fonts. If starting fails, the next call tries again.
FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) throw Error("The font library cannot be started.");
        return made;
    }();
    return library;
}

// FreeType measures in 64ths of a pixel.
FT_Pos Fine(float pixels) { return FT_Pos(std::lround(pixels * 64)); }

}  // namespace

// Offset and Advance are parts of the font size; Cluster is the index of the UTF-16 unit in the
// text from which the glyph comes.
struct Font::Glyph {
    unsigned Index;
    std::size_t Cluster;
    Vec2 Offset;
    float Advance;
};

// A glyph's coverage of pixels, and where it lies from the baseline's pixel: to the right and above.
struct Font::Picture {
    int Left = 0, Top = 0, Width = 0, Height = 0;
    // One byte a pixel, rows from the top without gaps between them.
    std::vector<std::uint8_t> Coverage;
};

struct Font::Face {
    int Id = 0;
    FT_Face Handle = nullptr;
    hb_font_t* Shaper = nullptr;
    float UnitsPerSize = 1;
    // By glyph, size, outline, phase and slant. Outlines cost a lot of time, and numbers change all the time.
    std::map<std::array<int, 5>, Picture> Pictures;

    // Either handle can be null here: when the constructor of Font raises an error, the
    // half-filled face is still destroyed.
    ~Face() {
        if (Shaper) hb_font_destroy(Shaper);
        if (Handle) FT_Done_Face(Handle);
    }
};

Font::Font(const std::string& file) : _face(std::make_unique<Face>()) {
    static int lastId = 0;
    // Ids count down from -1 and are not given out again.
    _face->Id = --lastId;
    if (FT_New_Face(Library(), file.c_str(), 0, &_face->Handle) != 0 || !FT_IS_SCALABLE(_face->Handle)) {
        throw NotFoundError("The font " + file + " cannot be read.");
    }
    // With 1000 units, an advance of 600 becomes 0.6, which is 24 pixels at size 40.
    _face->UnitsPerSize = _face->Handle->units_per_EM;
    // Shaped at the size in which the font was designed, so that results hold for every size.
    hb_face_t* face = hb_ft_face_create_referenced(_face->Handle);
    _face->Shaper = hb_font_create(face);
    hb_face_destroy(face);
}

Font::~Font() = default;

int Font::Id() const { return _face->Id; }
// Index 0 stands for a missing glyph.
bool Font::Has(char32_t letter) const { return FT_Get_Char_Index(_face->Handle, letter) != 0; }
float Font::Ascent() const { return _face->Handle->ascender / _face->UnitsPerSize; }
// FreeType gives depths below the baseline as negative numbers; here they are positive.
float Font::Descent() const { return -_face->Handle->descender / _face->UnitsPerSize; }

std::vector<Font::Glyph> Font::Shape(std::u16string_view text, bool isRightToLeft) const {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t*>(text.data()), int(text.size()), 0, -1);
    hb_buffer_guess_segment_properties(buffer);
    // Has to follow the guess, which would otherwise choose the direction from the letters. Script
    // and language stay guessed. Glyphs come out from left to right in both directions, so Draw()
    // can move its pen to the right either way.
    hb_buffer_set_direction(buffer, isRightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(_face->Shaper, buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    std::vector<Glyph> glyphs;
    for (unsigned i = 0; i < count; ++i) {
        const auto part = [&](hb_position_t units) { return float(units) / _face->UnitsPerSize; };
        glyphs.push_back({infos[i].codepoint,
                          infos[i].cluster,
                          {part(positions[i].x_offset), part(positions[i].y_offset)},
                          part(positions[i].x_advance)});
    }
    hb_buffer_destroy(buffer);
    return glyphs;
}

std::vector<float> Font::Advances(std::u16string_view text, bool isRightToLeft) const {
    std::vector<float> advances(text.size());
    // Several units can share a glyph. If "fi" is drawn as one, the whole advance goes to the "f"
    // and the "i" gets 0, so the sum stays right.
    for (const Glyph& glyph : Shape(text, isRightToLeft)) advances[glyph.Cluster] += glyph.Advance;
    return advances;
}

// Where the pen starts in the picture, from its top left corner. A size of 42 with an outline of 2
// leaves 10.4, rounded up to 11 pixels, at the left.
Vec2 Font::OriginOf(const Lettering& lettering) const {
    // Some letters reach out of their place.
    return {std::ceil(lettering.Outline + lettering.Size * 0.2f),
            std::ceil(lettering.Outline + lettering.Size * (Ascent() + 0.05f))};
}

// Renders a glyph once for each key and returns it from the cache afterwards. The reference holds
// only until a later call, which may empty the cache.
const Font::Picture& Font::PictureOf(unsigned glyph, float phase, float outline,
                                     const Lettering& lettering) const {
    constexpr std::size_t mostPictures = 4096;
    // Emptied before the new entry is made, so the picture returned below is never among those
    // thrown away.
    if (_face->Pictures.size() > mostPictures) _face->Pictures.clear();
    const std::array<int, 5> key{int(glyph), int(Fine(lettering.Size)), int(Fine(outline)), int(Fine(phase)),
                                 lettering.IsItalic};
    const auto [found, isNew] = _face->Pictures.try_emplace(key);
    Picture& picture = found->second;
    FT_Glyph shape = nullptr;
    FT_Set_Char_Size(_face->Handle, 0, Fine(lettering.Size), 72, 72);
    // A glyph that cannot be loaded stays in the cache as an empty picture and is not tried again.
    if (!isNew || FT_Load_Glyph(_face->Handle, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(_face->Handle->glyph, &shape) != 0) {
        return picture;
    }
    // Fixed-point numbers in which 0x10000 is 1. 0x3800 is 0.21875, so a point 100 above the
    // baseline moves about 22 to the right.
    FT_Matrix slant{0x10000, lettering.IsItalic ? 0x3800 : 0, 0, 0x10000};
    FT_Vector shift{Fine(phase), 0};
    FT_Glyph_Transform(shape, &slant, &shift);
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, Fine(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Keeps only the outer border, which yields the letter grown by the outline and filled,
        // not a ring. The old shape is freed and replaced.
        FT_Glyph_StrokeBorder(&shape, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    // On success the bitmap takes the place of the shape, on failure the shape stays; the
    // FT_Done_Glyph below frees whichever is left.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        const FT_Bitmap& bitmap = drawn->bitmap;
        picture = {drawn->left, drawn->top, int(bitmap.width), int(bitmap.rows), {}};
        for (int y = 0; y < picture.Height; ++y) {
            // Rows in FreeType's buffer may be padded, so only the visible width of each is
            // copied.
            const std::uint8_t* row = bitmap.buffer + y * bitmap.pitch;
            picture.Coverage.insert(picture.Coverage.end(), row, row + picture.Width);
        }
    }
    FT_Done_Glyph(shape);
    return picture;
}

Bitmap Font::Draw(std::u16string_view text, const Lettering& lettering) const {
    const std::vector<Glyph> glyphs = Shape(text, lettering.IsRightToLeft);
    float length = 0;
    for (const Glyph& glyph : glyphs) length += glyph.Advance * lettering.Size;
    const Vec2 origin = OriginOf(lettering);
    // The margin of the origin is left free at both ends, so even an empty text gives a picture
    // with a size.
    Bitmap image(int(std::ceil(length + 2 * origin.X)),
                 int(std::ceil(origin.Y + lettering.Outline + lettering.Size * (Descent() + 0.05f))));

    // Letters melt into one another where they touch; they do not add up.
    constexpr int inner = 0, alpha = 3;  // what the letters themselves cover is collected as red first
    const auto add = [&](const Picture& picture, int left, int top, int channel) {
        // The loops are cut to the image, so parts of a glyph that reach beyond it are dropped
        // instead of written outside.
        for (int y = std::max(0, -top); y < std::min(picture.Height, image.Height() - top); ++y) {
            const std::uint8_t* coverage = picture.Coverage.data() + y * picture.Width;
            std::uint8_t* row = image.Row(top + y) + channel;
            for (int x = std::max(0, -left); x < std::min(picture.Width, image.Width() - left); ++x) {
                std::uint8_t& value = row[(left + x) * 4];
                value = std::max(value, coverage[x]);
            }
        }
    };
    float pen = origin.X;
    for (const Glyph& glyph : glyphs) {
        const float x = pen + glyph.Offset.X * lettering.Size;
        // Offsets count upwards, rows downwards, hence the minus.
        const int baseline = int(std::lround(origin.Y - glyph.Offset.Y * lettering.Size));
        pen += glyph.Advance * lettering.Size;
        // Quarters of a pixel keep letters evenly apart.
        const float phase = std::floor((x - std::floor(x)) * 4) / 4;
        const auto draw = [&](float outline, int channel) {
            const Picture& picture = PictureOf(glyph.Index, phase, outline, lettering);
            add(picture, int(std::floor(x)) + picture.Left, baseline - picture.Top, channel);
        };
        draw(lettering.Outline, alpha);
        if (lettering.IsOutlineOnly) draw(0, inner);
    }
    for (int y = 0; y < image.Height(); ++y) {
        std::uint8_t* pixel = image.Row(y);
        for (int x = 0; x < image.Width(); ++x, pixel += 4) {
            // Cuts the letters out of their outline. Pixels that they cover only partly keep the
            // outline's alpha. Without IsOutlineOnly red is still 0 here and nothing is cut; the
            // next line then overwrites the helper value, so the order matters.
            if (pixel[inner] >= 250) pixel[alpha] = 0;
            pixel[0] = pixel[1] = pixel[2] = 255;
        }
    }
    return image;
}

}  // namespace ombrik

/*
 * Turns a text into placed runs of letters, once, and then answers questions about them and draws
 * them. Making a Content shapes the text, breaks it into lines at a given or searched size, cuts
 * what overflows and gives the remaining lines and their runs positions. The methods of TextLayout
 * afterwards only read that result. Offsets inside count UTF-16 units, while the places that
 * callers pass and receive count UTF-8 bytes. Heights grow upwards from the bottom of the area, so
 * the first line has the highest baseline.
 */
#include "platform/draw/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/draw/Font.h"
#include "platform/draw/FontTable.h"
#include "platform/draw/Material.h"
#include "platform/draw/Painter.h"
#include "platform/draw/RichText.h"
#include "platform/draw/ShapedText.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/TextureCache.h"

namespace ombrik {

namespace {

// Arabic fonts leave room for piles of marks that no text of ours has. Lines as high as that would stand far apart,
// and texts that have to fit into a button would become tiny.
constexpr float HighestAscent = 1.16f, DeepestDescent = 0.45f;
constexpr float Tolerance = 0.01f;  // sums of widths are not exact

// A piece of a line in its place.
struct Run {
    ShapedText::Piece Piece;
    std::u16string Text;
    Vec2 Origin;  // the left end of its baseline
    float Width = 0;
};

// Begin and End are offsets into the shaped text, with End just behind the last one. Cutting an
// overflowing line moves only VisibleEnd, so that End still tells where the next line began.
struct Line {
    int Begin, End;   // with the blanks at its end, which nobody sees
    int VisibleEnd;   // without them
    float Width = 0;  // of what is seen
    float Ascent = 0, Descent = 0;
    bool HasEllipsis = false;
    float Left = 0, Baseline = 0;
    std::vector<Run> Runs = {};  // from the left
};

// The share of the free space that goes before the text: with 40 units left over, Center puts 20
// of them at the left.
float Alignment(HorizontalAlignment alignment) {
    return alignment == HorizontalAlignment::Left ? 0 : alignment == HorizontalAlignment::Center ? 0.5f : 1;
}
float Alignment(VerticalAlignment alignment) {
    return alignment == VerticalAlignment::Top ? 0 : alignment == VerticalAlignment::Middle ? 0.5f : 1;
}

}  // namespace

struct TextLayout::Content {
    Content(std::string_view text, const TextStyle& style, Vec2 area)
        : Style(style),
          Area(area),
          Shaped(text, style),
          Base{&FontTable::Current().Find(style.Font, style.IsBold),
               1,
               style.IsItalic,
               {},
               style.Material,
               {},
               {}} {
        // The order matters: choosing the size fills Size and Lines, cutting needs lines that are
        // already broken, and placing needs to know which of them end in an ellipsis.
        ChooseSize();
        if (Style.Overflow != TextOverflow::Show) CutOverflow();
        PlaceLines();
    }

    // Advances come for a font size of 1, so widths mean something only after BreakLines has set
    // Size.
    float AdvanceAt(int at) const { return Shaped.AdvanceAt(at) * Size; }
    float WidthOf(int begin, int end) const {
        float width = 0;
        for (int at = begin; at < end; ++at) width += AdvanceAt(at);
        return width;
    }
    float HeightOf(const Line& line) const { return (line.Ascent + line.Descent) * Style.LineSpacing; }
    float EllipsisWidth() const { return Base.Base->Advances(u"\u2026", false)[0] * Size; }

    Line MakeLine(int begin, int end) const {
        Line line{begin, end, end};
        while (line.VisibleEnd > begin && Shaped.IsBlank(line.VisibleEnd - 1)) --line.VisibleEnd;
        // Blanks at the end do not count, or else centred and right-aligned lines would look
        // shifted.
        line.Width = WidthOf(begin, line.VisibleEnd);
        const auto reach = [&](const Font& font, float size) {
            // The tallest letter decides, with its font's reach capped: an ascent of 1.5 counts as
            // 1.16, which makes 23.2 at size 20.
            line.Ascent = std::max(line.Ascent, std::min(font.Ascent(), HighestAscent) * size);
            line.Descent = std::max(line.Descent, std::min(font.Descent(), DeepestDescent) * size);
        };
        for (int at = begin; at < end; ++at) {
            if (const Font* font = Shaped.FontAt(at)) reach(*font, Shaped.LookAt(at).Size * Size);
        }
        // A line in which no font was found, such as an empty one, still takes the height of the
        // base font.
        if (line.Ascent == 0) reach(*Base.Base, Size);
        return line;
    }

    // Fills each line as far as it goes and sets Size for the measuring methods. At least one line
    // results, even from an empty text, and a line end at the very end of the text leaves an empty
    // line behind it. CutOverflow, CaretAt and PlaceAt rely on there being a line.
    void BreakLines(float size) {
        Size = size;
        Lines.clear();
        // Without wrapping only the line ends in the text itself break it.
        const float limit = Style.IsWrapped ? Area.X + Tolerance : Unlimited;
        int begin = 0, lastBreak = 0, lastPhrase = 0;
        float width = 0;
        for (int at = 0; at < Shaped.Length(); ++at) {
            if (Shaped.CanBreakBefore(at)) lastBreak = at;
            // Phrase starts count only where a break is allowed too; they are preferred to other
            // breaks when a line is full.
            if (lastBreak == at && Shaped.IsPhraseStart(at)) lastPhrase = at;
            width += AdvanceAt(at);
            int end = begin;
            if (Shaped.IsLineEnd(at)) {
                // The character that ends a line belongs to the line it ends.
                end = at + 1;
            } else if (width > limit && !Shaped.IsBlank(at) && at > begin && Shaped.IsLetterStart(at)) {
                // A word wider than the line is broken anywhere.
                end = lastPhrase > begin ? lastPhrase : lastBreak > begin ? lastBreak : at;
            }
            // A break lies behind begin, so the loop always moves on. Requiring at > begin above
            // gives even an area narrower than one letter a letter per line.
            if (end == begin) continue;
            Lines.push_back(MakeLine(begin, end));
            begin = end;
            // Goes back to the break, because letters between it and the one that did not fit must
            // be measured again for the new line.
            at = end - 1;
            width = 0;
        }
        Lines.push_back(MakeLine(begin, Shaped.Length()));
        for (std::size_t i = 1; i < Lines.size(); ++i) AccompanyLastWord(Lines[i - 1], Lines[i], limit);
    }

    // A word that would end its paragraph alone takes the one before along, if the last line stays the shorter one.
    void AccompanyLastWord(Line& before, Line& last, float limit) const {
        const auto isLast = [&](const Line& line) {
            return line.End == Shaped.Length() || Shaped.IsLineEnd(line.End - 1);
        };
        // Both lines must belong to the same paragraph, and the second must end it.
        if (isLast(before) || !isLast(last)) return;
        // A further break inside the last line means that it holds more than one word.
        for (int at = last.Begin + 1; at < last.VisibleEnd; ++at)
            if (Shaped.CanBreakBefore(at)) return;
        int begin = last.Begin - 1;
        while (begin > before.Begin && !Shaped.IsPhraseStart(begin)) --begin;
        const float width = WidthOf(begin, last.VisibleEnd);
        // Say the line before is 300 wide, its last phrase takes 80 with its blank, and the lonely
        // word 60. The new last line would be 140 wide against 220 left above, so the phrase
        // moves. If no phrase start is found, nothing would be left above and the lines stay as
        // they are.
        if (width > limit || width > WidthOf(before.Begin, begin)) return;
        before = MakeLine(before.Begin, begin);
        last = MakeLine(begin, last.End);
    }

    Vec2 Measure() const {
        Vec2 extent;
        for (const Line& line : Lines) extent = {std::max(extent.X, line.Width), extent.Y + HeightOf(line)};
        return extent;
    }

    // Halves the range between the bounds until it is at most 0.5 wide: 10 to 72 takes seven
    // steps, starting with 41. This counts on a text that fits at one size fitting at smaller ones
    // too.
    void ChooseSize() {
        if (!Style.IsSizeAutomatic) return BreakLines(Style.Size);
        const auto fits = [&](float size) {
            BreakLines(size);
            // A line that ends where no break is allowed has split a word, which makes the size
            // too large even if the extent fits.
            const bool hasWholeWords =
                std::ranges::all_of(Lines, [&](const Line& line) { return Shaped.CanBreakBefore(line.End); });
            const Vec2 extent = Measure();
            return hasWholeWords && extent.X <= Area.X + Tolerance && extent.Y <= Area.Y + Tolerance;
        };
        if (fits(Style.MaximumSize)) return;
        float low = Style.MinimumSize, high = Style.MaximumSize;
        while (high - low > 0.5f) {  // less is not seen
            const float middle = (low + high) / 2;
            (fits(middle) ? low : high) = middle;
        }
        // The last try may have been a size that did not fit, and its lines are still in place. If
        // nothing fitted, this is the minimum size, and the text may overflow.
        BreakLines(low);
    }

    void CutOverflow() {
        // The first line stays even if it is higher than the area.
        float height = HeightOf(Lines.front());
        std::size_t count = 1;
        while (count < Lines.size() && height + HeightOf(Lines[count]) <= Area.Y + Tolerance) {
            height += HeightOf(Lines[count++]);
        }
        const bool losesLines = count < Lines.size();
        Lines.erase(Lines.begin() + std::ptrdiff_t(count), Lines.end());
        for (Line& line : Lines) {
            const bool isLast = &line == &Lines.back();
            // The last line left is marked as cut when lines below it were lost, even if it is
            // narrow enough itself.
            if (line.Width <= Area.X + Tolerance && !(isLast && losesLines)) continue;
            IsCut = true;
            line.HasEllipsis = Style.Overflow == TextOverflow::Ellipsis;
            const float ellipsis = line.HasEllipsis ? EllipsisWidth() : 0;
            // Takes away letters until the ellipsis has room, and then on to the start of a
            // letter, so that none is cut in half. In an area 100 wide an ellipsis of 12 leaves 88
            // for the text.
            while (line.VisibleEnd > line.Begin &&
                   (line.Width + ellipsis > Area.X || !Shaped.IsLetterStart(line.VisibleEnd))) {
                line.Width -= AdvanceAt(--line.VisibleEnd);
            }
            line.Width += ellipsis;
        }
    }

    void PlaceLines() {
        Extent = Measure();
        // An unlimited side shrinks to the text itself; infinity would spoil the positions
        // computed below.
        const Vec2 area{std::isfinite(Area.X) ? Area.X : Extent.X, std::isfinite(Area.Y) ? Area.Y : Extent.Y};
        float top = area.Y - (area.Y - Extent.Y) * Alignment(Style.Vertical);
        // What runs from the right keeps its place at the left, unless it fills several lines: they begin at the right edge.
        const bool isBlock = Shaped.IsRightToLeft() && Style.Horizontal == HorizontalAlignment::Left;
        const float right = Lines.size() > 1 ? area.X : Extent.X;
        for (Line& line : Lines) {
            const float height = HeightOf(line);
            // Extra line spacing is split evenly above and below. An ascent of 20, a descent of 8
            // and a spacing of 1.5 make a height of 42 and a baseline 27 below the top, with 7
            // units free on either side.
            line.Baseline = top - (height + line.Ascent - line.Descent) / 2;
            line.Left = isBlock ? right - line.Width : (area.X - line.Width) * Alignment(Style.Horizontal);
            top -= height;
            PlaceRuns(line);
        }
    }

    void PlaceRuns(Line& line) const {
        float left = line.Left;
        const auto add = [&](const ShapedText::Piece& piece, std::u16string_view text, float width) {
            line.Runs.push_back({piece, std::u16string(text), {left, line.Baseline}, width});
            left += width;
        };
        const auto addEllipsis = [&] {
            // The range is empty because the ellipsis stands for no letters of the text. Its look
            // points into this Content, which stays where it is when the TextLayout is moved.
            add({line.VisibleEnd, line.VisibleEnd, Base.Base, &Base, false}, u"\u2026", EllipsisWidth());
        };
        const bool isRightToLeft = Shaped.IsRightToLeft();
        // Text that runs from the right ends at the left, so there the ellipsis comes before the
        // other runs.
        if (line.HasEllipsis && isRightToLeft) addEllipsis();
        for (const ShapedText::Piece& piece : Shaped.PiecesOfLine(line.Begin, line.VisibleEnd)) {
            add(piece, Shaped.LettersOf(piece), WidthOf(piece.Begin, piece.End));
        }
        if (line.HasEllipsis && !isRightToLeft) addEllipsis();
    }

    float CaretX(const Line& line, int at) const {
        for (const Run& run : line.Runs) {
            const auto& [begin, end, letters, look, isRightToLeft] = run.Piece;
            // A place between two pieces belongs to the one that begins there; only at the visible
            // end of the line does the piece before it count.
            if (at < begin || at > end || (at == end && end != line.VisibleEnd)) continue;
            const float before = WidthOf(begin, at);
            // In a piece that runs from the right, the caret moves left from its right end: 30 of
            // 100 units passed put it at 70.
            return run.Origin.X + (isRightToLeft ? run.Width - before : before);
        }
        return line.Left + line.Width + WidthOf(line.VisibleEnd, at);  // among the blanks at the end
    }

    void ForEachRun(auto draw) const {
        for (const Line& line : Lines) {
            for (const Run& run : line.Runs) draw(run);
        }
    }

    TextStyle Style;
    Vec2 Area;
    ShapedText Shaped;
    ShapedText::Look Base;  // of letters without a tag
    float Size = 0;
    std::vector<Line> Lines;
    Vec2 Extent;
    bool IsCut = false;
};

namespace {

// Draws the runs of a text, layer by layer.
class RunPainter {
public:
    RunPainter(Painter& painter, const Affine& transform, float size, Color color)
        : _painter(painter), _transform(transform), _size(size), _color(color) {}

    void DrawShadow(const Run& run) const {
        const Ref<Material> material = run.Piece.Look->Material;
        if (!material || !material->IsKeywordEnabled("UNDERLAY_ON")) return;
        const MaterialProperties& style = material->Properties;
        const Vec2 shift{style.GetFloat("_UnderlayOffsetX"), style.GetFloat("_UnderlayOffsetY", -0.08f)};
        // Offsets are fractions of the letter size: the default of -0.08 moves the shadow of
        // letters of size 50 down by 4. The outline's width is added so that the shadow grows
        // along with it.
        DrawLetters(run, shift * SizeOf(run), style.GetColor("_UnderlayColor", {0, 0, 0, 0.5f}),
                    style.GetFloat("_OutlineWidth") + style.GetFloat("_UnderlayDilate"), false);
    }

    void DrawOutline(const Run& run) const {
        const Ref<Material> material = run.Piece.Look->Material;
        const float width = material ? material->Properties.GetFloat("_OutlineWidth") : 0;
        if (width <= 0) return;
        DrawLetters(run, {0, 0}, material->Properties.GetColor("_OutlineColor", {0, 0, 0, 1}), width, true);
    }

    void DrawFace(const Run& run) const {
        const ShapedText::Look& look = *run.Piece.Look;
        if (look.Picture) {
            const float height = ShapedText::PictureHeight * SizeOf(run);
            const Rect area{run.Origin.X, run.Origin.Y - ShapedText::PictureDepth * SizeOf(run), run.Width,
                            height};
            // Of the label's colour only the alpha reaches a picture.
            _painter.DrawSprite(*look.Picture, area, _transform, {.Tint = Color().WithAlpha(_color.A)});
            return;
        }
        const Color face = look.Material ? look.Material->Properties.GetColor("_FaceColor") : Color();
        // The alpha is set to 1 here because DrawLetters multiplies by that of the text;
        // half-transparent text would otherwise end up at a quarter.
        DrawLetters(run, {0, 0}, look.Tint.value_or(_color.WithAlpha(1)) * face, 0, false);
    }

private:
    float SizeOf(const Run& run) const { return run.Piece.Look->Size * _size; }

    // Fatter by `outline` times their size.
    void DrawLetters(const Run& run, Vec2 shift, Color color, float outline, bool isOutlineOnly) const {
        const Font* font = run.Piece.Letters;
        color.A *= _color.A;
        if (!font || color.A <= 0 || run.Width <= 0) return;

        // Pictures are made in steps of an eighth of a pixel: so letters and layout agree even in long lines.
        constexpr float steps = 8;
        const auto letteringOf = [&](int inSteps) {
            const float pixels = float(inSteps) / steps;
            return Lettering{pixels, outline * pixels, isOutlineOnly, run.Piece.Look->IsItalic,
                             run.Piece.IsRightToLeft};
        };
        // The letter size on screen in eighths of a pixel, kept between 1 and 512 pixels. Size 36
        // at a scale of 1.5 is 54 pixels, thus 432.
        const int wanted = std::clamp(int(std::lround(SizeOf(run) * _transform.ScaleY() * steps)), 8, 4096);
        // Packs what changes the look of the letters into the cache key: the outline in
        // thousandths above three bits for the flags. An outline of 0.05 drawn alone, upright and
        // from the left gives 50 * 8 + 4 = 404.
        const int form = int(std::lround(outline * 1000)) * 8 + isOutlineOnly * 4 +
                         run.Piece.Look->IsItalic * 2 + run.Piece.IsRightToLeft;
        // The cache may return a picture made for a nearby size, so what follows goes by
        // found.Width and not by wanted.
        const auto found = TextureCache::Get({font->Id(), form, run.Text}, wanted, wanted,
                                             [&] { return font->Draw(run.Text, letteringOf(wanted)); });

        const Vec2 corner = font->OriginOf(letteringOf(found.Width));
        const auto width = float(found.Texture->Width()), height = float(found.Texture->Height());
        const Affine atOrigin = _transform * Affine::Moved(run.Origin + shift);
        Affine fromPicture;
        const float scaleX = _transform.AxisX.X, scaleY = _transform.AxisY.Y;
        const bool isSqueezed = std::abs(scaleX - scaleY) > 0.01f * scaleY;
        const bool isPlain = _transform.IsUpright() && scaleX > 0 && scaleY > 0 && !isSqueezed;
        if (isPlain && found.Width == wanted) {
            // Pixel on pixel is sharp.
            fromPicture = Affine::Moved({std::round(atOrigin.Origin.X), std::round(atOrigin.Origin.Y)});
        } else {
            // From pixels of the picture to units of the text: a picture made for 400 steps has
            // letters of 50 pixels, so size 36 needs 36 * 8 / 400 = 0.72.
            const float scale = SizeOf(run) * steps / float(found.Width);
            fromPicture = atOrigin * Affine::Scaled(scale, scale);
        }
        // The corner is measured from the top of the picture: at 30 in a picture 40 high, it
        // reaches from 10 below the baseline to 30 above.
        _painter.DrawTexture(found.Texture, {-corner.X, corner.Y - height, width, height}, fromPicture,
                             color);
    }

    Painter& _painter;
    Affine _transform;
    float _size;
    Color _color;
};

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 area)
    : _content(std::make_unique<Content>(text, style, area)) {}
// These are defaulted here and not in the header because the unique_ptr needs the complete Content
// to delete it.
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;
TextLayout::~TextLayout() = default;

Vec2 TextLayout::Size() const { return _content->Extent; }
float TextLayout::FontSize() const { return _content->Size; }
int TextLayout::LineCount() const { return int(_content->Lines.size()); }
bool TextLayout::IsCut() const { return _content->IsCut; }

std::string TextLayout::LinkAt(Vec2 point) const {
    for (const Line& line : _content->Lines) {
        // Gaps that a large line spacing leaves between lines hit nothing.
        if (point.Y > line.Baseline + line.Ascent || point.Y < line.Baseline - line.Descent) continue;
        for (const Run& run : line.Runs) {
            if (point.X >= run.Origin.X && point.X <= run.Origin.X + run.Width) return run.Piece.Look->Link;
        }
    }
    return {};
}

Vec2 TextLayout::CaretAt(int place) const {
    const std::string text = ToUtf8(_content->Shaped.Text());
    // Converts the text before the place to count its UTF-16 units: behind a two-byte "é", place 2
    // becomes 1. Negative places count as 0, and those beyond the end as the end.
    const int at = int(ToUtf16(std::string_view(text).substr(0, std::size_t(std::max(place, 0)))).size());
    const auto& lines = _content->Lines;
    // A place exactly at a break belongs to the line that begins there; the end of the text falls
    // to the last line.
    const auto found = std::ranges::find_if(lines, [&](const Line& line) { return at < line.End; });
    const Line& line = found == lines.end() ? lines.back() : *found;
    return {_content->CaretX(line, at), line.Baseline - line.Descent};
}

int TextLayout::PlaceAt(Vec2 point) const {
    const ShapedText& shaped = _content->Shaped;
    const auto& lines = _content->Lines;
    // Lines run from top to bottom, so a point above the text finds the first one, and one below
    // it the last.
    const auto found = std::ranges::find_if(
        lines, [&](const Line& line) { return point.Y >= line.Baseline - line.Descent; });
    const Line& line = found == lines.end() ? lines.back() : *found;
    const auto distance = [&](int at) { return std::abs(_content->CaretX(line, at) - point.X); };
    int nearest = line.Begin;
    // Stops before a line end: the place behind that character is already in the next line.
    for (int at = line.Begin + 1; at <= line.End && !shaped.IsLineEnd(at - 1); ++at) {
        if (shaped.IsLetterStart(at) && distance(at) < distance(nearest)) nearest = at;
    }
    return int(ToUtf8(shaped.Part(0, nearest)).size());
}

void TextLayout::Draw(Painter& painter, const Affine& transform, Color color) const {
    // Layer by layer, so that no outline covers the letter beside it.
    const RunPainter runs(painter, transform, _content->Size, color);
    _content->ForEachRun([&](const Run& run) { runs.DrawShadow(run); });
    _content->ForEachRun([&](const Run& run) { runs.DrawOutline(run); });
    _content->ForEachRun([&](const Run& run) { runs.DrawFace(run); });
}

std::string TextLayout::PlainTextOf(std::string_view richText) {
    std::u16string text = RichText::Parse(richText).Text;
    // The parser marks pictures with this letter, which would otherwise remain in the plain text.
    std::erase(text, RichText::PictureLetter);
    return ToUtf8(text);
}

}  // namespace ombrik

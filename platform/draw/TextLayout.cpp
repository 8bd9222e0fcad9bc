#include "platform/draw/TextLayout.h"

#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/content/Assets.h"
#include "platform/draw/Font.h"
#include "platform/draw/FontTable.h"
#include "platform/draw/Material.h"
#include "platform/draw/Painter.h"
#include "platform/draw/RichText.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/TextureCache.h"

namespace ombrik {

namespace {

constexpr float pictureHeight = 1.1f;  // of inline pictures, in parts of the letters' size
constexpr float pictureDepth = 0.2f;   // below the baseline

char32_t LetterAt(std::u16string_view text, int at) {
    char32_t letter;
    U16_GET(text.data(), 0, at, int(text.size()), letter);
    return letter;
}

bool IsBlank(char16_t letter) {
    return letter == ' ' || letter == '\n' || letter == '\t' || letter == 0x3000;
}

// What the letters of one look share, at the text's own size.
struct Look {
    const Font* Base;
    Ref<Material> Style;
    float Factor;  // to the text's size
    const RichText::Look* Tags;
};

// A piece of a line with one look, one font and one direction.
struct Run {
    int Begin, End;
    const Font* Letters;  // null for an inline picture
    int Look;
    bool IsRightToLeft;
    Vec2 Origin;  // the left end of its baseline
    float Width;
    std::u16string Text;
};

struct Line {
    int Begin, End;  // with the blanks at its end
    float Width = 0, Ascent = 0, Descent = 0;
    bool HasEllipsis = false;
    float Left = 0, Baseline = 0;
    int FirstRun = 0, EndRun = 0;
};

}  // namespace

struct TextLayout::Content {
    TextStyle Style;
    Vec2 Area;
    RichText Rich;
    std::vector<Look> Looks;
    std::vector<const Font*> Fonts;  // of each unit of the text
    std::vector<float> Advances;     // at size 1
    std::vector<bool> BreaksBefore;
    UBiDi* Directions = nullptr;

    float Size = 0;
    std::vector<Line> Lines;
    std::vector<Run> Runs;
    Vec2 Extent;
    bool IsCut = false;

    ~Content() {
        if (Directions) ubidi_close(Directions);
    }

    int Length() const { return int(Rich.Text.size()); }
    const Look& LookAt(int at) const { return Looks[std::size_t(Rich.LookOf[std::size_t(at)])]; }
    float AdvanceAt(int at) const { return Advances[std::size_t(at)] * LookAt(at).Factor * Size; }
    const Font& BaseFont() const { return FontTable::Current().Find(Style.Font, Style.IsBold); }

    const Sprite* PictureOf(const RichText::Look& look) const {
        const Ref<SpriteSheet> sheet = Style.Sprites ? Style.Sprites
                                       : Assets::Exists("fonts/Icons")
                                           ? Assets::Load<SpriteSheet>("fonts/Icons")
                                           : Ref<SpriteSheet>();
        if (!sheet || look.Sprite < 0 || std::size_t(look.Sprite) >= sheet->Sprites.size()) return nullptr;
        return sheet->Sprites[std::size_t(look.Sprite)].Get();
    }

    void ChooseLooks() {
        for (const RichText::Look& tags : Rich.Looks) {
            Look look{&FontTable::Current().Find(tags.Font.empty() ? Style.Font : tags.Font,
                                                 Style.IsBold || tags.IsBold),
                      Style.Material, tags.SizePart.value_or(tags.Size ? *tags.Size / Style.Size : 1), &tags};
            const std::string material = "materials/" + tags.Material;
            if (!tags.Material.empty() && Assets::Exists(material))
                look.Style = Assets::Load<Material>(material);
            Looks.push_back(look);
        }
    }

    void ChooseFonts() {
        Fonts.resize(Rich.Text.size());
        const Font* before = nullptr;
        for (int at = 0; at < Length(); ++at) {
            const char32_t letter = LetterAt(Rich.Text, at);
            const Font& base = *LookAt(at).Base;
            // Blanks and marks stay with the letter before them, so that it is shaped together with them.
            const bool isFollower = IsBlank(char16_t(letter)) || u_getCombiningClass(UChar32(letter)) != 0 ||
                                    u_charType(UChar32(letter)) == U_NON_SPACING_MARK;
            const bool isSameLook =
                at > 0 && Rich.LookOf[std::size_t(at)] == Rich.LookOf[std::size_t(at - 1)];
            if (letter == RichText::PictureLetter) {
                before = nullptr;
            } else if (!(before && isFollower && isSameLook && (before->Has(letter) || letter < ' '))) {
                before = &FontTable::Current().FindFor(letter, base);
            }
            Fonts[std::size_t(at)] = before;
        }
    }

    void FindDirections() {
        UErrorCode error = U_ZERO_ERROR;
        Directions = ubidi_open();
        ubidi_setPara(Directions, Rich.Text.data(), Length(), Style.IsRightToLeft ? 1 : UBIDI_DEFAULT_LTR,
                      nullptr, &error);
        if (U_FAILURE(error)) throw Error(std::string("The text has no direction: ") + u_errorName(error));
    }
    bool IsRightToLeft(int at) const { return ubidi_getLevelAt(Directions, at) % 2 == 1; }

    // Calls `use(begin, end)` for each piece of the range with one look, one font and one direction.
    template <class Use>
    void ForEachPiece(int begin, int end, Use use) const {
        for (int from = begin; from < end;) {
            int to = from + 1;
            const auto isLike = [&](int at) {
                const auto a = std::size_t(from), b = std::size_t(at);
                return Rich.LookOf[a] == Rich.LookOf[b] && Fonts[a] == Fonts[b] && Fonts[a] &&
                       IsRightToLeft(from) == IsRightToLeft(at);
            };
            while (to < end && isLike(to)) ++to;
            use(from, to);
            from = to;
        }
    }

    std::u16string_view Part(int begin, int end) const {
        return std::u16string_view(Rich.Text).substr(std::size_t(begin), std::size_t(end - begin));
    }

    void Measure() {
        Advances.resize(Rich.Text.size());
        ForEachPiece(0, Length(), [&](int begin, int end) {
            const Font* font = Fonts[std::size_t(begin)];
            if (font) {
                const std::vector<float> advances = font->Advances(Part(begin, end), IsRightToLeft(begin));
                std::copy(advances.begin(), advances.end(), Advances.begin() + begin);
            } else if (const Sprite* picture = PictureOf(*LookAt(begin).Tags)) {
                Advances[std::size_t(begin)] = pictureHeight * picture->Size().X / picture->Size().Y;
            }
        });
        for (int at = 0; at < Length(); ++at) {
            if (Rich.Text[std::size_t(at)] == '\n') Advances[std::size_t(at)] = 0;
        }
    }

    void FindBreaks() {
        BreaksBefore.assign(Rich.Text.size() + 1, false);
        UErrorCode error = U_ZERO_ERROR;
        UBreakIterator* breaks = ubrk_open(UBRK_LINE, "", Rich.Text.data(), Length(), &error);
        if (U_FAILURE(error)) throw Error(std::string("The text has no lines: ") + u_errorName(error));
        for (int at = ubrk_first(breaks); at != UBRK_DONE; at = ubrk_next(breaks))
            BreaksBefore[std::size_t(at)] = true;
        ubrk_close(breaks);
    }

    // Breaks the text for the current size.
    void BreakLines() {
        Lines.clear();
        const float limit = Style.IsWrapped ? Area.X * 1.0001f + 0.01f : Unlimited;
        int begin = 0, lastBreak = 0;
        float width = 0;         // with the blanks at the end
        float visibleWidth = 0;  // without
        const auto end = [&](int at) {
            Lines.push_back({begin, at});
            begin = at;
        };
        for (int at = 0; at < Length(); ++at) {
            const char16_t letter = Rich.Text[std::size_t(at)];
            if (BreaksBefore[std::size_t(at)] && at > begin) lastBreak = at;
            width += AdvanceAt(at);
            if (!IsBlank(letter)) visibleWidth = width;
            if (letter == '\n') {
                end(at + 1);
                width = visibleWidth = 0;
            } else if (visibleWidth > limit && !IsBlank(letter) && at > begin) {
                // A word that is wider than the line is broken anywhere.
                end(lastBreak > begin ? lastBreak : at);
                at = begin - 1;
                width = visibleWidth = 0;
            }
        }
        if (begin < Length() || Lines.empty() || Rich.Text.back() == '\n') end(Length());
        for (Line& line : Lines) MeasureLine(line);
    }

    int VisibleEnd(const Line& line) const {
        int end = line.End;
        while (end > line.Begin && IsBlank(Rich.Text[std::size_t(end - 1)])) --end;
        return end;
    }

    void MeasureLine(Line& line) const {
        line.Width = line.Ascent = line.Descent = 0;
        for (int at = line.Begin; at < VisibleEnd(line); ++at) line.Width += AdvanceAt(at);
        const auto reach = [&](const Font& font, float size) {
            line.Ascent = std::max(line.Ascent, font.Ascent() * size);
            line.Descent = std::max(line.Descent, font.Descent() * size);
        };
        for (int at = line.Begin; at < line.End; ++at) {
            if (const Font* font = Fonts[std::size_t(at)]) reach(*font, LookAt(at).Factor * Size);
        }
        if (line.Ascent == 0) reach(BaseFont(), Size);
    }

    float HeightOf(const Line& line) const { return (line.Ascent + line.Descent) * Style.LineSpacing; }
    float Height() const {
        float height = 0;
        for (const Line& line : Lines) height += HeightOf(line);
        return height;
    }
    bool Fits() const {
        const float widest = std::max_element(Lines.begin(), Lines.end(), [](const Line& a, const Line& b) {
                                 return a.Width < b.Width;
                             })->Width;
        return Height() <= Area.Y + 0.01f && widest <= Area.X * 1.0001f + 0.01f;
    }

    void ChooseSize() {
        Size = Style.Size;
        if (!Style.IsSizeAutomatic) return BreakLines();
        // Half a unit more or less is not seen.
        const auto fits = [&](float size) {
            Size = size;
            BreakLines();
            // A word broken in two would fit any width.
            const bool hasWholeWords = std::all_of(Lines.begin(), Lines.end(), [&](const Line& line) {
                return BreaksBefore[std::size_t(line.End)];
            });
            return hasWholeWords && Fits();
        };
        if (fits(Style.MaximumSize)) return;
        float low = Style.MinimumSize, high = Style.MaximumSize;
        while (high - low > 0.5f) {
            const float middle = (low + high) / 2;
            (fits(middle) ? low : high) = middle;
        }
        Size = low;
        BreakLines();
    }

    // Takes away what does not fit the area.
    void CutOverflow() {
        if (Style.Overflow == TextOverflow::Show) return;
        float height = HeightOf(Lines.front());
        std::size_t count = 1;
        while (count < Lines.size() && height + HeightOf(Lines[count]) <= Area.Y + 0.01f) {
            height += HeightOf(Lines[count++]);
        }
        const bool losesLines = count < Lines.size();
        Lines.resize(count);
        for (Line& line : Lines) {
            const bool isLast = &line == &Lines.back();
            if (line.Width <= Area.X + 0.01f && !(isLast && losesLines)) continue;
            IsCut = true;
            line.HasEllipsis = Style.Overflow == TextOverflow::Ellipsis;
            const float rest = Area.X - (line.HasEllipsis ? EllipsisWidth() : 0);
            line.End = VisibleEnd(line);
            MeasureLine(line);
            while (line.End > line.Begin && line.Width > rest) {
                line.Width -= AdvanceAt(--line.End);
            }
            if (line.HasEllipsis) line.Width += EllipsisWidth();
        }
    }
    float EllipsisWidth() const { return BaseFont().Advances(u"\u2026", false)[0] * Size; }

    void PlaceLines() {
        float width = 0;
        for (const Line& line : Lines) width = std::max(width, line.Width);
        Extent = {width, Height()};
        const Vec2 area{std::isfinite(Area.X) ? Area.X : Extent.X, std::isfinite(Area.Y) ? Area.Y : Extent.Y};
        const float free = area.Y - Extent.Y;
        float top = area.Y - (Style.Vertical == VerticalAlignment::Top      ? 0
                              : Style.Vertical == VerticalAlignment::Middle ? free / 2
                                                                            : free);
        for (Line& line : Lines) {
            line.Baseline = top - line.Ascent - (HeightOf(line) - line.Ascent - line.Descent) / 2;
            top -= HeightOf(line);
            const float rest = area.X - line.Width;
            const float left = Style.Horizontal == HorizontalAlignment::Left     ? 0
                               : Style.Horizontal == HorizontalAlignment::Center ? rest / 2
                                                                                 : rest;
            line.Left = left;
            PlaceRuns(line, left);
        }
    }

    void PlaceRuns(Line& line, float left) {
        line.FirstRun = int(Runs.size());
        const auto add = [&](Run run) {
            run.Origin = {left, line.Baseline};
            left += run.Width;
            Runs.push_back(std::move(run));
        };
        const Run ellipsis{line.End, line.End, &BaseFont(), -1, false, {}, EllipsisWidth(), u"\u2026"};
        const int end = VisibleEnd(line);
        const bool isRightToLeft = end > line.Begin && ubidi_getParaLevel(Directions) % 2 == 1;
        if (line.HasEllipsis && isRightToLeft) add(ellipsis);
        if (end > line.Begin) {
            // Stretches of one direction, from the left.
            UErrorCode error = U_ZERO_ERROR;
            UBiDi* visual = ubidi_open();
            ubidi_setLine(Directions, line.Begin, end, visual, &error);
            const int count = U_FAILURE(error) ? 0 : ubidi_countRuns(visual, &error);
            for (int i = 0; i < count; ++i) {
                int start = 0, length = 0;
                const bool isBackward = ubidi_getVisualRun(visual, i, &start, &length) == UBIDI_RTL;
                std::vector<Run> runs;
                ForEachPiece(line.Begin + start, line.Begin + start + length, [&](int from, int to) {
                    float width = 0;
                    for (int at = from; at < to; ++at) width += AdvanceAt(at);
                    runs.push_back({from,
                                    to,
                                    Fonts[std::size_t(from)],
                                    Rich.LookOf[std::size_t(from)],
                                    isBackward,
                                    {},
                                    width,
                                    std::u16string(Part(from, to))});
                });
                if (isBackward) std::reverse(runs.begin(), runs.end());
                for (Run& run : runs) add(std::move(run));
            }
            ubidi_close(visual);
        }
        if (line.HasEllipsis && !isRightToLeft) add(ellipsis);
        line.EndRun = int(Runs.size());
    }

    float SizeOf(const Run& run) const {
        return run.Look < 0 ? Size : Size * Looks[std::size_t(run.Look)].Factor;
    }
    const Material* StyleOf(const Run& run) const {
        return (run.Look < 0 ? Style.Material : Looks[std::size_t(run.Look)].Style).Get();
    }
    Color ColorOf(const Run& run, Color color) const {
        const auto tint = run.Look < 0 ? std::nullopt : Looks[std::size_t(run.Look)].Tags->Tint;
        return tint ? tint->WithAlpha(tint->A * color.A) : color;
    }

    // Draws the letters of a run, fatter by `outline` times their size.
    void DrawLetters(Painter& painter, const Affine& transform, const Run& run, Color color, float outline,
                     bool isOutlineOnly) const {
        if (color.A <= 0 || run.Width <= 0) return;
        const float size = SizeOf(run);
        // Eighths of a pixel: letters and layout then agree even in long lines.
        constexpr float steps = 8;
        const int wanted = std::clamp(int(std::lround(size * transform.ScaleY() * steps)), 8, 4096);
        const auto letteringFor = [&](int inSteps) {
            const float pixels = float(inSteps) / steps;
            const bool isItalic =
                Style.IsItalic || (run.Look >= 0 && Looks[std::size_t(run.Look)].Tags->IsItalic);
            return Lettering{pixels, outline * pixels, isOutlineOnly, isItalic, run.IsRightToLeft};
        };
        const Lettering lettering = letteringFor(wanted);
        const int form = int(std::lround(outline * 1000)) * 8 + isOutlineOnly * 4 + lettering.IsItalic * 2 +
                         lettering.IsRightToLeft;
        const auto found = TextureCache::Get({run.Letters->Id(), form, run.Text}, wanted, wanted,
                                             [&] { return run.Letters->Draw(run.Text, lettering); });

        const Vec2 corner = run.Letters->OriginOf(letteringFor(found.Width));
        const auto width = float(found.Texture->Width()), height = float(found.Texture->Height());
        const Rect area{-corner.X, corner.Y - height, width, height};
        if (transform.IsUpright() && transform.AxisX.X > 0 && transform.AxisY.Y > 0 &&
            found.Width == wanted) {
            // Pixel on pixel is sharp.
            const Vec2 origin = transform.Apply(run.Origin);
            painter.DrawTexture(found.Texture, area,
                                Affine::Moved({std::round(origin.X), std::round(origin.Y)}), color);
            return;
        }
        const float scale = size * steps / float(found.Width);
        painter.DrawTexture(found.Texture, area,
                            transform * Affine::Moved(run.Origin) * Affine::Scaled(scale, scale), color);
    }

    void DrawShadow(Painter& painter, const Affine& transform, const Run& run, float alpha) const {
        const Material* material = StyleOf(run);
        if (!run.Letters || !material || !material->IsKeywordEnabled("UNDERLAY_ON")) return;
        const MaterialProperties& style = material->Properties;
        const Color color = style.GetColor("_UnderlayColor", {0, 0, 0, 0.5f});
        const Vec2 shift =
            Vec2{style.GetFloat("_UnderlayOffsetX"), style.GetFloat("_UnderlayOffsetY", -0.08f)} *
            SizeOf(run);
        DrawLetters(painter, transform * Affine::Moved(shift), run, color.WithAlpha(color.A * alpha),
                    style.GetFloat("_OutlineWidth") + style.GetFloat("_UnderlayDilate"), false);
    }

    void DrawOutline(Painter& painter, const Affine& transform, const Run& run, float alpha) const {
        const Material* material = StyleOf(run);
        const float width = material ? material->Properties.GetFloat("_OutlineWidth") : 0;
        if (!run.Letters || width <= 0) return;
        const Color color = material->Properties.GetColor("_OutlineColor", {0, 0, 0, 1});
        DrawLetters(painter, transform, run, color.WithAlpha(color.A * alpha), width, true);
    }

    void DrawFace(Painter& painter, const Affine& transform, const Run& run, Color color) const {
        if (run.Letters) {
            const Material* material = StyleOf(run);
            const Color face = material ? material->Properties.GetColor("_FaceColor") : Color();
            DrawLetters(painter, transform, run, ColorOf(run, color) * face, 0, false);
        } else if (const Sprite* picture = PictureOf(*Looks[std::size_t(run.Look)].Tags)) {
            const float size = SizeOf(run);
            painter.DrawSprite(
                *picture, {run.Origin.X, run.Origin.Y - pictureDepth * size, run.Width, pictureHeight * size},
                transform, {.Tint = Color().WithAlpha(color.A)});
        }
    }

    const Line& LineOf(int at) const {
        const auto found =
            std::find_if(Lines.begin(), Lines.end(), [&](const Line& line) { return at < line.End; });
        return found == Lines.end() ? Lines.back() : *found;
    }

    float CaretX(const Line& line, int at) const {
        const auto widthOf = [&](int begin, int end) {
            float width = 0;
            for (int i = begin; i < end; ++i) width += AdvanceAt(i);
            return width;
        };
        for (int i = line.FirstRun; i < line.EndRun; ++i) {
            const Run& run = Runs[std::size_t(i)];
            const bool isLast = run.End == VisibleEnd(line);
            if (at < run.Begin || at > run.End || (at == run.End && !isLast)) continue;
            const float before = widthOf(run.Begin, at);
            return run.Origin.X + (run.IsRightToLeft ? run.Width - before : before);
        }
        // Among the blanks at the end, which take part in no alignment.
        return line.Left + line.Width + widthOf(VisibleEnd(line), at);
    }

    const Run* RunAt(Vec2 point) const {
        for (const Line& line : Lines) {
            if (point.Y > line.Baseline + line.Ascent || point.Y < line.Baseline - line.Descent) continue;
            for (int i = line.FirstRun; i < line.EndRun; ++i) {
                const Run& run = Runs[std::size_t(i)];
                if (point.X >= run.Origin.X && point.X <= run.Origin.X + run.Width) return &run;
            }
        }
        return nullptr;
    }
};

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 area)
    : _content(std::make_unique<Content>()) {
    Content& content = *_content;
    content.Style = style;
    content.Area = area;
    content.Rich = style.IsRich ? RichText::Parse(text) : RichText::Plain(text);
    content.ChooseLooks();
    content.ChooseFonts();
    content.FindDirections();
    content.Measure();
    content.FindBreaks();
    content.ChooseSize();
    content.CutOverflow();
    content.PlaceLines();
}
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;
TextLayout::~TextLayout() = default;

Vec2 TextLayout::Size() const { return _content->Extent; }
float TextLayout::FontSize() const { return _content->Size; }
int TextLayout::LineCount() const { return int(_content->Lines.size()); }
bool TextLayout::IsCut() const { return _content->IsCut; }

std::string TextLayout::LinkAt(Vec2 point) const {
    const Run* run = _content->RunAt(point);
    return run && run->Look >= 0 ? _content->Looks[std::size_t(run->Look)].Tags->Link : "";
}

Vec2 TextLayout::CaretAt(int place) const {
    const std::string text = ToUtf8(_content->Rich.Text);
    const auto before = ToUtf16(std::string_view(text).substr(0, std::size_t(std::max(place, 0))));
    const Line& line = _content->LineOf(int(before.size()));
    return {_content->CaretX(line, int(before.size())), line.Baseline - line.Descent};
}

int TextLayout::PlaceAt(Vec2 point) const {
    const auto& lines = _content->Lines;
    const auto found = std::find_if(lines.begin(), lines.end(), [&](const Line& line) {
        return point.Y >= line.Baseline - line.Descent;
    });
    const Line& line = found == lines.end() ? lines.back() : *found;
    int nearest = line.Begin;
    const auto distance = [&](int at) { return std::abs(_content->CaretX(line, at) - point.X); };
    const std::u16string& text = _content->Rich.Text;
    for (int at = line.Begin + 1; at <= line.End; ++at) {
        const auto index = std::size_t(at);
        if (text[index - 1] == '\n') break;
        const bool isInLetter = at < line.End && _content->Advances[index] == 0 && text[index] != '\n';
        if (!isInLetter && distance(at) < distance(nearest)) nearest = at;
    }
    return int(ToUtf8(_content->Part(0, nearest)).size());
}

void TextLayout::Draw(Painter& painter, const Affine& transform, Color color) const {
    // Layer by layer, so that no outline covers the letter beside it.
    for (const Run& run : _content->Runs) _content->DrawShadow(painter, transform, run, color.A);
    for (const Run& run : _content->Runs) _content->DrawOutline(painter, transform, run, color.A);
    for (const Run& run : _content->Runs) _content->DrawFace(painter, transform, run, color);
}

std::string TextLayout::PlainTextOf(std::string_view richText) {
    std::u16string text = RichText::Parse(richText).Text;
    std::erase(text, RichText::PictureLetter);
    return ToUtf8(text);
}

}  // namespace ombrik

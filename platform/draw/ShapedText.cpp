/*
 * Prepares a text for layout at any size. The constructor splits it into letters and looks, then
 * chooses fonts, finds directions, measures and finds breaks. This order matters: measuring goes
 * piece by piece, and a piece is cut wherever font, look or direction changes. The results lie in
 * arrays that share the index of the UTF-16 unit, and PiecesOfLine later cuts a single line out of
 * them in the order of the screen. ICU keeps pointing at the text it analysed, so that must not
 * change afterwards.
 */
#include "platform/draw/ShapedText.h"

#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/draw/Font.h"
#include "platform/draw/FontTable.h"
#include "platform/draw/Material.h"
#include "platform/draw/RichText.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/TextLayout.h"

namespace ombrik {

namespace {

// ICU calls do nothing once their error is set, so several can run in a row and be checked
// together at the end.
void Check(UErrorCode error) {
    if (U_FAILURE(error)) throw Error(std::string("A text cannot be laid out: ") + u_errorName(error));
}

// Null when there is no such asset: names of materials come with translated texts.
template <class T>
Ref<T> FindAsset(const std::string& path) {
    return Assets::Exists(path) ? Assets::Load<T>(path) : nullptr;
}

ShapedText::Look LookOf(const RichText::Look& tags, const TextStyle& style) {
    ShapedText::Look look;
    look.Base =
        &FontTable::Current().Find(tags.Font.empty() ? style.Font : tags.Font, style.IsBold || tags.IsBold);
    // A part wins over a length, and a length becomes a part: 30 in a style of size 20 gives 1.5.
    look.Size = tags.SizePart.value_or(tags.Size ? *tags.Size / style.Size : 1);
    look.IsItalic = style.IsItalic || tags.IsItalic;
    look.Tint = tags.Tint;
    look.Link = tags.Link;
    if (!tags.Material.empty()) look.Material = FindAsset<Material>("materials/" + tags.Material);
    // A material that a tag names but that does not exist falls back to that of the style.
    if (!look.Material) look.Material = style.Material;
    if (tags.Sprite >= 0) {
        const auto sheet = style.Sprites ? style.Sprites : FindAsset<SpriteSheet>("fonts/Icons");
        const auto index = std::size_t(tags.Sprite);
        // A number beyond the sheet leaves the picture null, and Measure then gives it no width.
        if (sheet && index < sheet->Sprites.size()) look.Picture = sheet->Sprites[index];
    }
    return look;
}

}  // namespace

ShapedText::ShapedText(std::string_view text, const TextStyle& style)
    : _directions(ubidi_open(), ubidi_close) {
    RichText rich = style.IsRich ? RichText::Parse(text) : RichText::Plain(text);
    // All looks have to be there before the steps below, which tell looks apart by their address
    // in this list.
    for (const RichText::Look& tags : rich.Looks) _looks.push_back(ombrik::LookOf(tags, style));
    _text = std::move(rich.Text);
    _lookOf = std::move(rich.LookOf);
    ChooseFonts();
    FindDirections(style.IsRightToLeft);
    Measure();
    FindBreaks();
}

std::u16string_view ShapedText::Part(int begin, int end) const {
    return std::u16string_view(_text).substr(std::size_t(begin), std::size_t(end - begin));
}

bool ShapedText::IsBlank(int at) const { return u_isUWhiteSpace(_text[std::size_t(at)]) != 0; }

void ShapedText::ChooseFonts() {
    const Font* before = nullptr;
    for (int at = 0; at < Length(); ++at) {
        UChar32 letter;
        // Reads the whole letter from either half of a surrogate pair, so both units are looked up
        // as the same letter.
        U16_GET(_text.data(), 0, at, Length(), letter);
        // Blanks and marks stay with the letter before them, so that it is shaped together with them.
        const bool isFollower = IsBlank(at) || u_charType(letter) == U_NON_SPACING_MARK;
        const bool isSameLook = at > 0 && &LookAt(at) == &LookAt(at - 1);
        if (letter == RichText::PictureLetter) {
            // A picture has no font, and a blank or mark behind it must look for its own.
            before = nullptr;
        } else if (!(before && isFollower && isSameLook &&
                     (before->Has(char32_t(letter)) || IsLineEnd(at)))) {
            before = &FontTable::Current().FindFor(char32_t(letter), *LookAt(at).Base);
        }
        _fonts.push_back(before);
    }
}

void ShapedText::FindDirections(bool isRightToLeft) {
    UErrorCode error = U_ZERO_ERROR;
    // A sign belongs to its number, and stands before it in every direction; that of percent behind it.
    const auto classOf = [](const void*, UChar32 letter) {
        const bool isSign = letter == '+' || letter == '-' || letter == '%';
        return isSign ? U_EUROPEAN_NUMBER : U_BIDI_CLASS_DEFAULT;
    };
    ubidi_setClassCallback(_directions.get(), classOf, nullptr, nullptr, nullptr, &error);
    // Without the flag the first letter decides.
    ubidi_setPara(_directions.get(), _text.data(), Length(), isRightToLeft ? 1 : UBIDI_DEFAULT_LTR, nullptr,
                  &error);
    Check(error);
}

bool ShapedText::IsRightToLeft() const { return ubidi_getParaLevel(_directions.get()) % 2 == 1; }

// Cuts where anything changes that shaping depends on. A picture has no font and so gets a piece
// to itself even beside another picture; Measure relies on this when it writes a single advance
// for it.
std::vector<ShapedText::Piece> ShapedText::PiecesOf(int begin, int end) const {
    const auto levelAt = [&](int at) { return ubidi_getLevelAt(_directions.get(), at); };
    std::vector<Piece> pieces;
    for (int at = begin; at < end; ++at) {
        const bool isNew = at == begin || !FontAt(at) || FontAt(at) != FontAt(at - 1) ||
                           &LookAt(at) != &LookAt(at - 1) || levelAt(at) != levelAt(at - 1);
        if (isNew) pieces.push_back({at, at, FontAt(at), &LookAt(at), levelAt(at) % 2 == 1});
        pieces.back().End = at + 1;
    }
    return pieces;
}

std::vector<ShapedText::Piece> ShapedText::PiecesOfLine(int begin, int end) const {
    // ICU refuses an empty range with an error, but an empty line is nothing unusual.
    if (begin >= end) return {};
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UBiDi, void (*)(UBiDi*)> line(ubidi_open(), ubidi_close);
    ubidi_setLine(_directions.get(), begin, end, line.get(), &error);
    const int count = ubidi_countRuns(line.get(), &error);
    Check(error);
    std::vector<Piece> all;
    for (int i = 0; i < count; ++i) {
        int start = 0, length = 0;
        const bool isBackward = ubidi_getVisualRun(line.get(), i, &start, &length) == UBIDI_RTL;
        // Runs come from left to right, with places counted from the start of the line: for a line
        // from 10, a run at 3 of length 4 covers 13 to 17. Its pieces come in the order of
        // reading, so those of a backward run are turned round, while the letters within a piece
        // keep their order.
        std::vector<Piece> pieces = PiecesOf(begin + start, begin + start + length);
        if (isBackward) std::ranges::reverse(pieces);
        all.insert(all.end(), pieces.begin(), pieces.end());
    }
    return all;
}

void ShapedText::Measure() {
    _advances.resize(_text.size());
    for (const Piece& piece : PiecesOf(0, Length())) {
        float* advances = _advances.data() + piece.Begin;
        if (piece.Letters) {
            const auto measured = piece.Letters->Advances(LettersOf(piece), piece.IsRightToLeft);
            // Skips the advance of the joiner that LettersOf may have put in front. For three
            // units joined on both sides, five advances are measured and the middle three are
            // taken.
            const auto begin = measured.begin() + IsJoinedBefore(piece.Begin);
            std::transform(begin, begin + (piece.End - piece.Begin), advances,
                           [&](float advance) { return advance * piece.Look->Size; });
        } else if (const Ref<Sprite> picture = piece.Look->Picture) {
            *advances = PictureHeight * piece.Look->Size * picture->Size().X / picture->Size().Y;
        }
    }
    // A line end takes no room, whatever the font says about it.
    for (int at = 0; at < Length(); ++at) {
        if (IsLineEnd(at)) _advances[std::size_t(at)] = 0;
    }
}

std::vector<bool> ShapedText::PlacesBetween(int breakType, const char* locale) const {
    // One more than there are units, since the end of the text is a boundary too.
    std::vector<bool> places(_text.size() + 1);
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UBreakIterator, void (*)(UBreakIterator*)> breaks(
        ubrk_open(UBreakIteratorType(breakType), locale, _text.data(), Length(), &error), ubrk_close);
    Check(error);
    for (int at = ubrk_first(breaks.get()); at != UBRK_DONE; at = ubrk_next(breaks.get())) {
        places[std::size_t(at)] = true;
    }
    return places;
}

void ShapedText::FindBreaks() {
    _breaksBefore = PlacesBetween(UBRK_LINE);
    // "10 %" stays together, as several languages write it.
    for (std::size_t at = 1; at < _text.size(); ++at) {
        if (_text[at] == u'%' && _text[at - 1] == u' ') _breaksBefore[at] = false;
    }
    const auto isKana = [](char16_t letter) { return letter >= 0x3041 && letter <= 0x30FF; };
    // One kana is enough to treat the whole text as Japanese. Other texts copy the ordinary
    // breaks, which is why the correction for percent signs comes first.
    _phraseStarts =
        std::ranges::any_of(_text, isKana) ? PlacesBetween(UBRK_LINE, "ja@lw=phrase") : _breaksBefore;
    _letterStarts = PlacesBetween(UBRK_CHARACTER);
}

// In Arabic and its kin, where a letter's form depends on those beside it. Marks don't count.
bool ShapedText::IsJoinedBefore(int at) const {
    const auto typeOf = [&](int place) {
        return u_getIntPropertyValue(_text[std::size_t(place)], UCHAR_JOINING_TYPE);
    };
    int before = at - 1, after = at;
    while (before >= 0 && typeOf(before) == U_JT_TRANSPARENT) --before;
    while (after < Length() && typeOf(after) == U_JT_TRANSPARENT) ++after;
    // At either end of the text there is no neighbour, so at may be 0 or the length.
    if (before < 0 || after >= Length()) return false;
    const int first = typeOf(before), second = typeOf(after);
    // The first letter must connect onward and the second backward. Beh before alef is joined, as
    // alef connects to what precedes it; alef before beh is not, as alef never connects onward.
    return (first == U_JT_DUAL_JOINING || first == U_JT_LEFT_JOINING || first == U_JT_JOIN_CAUSING) &&
           (second == U_JT_DUAL_JOINING || second == U_JT_RIGHT_JOINING || second == U_JT_JOIN_CAUSING);
}

std::u16string ShapedText::LettersOf(const Piece& piece) const {
    constexpr char16_t joiner = 0x200D;
    std::u16string letters(Part(piece.Begin, piece.End));
    // Both questions are asked of the whole text, not of the piece. So a word whose colour changes
    // in the middle keeps its joined forms, although its parts are shaped separately.
    if (IsJoinedBefore(piece.End)) letters += joiner;
    if (IsJoinedBefore(piece.Begin)) letters.insert(letters.begin(), joiner);
    return letters;
}

}  // namespace ombrik

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

struct UBiDi;

namespace ombrik {

class Font;
class Material;
class Sprite;
struct TextStyle;

// All about a text that does not depend on its size: which font shows a letter, how wide it is, in which
// direction it runs and where a line may end. Places are units of UTF-16, lengths are parts of the text's
// size.
class ShapedText {
public:
    struct Look {
        const Font* Base;
        float Size;  // 0.5 for half as large as the text
        bool IsItalic;
        std::optional<Color> Tint;
        Ref<ombrik::Material> Material;
        Ref<Sprite> Picture;  // instead of a letter
        std::string Link;
    };
    // A stretch with one look, one font and one direction.
    struct Piece {
        int Begin, End;
        const Font* Letters;  // null for a picture
        const ombrik::ShapedText::Look* Look;
        bool IsRightToLeft;
    };

    ShapedText(std::string_view text, const TextStyle& style);

    const std::u16string& Text() const { return _text; }
    int Length() const { return static_cast<int>(_text.size()); }
    std::u16string_view Part(int begin, int end) const;
    bool IsBlank(int at) const;
    bool IsLineEnd(int at) const { return _text[static_cast<std::size_t>(at)] == '\n'; }
    bool CanBreakBefore(int at) const { return _breaksBefore[static_cast<std::size_t>(at)]; }
    // Where lines should rather end: Japanese may be broken nearly everywhere, but reads badly inside of a word.
    bool IsPhraseStart(int at) const { return _phraseStarts[static_cast<std::size_t>(at)]; }
    // False inside of what a reader takes for one letter: marks, emojis and their parts.
    bool IsLetterStart(int at) const { return _letterStarts[static_cast<std::size_t>(at)]; }

    // How far it moves the pen; 0 for what melts into the letter before.
    float AdvanceAt(int at) const { return _advances[static_cast<std::size_t>(at)]; }
    const Look& LookAt(int at) const {
        return _looks[static_cast<std::size_t>(_lookOf[static_cast<std::size_t>(at)])];
    }
    const Font* FontAt(int at) const { return _fonts[static_cast<std::size_t>(at)]; }

    bool IsRightToLeft() const;  // the text as a whole
    // The pieces of one line, from the left.
    std::vector<Piece> PiecesOfLine(int begin, int end) const;
    // The text of a piece, as fonts need it: invisible joiners stand for the neighbours that its letters are
    // written together with.
    std::u16string LettersOf(const Piece& piece) const;

    static constexpr float PictureHeight = 1.1f;
    static constexpr float PictureDepth = 0.2f;  // below the baseline

private:
    std::vector<Piece> PiecesOf(int begin, int end) const;  // in the order of reading
    void ChooseFonts();
    void FindDirections(bool isRightToLeft);
    void Measure();
    void FindBreaks();
    std::vector<bool> PlacesBetween(int breakType, const char* locale = "") const;
    bool IsJoinedBefore(int at) const;

    std::u16string _text;
    std::vector<Look> _looks;
    std::vector<int> _lookOf;
    std::vector<const Font*> _fonts;
    std::vector<float> _advances;
    std::vector<bool> _breaksBefore;
    std::vector<bool> _phraseStarts;
    std::vector<bool> _letterStarts;
    std::unique_ptr<UBiDi, void (*)(UBiDi*)> _directions;
};

}  // namespace ombrik

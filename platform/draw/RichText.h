#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Geometry.h"

namespace ombrik {

// A text with its tags taken out and turned into the looks of its letters.
struct RichText {
    struct Look {
        std::optional<Color> Tint;
        std::optional<float> Size;      // a length...
        std::optional<float> SizePart;  // ...or a part of the text's size
        bool IsBold = false;
        bool IsItalic = false;
        bool IsUppercase = false;
        std::string Font;
        std::string Material;
        std::string Link;
        int Sprite = -1;  // the letter stands for this picture
    };
    // Stands for an inline picture.
    static constexpr char16_t PictureLetter = 0xFFFC;

    std::u16string Text;
    std::vector<Look> Looks;
    std::vector<int> LookOf;  // for each unit of the text, its place in Looks

    static RichText Parse(std::string_view text);
    static RichText Plain(std::string_view text);  // tags are text like any other

private:
    void Append(std::string_view text, const Look& look);
};

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

}  // namespace ombrik

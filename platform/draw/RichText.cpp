/*
 * Turns text with tags into UTF-16 text in which every unit has a look. Parse walks from bracket
 * to bracket, keeps the list of open tags, and hands each stretch between tags to Append with the
 * look that held there. Append stores that look once and notes its index for every unit it adds.
 * Whatever is not a known, well-formed tag stays in the text as it was written.
 */
#include "platform/draw/RichText.h"

#include <unicode/unistr.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

#include "platform/core/Error.h"

namespace ombrik {

namespace {

constexpr std::array<std::pair<std::string_view, std::string_view>, 14> ColorNames{{
    {"black", "#000000"},
    {"white", "#FFFFFF"},
    {"grey", "#808080"},
    {"gray", "#808080"},
    {"red", "#FF0000"},
    {"green", "#008000"},
    {"blue", "#0000FF"},
    {"yellow", "#FFEB04"},
    {"orange", "#FF8000"},
    {"purple", "#A020F0"},
    {"cyan", "#00FFFF"},
    {"magenta", "#FF00FF"},
    {"lightblue", "#ADD8E6"},
    {"brown", "#A52A2A"},
}};

// Color::FromText goes first, and the names are tried only when it throws. They must match
// exactly, in lower case.
std::optional<Color> ReadColor(std::string_view text) {
    try {
        return Color::FromText(text);
    } catch (const Error&) {
        for (const auto& [name, value] : ColorNames) {
            if (name == text) return Color::FromText(value);
        }
        return {};
    }
}

// Reads a length or an index. Others than 0 to 10,000 are mistakes.
std::optional<float> ReadNumber(std::string_view text) {
    float number = 0;
    const auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be used up, so "12px" is no number. Neither is "nan", which fails the
    // comparisons below.
    const bool isWhole = result.ec == std::errc() && result.ptr == text.data() + text.size();
    return isWhole && number >= 0 && number < 10'000 ? std::optional(number) : std::nullopt;
}

// A tag such as <font="NotoSans" material="Outline">: its name, its value and its attributes.
struct Tag {
    // These are views into the text that is parsed, which must outlive the tag.
    std::string_view Name;
    std::string_view Value;
    std::vector<std::pair<std::string_view, std::string_view>> Attributes;
    bool IsEnd = false;

    // Takes what stands between the brackets. An attribute without a value is dropped, so "br /"
    // reads as plain "br".
    explicit Tag(std::string_view text) {
        if (text.starts_with('/')) {
            IsEnd = true;
            text.remove_prefix(1);
        }
        Name = TakeName(text);
        if (text.starts_with('=')) Value = TakeValue(text);
        while (text.starts_with(' ')) {
            text.remove_prefix(1);
            const std::string_view attribute = TakeName(text);
            if (text.starts_with('=')) Attributes.emplace_back(attribute, TakeValue(text));
        }
        // Something is left only when it follows a closing quote directly, as in size="5"x.
        // Without a name the tag matches nothing and remains visible.
        if (!text.empty()) Name = {};
    }

    std::string_view Attribute(std::string_view name) const {
        for (const auto& [each, value] : Attributes) {
            if (each == name) return value;
        }
        return {};
    }

private:
    static std::string_view TakeName(std::string_view& text) {
        const auto end = std::min(text.find_first_of("= "), text.size());
        const std::string_view name = text.substr(0, end);
        text.remove_prefix(end);
        return name;
    }
    static std::string_view TakeValue(std::string_view& text) {
        text.remove_prefix(1);
        const bool isQuoted = text.starts_with('"');
        if (isQuoted) text.remove_prefix(1);
        const auto end = std::min(text.find(isQuoted ? '"' : ' '), text.size());
        const std::string_view value = text.substr(0, end);
        // Skips the closing quote as well. If that is missing, the value runs to the end, and the
        // limit keeps the prefix from exceeding the text.
        text.remove_prefix(std::min(end + (isQuoted ? 1 : 0), text.size()));
        return value;
    }
};

// Changes the look as the tag says. Returns false for an unknown tag.
bool Apply(const Tag& tag, RichText::Look& look) {
    // The look may already be changed when this returns false, which is why Parse passes a copy
    // and drops it then.
    if (tag.Name == "color") {
        look.Tint = ReadColor(tag.Value);
        return look.Tint.has_value();
    }
    if (tag.Name == "size") {
        const bool isPart = tag.Value.ends_with('%');
        const auto number = ReadNumber(tag.Value.substr(0, tag.Value.size() - (isPart ? 1 : 0)));
        if (!number) return false;
        // Only one of the two sizes is ever set, so the innermost tag wins: "150%" gives a part of
        // 1.5 and clears an absolute size.
        look.Size = isPart ? std::nullopt : number;
        look.SizePart = isPart ? std::optional(*number / 100) : std::nullopt;
        return true;
    }
    if (tag.Name == "font") {
        look.Font = tag.Value;
        // A font tag without a material also clears that of a font tag around it.
        look.Material = tag.Attribute("material");
        return !tag.Value.empty();
    }
    if (tag.Name == "link") {
        look.Link = tag.Value;
        return !tag.Value.empty();
    }
    // The tags below take no value: <b=1> stays in the text.
    if (!tag.Value.empty()) return false;
    if (tag.Name == "b") return look.IsBold = true;
    if (tag.Name == "i") return look.IsItalic = true;
    if (tag.Name == "uppercase") return look.IsUppercase = true;
    return false;
}

// Has to list the same names as Apply. An end tag that is missing here is shown as text.
bool IsStyling(std::string_view name) {
    constexpr std::array names{"color", "size", "font", "link", "b", "i", "uppercase"};
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

std::u16string ToUtf16(std::string_view text) {
    const auto converted = icu::UnicodeString::fromUTF8({text.data(), int(text.size())});
    return {converted.getBuffer(), std::size_t(converted.length())};
}

std::string ToUtf8(std::u16string_view text) {
    std::string converted;
    // The first argument says that the text need not end with a zero, as a view gives no such
    // promise.
    icu::UnicodeString(false, text.data(), int(text.size())).toUTF8String(converted);
    return converted;
}

void RichText::Append(std::string_view text, const Look& look) {
    // Parse often passes nothing, such as between two adjacent tags; this keeps unused looks out
    // of the list.
    if (text.empty()) return;
    std::u16string added = ToUtf16(text);
    std::ranges::replace(added, u'\t', u' ');  // no font has a picture of a tabulator
    if (look.IsUppercase) {
        // Capitals can be longer, as "ß" becomes "SS", so the looks are assigned by the final
        // length.
        const auto upper = icu::UnicodeString(added.data(), int(added.size())).toUpper();
        added.assign(upper.getBuffer(), std::size_t(upper.length()));
    }
    Text += added;
    Looks.push_back(look);
    // Fills only the new places: three units and then two give 0, 0, 0, 1, 1.
    LookOf.resize(Text.size(), int(Looks.size()) - 1);
}

RichText RichText::Plain(std::string_view text) {
    RichText plain;
    plain.Append(text, {});
    return plain;
}

RichText RichText::Parse(std::string_view text) {
    RichText rich;
    std::vector<Tag> open;  // in the order in which they began; they may end in any other
    Look look;
    std::size_t written = 0;
    for (std::size_t at = text.find('<'); at != std::string_view::npos; at = text.find('<', at)) {
        const std::size_t begin = at;
        at = text.find_first_of("<>", begin + 1);
        if (at == std::string_view::npos) break;
        // In "a < b <b>" the first bracket begins no tag. The search goes on at the second one,
        // where `at` now stands.
        if (text[at] == '<') continue;
        const Tag tag(text.substr(begin + 1, at - begin - 1));

        Look next = look;
        std::string_view shown;
        if (tag.IsEnd) {
            if (!IsStyling(tag.Name)) continue;
            const auto last = std::find_if(open.rbegin(), open.rend(),
                                           [&](const Tag& each) { return each.Name == tag.Name; });
            // `base()` points one element past the one that was found, hence the step before it.
            if (last != open.rend()) open.erase(std::next(last).base());
            // A look cannot be undone in part, so it is built anew from the tags still open. After
            // <b><color=red><color=blue>x</color> the text is bold and red again. An end tag that
            // closes nothing just disappears.
            next = {};
            for (const Tag& each : open) Apply(each, next);
        } else if (tag.Name == "br") {
            shown = "\n";
        } else if (tag.Name == "sprite") {
            const auto number = ReadNumber(tag.Value.empty() ? tag.Attribute("index") : tag.Value);
            if (!number) continue;
            // The sprite needs a character of its own to carry its look; U+FFFC stands for an
            // embedded object.
            shown = "\uFFFC";
            next.Sprite = int(*number);
        } else {
            if (!Apply(tag, next)) continue;
            open.push_back(tag);
        }
        // The text before the tag still gets the old look. `written` moves on only for tags that
        // were understood, so skipped ones are part of this stretch.
        rich.Append(text.substr(written, begin - written), look);
        rich.Append(shown, next);
        // The sprite belongs to that one character and not to the text after it.
        next.Sprite = -1;
        look = next;
        written = at + 1;
    }
    // Also covers a last bracket that is never closed.
    rich.Append(text.substr(written), look);
    return rich;
}

}  // namespace ombrik

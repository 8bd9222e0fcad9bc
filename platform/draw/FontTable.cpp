/*
 * Turns the family names of texts, and single letters that a font lacks, into open fonts. The
 * table names files; `Find` and `FindFor` pass them to `Load`, which opens a file at its first use
 * and hands out the same font from then on.
 */
#include "platform/draw/FontTable.h"

#include <filesystem>
#include <memory>

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Font.h"

namespace ombrik {

DESCRIBE(FontTable, (_families, "families"), (_standard, "standard"), (_fallbacks, "fallbacks"))
DESCRIBE(FontTable::Family, (Regular, "regular"), (Bold, "bold"))

const FontTable& FontTable::Current() { return *Assets::Load<FontTable>("fonts"); }

const Font& FontTable::Find(const std::string& family, bool isBold) const {
    auto found = _families.find(family);
    if (found == _families.end()) found = _families.find(_standard);
    if (found == _families.end()) throw NotFoundError("assets/fonts.json has no standard family.");
    return Load(isBold ? found->second.Bold : found->second.Regular);
}

const Font& FontTable::FindFor(char32_t letter, const Font& wanted) const {
    if (wanted.Has(letter)) return wanted;
    for (const std::string& file : _fallbacks) {
        const Font& font = Load(file);
        if (font.Has(letter)) return font;
    }
    return wanted;
}

// Fonts stay open until the program ends.
const Font& FontTable::Load(const std::string& file) {
    static std::map<std::string, std::unique_ptr<Font>> fonts;
    // A file that was not found leaves an empty entry here, so the next call looks through the
    // folders again.
    std::unique_ptr<Font>& font = fonts[file];
    if (font) return *font;
    for (const std::string folder : {"/usr/share/fonts/", "/usr/local/share/fonts/"}) {
        // The search goes on after a hit: of a file in both folders, the one under /usr/local
        // stays.
        if (std::filesystem::exists(folder + file)) font = std::make_unique<Font>(folder + file);
    }
    if (!font) throw NotFoundError("The font " + file + " is not installed; tools/install does it.");
    return *font;
}

}  // namespace ombrik

#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class Font;

// Says which font files make up the families that texts name. It stands in assets/fonts.json; the files come
// with the system's font packages.
class FontTable : public Asset {
    DESCRIBED_CLASS(FontTable, Asset)

public:
    struct Family {
        DESCRIBED_RECORD(Family)
        std::string Regular;
        std::string Bold;
    };

    static const FontTable& Current();

    // The family's own font; an unknown or empty name gives the standard one.
    const Font& Find(const std::string& family, bool isBold) const;
    // `wanted` if it has the letter, or else the first font that has it. A letter that nobody has is shown by
    // `wanted`, as a box.
    const Font& FindFor(char32_t letter, const Font& wanted) const;

private:
    static const Font& Load(const std::string& file);

    std::map<std::string, Family> _families;
    std::string _standard;
    std::vector<std::string> _fallbacks;
};

}  // namespace ombrik

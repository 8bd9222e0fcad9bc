#pragma once

#include <string>
#include <string_view>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class Sprite;

// How one stat is shown.
struct FormatSettings {
    DESCRIBED_RECORD(FormatSettings)

    std::string LongName;
    std::string LocalizedLongName;  // a translation key, which goes before LongName
    std::string Acronym;
    Ref<Sprite> Icon;
    int IconFontIndex = 0;  // the icon's number in texts
    bool RoundValue = false;
    bool IsPercentage = false;
    std::string ValueFormat;

    std::string GetName(bool useAcronym) const;
};

// How each stat is shown, by the stat's name.
class FormatSO : public Asset {
    DESCRIBED_CLASS(FormatSO, Asset)

public:
    // The one of the game, assets/StatFormats.json.
    static Ref<FormatSO> Get();

    Color UpgradeColor{0, 1, 0, 1};
    Color DowngradeColor{1, 0, 0, 1};
    OrderedMap<std::string, FormatSettings> Formats;

    // Raises a NotFoundError when the stat has none.
    const FormatSettings& operator[](std::string_view stat) const { return Formats.at(stat); }
};

}  // namespace ombrik

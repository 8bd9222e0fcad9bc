/*
 * Loads the table of stat formats and chooses the name under which a stat is shown.
 */
#include "common/FormatSO.h"

#include "common/localization/Localization.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(FormatSettings, LongName, LocalizedLongName, Acronym, Icon, IconFontIndex, RoundValue, IsPercentage,
         ValueFormat)
DESCRIBE(FormatSO, UpgradeColor, DowngradeColor, Formats)

Ref<FormatSO> FormatSO::Get() { return Assets::Load<FormatSO>("StatFormats"); }

std::string FormatSettings::GetName(bool useAcronym) const {
    // An acronym is returned as it stands, even if empty, and is neither translated nor replaced
    // by the long name.
    if (useAcronym) return Acronym;
    return LocalizedLongName.empty() ? LongName : Localization::GetTranslation(LocalizedLongName);
}

}  // namespace ombrik

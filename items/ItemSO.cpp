/*
 * Looks up an item's name and description by their localization keys on each call, without caching
 * them here.
 */
#include "items/ItemSO.h"

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ItemSO, Id, Multiplayable, SubType, Icon, _offerIconOverride, _localizationKey, Rarity,
         _descriptionLocalizationKey)

std::string ItemSO::Name() const { return Localization::GetTranslation(_localizationKey); }

std::string ItemSO::LocalizedDescription() const {
    // A missing key and an empty translation both end in the same placeholder, so the description
    // is never empty.
    if (_descriptionLocalizationKey.empty()) return "test";
    const std::string description = Localization::GetTranslation(_descriptionLocalizationKey);
    return description.empty() ? "test" : description;
}

}  // namespace ombrik

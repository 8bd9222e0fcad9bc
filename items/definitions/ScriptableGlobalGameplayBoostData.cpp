/*
 * Registers the described fields of a timed boost; ID is described under the name textId.
 */
#include "items/definitions/ScriptableGlobalGameplayBoostData.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableGlobalGameplayBoostData, IsOffered, DurationInSeconds, (ID, "textId"),
         DescriptionLocalizationKey, DescriptionLocalizationShortKey, DisplaySprite, Modifiers)

}  // namespace ombrik

/*
 * Describes Texts, the nested translation map, as the asset's field.
 */
#include "common/localization/LocalizationData.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LocalizationData, Texts)

}  // namespace ombrik

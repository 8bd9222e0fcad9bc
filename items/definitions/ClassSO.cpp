/*
 * Registers the described fields of a class asset and translates its key at each call.
 */
#include "items/definitions/ClassSO.h"

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ClassSO, _locaKey, Color, Icon, TargetCategory)

std::string ClassSO::Name() const { return Localization::GetTranslation(_locaKey); }

}  // namespace ombrik

/*
 * Registers the described fields of a faction asset and translates its name at each call.
 */
#include "items/definitions/FactionSO.h"

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FactionSO, ID, _locaKey, Icon, Color, Order)

std::string FactionSO::Name() const { return Localization::GetTranslation(_locaKey); }

}  // namespace ombrik

/*
 * Describes LocalizationService without any fields and fetches it by type from BaseGameContext.
 */
#include "common/localization/LocalizationService.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LocalizationService)

Ref<LocalizationService> GetLocalizationService() { return BaseGameContext::Get<LocalizationService>(); }

}  // namespace ombrik

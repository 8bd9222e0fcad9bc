/*
 * Loads the settings asset when the service is constructed and gives access to the service of the
 * current context.
 */
#include "framework/localization/LocalizationService.h"

#include "framework/BaseGameContext.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LocalizationService)

LocalizationService::LocalizationService()
    : _settings(Assets::Load<LocalizationParameterSettings>("localization/Settings")) {}

Ref<LocalizationService> GetLocalizationService() { return BaseGameContext::Get<LocalizationService>(); }

}  // namespace ombrik

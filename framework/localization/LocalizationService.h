/*
 * Passes each lookup by name straight on to a settings asset.
 */
#pragma once

#include "common/localization/LocalizationParameter.h"
#include "framework/IService.h"

namespace ombrik {

// Hands out the font materials that Localization::GetTranslation takes.
class LocalizationService : public Service {
    DESCRIBED_CLASS(LocalizationService, Service)

public:
    LocalizationService();

    Ref<LocalizationParameter> GetLocalizationParameter(LocalizationParameterName name) const {
        return _settings->GetLocalizationParameter(name);
    }

private:
    // Loaded once by the constructor and used for every lookup, so the service itself holds no
    // table of materials.
    Ref<LocalizationParameterSettings> _settings;
};

Ref<LocalizationService> GetLocalizationService();

}  // namespace ombrik

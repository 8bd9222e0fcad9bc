#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Which font material a text uses in languages that the display font does not have.
class LocalizationParameter : public Asset {
    DESCRIBED_CLASS(LocalizationParameter, Asset)

public:
    struct LocalizationParameters {
        DESCRIBED_RECORD(LocalizationParameters)
        std::string LocalizationKey;  // a language code
        std::string FallbackMaterial;
    };
    std::vector<LocalizationParameters> Parameters;

    // Null when that language has none.
    const LocalizationParameters* TryGetParameter(std::string_view languageCode) const;
};

DESCRIBED_ENUM(LocalizationParameterName, NO_OUTLINE, OUTLINE)

// The parameters that code asks for by name.
class LocalizationParameterSettings : public Asset {
    DESCRIBED_CLASS(LocalizationParameterSettings, Asset)

public:
    struct Entry {
        DESCRIBED_RECORD(Entry)
        LocalizationParameterName ParameterName = LocalizationParameterName::NO_OUTLINE;
        Ref<ombrik::LocalizationParameter> LocalizationParameter;
    };
    std::vector<Entry> LocalizationParameterKeys;

    // Null when missing.
    Ref<LocalizationParameter> GetLocalizationParameter(LocalizationParameterName name) const;
};

}  // namespace ombrik

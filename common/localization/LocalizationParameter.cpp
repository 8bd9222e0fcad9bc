/*
 * Describes the font material assets and searches them, by language code or by parameter name.
 * Both searches go through a short list from the front, so the first of two equal entries wins.
 */
#include "common/localization/LocalizationParameter.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LocalizationParameter::LocalizationParameters, LocalizationKey, FallbackMaterial)
DESCRIBE(LocalizationParameter, Parameters)
DESCRIBE(LocalizationParameterSettings::Entry, ParameterName, LocalizationParameter)
DESCRIBE(LocalizationParameterSettings, LocalizationParameterKeys)

const LocalizationParameter::LocalizationParameters* LocalizationParameter::TryGetParameter(
    std::string_view languageCode) const {
    const auto found = std::ranges::find(Parameters, languageCode, &LocalizationParameters::LocalizationKey);
    // Points into Parameters, so the result is valid only while that list stays unchanged.
    return found == Parameters.end() ? nullptr : &*found;
}

Ref<LocalizationParameter> LocalizationParameterSettings::GetLocalizationParameter(
    LocalizationParameterName name) const {
    const auto found = std::ranges::find(LocalizationParameterKeys, name, &Entry::ParameterName);
    return found == LocalizationParameterKeys.end() ? nullptr : found->LocalizationParameter;
}

}  // namespace ombrik

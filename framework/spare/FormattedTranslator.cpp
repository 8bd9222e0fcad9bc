/*
 * Looks up each key in the requested language, then puts the results into one format string; the
 * order of _keys decides which placeholder each one fills.
 */
#include "framework/spare/FormattedTranslator.h"

#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(FormattedTranslator, _format, _keys)

std::string FormattedTranslator::TextIn(std::string_view languageCode) const {
    std::vector<std::string> translations;
    for (const std::string& key : _keys) translations.push_back(TranslationOf(key, languageCode));
    return FormatWith(_format, std::vector<FormatArgument>(translations.begin(), translations.end()));
}

}  // namespace ombrik

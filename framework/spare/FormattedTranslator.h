#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "framework/localization/Translator.h"

namespace ombrik {

// Puts several translations into one text: {0} is the first key's.
class FormattedTranslator : public ATranslator {
    DESCRIBED_CLASS(FormattedTranslator, ATranslator)

public:
    void SetFormattedString(std::string format) { _format = std::move(format); }

protected:
    std::string TextIn(std::string_view languageCode) const override;

private:
    std::string _format;
    std::vector<std::string> _keys;
};

}  // namespace ombrik

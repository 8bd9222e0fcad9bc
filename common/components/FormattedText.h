#pragma once

#include <optional>
#include <string>

#include "common/utility/TextFormatter.h"
#include "platform/scene/Component.h"

namespace ombrik {

class LocalizationParameter;
class TextLabel;

// Shows a value, and behind it or in a text of its own what an upgrade adds to it: "120 (+12)".
class FormattedText : public Component {
    DESCRIBED_CLASS(FormattedText, Component)

public:
    // The template of the value, or its translation key; an empty one leaves it as it is. Then that of what
    // is added.
    void SetTemplates(const std::string& newTemplate, bool isLocalizedKey,
                      const std::string& modifierTemplate);
    void SetModifierTemplate(const std::string& modifierTemplate);
    // Shows with the next value.
    void SetBaseTemplate(const std::string& baseTemplate, bool isLocalizedKey);

    void SetMainValue(const FormatArgument& value);
    void SetModifierValue(const FormatArgument& value, bool hasModifier,
                          OperatorSign sign = OperatorSign::None);

    // Formats the added part.
    ombrik::TextFormatter& TextFormatter();

private:
    void UpdateDisplay();

    std::string _baseTemplate = "{0}";
    bool _isLocalizedKey = false;
    Ref<LocalizationParameter> _localizationParameter;
    std::string _modifierBaseTemplate = "{0}";
    float _textSize = 100;  // of what is added, in percent
    bool _useBrackets = false;
    Ref<TextLabel> _valueTxt;
    Ref<TextLabel> _modifierTxt;  // none: it stands behind the value

    std::string _mainText;
    std::string _modifierText;
    std::optional<ombrik::TextFormatter> _textFormatter;  // made at the first use
};

}  // namespace ombrik

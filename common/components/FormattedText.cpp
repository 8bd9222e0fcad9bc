/*
 * Turns a main value and an added part into two strings and shows them in two labels, or joined in
 * one. Each value setter rebuilds only its own string and UpdateDisplay then writes both, so the
 * values can come in any order. Changing a template redraws nothing by itself.
 */
#include "common/components/FormattedText.h"

#include "common/FormatSO.h"
#include "common/localization/Localization.h"
#include "common/localization/LocalizationParameter.h"
#include "platform/data/Describe.h"
#include "platform/draw/TextLabel.h"

namespace ombrik {

DESCRIBE(FormattedText, _baseTemplate, _isLocalizedKey, (_localizationParameter, Optional),
         _modifierBaseTemplate, _textSize, _useBrackets, _valueTxt, (_modifierTxt, Optional))

void FormattedText::SetTemplates(const std::string& newTemplate, bool isLocalizedKey,
                                 const std::string& modifierTemplate) {
    // An empty main template also leaves the key flag as it was; the modifier template is passed
    // on even when empty.
    if (!newTemplate.empty()) SetBaseTemplate(newTemplate, isLocalizedKey);
    SetModifierTemplate(modifierTemplate);
}

void FormattedText::SetModifierTemplate(const std::string& modifierTemplate) {
    TextFormatter().SetValueTemplate(modifierTemplate);
}

TextFormatter& FormattedText::TextFormatter() {
    // The size, the brackets and the base template are read only here, at the first use.
    // SetModifierTemplate changes the formatter and not the field.
    if (!_textFormatter) {
        _textFormatter = ombrik::TextFormatter::New(_modifierBaseTemplate);
        _textFormatter->SetSize(_textSize).SetColor(FormatSO::Get()->UpgradeColor);
        if (_useBrackets) _textFormatter->SetBrackets();
    }
    return *_textFormatter;
}

void FormattedText::SetBaseTemplate(const std::string& baseTemplate, bool isLocalizedKey) {
    _baseTemplate = baseTemplate;
    _isLocalizedKey = isLocalizedKey;
}

void FormattedText::SetMainValue(const FormatArgument& value) {
    // Looked up again for each value and not kept, so a new translation shows with the next value.
    const std::string format = _isLocalizedKey
                                   ? Localization::GetTranslation(_baseTemplate, {}, _localizationParameter)
                                   : _baseTemplate;
    _mainText = FormatWith(format, {&value, 1});
    UpdateDisplay();
}

void FormattedText::SetModifierValue(const FormatArgument& value, bool hasModifier, OperatorSign sign) {
    // Without a modifier the old text is cleared and the value is not formatted at all.
    _modifierText = hasModifier ? TextFormatter().SetSign(sign).Build(value) : "";
    UpdateDisplay();
}

void FormattedText::UpdateDisplay() {
    if (_modifierTxt) _modifierTxt->SetText(_modifierText);
    _valueTxt->SetText(_modifierTxt ? _mainText : _mainText + _modifierText);
}

}  // namespace ombrik

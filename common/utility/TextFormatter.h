#pragma once

#include <optional>
#include <string>

#include "platform/data/Enumeration.h"
#include "platform/data/Format.h"
#include "platform/data/Geometry.h"

namespace ombrik {

DESCRIBED_ENUM(OperatorSign, None, Plus, Minus, Multiply, Divide)  // written as nothing, + - x /
DESCRIBED_ENUM(SpriteOption, None, Suffix, Prefix)

// Decorates a value for a rich text:
//
//     TextFormatter::New("Power {0}").SetSign(OperatorSign::Plus).SetColor(green).SetBrackets().Build(12)
//
// gives "Power (+12)" with a green bracket.
class TextFormatter {
public:
    // The outer template, or its translation key, and the one for the value itself. Each has a "{0}".
    static TextFormatter New(const std::string& baseTemplate, bool isLocalizedKey = false,
                             std::string valueTemplate = "{0}");

    TextFormatter& SetSign(OperatorSign sign);
    TextFormatter& SetValueTemplate(std::string valueTemplate);
    TextFormatter& SetSize(float percent);
    TextFormatter& SetBrackets();
    TextFormatter& SetColor(Color color);  // transparent black: none
    TextFormatter& SetSprite(SpriteOption option, int index);

    std::string Build(const FormatArgument& value) const;

private:
    std::string _baseTemplate;
    std::string _valueTemplate;
    OperatorSign _sign = OperatorSign::None;
    std::optional<float> _size;
    std::optional<Color> _color;
    bool _hasBrackets = false;
    SpriteOption _spriteOption = SpriteOption::None;
    int _spriteIndex = 0;
};

}  // namespace ombrik

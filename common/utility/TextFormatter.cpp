/*
 * Collects decorations for a value through chained setters and applies them in Build. The setters
 * only store their settings and return the same object, so their order doesn't matter and the last
 * call of each wins. Build leaves the formatter unchanged, so one formatter can serve several
 * values.
 */
#include "common/utility/TextFormatter.h"

#include <array>
#include <utility>

#include "common/localization/Localization.h"

namespace ombrik {

TextFormatter TextFormatter::New(const std::string& baseTemplate, bool isLocalizedKey,
                                 std::string valueTemplate) {
    TextFormatter formatter;
    // The translation is looked up once, here, so a formatter that is kept holds on to this text.
    formatter._baseTemplate = isLocalizedKey ? Localization::GetTranslation(baseTemplate) : baseTemplate;
    formatter._valueTemplate = std::move(valueTemplate);
    return formatter;
}

TextFormatter& TextFormatter::SetSign(OperatorSign sign) {
    _sign = sign;
    return *this;
}

TextFormatter& TextFormatter::SetValueTemplate(std::string valueTemplate) {
    _valueTemplate = std::move(valueTemplate);
    return *this;
}

TextFormatter& TextFormatter::SetSize(float percent) {
    _size = percent;
    return *this;
}

TextFormatter& TextFormatter::SetBrackets() {
    _hasBrackets = true;
    return *this;
}

TextFormatter& TextFormatter::SetColor(Color color) {
    // An empty optional makes Build leave out the colour tag, so transparent black also removes a
    // colour set earlier.
    _color = color == Color{0, 0, 0, 0} ? std::nullopt : std::optional(color);
    return *this;
}

TextFormatter& TextFormatter::SetSprite(SpriteOption option, int index) {
    _spriteOption = option;
    _spriteIndex = index;
    return *this;
}

std::string TextFormatter::Build(const FormatArgument& value) const {
    // Indexed by OperatorSign, so the order must match that enumeration; at() throws for a number
    // beyond it.
    constexpr std::array<std::string_view, 5> signs{"", "+", "-", "x", "/"};
    std::string text(signs.at(static_cast<std::size_t>(_sign)));
    // The sign stands before the filled value template, not inside it: Plus with "{0}%" and 5
    // gives "+5%".
    text += FormatWith(_valueTemplate, {&value, 1});
    // Each step wraps the text so far. Size and colour thus cover the sign and the brackets, while
    // the sprite is added last and stays outside both tags.
    if (_hasBrackets) text = "(" + text + ")";
    if (_size) text = Format("<size={0}%>{1}</size>", *_size, text);
    if (_color) text = Format("<color={0}>{1}</color>", _color->ToText(), text);
    const std::string sprite = Format("<sprite={0}>", _spriteIndex);
    if (_spriteOption == SpriteOption::Prefix) text = sprite + text;
    if (_spriteOption == SpriteOption::Suffix) text += sprite;
    return Format(_baseTemplate, text);
}

}  // namespace ombrik

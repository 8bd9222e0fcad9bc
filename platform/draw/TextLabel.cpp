#include "platform/draw/TextLabel.h"

namespace ombrik {

const TextLayout& TextLabel::LayoutIn(Vec2 area) const {
    const TextStyle& style = *this;
    if (!_made || _made->Text != _text || !(_made->Area == area) || !(_made->Style == style)) {
        _made.emplace(Made{_text, style, area, TextLayout(_text, style, area)});
    }
    return _made->Layout;
}

}  // namespace ombrik

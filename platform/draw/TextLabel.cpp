/*
 * Lays out a label's text on demand and keeps the results until the text or style differs.
 */
#include "platform/draw/TextLabel.h"

namespace ombrik {

const TextLayout& TextLabel::LayoutIn(Vec2 area) const {
    constexpr std::size_t mostAreas = 3;
    TextStyle style = Style();
    if (!_made || _made->Text != _text || !(_made->Style == style))
        _made.emplace(Made{_text, std::move(style), {}});
    auto& layouts = _made->Layouts;
    for (const auto& [madeFor, layout] : layouts) {
        if (madeFor == area) return layout;
    }
    // The oldest area goes first. This moves the others, which ends references returned before.
    if (layouts.size() == mostAreas) layouts.erase(layouts.begin());
    return layouts.emplace_back(area, TextLayout(_text, _made->Style, area)).second;
}

}  // namespace ombrik

#pragma once

#include <string>
#include <string_view>

#include "platform/data/Enumeration.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

class Text;

DESCRIBED_ENUM(ContentType, Standard, IntegerNumber, DecimalNumber,
               Password)  // shows as stars

// A line of text that the player types. The text is UTF-8; its letters are counted as the player sees them.
class TextInput : public Selectable, public IDragHandler {
    DESCRIBED_CLASS(TextInput, Selectable)

public:
    const std::string& GetText() const { return _text; }
    void SetText(const std::string& text);  // without what the field does not take
    void SetTextWithoutNotify(std::string_view text);
    AuthoredEvent<std::string> ValueChanged;
    // The player is done: with the return key, or by a press elsewhere, which is answered only after this.
    AuthoredEvent<std::string> EndEdit;

    void SetContentType(ombrik::ContentType type) { _contentType = type; }
    void SetCharacterLimit(int limit) { _characterLimit = limit; }  // 0: none
    bool IsFocused() const { return _isFocused; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;  // otherwise the drag would scroll what lies below
    void OnFocusChanged(bool hasFocus) override;
    void OnEnabled() override;
    void Update() override;
    void LateUpdate() override;

private:
    bool Takes(std::string_view letter, std::string_view before) const;
    std::string Accepted(std::string_view text) const;
    void Replace(std::size_t from, std::size_t to, std::string_view typed);
    void Show();

    std::string _text;
    ombrik::ContentType _contentType = ombrik::ContentType::Standard;
    int _characterLimit = 0;
    Ref<Text> _textLabel;
    Ref<SceneObject> _placeholder;  // shows while there is no text
    Ref<RectTransform> _caret;
    std::size_t _caretPlace = 0;  // in bytes
    double _caretStart = 0;       // it is seen at first, and then blinks
    bool _isFocused = false;
    bool _isAllSelected = false;  // with Ctrl+A: what is typed next replaces the text
};

}  // namespace ombrik

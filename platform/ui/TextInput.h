#pragma once

#include <string>

#include "platform/data/Enumeration.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/Selectable.h"

namespace ombrik {

class Text;

DESCRIBED_ENUM(ContentType, Standard, IntegerNumber, DecimalNumber, Alphanumeric, Name, EmailAddress,
               Password)

// A line of text that the player types. Its text is UTF-8; letters are counted as the player sees them.
class TextInput : public Selectable, public IDragHandler {
    DESCRIBED_CLASS(TextInput, Selectable)

public:
    const std::string& GetText() const { return _text; }
    void SetText(std::string text);  // cut to what the field takes
    void SetTextWithoutNotify(std::string text);
    AuthoredEvent<std::string> ValueChanged;
    // The player is done: with the return key, or by a press elsewhere, which is only answered after this.
    AuthoredEvent<std::string> EndEdit;

    void SetContentType(ombrik::ContentType type) { _contentType = type; }
    void SetCharacterLimit(int limit) { _characterLimit = limit; }  // 0: none
    bool IsFocused() const { return _isFocused; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnFocusChanged(bool hasFocus) override;
    void OnEnabled() override;
    void Update() override;

private:
    std::string Accepted(std::string_view text, std::string before, std::string_view after) const;
    void Insert(std::string_view typed);
    void Erase(bool forwards);
    void Change(std::string text);
    void Show();
    std::string Shown() const;

    std::string _text;
    ombrik::ContentType _contentType = ombrik::ContentType::Standard;
    int _characterLimit = 0;
    Ref<Text> _textComponent;       // by default the first one below that is no placeholder
    Ref<SceneObject> _placeholder;  // shows while there is no text
    Ref<RectTransform> _caret;
    int _caretPlace = 0;  // in bytes
    bool _isFocused = false;
    double _caretTime = 0;
};

}  // namespace ombrik

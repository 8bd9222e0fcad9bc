/*
 * Edits a single line of UTF-8 text from typed characters and keys while it has the focus. Code
 * sets text through SetText, the player through Replace, and both filter the whole result with
 * Accepted, so _text holds only what the content type and the limit allow. The caret is a byte
 * offset into _text, even when the label shows stars. Update changes text and caret, Show
 * refreshes label and placeholder, and LateUpdate places the caret. Losing the focus ends the
 * edit.
 */
#include "platform/ui/controls/TextInput.h"

#include <unicode/brkiter.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/draw/Sprite.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(TextInput, _text, _contentType, _characterLimit, (_textLabel, Optional), (_placeholder, Optional),
         (_caret, Optional), (ValueChanged, "changed"), (EndEdit, "endEdit"), SetText)

namespace {

// Where letters begin, and the end of the text. A letter may consist of several characters.
std::vector<std::size_t> LetterPlaces(std::string_view text) {
    UErrorCode status = U_ZERO_ERROR;
    // Made once and shared by all fields, so calls must not overlap on several threads.
    static const std::unique_ptr<icu::BreakIterator> letters(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    // Read as UTF-8, so that the places are byte offsets: "añb" gives 0, 1, 3 and 4. An empty text
    // gives just 0.
    UText* source = utext_openUTF8(nullptr, text.data(), std::int64_t(text.size()), &status);
    letters->setText(source, status);
    std::vector<std::size_t> places;
    for (int at = letters->first(); at != icu::BreakIterator::DONE; at = letters->next())
        places.push_back(std::size_t(at));
    utext_close(source);
    return places;
}

std::size_t Before(std::string_view text, std::size_t place) {
    const auto places = LetterPlaces(text);
    // In "añb", place 3 leads back to 1, across both bytes of the ñ. At 0 it stays at 0.
    const auto found = std::ranges::lower_bound(places, place);
    return found == places.begin() ? 0 : *(found - 1);
}

std::size_t After(std::string_view text, std::size_t place) {
    const auto places = LetterPlaces(text);
    const auto found = std::ranges::upper_bound(places, place);
    return found == places.end() ? text.size() : *found;
}

// What stands in the field: a star for each letter of a password.
std::string Shown(const std::string& text, ContentType type) {
    // One less, because the end of the text is among the places.
    return type == ContentType::Password ? std::string(LetterPlaces(text).size() - 1, '*') : text;
}

}  // namespace

bool TextInput::Takes(std::string_view letter, std::string_view before) const {
    const char first = letter.front();
    const bool isNumber = _contentType == ombrik::ContentType::IntegerNumber ||
                          _contentType == ombrik::ContentType::DecimalNumber;
    // The cast matters where char is signed: the bytes of letters beyond ASCII would be negative
    // and be refused with the control characters.
    if (!isNumber) return std::uint8_t(first) >= ' ' && first != 0x7F;
    // A minus may only be the first character, and a point may occur once. Digits have to be a
    // single byte, which refuses one with a combining mark.
    if (first == '-') return before.empty();
    if (first == '.')
        return _contentType == ombrik::ContentType::DecimalNumber && before.find('.') == before.npos;
    return first >= '0' && first <= '9' && letter.size() == 1;
}

std::string TextInput::Accepted(std::string_view text) const {
    std::string accepted;
    const auto places = LetterPlaces(text);
    int count = 0;
    for (std::size_t i = 0; i + 1 < places.size(); ++i) {
        // Counts letters, not bytes; 0 or less means no limit.
        if (_characterLimit > 0 && count == _characterLimit) break;
        const std::string_view letter = text.substr(places[i], places[i + 1] - places[i]);
        // Refused letters are left out and the rest goes on, judged by what was accepted so far:
        // "1a.2.3" as a decimal number becomes "1.23".
        if (!Takes(letter, accepted)) continue;
        accepted += letter;
        ++count;
    }
    return accepted;
}

void TextInput::SetText(const std::string& text) {
    const std::string before = _text;
    SetTextWithoutNotify(text);
    if (_text != before) ValueChanged.Raise(_text);
}

void TextInput::SetTextWithoutNotify(std::string_view text) {
    _text = Accepted(text);
    _caretPlace = _text.size();
    Show();
}

// When the field is full nothing more goes in, wherever the caret stands.
void TextInput::Replace(std::size_t from, std::size_t to, std::string_view typed) {
    const std::string end = _text.substr(to);
    const std::string text = Accepted(_text.substr(0, from) + std::string(typed) + end);
    // What follows the caret has to survive the filter. With a limit of 5, a "y" after the "he" of
    // "hello" gives "heyll", which has lost the end "llo", so nothing changes. At the end of the
    // text, typed letters are merely cut to the limit.
    if (text == _text || !text.ends_with(end)) return;
    _text = text;
    // Counted from the end, as the filter may have dropped some of the typed letters.
    _caretPlace = _text.size() - end.size();
    _caretStart = Clock::UnscaledTime();
    Show();
    ValueChanged.Raise(_text);
}

void TextInput::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!IsInteractable()) return;
    // Before the caret is placed: OnFocusChanged moves it to the end, which would undo the choice
    // made below.
    EventSystem::SetFocus(this);
    if (!_textLabel) return;
    const Ref<RectTransform> area = _textLabel->Rectangle();
    const Vec2 point = area->ScreenToLocal(event.Position) - area->Area().Min();
    // Between the stars of a password there is no place to see.
    if (_contentType != ombrik::ContentType::Password)
        _caretPlace = std::size_t(_textLabel->LayoutNow().PlaceAt(point));
    _caretStart = Clock::UnscaledTime();
    _isAllSelected = false;
}

void TextInput::OnDrag(const PointerEvent& event) {}

void TextInput::OnFocusChanged(bool hasFocus) {
    _isFocused = hasFocus;
    _isAllSelected = false;
    _caretPlace = _text.size();
    Show();
    // Raised whether or not the text has changed, also when the Return key or disabling the field
    // takes the focus away.
    if (!hasFocus) EndEdit.Raise(_text);
}

void TextInput::OnEnabled() {
    Selectable::OnEnabled();
    // Typed tags such as <color=gold> are to appear as text and not to colour it.
    if (_textLabel) _textLabel->IsRich = false;
    Show();
}

void TextInput::Update() {
    if (!_isFocused) return;
    const bool isTyping = !Input::TypedText().empty() || Input::IsKeyTyped(KeyCode::Backspace) ||
                          Input::IsKeyTyped(KeyCode::Delete);
    // The selection goes first, and what is typed then enters an empty text. ValueChanged is
    // raised for each of the two steps. A Backspace finds nothing more to delete.
    if (_isAllSelected && isTyping) Replace(0, _text.size(), {});
    if (!Input::TypedText().empty()) Replace(_caretPlace, _caretPlace, Input::TypedText());
    if (Input::IsKeyTyped(KeyCode::Backspace)) Replace(Before(_text, _caretPlace), _caretPlace, {});
    if (Input::IsKeyTyped(KeyCode::Delete)) Replace(_caretPlace, After(_text, _caretPlace), {});
    if (Input::IsKeyTyped(KeyCode::Left)) _caretPlace = Before(_text, _caretPlace);
    if (Input::IsKeyTyped(KeyCode::Right)) _caretPlace = After(_text, _caretPlace);
    if (Input::IsKeyPressed(KeyCode::Home)) _caretPlace = 0;
    if (Input::IsKeyPressed(KeyCode::End)) _caretPlace = _text.size();
    const bool isMoving = std::ranges::any_of(
        std::array{KeyCode::Left, KeyCode::Right, KeyCode::Home, KeyCode::End}, Input::IsKeyTyped);
    if (isMoving) _caretStart = Clock::UnscaledTime();
    if (isTyping || isMoving) _isAllSelected = false;
    // After the line that clears the selection, so a key handled in the same frame doesn't undo
    // it.
    if (Input::IsKeyPressed(KeyCode::A) && Input::IsKeyHeld(KeyCode::Control))
        _isAllSelected = !_text.empty();
    // Last, so that EndEdit reports what was typed in this frame too.
    if (Input::IsKeyPressed(KeyCode::Return)) EventSystem::SetFocus(nullptr);
}

void TextInput::LateUpdate() {
    Selectable::LateUpdate();
    if (!_caret) return;
    const double time = Clock::UnscaledTime() - _caretStart;
    // Seen in the first half of each second since _caretStart. Edits and movements reset that
    // time, so the caret shows right after them.
    const bool isSeen = _isFocused && (_isAllSelected || std::fmod(time, 1.0) < 0.5);
    _caret->Owner()->SetActive(isSeen);
    if (!isSeen || !_textLabel) return;
    const Ref<RectTransform> area = _textLabel->Rectangle();
    const auto placeAfter = [this](const std::string& text) {
        // The label's layout counts in the shown text: for a password "añb" with the caret at byte
        // 3, that is 2 stars.
        return _textLabel->LayoutNow().CaretAt(int(Shown(text, _contentType).size()));
    };
    Vec2 place = placeAfter(_text.substr(0, _caretPlace));
    float width = _caret->Width();
    if (_isAllSelected) {  // it lies over the whole text, which shines through
        const Vec2 start = placeAfter(""), end = placeAfter(_text);
        // The caret itself becomes the selection, centred and stretched: 4 units wide over a text
        // of 200, it gets the scale 50.
        place = (start + end) * 0.5f;
        width = std::abs(end.X - start.X);
    }
    // Layout places count from the lower left corner of the label's area. The pivot's share of the
    // height puts the caret's foot on the place.
    place += area->Area().Min() + Vec2{0, _caret->Height() * _caret->Pivot().Y};
    _caret->Owner()->SetPosition(area->Owner()->ToWorld(place));
    _caret->Owner()->SetLocalScale({width / _caret->Width(), 1, 1});
    if (const auto look = _caret->Owner()->GetComponent<Graphic>()) look->SetAlpha(_isAllSelected ? 0.3f : 1);
}

void TextInput::Show() {
    if (_placeholder) _placeholder->SetActive(_text.empty() && !_isFocused);
    if (!_textLabel) return;
    // Set before the size is measured, which depends on the new text.
    _textLabel->SetText(Shown(_text, _contentType));
    // Of a text that is too long, the end is shown, where the player types.
    const bool isTooLong = _textLabel->PreferredSize().X > _textLabel->Rectangle()->Width();
    _textLabel->Horizontal = isTooLong ? HorizontalAlignment::Right : HorizontalAlignment::Left;
}

}  // namespace ombrik

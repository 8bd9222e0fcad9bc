/*
 * Shows a speech box with an optional character and button, and finds a place for it on the
 * screen. Set fills in the contents first and then calls Place, which derives the position from
 * the options and stores it in _ownY. MoveToCheapest may later move the box away from there, and
 * uses _ownY to consider going back.
 */
#include "framework/widgets/Dialog.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "platform/data/Around.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ButtonOption, ButtonLocKey, AppearanceDelay)
DESCRIBE(DialogOptions, Side, HeightPercentage, Button, IsBackgroundVisible, IsScreenBackgroundVisible)
DESCRIBE(Dialog, _root, _characterYRoot, _characterXRoot, _characterImage, _dialogText, _button, _buttonText,
         _background, (_screenBackground, Optional), Close)

void Dialog::OnCreated() {
    _button->Clicked.Add(this, [this] { Clicked.Raise(); });
}

void Dialog::Enable(bool isOn) { Owner()->SetActive(isOn); }

void Dialog::SetText(const std::string& text) { _dialogText->SetText(text); }

const std::string& Dialog::GetText() const { return _dialogText->GetText(); }
// Also false while the dialog itself is switched off, whatever the button's own state.
bool Dialog::HasButton() const { return _button->Owner()->IsActiveInHierarchy(); }

void Dialog::Set(const Ref<Sprite>& character, const std::string& text, const DialogOptions& options) {
    Enable(true);
    StopAllRoutines();  // ends the routine that shows the button of the text before
    _characterImage->Owner()->SetActive(bool(character));
    _characterImage->SetSprite(character);
    SetText(text);

    // A button with a delay starts hidden, and ShowButtonLater switches it on. This also hides the
    // button of an earlier text.
    _button->Owner()->SetActive(options.Button && options.Button->AppearanceDelay <= 0);
    if (options.Button) {
        _buttonText->SetText(Localization::GetTranslation(options.Button->ButtonLocKey));
        if (options.Button->AppearanceDelay > 0)
            StartRoutine(ShowButtonLater(options.Button->AppearanceDelay));
    }
    _background->SetActive(options.IsBackgroundVisible && options.Side != DialogSide::Center);
    if (_screenBackground) _screenBackground->SetActive(options.IsScreenBackgroundVisible);
    // Comes last, because the position depends on which parts are active.
    Place(options);
}

// On the right the box is the mirror image of the one on the left; only the texts aren't mirrored.
void Dialog::Place(const DialogOptions& options) {
    // Without a button the box sits 100 units lower. A button that is still to appear counts as
    // missing here.
    const float belowWithoutButton = _button->Owner()->IsActive() ? 0 : 100;
    // The anchor is the middle of the root: with a height of 1000, a percentage of 0.75 gives 250,
    // or 150 without a button.
    _characterYRoot->SetAnchoredY(_root->Height() * (options.HeightPercentage - 0.5f) - belowWithoutButton);

    const Vec3 direction{options.Side == DialogSide::Right ? -1.0f : 1.0f, 1, 1};
    _root->Owner()->SetLocalScale(direction);
    // The root's mirroring and this one cancel out, so the text reads normally.
    _dialogText->Owner()->SetLocalScale(direction);
    _buttonText->Owner()->SetLocalScale(direction);
    const float place = options.Side == DialogSide::Center ? 0.5f : 0.25f;
    // Left and right both get a quarter, for example -200 at a width of 800; the mirrored root
    // turns this into +200 on the right.
    _characterXRoot->SetAnchoredX(_root->Width() * (place - 0.5f));
    const Rect extent = Extent(), room = _root->WorldRect();
    // Pushes the box back into the root: up by what sticks out below, down by what sticks out
    // above.
    Move(std::max(room.Y - extent.Y, 0.0f) - std::max(extent.Max().Y - room.Max().Y, 0.0f));
    _ownY = _characterYRoot->AnchoredY();
}

// The area of all visible parts, without the backgrounds.
Rect Dialog::Extent() const {
    Rect extent = RectTransform::Of(*_dialogText->Owner()->Parent())->WorldRect();
    for (const auto& part : {_characterImage->Owner(), _button->Owner()})
        if (part->IsActive()) extent = Around(extent, RectTransform::Of(*part)->WorldRect());
    return extent;
}

void Dialog::MoveToCheapest(const std::function<float(const Rect&)>& cost) {
    const Rect own = Extent();
    const auto costAt = [&](float y) { return cost({own.X, y, own.Width, own.Height}); };
    const float lowest = 0, highest = std::max(Display::Size().Y - own.Height, lowest);
    constexpr int places = 16;
    constexpr float clearlyBetter = 0.7f;
    // Another place must cost less than 0.7 times the present one: at a cost of 10, less than 7.
    // This keeps the box from jumping for small gains.
    float best = std::clamp(own.Y, lowest, highest), leastCost = costAt(best) * clearlyBetter;
    const auto consider = [&](float y) {
        y = std::clamp(y, lowest, highest);  // beyond the edges there is nothing that it could cover
        if (const float here = costAt(y); here < leastCost) {
            best = y;
            leastCost = here;
        }
    };
    // World units for one anchored unit, needed because _ownY is anchored while the rectangles are
    // in world coordinates.
    const float pixels = _root->WorldRect().Height / _root->Height();
    // The place of the options is tried before the others, and as only a lower cost replaces it,
    // it wins a tie with them.
    consider(own.Y + (_ownY - _characterYRoot->AnchoredY()) * pixels);
    // Tries 17 places, both ends included: for a display height of 1000 and a box of 200 they are
    // 0, 50, 100 and so on up to 800.
    for (int i = 0; i <= places; ++i) consider(Lerp(lowest, highest, static_cast<float>(i) / places));
    Move(best - own.Y);
}

void Dialog::Move(float pixels) {
    _characterYRoot->Owner()->SetPosition(_characterYRoot->Owner()->Position() + Vec3{0, pixels, 0});
}

Routine Dialog::ShowButtonLater(float delay) {
    co_await wait::RealSeconds(delay);
    _button->Owner()->SetActive(true);
}

}  // namespace ombrik

#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Image;
class RectTransform;
class Sprite;
class Text;

DESCRIBED_ENUM(DialogSide, Left, Center, Right)

struct ButtonOption {
    DESCRIBED_RECORD(ButtonOption)

    std::string ButtonLocKey;
    float AppearanceDelay = 0;  // in seconds of real time
};

// How a speech box looks this time.
struct DialogOptions {
    DESCRIBED_RECORD(DialogOptions)

    DialogSide Side = DialogSide::Center;
    float HeightPercentage = 0.5f;  // of the character, from 0 to 1
    std::optional<ButtonOption> Button;
    bool IsBackgroundVisible = true;  // behind the box; a box in the middle never has one
    bool IsScreenBackgroundVisible = false;
};

// A character who says something:
//
//     dialog->Set(portrait, text, {.Side = DialogSide::Left, .Button = {{"l_ok"}}});
class Dialog : public Component {
    DESCRIBED_CLASS(Dialog, Component)

public:
    // Shows it, without a character for a null sprite.
    void Set(const Ref<Sprite>& character, const std::string& text, const DialogOptions& options = {});
    void SetText(const std::string& text);
    const std::string& GetText() const;
    bool HasButton() const;  // whether a button can be seen
    // Moves up or down to the place with the lowest `cost`, be it that of its options. It stays where it is if others are
    // hardly better.
    void MoveToCheapest(const std::function<float(const Rect&)>& cost);
    Rect Extent() const;
    void Enable(bool isOn);
    void Close() { Enable(false); }
    Event<> Clicked;  // of the button

    void OnCreated() override;

private:
    void Place(const DialogOptions& options);
    void Move(float pixels);
    Routine ShowButtonLater(float delay);

    Ref<RectTransform> _root;
    Ref<RectTransform> _characterYRoot;
    Ref<RectTransform> _characterXRoot;
    Ref<Image> _characterImage;
    Ref<Text> _dialogText;
    Ref<Button> _button;
    Ref<Text> _buttonText;
    Ref<SceneObject> _background;
    Ref<SceneObject> _screenBackground;
    float _ownY = 0;  // of `_characterYRoot`, as the options have it
};

}  // namespace ombrik

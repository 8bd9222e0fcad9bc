#pragma once

#include <optional>

#include "framework/popups/Popup.h"
#include "platform/ui/Button.h"

namespace ombrik {

// Base of a button's companion that opens a popup of class T:
//
//     class SettingsOpener : public APopupOpener<SettingsPopup> {
//         DESCRIBED_CLASS(SettingsOpener, APopupOpener<SettingsPopup>)
//     };
//     DESCRIBE(SettingsOpener, APOPUP_OPENER_MEMBERS)
//
template <class T>
class APopupOpener : public Component {
public:
    void OpenPopup() {
        if (!_popupBuilder) _popupBuilder = CreatePopupBuilder();
        _popupBuilder->Build();
    }

    void OnEnabled() override {
        if (_button) _button->Clicked.Add(this, &APopupOpener::OpenPopup);
    }
    void OnDisabled() override {
        if (_button) _button->Clicked.Remove(this, &APopupOpener::OpenPopup);
    }

protected:
    // Once: the same request is used for every click.
    virtual PopupBuilder<T> CreatePopupBuilder() {
        const auto builder = Popup::New<T>();
        return _poolPopup ? builder.SetReusable() : builder;
    }

    Ref<Button> _button;
    bool _poolPopup = true;  // one popup for all clicks

private:
    std::optional<PopupBuilder<T>> _popupBuilder;
};

#define APOPUP_OPENER_MEMBERS _button, _poolPopup

}  // namespace ombrik

#pragma once

#include <optional>

#include "framework/popups/Popup.h"

namespace ombrik {

// What all popup openers share.
class PopupOpener : public Component {
    DESCRIBED_CLASS(PopupOpener, Component)

public:
    virtual void OpenPopup() = 0;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    Ref<Button> _button;
    bool _poolPopup = true;  // one popup for all clicks
};

// Base of a button's companion that opens a popup of class T:
//
//     class SettingsOpener : public APopupOpener<SettingsPopup> {
//         DESCRIBED_CLASS(SettingsOpener, APopupOpener<SettingsPopup>)
//     };
//     DESCRIBE(SettingsOpener)
//
template <class T>
class APopupOpener : public PopupOpener {
public:
    void OpenPopup() override {
        if (!_popupBuilder) _popupBuilder = CreatePopupBuilder();
        _popupBuilder->Build();
    }

protected:
    // Once: the same request is used for every click. Overridden to say more about the popup.
    virtual PopupBuilder<T> CreatePopupBuilder() {
        const auto builder = Popup::New<T>();
        return _poolPopup ? builder.SetReusable() : builder;
    }

private:
    std::optional<PopupBuilder<T>> _popupBuilder;
};

// For a popup that a tap beside it closes, too.
template <class T>
class ADismissiblePopupOpener : public APopupOpener<T> {
protected:
    PopupBuilder<T> CreatePopupBuilder() override {
        return APopupOpener<T>::CreatePopupBuilder().SetBackdrop(BackdropUsage::TriggerEvent);
    }
};

}  // namespace ombrik

#pragma once

#include <memory>
#include <string>

#include "framework/popups/PopupBuilder.h"
#include "framework/popups/PopupSystem.h"
#include "platform/core/TypeName.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class Button;
class CanvasGroup;

// Base of the game's popups. A popup is a class and a template of the same name in assets/popups:
//
//     Popup::New<GearInfoPopup>()
//         .OnOpen([gear](GearInfoPopup& popup) { popup.Initialize(*gear); })
//         .SetBackdrop(BackdropUsage::TriggerEvent);
//
// It closes by itself: its close button does it, and other buttons can call Close.
class Popup : public Component {
    DESCRIBED_CLASS(Popup, Component)

public:
    // Requests a popup, which opens in the next frame, or when Build is called; without `queuesItself` only
    // by Build. With an empty id the request gets one of its own.
    template <class T>
    static PopupBuilder<T> New(std::string id = {}, bool queuesItself = true) {
        return New<T>(nullptr, std::move(id), queuesItself);
    }
    // From a template that is no file of its own.
    template <class T>
    static PopupBuilder<T> New(Ref<T> popupTemplate, std::string id = {}, bool queuesItself = true) {
        return PopupBuilder<T>(PopupSystem::Current()->Request(Ref<Popup>(popupTemplate), ShortName<T>(),
                                                               std::move(id), queuesItself));
    }
    // The oldest open popup that is a T, or null.
    template <class T>
    static Ref<T> TryGetActive();

    // By the id of a request; nothing happens when there is none.
    static void Close(std::string_view id);      // an open popup
    static void Cancel(std::string_view id);     // one that waits, or else an open one
    static void Destroy(const std::string& id);  // a reusable one that is kept
    // ombrik::Destroy, which the function above would hide.
    static void Destroy(Ref<Object> target, double delay = 0) { ombrik::Destroy(target, delay); }

    void Close();  // nothing happens when it is closed already
    bool IsOpen() const { return _isOpen; }
    void SetInteractable(bool isInteractable);
    const std::shared_ptr<PopupData>& Data() const { return _data; }  // the latest request that opened it
    Event<> Closed;

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    virtual void OnOpen() {}
    virtual void OnClose() {}
    virtual void ResetState() {}  // before a reusable popup opens again
    virtual void OnBackdropClick() { Close(); }

private:
    friend class PopupSystem;
    void Open();

    Ref<CanvasGroup> _canvasGroup;  // this one and the next may be null
    Ref<Button> _closeButton;
    bool _darkensScreen = true;
    Ref<PopupSystem> _system;
    std::shared_ptr<PopupData> _data;
    bool _isOpen = false;
};

// Nothing to see: it catches the next tap anywhere, which takes a tooltip away.
class EmptyPopup : public Popup {
    DESCRIBED_CLASS(EmptyPopup, Popup)
};

template <class T>
Ref<T> Popup::TryGetActive() {
    const auto system = PopupSystem::Current();
    if (!system) return nullptr;
    for (const Ref<Popup>& popup : system->ActivePopups()) {
        if (const Ref<T> found = popup.As<T>()) return found;
    }
    return nullptr;
}

template <class T>
Ref<T> PopupBuilder<T>::Build() const {
    return PopupSystem::Current()->Build(_data).template As<T>();
}

template <class T>
void PopupBuilder<T>::Cancel() const {
    PopupSystem::Current()->Cancel(_data);
}

}  // namespace ombrik

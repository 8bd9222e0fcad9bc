/*
 * Takes a popup from opening to closing and reports each step to its request and to the system.
 * PopupSystem sets _system and _data before it calls Open. A popup that is destroyed while open
 * takes another way, through OnDestroyed.
 */
#include "framework/popups/Popup.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(Popup, (_canvasGroup, Optional), (_closeButton, Optional), _darkensScreen, Close)
DESCRIBE(EmptyPopup)

Routine PopupData::WaitFor(std::shared_ptr<PopupData> data, Event<Ref<Popup>> PopupData::*event) {
    bool hasHappened = false;
    // Declared after the flag and so destroyed before it: the handler can't write to a flag that
    // is gone.
    const ScopedConnection connection =
        (data.get()->*event).Add([&hasHappened](Ref<Popup>) { hasHappened = true; });
    co_await wait::Until([&] { return hasHappened || data->IsGivenUp; });
}

void PopupData::GiveUp() {
    IsGivenUp = true;
    GivenUp.RaiseGuarded("a popup that won't open");
}

void Popup::Close(std::string_view id) { PopupSystem::Current()->Close(id); }
void Popup::Cancel(std::string_view id) { PopupSystem::Current()->Cancel(id); }
void Popup::Destroy(const std::string& id) { PopupSystem::Current()->DestroyKept(id); }

void Popup::OnCreated() {
    if (_closeButton) _closeButton->Clicked.Add(this, &Popup::Close);
}

void Popup::Open() {
    _isOpen = true;
    _data->Opened.Raise(this);
    OnOpen();
    if (const auto sound = Owner()->GetComponent<AudioSource>()) sound->Play();  // the sound of opening
    // Not simply true, since a listener or OnOpen may have closed the popup already.
    SetInteractable(_isOpen);
}

void Popup::Close() {
    // The flag falls before anything else, so that a second Close from OnClose or a listener ends
    // here.
    if (!std::exchange(_isOpen, false)) return;
    const auto data = _data;  // kept, since the popup may open for another request before this ends
    SetInteractable(false);
    Guarded("Popup.OnClose", [&] { OnClose(); });  // or else a popup that stays open would block the game
    if (_system) _system->PopupClosed(*this);
    data->Closed.Raise(this);
    Closed.Raise();
}

void Popup::SetInteractable(bool isInteractable) {
    if (_canvasGroup) _canvasGroup->SetInteractable(isInteractable);
}

void Popup::OnDestroyed() {
    if (!_data) return;
    _isOpen = false;
    _data->Destroyed.Raise(this);
    // Also reached after a normal close; the system then no longer finds the popup among the
    // active ones.
    if (_system) _system->HandleExternalDestroy(*this);
}

}  // namespace ombrik

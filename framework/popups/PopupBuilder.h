#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/scene/Routine.h"

namespace ombrik {

class Popup;
class PopupSystem;

// What the rest of the screen does while a popup is open.
DESCRIBED_ENUM(BackdropUsage, None,  // it works as always
               TriggerEvent,         // a tap on it closes the popup, or whatever the popup makes of it
               BlockRaycast)         // nothing

// A request for a popup; see PopupBuilder.
struct PopupData {
    std::string Id;  // for whoever cancels or closes the popup
    std::string TemplatePath;
    Ref<Popup> Template;  // by default the one at that path
    ombrik::BackdropUsage BackdropUsage = BackdropUsage::BlockRaycast;
    bool IsIndependent = true;  // otherwise it waits until no popup is open
    bool IsReusable = false;
    int Priority = 0;
    bool IsAnswer = false;   // it opens because the player has just tapped something
    bool IsGivenUp = false;  // cancelled, impossible or destroyed: nobody should wait for it any more
    void GiveUp();

    Event<Ref<Popup>> Opened;
    Event<Ref<Popup>> Closed;
    Event<Ref<Popup>> Destroyed;
    Event<> GivenUp;

    // Ends at the next such event, or when it can no longer come.
    static Routine WaitFor(std::shared_ptr<PopupData> data, Event<Ref<Popup>> PopupData::*event);
};

// Says what a popup of class T is for, before it appears: the system looks at new requests in its next frame.
// The builder may be kept, to open the same popup again and again, also after a restart.
template <class T>
class PopupBuilder {
public:
    explicit PopupBuilder(std::shared_ptr<PopupData> data) : _data(std::move(data)) {}

    // Each may be given several times. The next waiting popup is open already when OnClose is called.
    const PopupBuilder& OnOpen(std::function<void(T&)> callback) const {
        return On(_data->Opened, std::move(callback));
    }
    const PopupBuilder& OnClose(std::function<void(T&)> callback) const {
        return On(_data->Closed, std::move(callback));
    }
    const PopupBuilder& OnDestroyed(std::function<void(T&)> callback) const {
        return On(_data->Destroyed, std::move(callback));
    }

    // When there is nothing more to wait for: it has closed, or will never open.
    const PopupBuilder& OnEnd(const std::function<void()>& callback) const {
        _data->GivenUp.Add(callback);
        return OnClose([callback](T&) { callback(); });
    }

    const PopupBuilder& SetBackdrop(BackdropUsage usage) const {
        _data->BackdropUsage = usage;
        return *this;
    }
    // Makes it wait until no popup at all is open; among those that wait, lower numbers come first.
    const PopupBuilder& SetPriority(int priority) const {
        _data->IsIndependent = false;
        _data->Priority = priority;
        return *this;
    }
    // The popup is only hidden when it closes, and used again for the same id.
    const PopupBuilder& SetReusable() const {
        _data->IsReusable = true;
        return *this;
    }

    Ref<T> Build() const;  // opens it at once; null, with an error in the log, when it cannot be built
    void Cancel() const;   // closes it when it is open already

    // For routines. Only what happens after the start of the wait counts.
    Routine WaitUntilOpened() const { return PopupData::WaitFor(_data, &PopupData::Opened); }
    Routine WaitUntilClosed() const { return PopupData::WaitFor(_data, &PopupData::Closed); }

private:
    const PopupBuilder& On(Event<Ref<Popup>>& event, std::function<void(T&)> callback) const {
        event.Add([callback = std::move(callback)](Ref<Popup> popup) {
            if (const Ref<T> typed = popup.template As<T>()) callback(*typed);
        });
        return *this;
    }

    std::shared_ptr<PopupData> _data;
};

}  // namespace ombrik

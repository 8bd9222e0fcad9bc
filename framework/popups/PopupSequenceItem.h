#pragma once

#include "framework/popups/Popup.h"
#include "framework/sequences/SequenceItem.h"

namespace ombrik {

// A step that shows a popup, past the queue, and lasts until it is closed.
template <class T>
class PopupSequenceItem : public SequenceItem {
public:
    using SequenceItem::SequenceItem;

    Task<> StartAsync() override {
        const Ref<T> popup = Popup::New<T>().Build();
        return tasks::Until([popup] { return !popup || !popup->IsOpen(); }, Cancellation);
    }
};

}  // namespace ombrik

#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// Base of popups that only show something, which the player may cut short.
class SkippableAnimationPopup : public Popup {
    DESCRIBED_CLASS(SkippableAnimationPopup, Popup)

public:
    void OnCreated() override;
    virtual void Skip() { Close(); }

private:
    Ref<Button> _skip;
};

}  // namespace ombrik

#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// Announces that the next floor is a checkpoint. It doesn't close by itself.
class CheckpointPopup : public Popup {
    DESCRIBED_CLASS(CheckpointPopup, Popup)

public:
    Task<> AnimateAsync() { return tasks::Delay(_animationDuration); }

private:
    float _animationDuration = 1.5f;
};

}  // namespace ombrik

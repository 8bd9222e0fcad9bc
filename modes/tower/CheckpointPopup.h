#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

// Shows for a moment that the next floor is a checkpoint. Whoever opens it closes it.
class CheckpointPopup : public Popup {
    DESCRIBED_CLASS(CheckpointPopup, Popup)

public:
    Task<> AnimateAsync() { return tasks::Delay(_animationDuration); }

private:
    float _animationDuration = 1.5f;
};

}  // namespace ombrik

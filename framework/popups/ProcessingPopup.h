#pragma once

#include <functional>

#include "framework/popups/Popup.h"

namespace ombrik {

class Animator;

// Asks for patience while something is under way, and keeps everything else from being tapped. It never stays
// longer than it was told.
class ProcessingPopup : public Popup {
    DESCRIBED_CLASS(ProcessingPopup, Popup)

public:
    // Where there are popups. Returns what closes it again.
    static std::function<void()> Show(float timeOutSeconds);

    void Open(float timeOutSeconds) { _timeOutTimer = timeOutSeconds; }

    void Update() override;

protected:
    void OnClose() override;

private:
    Ref<Animator> anim;  // may be null
    float _timeOutTimer = 1;
};

}  // namespace ombrik

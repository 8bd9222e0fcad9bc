#pragma once

#include <functional>
#include <string>

#include "framework/popups/Popup.h"

namespace ombrik {

// What the player sees at the end of a run.
class EndGameCanvasController : public Popup {
    DESCRIBED_CLASS(EndGameCanvasController, Popup)

public:
    void SetProgress(float progress) { _progress = progress; }  // 0 to 1
    void SetOnContinue(std::function<void()> onContinue) { _onContinue = std::move(onContinue); }
    void Continue();  // once

protected:
    float _progress = 0;
    std::function<void()> _onContinue;
};

class WinGameCanvasController : public EndGameCanvasController {
    DESCRIBED_CLASS(WinGameCanvasController, EndGameCanvasController)
};

class FailGameCanvasController : public EndGameCanvasController {
    DESCRIBED_CLASS(FailGameCanvasController, EndGameCanvasController)

public:
    void SetOnRevive(std::function<void(bool isPremium)> onRevive) { _onRevive = std::move(onRevive); }
    void Revive();  // once

protected:
    virtual std::string WaveLocalizationKey() const { return "l_wave"; }

    std::function<void(bool isPremium)> _onRevive;
};

}  // namespace ombrik

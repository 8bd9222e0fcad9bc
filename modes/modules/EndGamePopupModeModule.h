#pragma once

#include "framework/popups/Popup.h"
#include "platform/motion/Tween.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

// Opens the popups at the end of a run. A mode may use its own templates for them.
template <class FailPopup, class WinPopup>
class EndGamePopupModeModule : public IEndGamePopupModeModule {
public:
    explicit EndGamePopupModeModule(Ref<FailPopup> failPopup = nullptr, Ref<WinPopup> winPopup = nullptr)
        : _failPopup(std::move(failPopup)), _winPopup(std::move(winPopup)) {}

    void OpenWin(std::function<void()> onContinue) override {
        Popup::New<WinPopup>(_winPopup)
            .OnOpen([onContinue](WinPopup& popup) {
                popup.SetProgress(1);
                popup.SetOnContinue(onContinue);
            })
            .SetPriority(1);
    }

    void OpenLose(float progress, std::function<void()> onContinue,
                  std::function<void(bool isPremium)> onRevive) override {
        const auto open = [=, failPopup = _failPopup] {
            Popup::New<FailPopup>(failPopup)
                .OnOpen([=](FailPopup& popup) {
                    popup.SetProgress(progress);
                    popup.SetOnContinue(onContinue);
                    popup.SetOnRevive(onRevive);
                })
                .SetPriority(1);
        };
        if (const float delay = LosePopupDelay(); delay > 0)
            Tween::DelayedCall(delay, open).BindTo(this);  // doesn't open if the player leaves the run before
        else
            open();
    }

private:
    Ref<FailPopup> _failPopup;
    Ref<WinPopup> _winPopup;
};

}  // namespace ombrik

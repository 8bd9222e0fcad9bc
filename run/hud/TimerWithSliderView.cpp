/*
 * Shows a countdown as the fill of an image and, where there is a text, as whole seconds with a
 * translated unit, and raises an authored event at the end.
 */
#include <cmath>

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "run/hud/ATimerView.h"

namespace ombrik {

class TimerWithSliderView : public ATimerView {
    DESCRIBED_CLASS(TimerWithSliderView, ATimerView)

public:
    // With 1.2 seconds left the text says 2. `percent` is a fraction from 0 to 1, not a number up
    // to 100.
    void UpdateTimer(float percent, float timeRemaining) override {
        // Enemies may come every other second: rounded down it would mostly say "0s".
        if (_timerText)
            _timerText->SetText(
                Format("{0:N0}{1}", std::ceil(timeRemaining), Localization::GetRawTranslation("l_time_s")));
        // Inverted, a percent of 0.25 fills three quarters.
        _slider->SetFillAmount(_inverted ? 1 - percent : percent);
    }
    void OnTimerFinished(int) override { _onTimerFinished.Raise(); }

private:
    Ref<Image> _slider;
    Ref<Text> _timerText;  // may be null
    bool _inverted = false;
    AuthoredEvent<> _onTimerFinished;
};
DESCRIBE(TimerWithSliderView, _slider, (_timerText, Optional), _inverted, _onTimerFinished)

}  // namespace ombrik

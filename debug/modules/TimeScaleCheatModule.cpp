/*
 * Connects a slider to the time scale override of the world settings. Moving the slider sets the
 * speed through OnValueChanged; in the other direction, opening the menu copies the present speed
 * to the slider.
 */
#include <cmath>

#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/ui/controls/Slider.h"
#include "run/WorldSettingsManager.h"

namespace ombrik {

namespace {

// The speed of the game, whatever the player has chosen.
class TimeScaleCheatModule : public ACheatModule {
    DESCRIBED_CLASS(TimeScaleCheatModule, ACheatModule)

public:
    std::string Title() const override { return "TimeScale"; }
    int Priority() const override { return -1; }

    void InitializeModule(Cheat::Window& window) override {
        _slider = window.AddSlider(WorldSettingsManager::MIN_TIMESCALE_OVERRIDE,
                                   WorldSettingsManager::MAX_TIMESCALE_OVERRIDE,
                                   &TimeScaleCheatModule::OnValueChanged,
                                   WorldSettingsManager::Instance()->TimeScaleOverride(), true);
    }

    // The simulator of fights may have changed it.
    void OnMenuActivated() override {
        const float value = WorldSettingsManager::Instance()->TimeScaleOverride();
        // Only the display is out of date, so the slider is set without calling OnValueChanged.
        // The number beside it then needs its own call.
        _slider->Slider->SetValueWithoutNotify(value);
        _slider->ShowValue(value);
    }

    // For callers outside the menu. The exact value is applied but a rounded one is shown: 2.4
    // runs at 2.4 and reads 2.
    void SetTimeScaleAndUpdateSlider(float value) {
        OnValueChanged(value);
        _slider->Slider->SetValueWithoutNotify(value);
        _slider->ShowValue(Round(value));
    }

private:
    static void OnValueChanged(float value) {
        // A speed of 1 switches the override off, and 2 switches it on. The small tolerance allows
        // for float error.
        WorldSettingsManager::SetDebugOverrideTimescale(std::abs(value - 1) > 1e-6f);
        WorldSettingsManager::Instance()->SetBaseTimeScaleSpeed(value);
    }

    Ref<Cheat::CheatSlider> _slider;
};
DESCRIBE(TimeScaleCheatModule)

}  // namespace

}  // namespace ombrik

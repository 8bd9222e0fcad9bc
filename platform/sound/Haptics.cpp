/*
 * Passes a preset on to the listeners of one event unless haptics are switched off; the switch and
 * the event share one static state.
 */
#include "platform/sound/Haptics.h"

#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

struct State {
    bool IsEnabled = true;
    Event<HapticPreset> Played;
};

State& Current() {
    static State state;
    return state;
}

// A fresh state also drops the listeners.
const ResetHook resetHook([] { Current() = State(); });

}  // namespace

void Haptics::Play(HapticPreset preset) {
    if (Current().IsEnabled) Current().Played.Raise(preset);
}

void Haptics::SetEnabled(bool enabled) { Current().IsEnabled = enabled; }
bool Haptics::IsEnabled() { return Current().IsEnabled; }
Event<HapticPreset>& Haptics::Played() { return Current().Played; }

}  // namespace ombrik

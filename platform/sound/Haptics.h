#pragma once

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(HapticPreset, LightImpact, SoftImpact, MediumImpact, HeavyImpact, Selection, Success, Warning,
               Failure)

// Short vibrations of the device. None of the machines that this runs on can vibrate: what would be felt is
// raised as an event, for whoever wants to show or note it.
class Haptics {
public:
    static void Play(HapticPreset preset);  // nothing while switched off
    static void SetEnabled(bool enabled);   // on at first
    static bool IsEnabled();

    static Event<HapticPreset>& Played();
};

}  // namespace ombrik

/*
 * Passes vibrations on to a single shared player, provided that the setting is on.
 */
#include "common/haptics/HapticService.h"

#include "common/haptics/DisabledHapticPlayer.h"
#include "platform/scene/Engine.h"

namespace ombrik {
namespace {

std::unique_ptr<IHapticPlayer> player;
bool isEnabled = true;

const ResetHook reset([] {
    player.reset();
    isEnabled = true;
});

}  // namespace

void HapticService::Play(HapticIntensity intensity) {
    // Created even while the setting is off, because the constructor is what switches the device's
    // haptics off.
    if (!player) player = std::make_unique<DisabledHapticPlayer>();
    if (isEnabled) player->Play(intensity);
}

bool HapticService::Enabled() { return isEnabled; }

void HapticService::SetEnabled(bool enabled) { isEnabled = enabled; }

}  // namespace ombrik

/*
 * Implements both haptic players on top of the device's Haptics switch. Constructing a player
 * already sets that switch, so the player created last determines it.
 */
#include <iterator>

#include "common/haptics/DefaultHapticPlayer.h"
#include "common/haptics/DisabledHapticPlayer.h"
#include "platform/core/Error.h"
#include "platform/sound/Haptics.h"
#include "sdk_bridge/AdsManager.h"

namespace ombrik {
namespace {

HapticPreset PresetFor(HapticIntensity intensity) {
    using enum HapticPreset;
    // The order must follow the enumerators of HapticIntensity, since the value serves as index:
    // Moderate is 2 and gives MediumImpact. A new intensity without an entry here ends in the
    // error below.
    constexpr HapticPreset presets[] = {LightImpact, SoftImpact, MediumImpact, HeavyImpact,
                                        Selection,   Success,    Warning,      Failure};
    const auto index = static_cast<std::size_t>(intensity);
    if (index < std::size(presets)) return presets[index];
    throw OutOfRangeError("intensity: there is no haptic " + std::to_string(index) + ".");
}

}  // namespace

DisabledHapticPlayer::DisabledHapticPlayer() { Haptics::SetEnabled(false); }

DefaultHapticPlayer::DefaultHapticPlayer() {
    Haptics::SetEnabled(true);
    for (Ad* ad : {&AdsManager::Interstitial(), &AdsManager::RewardedVideo()}) {
        // Both kinds of ad get the same pair of handlers; _connections keeps them for as long as
        // the player lives.
        _connections.push_back(ad->OnShow.Add([] { Haptics::SetEnabled(false); }));
        _connections.push_back(ad->OnClosed.Add([] { Haptics::SetEnabled(true); }));
    }
}

void DefaultHapticPlayer::Play(HapticIntensity intensity) { Haptics::Play(PresetFor(intensity)); }

}  // namespace ombrik

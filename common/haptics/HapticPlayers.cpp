#include "common/haptics/DefaultHapticPlayer.h"
#include "common/haptics/DisabledHapticPlayer.h"
#include "platform/core/Error.h"
#include "platform/sound/Haptics.h"
#include "sdk_bridge/AdsManager.h"

namespace ombrik {
namespace {

HapticPreset PresetFor(HapticIntensity intensity) {
    switch (intensity) {
        case HapticIntensity::VerySoft:
            return HapticPreset::LightImpact;
        case HapticIntensity::Soft:
            return HapticPreset::SoftImpact;
        case HapticIntensity::Moderate:
            return HapticPreset::MediumImpact;
        case HapticIntensity::Strong:
            return HapticPreset::HeavyImpact;
        case HapticIntensity::Selection:
            return HapticPreset::Selection;
        case HapticIntensity::Success:
            return HapticPreset::Success;
        case HapticIntensity::Warning:
            return HapticPreset::Warning;
        case HapticIntensity::Failure:
            return HapticPreset::Failure;
    }
    throw OutOfRangeError("intensity: there is no haptic " + std::to_string(static_cast<int>(intensity)) +
                          ".");
}

}  // namespace

DisabledHapticPlayer::DisabledHapticPlayer() { Haptics::SetEnabled(false); }

DefaultHapticPlayer::DefaultHapticPlayer() {
    Haptics::SetEnabled(true);
    for (Ad* ad : {&AdsManager::Interstitial(), &AdsManager::RewardedVideo()}) {
        _connections.push_back(ad->OnShow.Add([] { Haptics::SetEnabled(false); }));
        _connections.push_back(ad->OnClosed.Add([] { Haptics::SetEnabled(true); }));
    }
}

void DefaultHapticPlayer::Play(HapticIntensity intensity) { Haptics::Play(PresetFor(intensity)); }

}  // namespace ombrik

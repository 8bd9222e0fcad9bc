#include "sdk_bridge/CheatSettings.h"

#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

namespace {

std::string KeyOf(const std::string& name) {
    return std::string(CheatSettings::CHEAT_KEY_PREFIX) + "_" + name;
}

bool playsWithoutLessons = false;
const ResetHook reset([] { playsWithoutLessons = false; });

}  // namespace

void CheatSettings::EnableCheat(const std::string& name, bool isOn) {
    Preferences::SetInt(KeyOf(name), isOn);
}
bool CheatSettings::IsCheatEnabled(const std::string& name) {
    return Preferences::GetInt(KeyOf(name), 1) == 1;
}

void CheatSettings::EnableFunnelTracking(bool isOn) { Preferences::SetInt(CHEAT_FUNNEL_TRACKING_KEY, isOn); }
bool CheatSettings::IsFunnelTrackingEnabled() { return Preferences::GetInt(CHEAT_FUNNEL_TRACKING_KEY) == 1; }

void CheatSettings::EnableIsMinor(bool isOn) { Preferences::SetInt(CHEAT_IS_MINOR_KEY, isOn); }
bool CheatSettings::IsMinorEnabled() { return Preferences::GetInt(CHEAT_IS_MINOR_KEY) == 1; }

void CheatSettings::DisableFtue(bool isDisabled) { Preferences::SetInt(CHEAT_DISABLE_FTUE_KEY, isDisabled); }
void CheatSettings::PlayWithoutLessons() { playsWithoutLessons = true; }
bool CheatSettings::IsFtueDisabled() {
    return playsWithoutLessons ||
           (AccessProcess::IsGranted() && Preferences::GetInt(CHEAT_DISABLE_FTUE_KEY) == 1);
}

}  // namespace ombrik

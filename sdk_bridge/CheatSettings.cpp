/*
 * Keeps developers' switches as integers in Preferences, 1 for on, except for one that lives in
 * memory until a reset, and finds the template for a class of widgets. The setters store without
 * asking for access; of the getters, only IsFtueDisabled asks.
 */
#include "sdk_bridge/CheatSettings.h"

#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(CheatSettings, Cheats, CheatVisualElements)

Ref<SceneObject> CheatSettings::ViewOf(const Type& widget) const {
    for (const Ref<SceneObject>& view : CheatVisualElements) {
        for (const auto& component : view->Components()) {
            // Types are compared by address, so a component of a derived class doesn't match. The
            // first view with the exact class wins.
            if (&component->GetType() == &widget) return view;
        }
    }
    return nullptr;
}

namespace {

// A tool named "Ads" gets the key "Cheat_Ads".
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
    // A tool that was never set reads as 1 and so counts as shown.
    return Preferences::GetInt(KeyOf(name), 1) == 1;
}

void CheatSettings::EnableFunnelTracking(bool isOn) { Preferences::SetInt(CHEAT_FUNNEL_TRACKING_KEY, isOn); }
bool CheatSettings::IsFunnelTrackingEnabled() { return Preferences::GetInt(CHEAT_FUNNEL_TRACKING_KEY) == 1; }

void CheatSettings::EnableIsMinor(bool isOn) { Preferences::SetInt(CHEAT_IS_MINOR_KEY, isOn); }
bool CheatSettings::IsMinorEnabled() { return Preferences::GetInt(CHEAT_IS_MINOR_KEY) == 1; }

void CheatSettings::DisableFtue(bool isDisabled) { Preferences::SetInt(CHEAT_DISABLE_FTUE_KEY, isDisabled); }
void CheatSettings::PlayWithoutLessons(bool isOn) { playsWithoutLessons = isOn; }
bool CheatSettings::IsFtueDisabled() {
    // The switch for tools works without access; the stored one may stay set, but counts only
    // while access is granted.
    return playsWithoutLessons ||
           (AccessProcess::IsGranted() && Preferences::GetInt(CHEAT_DISABLE_FTUE_KEY) == 1);
}

}  // namespace ombrik

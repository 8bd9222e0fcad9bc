#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class SceneObject;

// Switches for developers, stored as preferences of the device. Those that change the game have no effect
// without developers' access. The asset lists the parts of the debug menu.
class CheatSettings : public Asset {
    DESCRIBED_CLASS(CheatSettings, Asset)

public:
    std::vector<std::string> Cheats;                    // names of tools that can be switched off
    std::vector<Ref<SceneObject>> CheatVisualElements;  // a template for each class of widgets
    Ref<SceneObject> ViewOf(const Type& widget) const;  // null when there is none

    static constexpr const char* CHEAT_KEY_PREFIX = "Cheat";
    static constexpr const char* CHEAT_FUNNEL_TRACKING_KEY = "Cheat_AllowFunnelTracking";
    static constexpr const char* CHEAT_IS_MINOR_KEY = "CHEAT_IS_MINOR";
    static constexpr const char* CHEAT_DISABLE_FTUE_KEY = "CHEAT_DISABLE_FTUE";

    // Whether a tool of that name is shown. By default it is.
    static void EnableCheat(const std::string& name, bool isOn);
    static bool IsCheatEnabled(const std::string& name);

    // Without this no funnel steps are sent for developers, since they play the first levels again and again.
    static void EnableFunnelTracking(bool isOn);
    static bool IsFunnelTrackingEnabled();

    // Only kept and shown in the menu. To see what minors see, put their age and country into assets/sdk/AgeGate.json.
    static void EnableIsMinor(bool isOn);
    static bool IsMinorEnabled();

    // Switches lessons off: DisableFtue for developers with access, PlayWithoutLessons for tools, until the next reset.
    static void DisableFtue(bool isDisabled);
    static void PlayWithoutLessons(bool isOn = true);
    static bool IsFtueDisabled();
};

}  // namespace ombrik

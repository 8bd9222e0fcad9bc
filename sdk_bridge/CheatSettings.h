#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class SceneObject;

// The switches of developers, as preferences of the device. Those that change the game count only with developers' access.
// The asset says what the debug menu is made of.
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

    // Whether a tool of that name is shown; on unless it was switched off.
    static void EnableCheat(const std::string& name, bool isOn);
    static bool IsCheatEnabled(const std::string& name);

    // Funnel steps of developers are sent only with this, since they play the first levels again and again.
    static void EnableFunnelTracking(bool isOn);
    static bool IsFunnelTrackingEnabled();

    static void EnableIsMinor(bool isOn);
    static bool IsMinorEnabled();

    // The game without lessons: for developers with access, and for programs beside the game, which say so until the next reset.
    static void DisableFtue(bool isDisabled);
    static void PlayWithoutLessons(bool isOn = true);
    static bool IsFtueDisabled();
};

}  // namespace ombrik

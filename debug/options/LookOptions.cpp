/*
 * Adds the debug options for the app icon, the power load animation, the tilt of cards, drag
 * offsets and the power text. They differ in where a change goes: into the remote configuration
 * object or a static flag, into Preferences only, or into both a live variable and Preferences.
 * Small local add functions keep the rows of each category alike.
 */
#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "board/production/ProductionVariants.h"
#include "debug/options/OptionTable.h"
#include "debug/tools/PowerDebugText.h"
#include "framework/RemoteConfigService.h"
#include "platform/draw/AppIcon.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

void AddPowerLoadAnimation(OptionTable& table) {
    using Config = ABTestingPowerLoadAnimation;
    // Takes a pointer to a member, so one getter and one setter serve all the float settings. The
    // configuration is fetched on each call and not held, and changes go into that object without
    // being stored in Preferences here.
    const auto add = [&](const char* member, float Config::*value, double step) {
        table
            .Value<float>(
                member, [value] { return (*GetRemoteConfiguration<Config>()).*value; },
                [value](float changed) { (*GetRemoteConfiguration<Config>()).*value = changed; })
            .InSteps(step);
    };
    table.In("Power Load Animation");
    add("PowerLoadBaseRotationSpeed", &Config::BaseRotationSpeed, 10);
    add("PowerLoadMinSpeed", &Config::MinAnimationSpeed, 0.05);
    add("PowerLoadMaxSpeed", &Config::MaxAnimationSpeed, 0.1);
    add("PowerLoadSpinnerSyncSpeedOffset", &Config::SpinnerSyncSpeedOffset, 0.05);
    add("PowerLoadIntensity", &Config::Intensity, 0.1);
    add("PowerLoadProductionWeightScale", &Config::ProductionWeightScale, 0.05);
    table.Value<bool>(
        "PowerLoadShowDebugValue", [] { return GearController::ShowPowerLoadDebugValue; },
        [](bool isOn) { GearController::ShowPowerLoadDebugValue = isOn; });
}

// Cards read these when they are made.
void AddCardTilt(OptionTable& table) {
    std::vector<std::function<void()>> reset;
    // The type of the initial value chooses T and with it the control and the storage: 30.0f gives
    // a number stored as a float, true a switch stored as 1 or 0. Write the f, or T becomes
    // another type.
    const auto add = [&]<class T>(const char* member, const char* key, T initial) {
        const auto field = table.Field<T>(member, initial, [key](T value) {
            if constexpr (std::is_same_v<T, bool>)
                Preferences::SetInt(key, value);
            else
                Preferences::SetFloat(key, value);
        });
        // Sets the value directly, past the field's callback. The callback would store the initial
        // value, whereas here the key is to be gone.
        reset.emplace_back([=] {
            *field = initial;
            Preferences::Delete(key);
        });
    };
    table.In("Card Tilt");
    add("MaxTiltAngle", "cheat_max_tilt_angle", 30.0f);
    add("TiltSmoothness", "cheat_tilt_smoothness", 50.0f);
    add("ResetSpeed", "cheat_reset_speed", 10.0f);
    add("InvertX", "cheat_invert_x", true);
    add("InvertY", "cheat_invert_y", true);
    // Copies the list, so it has to come after the last add.
    table.Button("ResetCardTilt", [reset] {
        for (const auto& field : reset) field();
    });
}

void AddDragOffset(OptionTable& table) {
    // The setter keeps a reference to target long after this function has returned, so only
    // variables that outlive the table may be passed. Writing to target makes the change count at
    // once; the preference stores it as well.
    const auto add = [&](const char* member, const char* key, float& target) {
        table.Field<float>(member, 0, [key, &target](float value) {
            target = value;
            Preferences::SetFloat(key, value);
        });
    };
    table.In("Drag Offset");
    add("DragOffsetY", "cheat_drag_offset_y", GearPlacementModule::DragOffsetY);
    add("DragSmooth", "cheat_drag_smooth", GearPlacementModule::DragOffsetSmooth);
}

}  // namespace

void AddLookOptions(OptionTable& table) {
    table.In("App Icon");
    // The numbers given to Named fix the order of the three buttons within the category.
    table.Button("AppIconSetA", [] { AppIcon::SetAlternate("IconA"); }).Named("Set Icon A", 0);
    table.Button("AppIconSetB", [] { AppIcon::SetAlternate("IconB"); }).Named("Set Icon B", 1);
    table.Button("AppIconReset", [] { AppIcon::SetAlternate(""); }).Named("Reset to Default", 2);
    AddPowerLoadAnimation(table);
    AddCardTilt(table);
    AddDragOffset(table);
    table.In("Power Debugging").Button("EnablePowerText", &PowerDebugText::Toggle);
}

}  // namespace ombrik

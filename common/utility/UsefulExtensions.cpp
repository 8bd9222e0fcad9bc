/*
 * Holds the longer helpers for rounding, timer texts and scene objects. The delayed SetActive
 * overloads start a task for each object and return at once; the task waits through WaitSeconds
 * and then switches the object. The recursive setters walk the whole tree below an object.
 */
#include "common/utility/UsefulExtensions.h"

#include "common/localization/Localization.h"
#include "platform/core/Task.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {
namespace {

// The reference is held by value because the task outlives the call that starts it. It is tested
// only after the wait, since the object may be gone by then.
Task<> SetActiveLater(Ref<SceneObject> object, bool active, double delay) {
    co_await UsefulExtensions::WaitSeconds(delay);
    if (object) object->SetActive(active);
}

}  // namespace

int UsefulExtensions::Round(int value) {
    // Negative values leave here too, unchanged.
    if (value < 10) return value;
    // The step grows until one digit is left before it: 4567 stops at 1000 and gives 4000. The
    // limit of 10000 keeps more digits of large values, so 123456 gives 120000.
    int step = 10;
    while (step < 10000 && value / step >= 10) step *= 10;
    return value - value % step;
}

std::string UsefulExtensions::ToTimerString(TimeSpan span, bool ignoreSeconds) {
    const auto inUnits = [](int large, const char* largeUnit, int small, const char* smallUnit) {
        return Format("{0}{1} {2:00}{3}", large, Localization::GetRawTranslation(largeUnit), small,
                      Localization::GetRawTranslation(smallUnit));
    };
    // Exactly one day is not more than 1, so it falls to the next case and shows as 24 hours.
    if (span.TotalDays() > 1) return inUnits(span.Days(), "l_time_d", span.Hours(), "l_time_h");
    // Hours() leaves out whole days, so they are added back. With ignoreSeconds even five minutes
    // come here, as 0 hours and 05 minutes.
    if (span.TotalHours() >= 1 || ignoreSeconds)
        return inUnits(span.Days() * 24 + span.Hours(), "l_time_h", span.Minutes(), "l_time_min");
    if (span.TotalMinutes() >= 1) return inUnits(span.Minutes(), "l_time_min", span.Seconds(), "l_time_s");
    return std::to_string(span.Seconds()) + Localization::GetRawTranslation("l_time_s");
}

Task<> UsefulExtensions::WaitSeconds(double seconds) { return tasks::DelayRealtime(seconds); }

void UsefulExtensions::SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (const auto& object : objects) {
        if (object) object->SetActive(active);
    }
}

void UsefulExtensions::SetActive(const std::vector<Ref<SceneObject>>& objects, bool active, double delay) {
    for (const auto& object : objects) SetActive(object, active, delay);
}

void UsefulExtensions::SetActive(Ref<SceneObject> object, bool active, double delay) {
    // Nobody awaits the task, so the caller goes on at once and can't cancel the change from here.
    SetActiveLater(object, active, delay).Forget();
}

void UsefulExtensions::SetTagsRecursive(SceneObject& object, const std::string& tag) {
    // Overwrites the tag of every descendant, whatever it was, before the object's own.
    for (const auto& child : object.Children()) SetTagsRecursive(*child, tag);
    object.SetTag(tag);
}

void UsefulExtensions::SetLayersRecursive(SceneObject& object, int layer) {
    for (const auto& child : object.Children()) SetLayersRecursive(*child, layer);
    object.SetLayer(layer);
}

}  // namespace ombrik

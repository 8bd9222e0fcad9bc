#pragma once

#include <vector>

#include "common/utility/MiscUtility.h"
#include "platform/core/Ref.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class SceneObject;
template <class T>
class Task;

// Everyday helpers for lists, scene objects, times and chances. Random ones draw from the shared source.
class UsefulExtensions {
public:
    // Every order is equally likely. Returns the same list.
    template <class List>
    static List& Shuffle(List& list) {
        MiscUtility::Shuffle(list);
        return list;
    }
    // The default value when the list is empty.
    template <class T>
    static T GetRandom(const std::vector<T>& list) {
        return list.empty() ? T() : MiscUtility::GetRandom(list, Random::Shared());
    }
    // An index beyond the ends gives the first or the last element.
    template <class T>
    static const T& GetClamped(const std::vector<T>& list, int index) {
        if (list.empty()) throw OutOfRangeError("An empty list has no element to give.");
        return list[Clamp(index, 0, static_cast<int>(list.size()) - 1)];
    }

    // True in so many of a hundred cases.
    static bool Choose(int chance) { return Random::Shared().Below(100) < chance; }

    // Rounds down to one significant digit, from 10000 on to a multiple of 10000.
    static int Round(int value);
    // Rounds down to a multiple of the factor; smaller values stay as they are.
    static int Round(int value, int factor) { return value < factor ? value : value - value % factor; }

    // The two largest units of a time: "2d 05h", "3h 07min", "12min 05s", "42s".
    static std::string ToTimerString(TimeSpan span, bool ignoreSeconds = false);

    static Task<void> WaitSeconds(double seconds);  // in real time

    // Objects that are gone are skipped, also those that go during a delay of real time.
    static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active);
    static void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active, double delay);
    static void SetActive(Ref<SceneObject> object, bool active, double delay);
    static void DisableAfterSeconds(Ref<SceneObject> object, double seconds) {
        SetActive(object, false, seconds);
    }

    static void SetTagsRecursive(SceneObject& object, const std::string& tag);
    static void SetLayersRecursive(SceneObject& object, int layer);
};

}  // namespace ombrik

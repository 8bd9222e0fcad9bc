#pragma once

#include <vector>

#include "common/utility/MiscUtility.h"
#include "platform/core/Ref.h"
#include "platform/data/DateTime.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Preferences.h"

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

    // At most `count` of them, each once, in random order.
    template <class T>
    static std::vector<T> GetRandomRange(std::vector<T> list, int count) {
        MiscUtility::Shuffle(list);
        list.resize(std::min(list.size(), static_cast<std::size_t>(std::max(count, 0))));
        return list;
    }

    // Both ends are possible.
    static float Range(float range, float baseRange) { return Random::Shared().Float(baseRange, range); }
    static float Range(float range) { return range > 0 ? Range(range, 0) : Range(0, range); }
    // True with a probability of `chance` percent.
    static bool Choose(int chance) { return Random::Shared().Below(100) < chance; }

    // Rounds down to one significant digit, from 10000 on to a multiple of 10000.
    static int Round(int value);
    // Rounds down to a multiple of the factor; smaller values stay as they are.
    static int Round(int value, int factor) { return value < factor ? value : value - value % factor; }

    // The two largest units of a time: "2d 05h", "3h 07min", "12min 05s", "42s".
    static std::string ToTimerString(TimeSpan span, bool ignoreSeconds = false);

    // Keeps a described record, as JSON, under a key of the device's preferences, at once on the disk.
    template <class T>
    static void SaveClass(const std::string& key, const T& classToSave) {
        Preferences::SetText(key, JsonWriter().Write(classToSave).ToText());
        Preferences::Flush();
    }
    // Raises a JsonError when the stored text doesn't fit.
    template <class T>
    static T GetClass(const std::string& key, const T& defaultReturn) {
        const std::string text = Preferences::GetText(key);
        return text.empty() ? defaultReturn : ReadJson<T>(text);
    }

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

#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Error.h"
#include "platform/core/Ref.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"

namespace ombrik {

class SceneObject;

// Small computations that many features share.
//
// What has to be the same for a stored seed (fights, the layout of levels) draws from a generator that the
// caller passes on from call to call; number and order of the draws are part of each operation.
class MiscUtility {
public:
    enum class RoundingType { Floor, Ceiling, Round };  // Round: to the nearest one, halves to the even one

    // The multiple of `nearest` beside the value. Each form works in the precision of its value.
    static int RoundToNearest(int value, int nearest, RoundingType type);
    static int RoundToNearest(float value, int nearest, RoundingType type);
    static double RoundToNearest(double value, int nearest, RoundingType type);
    static float RoundToNearestFloat(float value, float nearest, RoundingType type);

    static bool IsInRange(int i, int a, int b) { return a <= i && i <= b; }  // both ends belong to it
    template <class List>
    static bool IsInRangeOf(int i, const List& list) {
        return IsInRange(i, 0, static_cast<int>(std::ssize(list)) - 1);
    }

    // `lerp01` is held between 0 and 1.
    static double Lerp(double from, double to, double lerp01);

    // The value of an arithmetic expression (+ - * / %, parentheses) for an x: "2*x+1". Raises an
    // InvalidArgumentError when it is none.
    static double EvaluateFormula(std::string_view formula, int x);

    // "12:34", a started second counts as a whole one.
    static std::string ConvertTimeToTimer(float seconds);

    // How many characters have to be added, taken away or changed to make one text of the other.
    static int ComputeNearestStringLevenshteinDistance(std::string_view s, std::string_view t);

    // Tells lists apart, also those with the same elements in another order.
    template <class T>
    static int ComputeChecksum(const std::vector<T>& list) {
        int sum = 17;
        for (const T& element : list)
            sum = WrappingAdd(WrappingMultiply(sum, 31), static_cast<int>(std::hash<T>()(element)));
        return sum;
    }

    // Puts an object below another one, without a turn, and scales and moves it so that what is seen of it
    // fills a box of that size around the new parent. Nothing happens when there is nothing to be seen.
    static void CenterAndScaleToFit(const Ref<SceneObject>& transformToAdjust,
                                    const Ref<SceneObject>& newParentTransform, float widthTarget,
                                    float heightTarget, bool includeDisabled);

    // Whether the pointer is over the user interface, so that the game world should ignore a tap.
    static bool IsPointerOverUIObject();

    // Shuffles with one random draw less than there are elements.
    template <class List>
    static void Shuffle(List& list, Random& rng = Random::Shared()) {
        for (auto count = std::ssize(list); count > 1; --count) {
            std::iter_swap(list.begin() + rng.Below(static_cast<int>(count)), list.begin() + (count - 1));
        }
    }

    // One draw. Raises an OutOfRangeError when the list is empty.
    template <class List>
    static const auto& GetRandom(const List& list, Random& random = Random::Shared()) {
        if (list.empty()) throw OutOfRangeError("There is nothing to choose from.");
        return *std::next(list.begin(), random.Below(static_cast<int>(std::ssize(list))));
    }

    // Always the same for one seed; both ends are possible.
    static int GetRandomValueBetween(int minimum, int maximum, std::uint64_t seed) {
        return Random(seed).Int(minimum, WrappingAdd(maximum, 1));
    }
    static double GetRandomValueBetween(Vec2 range, std::uint64_t seed) {
        return Random(seed).Double() * (range.Y - range.X) + range.X;
    }

    template <class T>
    using Weighted = std::pair<float, T>;

    // One entry, each as likely as its weight. One draw.
    template <class T>
    static const Weighted<T>& GetWeightedRandomResult(const std::vector<Weighted<T>>& entries,
                                                      Random& rng = Random::Shared()) {
        if (entries.empty()) throw OutOfRangeError("There is nothing to choose from.");
        double rest = rng.Double() * TotalWeight(entries);
        for (const auto& entry : entries) {
            rest -= entry.first;
            if (rest <= 0) return entry;
        }
        return entries.back();  // rounding left a rest
    }

    // `number` values that are made up as the weights say. Each value gets the whole places of its share, in
    // order; the places left go to any of them, one draw each; then the result may be shuffled.
    template <class T>
    static std::vector<T> GetWeightedProportion(const std::vector<Weighted<T>>& entries, int number,
                                                bool shuffleResult, Random& rng = Random::Shared()) {
        const float total = TotalWeight(entries);
        const auto count = static_cast<std::size_t>(std::max(number, 0));
        std::vector<T> values;
        values.reserve(count);
        for (const auto& [weight, value] : entries) {
            const int share = FloorToInt(weight / total * static_cast<float>(number));
            values.resize(std::min(count, values.size() + std::max(share, 0)), value);
        }
        while (values.size() < count) values.push_back(GetRandom(entries, rng).second);
        if (shuffleResult) Shuffle(values, rng);
        return values;
    }

private:
    template <class T>
    static float TotalWeight(const std::vector<Weighted<T>>& entries) {
        double total = 0;
        for (const auto& entry : entries) total += entry.first;
        return static_cast<float>(total);
    }
};

}  // namespace ombrik

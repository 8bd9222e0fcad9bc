/*
 * Implements shared calculations: rounding to multiples, formulas, timers, fitting objects into a
 * box and comparing texts. The rounding forms share one helper and differ in the type they
 * calculate in. Formulas have their x replaced as text and then go through a small recursive
 * parser, in which sums call products, products call factors, and a parenthesis leads back to a
 * sum.
 */
#include "common/utility/MiscUtility.h"

#include <unicode/unistr.h>

#include <cmath>
#include <numeric>

#include "common/components/SceneHelpers.h"
#include "platform/data/Around.h"
#include "platform/data/Format.h"
#include "platform/draw/Renderer.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {
namespace {

template <class T>
T ToWhole(T value, MiscUtility::RoundingType type) {
    if (type == MiscUtility::RoundingType::Floor) return std::floor(value);
    if (type == MiscUtility::RoundingType::Ceiling) return std::ceil(value);
    // Exact halves go to Round, which picks the even neighbour: 2.5 becomes 2. Other values are
    // shifted by a half away from zero and cut, so -2.6 goes through -3.1 to -3.
    if (std::abs(value - std::trunc(value)) == T{0.5}) return Round(value);
    return value < 0 ? std::ceil(value - T{0.5}) : std::floor(value + T{0.5});
}

// Reads an expression from left to right; each function takes the part that its operators hold together.
class Formula {
public:
    // Holds a view, so the text must outlive this object. Reading uses the view up, which makes it
    // good for one evaluation.
    explicit Formula(std::string_view text) : _rest(text) {}

    double Evaluate() {
        const double value = Sum();
        SkipBlanks();
        // A rest means that the text was more than one expression, as in "2 3" or "2)".
        if (!_rest.empty()) Fail();
        return value;
    }

private:
    // Working in a loop groups from the left: "8-3-2" is 3.
    double Sum() {
        double value = Product();
        while (true) {
            if (Take('+'))
                value += Product();
            else if (Take('-'))
                value -= Product();
            else
                return value;
        }
    }
    // Binds tighter than a sum and also groups from the left: "8/4*2" is 4. The remainder has the
    // sign of its left side, so "-7%3" is -1.
    double Product() {
        double value = Factor();
        while (true) {
            if (Take('*'))
                value *= Factor();
            else if (Take('/'))
                value /= Factor();
            else if (Take('%'))
                value = std::fmod(value, Factor());
            else
                return value;
        }
    }
    double Factor() {
        // Counts the factors that are open inside each other. The limit bounds the recursion for
        // long runs of minus signs or parentheses; the 101st level fails.
        if (++_depth > MaximumDepth) Fail();
        double value;
        if (Take('-')) {
            // A minus takes just the next factor, which also allows "2*-3" and "2--3".
            value = -Factor();
        } else if (Take('(')) {
            value = Sum();
            if (!Take(')')) Fail();
        } else {
            value = Number();
        }
        --_depth;
        return value;
    }
    double Number() {
        SkipBlanks();
        // When the number reaches the end of the text, the search finds nothing and the length is
        // that of the rest. Exponents are not read: "1e3" stops at the e and fails in Evaluate.
        const auto length = std::min(_rest.find_first_not_of("0123456789."), _rest.size());
        const auto value = ParseDouble(_rest.substr(0, length));
        if (!value) Fail();
        _rest.remove_prefix(length);
        return *value;
    }

    bool Take(char symbol) {
        SkipBlanks();
        if (!_rest.starts_with(symbol)) return false;
        _rest.remove_prefix(1);
        return true;
    }
    void SkipBlanks() { _rest.remove_prefix(std::min(_rest.find_first_not_of(' '), _rest.size())); }
    [[noreturn]] static void Fail() { throw InvalidArgumentError("Invalid formula."); }

    static constexpr int MaximumDepth = 100;
    std::string_view _rest;
    int _depth = 0;
};

}  // namespace

int MiscUtility::RoundToNearest(int value, int nearest, RoundingType type) {
    return RoundToNearest(static_cast<float>(value), nearest, type);
}

int MiscUtility::RoundToNearest(float value, int nearest, RoundingType type) {
    const double quotient = value / static_cast<float>(nearest);
    // For 17 and 5 the quotient is 3.4, which Ceiling turns into 4 and then 20.
    return WrappingMultiply(ToInt(ToWhole(quotient, type)), nearest);
}

double MiscUtility::RoundToNearest(double value, int nearest, RoundingType type) {
    return ToWhole(value / nearest, type) * nearest;
}

float MiscUtility::RoundToNearestFloat(float value, float nearest, RoundingType type) {
    return ToWhole(value / nearest, type) * nearest;
}

double MiscUtility::Lerp(double from, double to, double lerp01) {
    return (to - from) * Clamp(lerp01, 0, 1) + from;
}

double MiscUtility::EvaluateFormula(std::string_view formula, int x) {
    std::string text;
    for (const char c : formula) {
        // The digits are put in as they are, so a factor needs its sign: with x = 3, "2*x" is 6
        // but "2x" reads as 23. A negative x works because a factor may start with a minus.
        if (c == 'x' || c == 'X')
            text += std::to_string(x);
        else
            text += c;
    }
    return Formula(text).Evaluate();
}

std::string MiscUtility::ConvertTimeToTimer(float seconds) {
    // Rounding up before the split lets 59.2 seconds show as 01:00 instead of 00:60. Minutes are
    // not carried into hours: 3600 gives 60:00.
    const int whole = CeilToInt(seconds);
    return Format("{0:00}:{1:00}", whole / 60, whole % 60);
}

void MiscUtility::CenterAndScaleToFit(const Ref<SceneObject>& transformToAdjust,
                                      const Ref<SceneObject>& newParentTransform, float widthTarget,
                                      float heightTarget, bool includeDisabled) {
    const auto renderers = transformToAdjust->GetComponentsInChildren<Renderer>(includeDisabled);
    // Measures afresh at each call, since the boxes change with the scale. Needs at least one
    // renderer.
    const auto bounds = [&] {
        Rect all = renderers[0]->Bounds();
        for (const auto& renderer : renderers) all = Around(all, renderer->Bounds());
        return all;
    };
    // Comes before the measuring, so that the boxes include these turns.
    for (const auto& item : transformToAdjust->GetComponentsInChildren<ItemRescaleRotationController>())
        item->DoRotate();
    if (renderers.empty()) return;

    // The boxes are upright ones of the world, so the parent stands upright meanwhile.
    const Quaternion rotation = newParentTransform->Rotation();
    newParentTransform->SetRotation({});
    transformToAdjust->SetParent(newParentTransform, false);
    transformToAdjust->SetLocalPosition({});
    transformToAdjust->SetLocalRotation({});
    const Vec3 scale = newParentTransform->Scale();
    const Rect box = bounds();
    // The smaller ratio lets both sides fit. The boxes are in world units and the targets in those
    // of the parent: with a parent scale of 2, a target of 3 and a box of 12, the factor is 0.5.
    const float factor = std::min(widthTarget / box.Width * scale.X, heightTarget / box.Height * scale.Y);
    transformToAdjust->SetLocalScale(transformToAdjust->LocalScale() * factor);
    // Moves the middle of the scaled box, not the object's own origin, onto the parent.
    transformToAdjust->SetPosition(transformToAdjust->Position() + newParentTransform->Position() -
                                   bounds().Center());
    // The child turns along with its parent and so keeps its place within it.
    newParentTransform->SetRotation(rotation);
}

bool MiscUtility::IsPointerOverUIObject() { return EventSystem::IsPointerOverUI(); }

int MiscUtility::ComputeNearestStringLevenshteinDistance(std::string_view s, std::string_view t) {
    // Compares UTF-16 units instead of bytes, so that an accented letter such as é in its composed
    // form counts as one change and not two.
    const auto from = icu::UnicodeString::fromUTF8(icu::StringPiece(s.data(), static_cast<int>(s.size())));
    const auto to = icu::UnicodeString::fromUTF8(icu::StringPiece(t.data(), static_cast<int>(t.size())));
    // distances[j] leads from the part of `from` read so far to the first j characters of `to`.
    std::vector<int> distances(to.length() + 1);
    // From an empty beginning, j characters take j additions.
    std::iota(distances.begin(), distances.end(), 0);
    for (int i = 0; i < from.length(); ++i) {
        // One row is overwritten in place. `diagonal` saves the value of the previous row that the
        // next column still needs.
        int diagonal = std::exchange(distances[0], i + 1);
        for (int j = 0; j < to.length(); ++j) {
            const int changed = diagonal + (from[i] == to[j] ? 0 : 1);
            diagonal = distances[j + 1];
            // The cheapest of adding, taking away and changing: "cat" to "cut" costs 1.
            distances[j + 1] = std::min({distances[j] + 1, distances[j + 1] + 1, changed});
        }
    }
    return distances.back();
}

}  // namespace ombrik

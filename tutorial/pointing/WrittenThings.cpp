/*
 * Lists texts and small buttons below an object with their rectangles on the screen, so that Cost
 * can tell how much of them a rectangle would cover. CollectWrittenThings only appends; clearing
 * the list is up to the caller.
 */
#include "tutorial/pointing/WrittenThings.h"

#include <algorithm>

#include "platform/data/Around.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

float CommonArea(const Rect& a, const Rect& b) {
    // From 0 to 10 and from 6 to 20 share 4. Apart from each other the difference is negative, and
    // each side is limited to 0 by itself, as two negative ones would multiply to a positive area.
    const float width = std::min(a.Max().X, b.Max().X) - std::max(a.X, b.X);
    const float height = std::min(a.Max().Y, b.Max().Y) - std::max(a.Y, b.Y);
    return std::max(width, 0.0f) * std::max(height, 0.0f);
}

float WrittenThing::Cost(const std::vector<WrittenThing>& things, const Rect& covered) {
    float cost = 0;
    for (const WrittenThing& thing : things) cost += thing.Weight * CommonArea(thing.Place, covered);
    return cost;
}

namespace {

Rect PlaceOf(const SceneObject& object, Vec2 size) {
    const Vec2 middle = ElementFrame::Of(object).Area.Size() * 0.5f, half = size * 0.5f;
    const Affine toScreen = ElementFrame::ToScreen(object);
    const Vec2 ends[] = {toScreen.Apply(middle - half), toScreen.Apply(middle + half)};
    return Around(ends);
}

}  // namespace

void CollectWrittenThings(const SceneObject& root, std::vector<WrittenThing>& things) {
    for (const auto& text : root.GetComponentsInChildren<Text>()) {
        const SceneObject& object = *text->Owner();
        if (text->GetText().empty() || ElementFrame::Of(object).Alpha < 0.05f) continue;
        // A text of 150 by 30 in an element of 400 by 100 counts only with its own size, assumed
        // in the middle.
        const Vec2 area = ElementFrame::Of(object).Area.Size(), written = text->LayoutNow().Size();
        things.push_back({PlaceOf(object, {std::min(area.X, written.X), std::min(area.Y, written.Y)})});
    }
    constexpr float weightOfButton = 0.25f;
    constexpr float largestPart = 0.1f;  // of the screen; larger things are backgrounds of windows
    // On 1080 by 1920 pixels the limit is 207360, so a button of 1000 by 300 is left out.
    const float largest = Display::Size().X * Display::Size().Y * largestPart;
    for (const auto& button : root.GetComponentsInChildren<Button>()) {
        const SceneObject& object = *button->Owner();
        const Rect place = PlaceOf(object, ElementFrame::Of(object).Area.Size());
        if (place.Width * place.Height < largest && ElementFrame::Of(object).Alpha >= 0.05f)
            things.push_back({place, weightOfButton});
    }
}

}  // namespace ombrik

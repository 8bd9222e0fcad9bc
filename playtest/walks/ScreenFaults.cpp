#include "playtest/walks/ScreenFaults.h"

#include "platform/data/Format.h"
#include "platform/draw/Display.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

namespace {

// The name with that of the parent, such as "Window/Title".
std::string NameOf(const SceneObject& object) {
    const auto parent = object.Parent();
    return parent ? parent->Name() + "/" + object.Name() : object.Name();
}

// Whether the object is as large as the screen, like the area beside a window that closes it.
bool CoversScreen(const SceneObject& object) {
    const Affine toScreen = ElementFrame::ToScreen(object);
    const Vec2 lower = toScreen.Apply({}), upper = toScreen.Apply(ElementFrame::Of(object).Area.Size());
    return lower.X <= 1 && lower.Y <= 1 && upper.X >= Display::Size().X - 1 &&
           upper.Y >= Display::Size().Y - 1;
}

bool IsOnScreen(const SceneObject& object, Vec2 size) {
    const Affine toScreen = ElementFrame::ToScreen(object);
    const Vec2 area = ElementFrame::Of(object).Area.Size(), margin = (area - size) * 0.5f;
    for (const Vec2 corner : {margin, area - margin}) {
        const Vec2 point = toScreen.Apply(corner);
        constexpr float tolerance = 2;
        if (point.X < -tolerance || point.Y < -tolerance || point.X > Display::Size().X + tolerance ||
            point.Y > Display::Size().Y + tolerance)
            return false;
    }
    return true;
}

// Whether the object may be outside of the screen, because a list or a carousel can move it there.
bool CanMoveOntoScreen(const SceneObject& object) {
    return object.GetComponentInParent<ScrollRect>() || object.GetComponentInParent<Mask>();
}

// The smallest size of a text, in units of the canvas, which is 1080 wide on a phone. Texts shrink to fit into their
// place.
constexpr float SmallestReadable = 25;

}  // namespace

std::vector<std::string> FindScreenFaults(const SceneObject& root) {
    std::vector<std::string> faults;
    for (const auto& text : root.GetComponentsInChildren<Text>()) {
        const SceneObject& object = *text->Owner();
        if (text->GetText().empty() || ElementFrame::Of(object).Alpha < 0.05f) continue;
        const TextLayout& layout = text->LayoutNow();
        const Vec2 area = ElementFrame::Of(object).Area.Size();
        if (layout.IsCut() || layout.Size().X > area.X + 4)
            faults.push_back(
                Format("{0} is too long for its place: \"{1}\"", NameOf(object), text->GetText()));
        else if (layout.FontSize() < SmallestReadable)
            faults.push_back(Format("{0} is too small to read, {1:0}: \"{2}\"", NameOf(object),
                                    layout.FontSize(), text->GetText()));
        const Vec2 size{std::min(layout.Size().X, area.X), std::min(layout.Size().Y, area.Y)};
        if (!CanMoveOntoScreen(object) && !IsOnScreen(object, size))
            faults.push_back(Format("{0} is not wholly on the screen", NameOf(object)));
    }
    for (const auto& button : root.GetComponentsInChildren<Button>()) {
        const SceneObject& object = *button->Owner();
        const auto graphic = button->TargetGraphic();
        const bool isOnlySeen = graphic && !graphic->IsRaycastTarget();  // a card that can't be tapped
        const bool isHidden =
            ElementFrame::ToScreen(object).ScaleX() == 0 || ElementFrame::Of(object).Alpha < 0.05f;
        if (isOnlySeen || isHidden || !button->IsInteractable() || CoversScreen(object) ||
            CanMoveOntoScreen(object))
            continue;
        if (!IsOnScreen(object, ElementFrame::Of(object).Area.Size())) {
            faults.push_back(Format("{0} is not wholly on the screen", NameOf(object)));
            continue;
        }
        const auto hits = EventSystem::RaycastAll(ElementFrame::MiddleOnScreen(object));
        if (hits.empty() || !hits.front()->IsBelow(object))
            faults.push_back(Format("{0} can't be tapped in its middle: {1} lies there", NameOf(object),
                                    hits.empty() ? "nothing" : NameOf(*hits.front())));
    }
    return faults;
}

}  // namespace ombrik

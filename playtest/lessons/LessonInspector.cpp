/*
 * Shows the present lesson in each shape of screen and prints what is wrong with it. Look skips
 * situations it has seen, lets FindFaults judge the finger, the instruction and the speech box in
 * each shape, and puts the old size back. If there is a folder for pictures, it also saves a sheet
 * with one of each shape. A lesson has to be on when Look is called.
 */
#include "playtest/lessons/LessonInspector.h"

#include <fmt/format.h>

#include "framework/widgets/Dialog.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/ui/ElementFrame.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/walks/ContactSheet.h"
#include "playtest/walks/ScreenFaults.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "tutorial/pointing/TutorialInstructionText.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

namespace {

bool Covers(const SceneObject& element, Vec2 place) {
    const Affine toScreen = ElementFrame::ToScreen(element);
    const Vec2 lower = toScreen.Apply({}), upper = toScreen.Apply(ElementFrame::Of(element).Area.Size());
    // The corners may be swapped in X, as in a mirrored element, but Y is expected in order. A
    // place right on the edge isn't covered.
    return place.X > std::min(lower.X, upper.X) && place.X < std::max(lower.X, upper.X) &&
           place.Y > lower.Y && place.Y < upper.Y;
}

void Append(std::vector<std::string>& faults, const std::vector<std::string>& more) {
    faults.insert(faults.end(), more.begin(), more.end());
}

}  // namespace

void LessonInspector::Look() {
    const LessonSight sight = LessonSight::Now();
    const std::string lesson = NameOf(*sight.Lesson);
    const int fight = GameProgressManager::Instance()->FightIndex();
    std::string key = fmt::format("{} {} {}", lesson, fight, sight.Text);
    // Rounds to steps of 50 pixels, so that small shifts make no new situation: X of 130 and 160
    // both give 3, while 120 gives 2.
    const auto add = [&key](Vec2 place) { key += fmt::format(" {:.0f} {:.0f}", place.X / 50, place.Y / 50); };
    if (sight.Fingertip) add(*sight.Fingertip);
    if (sight.BoardFingertip) {
        // Takes both ends of the finger's way, not where it is just now, which would make the same
        // lesson look new.
        add(TutorialUISystem::Instance()->WorldFinger()->Start());
        add(TutorialUISystem::Instance()->WorldFinger()->End());
    }
    if (!_seen.insert(key).second) return;

    const Vec2 before = Display::Size();
    const auto width = static_cast<int>(before.X), height = static_cast<int>(before.Y);
    ContactSheet sheet;
    for (const Shape shape : ShapesOfScreens) {
        Display::SetSize(shape.Width, shape.Height);
        // Gives the game time to settle in the new shape. FindFaults then takes a new sight, as
        // the places may have moved.
        _game.Hand.Wait(0.5);
        for (const std::string& fault : FindFaults()) {
            // The shape isn't part of the key, so a fault is printed once for a lesson, with the
            // first shape that shows it.
            if (!_faults.insert(lesson + fault).second) continue;
            fmt::print("{} ({}, {}x{}): {}\n", lesson, _round, shape.Width, shape.Height, fault);
        }
        if (_pictures.empty()) continue;
        // Drawing is on only for the one step that makes the picture.
        Display::SetDrawing(true);
        Engine::Step(Hand::Frame);
        Display::SetDrawing(false);
        sheet.Add(Display::LastFrame());
    }
    if (!_pictures.empty())
        sheet.Save(_pictures / fmt::format("{}-{:03}-{}.png", _round, _seen.size(), lesson));
    Display::SetSize(width, height);
    _game.Hand.Wait(0.5);
}

std::vector<std::string> LessonInspector::FindFaults() {
    std::vector<std::string> faults;
    const LessonSight sight = LessonSight::Now();
    if (const std::string fault = sight.FaultOfFinger(); !fault.empty()) faults.push_back(fault);
    const auto layer = TutorialUISystem::Instance();
    if (layer->Instruction()) Append(faults, FindScreenFaults(*layer->Instruction()->Owner()));
    const auto dialog = layer->Dialog()->Owner();
    // Without a speech box nothing can cover the targets, but the faults found so far still count.
    if (!dialog->IsActiveInHierarchy()) return faults;
    Append(faults, FindScreenFaults(*dialog));
    std::vector<Vec2> targets;
    if (sight.Fingertip) targets.push_back(*sight.Fingertip);
    if (sight.BoardFingertip)
        targets.insert(targets.end(), {layer->WorldFinger()->Start(), layer->WorldFinger()->End()});
    for (const char* part : {"Box", "CharacterImage", "Button"}) {
        const auto element = dialog->FindBelow(part);
        // A part that covers two targets adds the same text twice; Look prints it once.
        for (const Vec2 target : targets) {
            if (element->IsActiveInHierarchy() && Covers(*element, target))
                faults.push_back(
                    fmt::format("the speech box covers what the finger points at, with its {}", part));
        }
    }
    return faults;
}

}  // namespace ombrik

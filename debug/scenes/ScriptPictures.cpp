/*
 * Carries out the orders that an input script leaves as notes, once per frame. Watch first follows
 * the new orders and then adds the frame to a running film, so a film includes the frame in which
 * it was ordered and leaves out the one in which it is cut. An order that can't be followed throws
 * an error that quotes it, so a script stops at the mistake instead of going on without a picture.
 */
#include "debug/scenes/ScriptPictures.h"

#include <algorithm>
#include <sstream>

#include "platform/core/Error.h"
#include "platform/data/Suggestion.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

namespace {

constexpr int FramesBetween = 3;

// Finds the first element with this text or name that isn't covered. Returns what a tap on its middle hits, or null.
Ref<SceneObject> FindToTap(const std::string& name) {
    // The topmost hit counts if it is part of the element or the element is part of it. So the
    // text on a button is met even if the ray hits the button behind it.
    const auto reach = [](const SceneObject& object) -> Ref<SceneObject> {
        const auto hits = EventSystem::RaycastAll(ElementFrame::MiddleOnScreen(object));
        const bool isMet = !hits.empty() && (hits[0]->IsBelow(object) || object.IsBelow(*hits[0]));
        return isMet ? hits[0] : nullptr;
    };
    // Texts go before names, and a covered match doesn't end the search: a later element with the
    // same text can still be tapped.
    for (const auto& text : Scenes::FindAll<Text>()) {
        if (text->GetText() != name) continue;
        if (const auto met = reach(*text->Owner())) return met;
    }
    for (const auto& rect : Scenes::FindAll<RectTransform>()) {
        if (rect->Owner()->Name() != name) continue;
        if (const auto met = reach(*rect->Owner())) return met;
    }
    return nullptr;
}

}  // namespace

void ScriptPictures::Watch() {
    for (const std::string& order : Input::Notes()) Follow(order);
    // The counter starts at 0 with each film, so frames 0, 3, 6 and so on are taken.
    if (_film && _frame++ % FramesBetween == 0) _film->Add(Display::LastFrame());
}

void ScriptPictures::Follow(const std::string& order) {
    std::istringstream words(order);
    // Numbers in a script read the same whatever locale the program runs in.
    words.imbue(std::locale::classic());
    std::string what, name;
    words >> what;
    // Builds the error and leaves the throw to the caller. A known order gets the reason, an
    // unknown one a suggestion of a similar order.
    const auto fail = [&](const char* reason = "") {
        const std::vector<std::string> known{"picture", "film", "cut", "tap", "size"};
        const bool isKnown = std::ranges::find(known, what) != known.end();
        return FormatError("The input script asks for something impossible: @" + order +
                           (isKnown ? reason : DidYouMean(what, known)));
    };
    if (what == "picture" && words >> name) {
        // Save appends the name to the folder, so a slash would lead somewhere else.
        if (name.find('/') != name.npos) throw fail("; the name can't have a folder");
        Save(Display::LastFrame(), name);
    } else if (what == "film" && words >> name) {
        if (name.find('/') != name.npos) throw fail("; the name can't have a folder");
        _filmName = name;
        _frame = 0;
        Rect part;
        // All four numbers are needed: "Lift 0 400 720" fails to read the height and films the
        // whole screen.
        const bool isPart(words >> part.X >> part.Y >> part.Width >> part.Height);
        _film.emplace(isPart ? part : Rect{0, 0, Display::Size().X, Display::Size().Y});
    } else if (what == "cut" && _film && !_film->IsEmpty()) {
        Save(_film->Picture(), _filmName);
        _film.reset();
    } else if (what == "tap" && std::getline(words >> std::ws, name)) {
        const auto target = FindToTap(name);
        if (!target || !EventSystem::Click(target))
            throw FormatError("@tap " + name +
                              ": nothing that can be pressed now shows this text or has this name");
    } else if (int width = 0, height = 0; what == "size" && words >> width >> height) {
        Display::SetSize(width, height);
    } else {
        // Also reached by known orders with missing words, and by a cut without a film or before
        // its first frame.
        throw fail();
    }
}

void ScriptPictures::Save(const Bitmap& picture, const std::string& name) const {
    std::filesystem::create_directories(_folder);
    picture.SavePng(_folder / (name + ".png"));
}

}  // namespace ombrik

#include "debug/scenes/ScriptPictures.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "platform/core/Error.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

namespace {

constexpr int FramesBetween = 3, FramesInARow = 6;

// Cuts out a part of the picture, in half its size.
Bitmap Halve(const Bitmap& picture, const Rect& part) {
    const int left = std::clamp(static_cast<int>(part.X), 0, picture.Width());
    const int top =
        std::clamp(picture.Height() - static_cast<int>(part.Y + part.Height), 0, picture.Height());
    Bitmap half(std::min(static_cast<int>(part.Width), picture.Width() - left) / 2,
                std::min(static_cast<int>(part.Height), picture.Height() - top) / 2);
    for (int y = 0; y < half.Height(); ++y) {
        const std::uint8_t* upper = picture.Row(top + 2 * y) + left * 4;
        const std::uint8_t* lower = picture.Row(top + 2 * y + 1) + left * 4;
        for (int x = 0; x < half.Width(); ++x) {
            for (int channel = 0; channel < 4; ++channel) {
                const int i = x * 8 + channel;
                half.Row(y)[x * 4 + channel] =
                    static_cast<std::uint8_t>((upper[i] + upper[i + 4] + lower[i] + lower[i + 4]) / 4);
            }
        }
    }
    return half;
}

Bitmap LayOut(const std::vector<Bitmap>& frames) {
    constexpr int gap = 4;
    const int width = std::ranges::max(frames, {}, &Bitmap::Width).Width() + gap;
    const int height = std::ranges::max(frames, {}, &Bitmap::Height).Height() + gap;
    const int count = static_cast<int>(frames.size());
    Bitmap strip(width * std::min(count, FramesInARow), height * ((count - 1) / FramesInARow + 1));
    for (int i = 0; i < count; ++i) {
        const Bitmap& frame = frames[static_cast<std::size_t>(i)];
        for (int y = 0; y < frame.Height(); ++y)
            std::copy_n(frame.Row(y), frame.Width() * 4,
                        strip.Row(i / FramesInARow * height + y) + i % FramesInARow * width * 4);
    }
    return strip;
}

// Finds the first element with this text or name that isn't covered. Returns what a tap on its middle hits, or null.
Ref<SceneObject> FindToTap(const std::string& name) {
    const auto reach = [](const SceneObject& object) -> Ref<SceneObject> {
        const auto hits = EventSystem::RaycastAll(
            ElementFrame::ToScreen(object).Apply(ElementFrame::Of(object).Area.Size() * 0.5f));
        const bool isMet = !hits.empty() && (hits[0]->IsBelow(object) || object.IsBelow(*hits[0]));
        return isMet ? hits[0] : nullptr;
    };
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
    if (!_film.empty() && _frame++ % FramesBetween == 0)
        _frames.push_back(Halve(Display::LastFrame(), _part));
}

void ScriptPictures::Follow(const std::string& order) {
    const auto fail = [&] {
        return FormatError("The input script asks for something impossible: @" + order);
    };
    std::istringstream words(order);
    words.imbue(std::locale::classic());
    std::string what, name;
    words >> what;
    if (what == "picture" && words >> name) {
        if (name.find('/') != name.npos) throw fail();  // the file has to lie in the folder
        Save(Display::LastFrame(), name);
    } else if (what == "film" && words >> name) {
        if (name.find('/') != name.npos) throw fail();
        _film = name;
        _frame = 0;
        if (Rect part; words >> part.X >> part.Y >> part.Width >> part.Height)
            _part = part;
        else
            _part = {0, 0, Display::Size().X, Display::Size().Y};
    } else if (what == "cut" && !_frames.empty()) {
        Save(LayOut(std::exchange(_frames, {})), std::exchange(_film, {}));
    } else if (what == "tap" && std::getline(words >> std::ws, name)) {
        const auto target = FindToTap(name);
        if (!target || !EventSystem::Click(target))
            throw FormatError("@tap " + name +
                              ": nothing that can be pressed now shows this text or has this name");
    } else if (int width = 0, height = 0; what == "size" && words >> width >> height) {
        Display::SetSize(width, height);
    } else {
        throw fail();
    }
}

void ScriptPictures::Save(const Bitmap& picture, const std::string& name) const {
    std::filesystem::create_directories(_folder);
    picture.SavePng(_folder / (name + ".png"));
}

}  // namespace ombrik

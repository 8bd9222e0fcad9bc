/*
 * Turns a tree of UI objects into lines of text. Read goes down the tree, SeenOf tells what one
 * object shows by itself, and Plain cleans its words. On the way back up, each object decides
 * whether what lies below it fits into one line, so small groups are joined and large ones keep
 * the lines of their parts.
 */
#include "playtest/seen/Sight.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <regex>

#include "framework/widgets/AccessControlButton.h"
#include "platform/content/Assets.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Sprite.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

// The order counts. Red is turned into words before the other tags are dropped, and only where no
// further tag stands inside it. Hours go before minutes: 12:34:56 becomes 12 h, while the minutes
// first would make 12 min:56 of it.
std::string Plain(std::string text) {
    static const std::regex breaks("\\s*\n\\s*"), red("<color=#F9605AFF>([^<]*)</color>"),
        other("<(?!sprite)[^>]*>"), picture("<sprite=(\\d+)>"), hours("(\\d+)(:\\d\\d:\\d\\d|h \\d+min)"),
        minutes("(\\d+):\\d\\d"), id("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}");
    text = std::regex_replace(text, breaks, " / ");
    text = std::regex_replace(text, red, "$1 (red)");
    text = std::regex_replace(text, other, "");
    text = std::regex_replace(text, id, "...");
    text =
        std::regex_replace(text, hours, "$1 h");  // the rest depends on how long somebody has looked around
    text = std::regex_replace(text, minutes, "$1 min");
    // Each round replaces the first picture left by its sprite's name, until none is found. The
    // new text is built whole before it replaces the one that the match points into. A number
    // beyond the sheet throws.
    for (std::smatch found; std::regex_search(text, found, picture);) {
        const auto sprite = Assets::Load<SpriteSheet>("fonts/Icons")->Sprites.at(std::stoul(found[1]));
        text = found.prefix().str() + "(" + sprite->Name() + ")" + found.suffix().str();
    }
    return text;
}

namespace {

// What can be seen of an object, and how much of it there is.
struct Passage {
    // Pieces counts the texts and pictures seen and Buttons the controls, both with all that lies
    // below; Read decides by them what shares a line.
    std::vector<std::string> Lines;
    std::size_t Pieces = 0, Buttons = 0;
};

const Color Red = Color::FromText("#f9605a");  // what can't be paid, or is too weak

// Where it begins and ends on the screen, from left to right.
std::pair<float, float> EndsOf(const SceneObject& object) {
    const Affine toScreen = ElementFrame::ToScreen(object);
    return {toScreen.Apply({}).X, toScreen.Apply(ElementFrame::Of(object).Area.Size()).X};
}

std::string SeenOf(const SceneObject& object) {
    if (const auto text = object.GetComponent<Text>()) {
        const std::string words = Plain(text->GetText());
        // Red words that Plain has marked already aren't marked twice, and an empty text gets no
        // mark.
        const bool isTold = words.empty() || words.find("(red)") != words.npos;
        return words + (text->Color() == Red && !isTold ? " (red)" : "");
    }
    const auto image = object.GetComponent<Image>();
    if (!image || !image->Sprite() || image->Color().A < 0.05f) return {};
    const std::string& path = image->Sprite()->Path();
    // Of the frames and plates, which tell nothing by themselves, only these count.
    static const std::regex telling(
        "(?!ui/|gears/Gear).*|ui/"
        "(Badge|Settings|Info|Arrow.+|CheckMark|Lock|Star|(Card|Slot)(?!Area|Back|Glow|Panel).+|"
        ".*Disabled|Toggle.*|ProfileFrame.*)");
    if (path.starts_with("ui/ProgressFill")) {
        if (image->Color().A < 0.5f) return {};  // what is about to be filled
        // Some grow, others slide into their bar.
        const auto [start, end] = EndsOf(*object.Parent());
        // The part is the overlap with the parent, times the fill amount. A bar from 100 to 300
        // whose fill has slid to 0 to 200 shows 50 %. One that has slid out entirely would be
        // negative and is told as 0 %.
        const auto [left, right] = EndsOf(object);
        const float part =
            (std::min(end, right) - std::max(start, left)) / (end - start) * image->FillAmount();
        return fmt::format("{} %", RoundToInt(std::max(part, 0.0f) * 100));
    }
    return std::regex_match(path, telling) ? "(" + image->Sprite()->Name() + ")" : "";
}

// An object that is inactive, nearly transparent or without width hides all below it too.
Passage Read(const SceneObject& object) {
    if (!object.IsActive() || ElementFrame::Of(object).Alpha < 0.05f ||
        ElementFrame::ToScreen(object).ScaleX() == 0)
        return {};
    Passage all;
    if (const std::string own = SeenOf(object); !own.empty()) all = {{own}, 1};
    const auto& children = object.Children();
    // Of a long list of equal things both ends are enough.
    constexpr std::size_t longest = 10, end = 4;
    const std::size_t middle = children.size() / 2;
    // The length is checked first, which keeps middle + 1 within the list.
    const bool isLong = children.size() > longest && children[middle]->Name() == children[middle + 1]->Name();
    for (std::size_t i = 0; i < children.size(); ++i) {
        // Of 20 children the first four are read, then 12 are skipped and the last four follow. If
        // the first four show nothing, the list is read to its end, as this index comes only once.
        if (isLong && i == end && all.Pieces > 0) {
            i = children.size() - end;
            all.Lines.push_back(fmt::format("... {} more ...", i - end));
        }
        const Passage part = Read(*children[i]);
        all.Lines.insert(all.Lines.end(), part.Lines.begin(), part.Lines.end());
        all.Pieces += part.Pieces;
        all.Buttons += part.Buttons;
    }
    constexpr std::size_t mostInLine = 8;
    const auto button = object.GetComponent<Button>();
    // The children must be read before this, since their buttons decide it.
    const bool isControl = button && all.Buttons == 0;  // others are windows that catch taps
    if (isControl || (all.Pieces <= mostInLine && all.Buttons <= 1)) {
        std::string line = fmt::format("{}", fmt::join(all.Lines, " "));
        // A button without anything to see stays uncounted, so it doesn't keep its surroundings
        // from sharing a line.
        if (isControl && !line.empty()) {
            const auto access = object.GetComponent<AccessControlButton>();
            line = fmt::format("[{}]{}{}", line, button->IsInteractable() ? "" : " off",
                               access && !access->HasAccess() ? " locked" : "");
            ++all.Buttons;
        }
        all.Lines = line.empty() ? std::vector<std::string>() : std::vector{line};
    }
    return all;
}

}  // namespace

std::vector<std::string> WhatIsSeen(const SceneObject& object) { return Read(object).Lines; }

}  // namespace ombrik

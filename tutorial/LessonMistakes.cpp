/*
 * Walks through a lesson's JSON and compares the names in it with those that the game's other
 * assets and its translations contain. In starts the walk, Look descends and builds the path of
 * each value, and Check chooses by the member's name which list or board the value has to match.
 * The messages gather in _found, which In hands over and leaves empty. The lists of targets and
 * locks are shared by all objects and kept between calls.
 */
#include "tutorial/LessonMistakes.h"

#include <algorithm>

#include "board/grid/ScriptableGridData.h"
#include "common/localization/Localization.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "platform/data/TextCase.h"
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

// All names in the game that lessons can use.
struct Names {
    std::vector<std::string> Targets, Locks;
};

// Collects the values of a member wherever it stands in a text of JSON, such as "TutorialTarget": "UIMenu_FightButton".
void Collect(std::string_view content, std::string_view member, std::vector<std::string>& names) {
    // The quotes make the whole name match, so "lock" is not found within "lockId".
    const std::string quoted = '"' + std::string(member) + '"';
    for (auto at = content.find(quoted); at != std::string_view::npos; at = content.find(quoted, at)) {
        // Only colons and spaces are skipped, so "lock": "Deck" leads to the quote before Deck.
        // Values that are not strings are passed over. If nothing follows, npos also ends the
        // loop's next search.
        at = content.find_first_not_of(": ", at + quoted.size());
        if (at == std::string_view::npos || content[at] != '"') continue;
        const auto end = content.find('"', at + 1);
        names.emplace_back(content.substr(at + 1, end - at - 1));
    }
}

Names& KnownNames() {
    static Names names;
    static const ResetHook reset([] { names = {}; });
    // Targets that are already there mark both lists as read, which saves going through the assets
    // for every name.
    if (!names.Targets.empty()) return names;
    for (const std::string& path : Assets::List("")) {
        // Lessons are left out, because otherwise a misspelt target in a lesson would itself count
        // as a known name.
        if (path.starts_with("tutorial/lessons/")) continue;
        const std::string content = Assets::ReadText(path + ".json");
        for (const char* member : {"TutorialTarget", "targetID"}) Collect(content, member, names.Targets);
        for (const char* member : {"lock", "lockId"}) Collect(content, member, names.Locks);
    }
    return names;
}

// Only the text is put in lower case, so `end` has to be given in lower case.
bool EndsWith(const std::string& text, std::string_view end) { return ToLower(text).ends_with(end); }

}  // namespace

std::vector<std::string> LessonMistakes::In(const Json& lesson) {
    const Json* tutorial = lesson.Find("Tutorial");
    for (const char* member : {"handler", "version"}) {
        if (tutorial && !tutorial->Find(member) && !lesson.Find("use"))
            _found.push_back(
                Format("{0}: Tutorial: \"{1}\" is missing: the lesson would never begin", _file, member));
    }
    Look(lesson, {});
    return std::exchange(_found, {});
}

void LessonMistakes::Look(const Json& json, const std::string& place) {
    if (json.IsArray()) {
        for (std::size_t index = 0; index < json.AsArray().size(); ++index)
            Look(json.AsArray()[index], Format("{0}[{1}]", place, index));
    } else if (json.IsObject()) {
        const Json* textType = json.Find("textType");
        // A plain text is shown as written and is no translation key, so Check would report it
        // wrongly.
        const bool isPlain = textType && *textType == Json("Plain");
        for (const auto& [member, value] : json.AsObject()) {
            // Paths grow like "_steps", then "_steps[2]", then "_steps[2].ShowDialogStep".
            const std::string here = place.empty() ? member : place + "." + member;
            if (!(isPlain && member == "text")) Check(member, value, here);
            Look(value, here);
        }
    }
}

// The name of a member tells what its value has to be; all steps use the same names.
void LessonMistakes::Check(const std::string& member, const Json& value, const std::string& place) {
    const Type* type = Type::Find(member);
    if (const Member* main = type ? type->MainMember() : nullptr) {
        // {"ShowDialogStep": "l_lesson_deck"} sets the first member of that class.
        if (!value.IsObject()) return Check(main->ContentName, value, place);
        // Look visits the members of an object later, so only a missing one has to be noticed
        // here.
        if (EndsWith(main->ContentName, "targetid") && !value.Find(main->ContentName))
            _found.push_back(Format("{0}: {1}: \"{2}\" is missing", _file, place, main->ContentName));
    }
    // Look checks members of objects, not bare strings in an array, so each id is checked here as
    // if it stood in a "targetID".
    if (EndsWith(member, "targetids") && value.IsArray()) {
        for (const Json& id : value.AsArray()) Check("targetID", id, place);
    } else if (EndsWith(member, "pegindex") || member == "from" || member == "to") {
        CheckCell(value, place);
    } else if (value.IsString() && !value.AsString().empty()) {
        const std::string& name = value.AsString();
        // A message below a path such as "_steps[1].Log" is not looked up among the translations.
        const bool isForDevelopers = place.find(".Log") != std::string::npos;
        if (EndsWith(member, "targetid"))
            CheckName("target", name, KnownNames().Targets, place);
        else if (member == "featureID" || member == "featureLockId")
            CheckName("lock", name, KnownNames().Locks, place);
        else if (member == "text" || (member == "message" && !isForDevelopers) ||
                 EndsWith(member, "lockey") || EndsWith(member, "localizationkey"))
            CheckName("text", name, Localization::TranslationKeys(), place);
    }
}

void LessonMistakes::CheckName(const std::string& kind, const std::string& name,
                               const std::vector<std::string>& known, const std::string& place) {
    // The comparison is exact, upper and lower case included; the suggestion comes from the same
    // list.
    if (std::ranges::find(known, name) == known.end())
        _found.push_back(Format("{0}: {1}: there is no {2} \"{3}\"{4}", _file, place, kind, name,
                                DidYouMean(name, known)));
}

// All first levels have a board of this size.
void LessonMistakes::CheckCell(const Json& cell, const std::string& place) {
    const auto& board = Assets::Load<ScriptableGridData>("board/grids/Default")->AllPegGears;
    const Cell named = JsonForm<Cell>::Read(cell);  // can't fail: it has been read before
    if (!board.Contains(named))
        _found.push_back(Format("{0}: {1}: there is no cell [{2}, {3}] on the first level's board", _file,
                                place, named.X, named.Y));
}

}  // namespace ombrik

/*
 * Loads the lessons listed in a settings asset and sees to it that GetTutorial finds one for each
 * member of TutorialId. OnLoaded first sends each path to Read, which adds a lesson only when no
 * mistake was found, and then fills the ids still vacant with empty lessons.
 */
#include "tutorial/TutorialSystemSO.h"

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/content/TemplateReader.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/LessonMistakes.h"
#include "tutorial/Tutorial.h"

namespace ombrik {

DESCRIBE(TutorialSystemSO, FunnelName, _tutorials)

TutorialSystemSO::TutorialSystemSO() = default;
TutorialSystemSO::~TutorialSystemSO() = default;

void TutorialSystemSO::OnLoaded() {
    for (const std::string& path : _tutorials) Guarded("the lessons of " + Name(), [&] { Read(path); });
    for (const auto& id : EnumerationOf(TutorialId{}).Members()) {
        if (GetTutorial(static_cast<TutorialId>(id.Value))) continue;
        // `_empty` owns the scene object, while `_lessons` refers to its component. This must
        // follow the reading, or Read would reject the real lessons as duplicates.
        _empty.push_back(TemplateReader().Read(Json::Parse("{\"Tutorial\": {}}"), id.Name));
        Add(_empty.back()->GetComponent<Tutorial>());
        _lessons.back()->Id = static_cast<TutorialId>(id.Value);
    }
}

void TutorialSystemSO::Read(const std::string& path) {
    const auto lesson = Assets::Load<Tutorial>(path);
    const std::string file = path + ".json";
    auto mistakes =
        LessonMistakes("assets/" + file).In(Json::Parse(Assets::ReadText(file), {.AllowComments = true}));
    // The first lesson read under an id keeps it.
    if (GetTutorial(lesson->Id))
        mistakes.push_back(
            Format("assets/{0}: Tutorial.id: another lesson is {1}", file, NameOf(lesson->Id)));
    for (const std::string& mistake : mistakes) Log::Error(mistake);
    if (mistakes.empty()) Add(lesson);
}

Ref<Tutorial> TutorialSystemSO::GetTutorial(TutorialId id) const {
    const auto found = std::ranges::find(_lessons, id, [](const auto& lesson) { return lesson->Id; });
    return found == _lessons.end() ? nullptr : *found;
}

}  // namespace ombrik

#include "tutorial/TutorialSystemSO.h"

#include <algorithm>

#include "platform/content/Assets.h"
#include "platform/content/TemplateReader.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/Tutorial.h"

namespace ombrik {

DESCRIBE(TutorialSystemSO, FunnelName, _tutorials)

TutorialSystemSO::TutorialSystemSO() = default;
TutorialSystemSO::~TutorialSystemSO() = default;

void TutorialSystemSO::OnLoaded() {
    for (const std::string& path : _tutorials)
        Guarded("the lessons of " + Name(), [&] { _lessons.push_back(Assets::Load<Tutorial>(path)); });
    for (const auto& id : EnumerationOf(TutorialId{}).Members()) {
        if (GetTutorial(static_cast<TutorialId>(id.Value))) continue;
        _empty.push_back(TemplateReader().Read(Json::Parse("{\"Tutorial\": {}}"), id.Name));
        _lessons.push_back(_empty.back()->GetComponent<Tutorial>());
        _lessons.back()->Id = static_cast<TutorialId>(id.Value);
    }
}

Ref<Tutorial> TutorialSystemSO::GetTutorial(TutorialId id) const {
    const auto found = std::ranges::find(_lessons, id, [](const auto& lesson) { return lesson->Id; });
    return found == _lessons.end() ? nullptr : *found;
}

}  // namespace ombrik

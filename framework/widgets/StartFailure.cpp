#include "framework/widgets/StartFailure.h"

#include <regex>

#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(StartFailure, _window, _reasonText)

namespace {
bool hasHappened = false;
const ResetHook reset([] { hasHappened = false; });
}  // namespace

void StartFailure::Show(const std::string& reason) {
    hasHappened = true;
    const auto shown = Scenes::FindFirst<StartFailure>(true);
    if (!shown) return;
    shown->_window->SetActive(true);
    // The reason names all files on the way to the wrong one: each gets a line of its own.
    shown->_reasonText->SetText(std::regex_replace(reason, std::regex(": assets/"), ":\nassets/"));
}

bool StartFailure::HasHappened() { return hasHappened; }

}  // namespace ombrik

#include <algorithm>

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

// For developers with access: the key L shows all texts in the next language, O each in its longest one.
class LocalizationDebugger : public Component {
    DESCRIBED_CLASS(LocalizationDebugger, Component)

public:
    void OnCreated() override { Owner()->SurviveSceneChanges(); }
    void Update() override {
        const bool isNext = Input::IsKeyPressed(KeyCode::L);
        if (!isNext && !Input::IsKeyPressed(KeyCode::O)) return;
        if (!AccessProcess::IsGranted() || EventSystem::Focus())
            return;  // a focused text field gets the keys
        if (isNext) {
            // Begins with the first language if none is forced.
            const auto& codes = Localization::LanguageCodes();
            const auto current = std::ranges::find(codes, Localization::ForcedLanguage());
            const bool isLast = current == codes.end() || current + 1 == codes.end();
            Localization::ForceLanguage(isLast ? codes.front() : *(current + 1));
        }
        Localization::ShowLongestStrings(!isNext);
        Localization::TranslateAll();
    }
};
DESCRIBE(LocalizationDebugger)

}  // namespace ombrik

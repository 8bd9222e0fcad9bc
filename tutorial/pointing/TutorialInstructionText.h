#pragma once

#include <string>

#include "common/GameState.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// One sentence above the board. It is hidden at the end of the run.
class TutorialInstructionText : public Component {
    DESCRIBED_CLASS(TutorialInstructionText, Component)

public:
    void Show(const std::string& text);
    void Hide();
    bool IsShown() const;

private:
    void OnStateChanged(GameState state);

    Ref<SceneObject> _root;
    Ref<Text> _text;
    Connection _listening;
};

}  // namespace ombrik

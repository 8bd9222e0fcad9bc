#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

// One sentence above the board. It goes with the end of the run.
class TutorialInstructionText : public Component {
    DESCRIBED_CLASS(TutorialInstructionText, Component)

public:
    void Show(const std::string& text);
    void Hide();
};

}  // namespace ombrik

#include "tutorial/pointing/TutorialInstructionText.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TutorialInstructionText)

void TutorialInstructionText::Show(const std::string& text) {}
void TutorialInstructionText::Hide() {}

}  // namespace ombrik

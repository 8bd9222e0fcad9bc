/*
 * Shows and hides a line of text, and listens to the game's state only while it is shown, so that
 * the end of a level hides it.
 */
#include "tutorial/pointing/TutorialInstructionText.h"

#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(TutorialInstructionText, _root, _text)

void TutorialInstructionText::Show(const std::string& text) {
    _text->SetText(text);
    _root->SetActive(true);
    const auto state = GameStateManager::Instance();
    // Show can be called again to change the text without listening twice. If there is no manager,
    // the text stays until Hide is called.
    if (state && !_listening.IsConnected())
        _listening = state->OnStateChanged.Add(this, &TutorialInstructionText::OnStateChanged);
}

void TutorialInstructionText::Hide() {
    _root->SetActive(false);
    _listening.Disconnect();
}

bool TutorialInstructionText::IsShown() const { return _root->IsActive(); }

void TutorialInstructionText::OnStateChanged(GameState state) {
    if (GameStateManager::IsLevelEnd(state)) Hide();
}

}  // namespace ombrik

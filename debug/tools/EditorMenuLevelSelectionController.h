#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class Button;
class TextInput;

// For developers: continues the game at any level of the campaign.
class EditorMenuLevelSelectionController : public Component {
    DESCRIBED_CLASS(EditorMenuLevelSelectionController, Component)

public:
    // To the level in the input field, counted from 1. Raises a FormatError for anything else.
    void GoToLevel();
    void Close() { Owner()->SetActive(false); }

    void OnFirstFrame() override;

private:
    Ref<TextInput> _levelIndexInputField;
    Ref<Button> _selectLevelButton;
};

}  // namespace ombrik

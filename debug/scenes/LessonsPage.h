#pragma once

#include <string>

#include "framework/screens/Screen.h"

namespace ombrik {

// The gallery's page of everything that lessons show over the screen. Each button shows something, and hides it again.
class LessonsPage : public Screen {
    DESCRIBED_CLASS(LessonsPage, Screen)

public:
    void Point(const std::string& finger);  // points the finger at the button that was pressed
    void Drag();
    void HighlightCards();
    void Speak(const std::string& side);
    void Instruct();
    void PlayFilm();
    void PlaySpareSteps();  // leaves for the lobby

    void OnDisabled() override;

private:
    Ref<SceneObject> _cards;
};

}  // namespace ombrik

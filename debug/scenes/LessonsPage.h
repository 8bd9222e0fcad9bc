#pragma once

#include <string>

#include "framework/screens/Screen.h"

namespace ombrik {

// The gallery's page of all that lessons lay over the screen. Each button shows something and takes it away again.
class LessonsPage : public Screen {
    DESCRIBED_CLASS(LessonsPage, Screen)

public:
    void Point(const std::string& finger);  // at its own button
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

#pragma once

#include <optional>
#include <string>

#include "common/names/TutorialId.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// What the running lesson shows in this frame. It only contains what players can see, not what the lesson waits for.
struct LessonSight {
    static LessonSight Now();
    std::string Name() const { return Lesson ? NameOf(*Lesson) + "." + Step : "none"; }  // for messages
    // Whether the lesson shows something that the player should follow before anything else.
    bool TellsSomething() const {
        return Lesson && (IsBlocked || Answer || Fingertip || BoardFingertip || (IsAtHome && !Text.empty()));
    }
    // Whether only the lesson can be touched, though it shows nothing to touch.
    bool IsDeadEnd() const;
    // Describes what is wrong with the place of the fingertip; empty if it is right.
    std::string FaultOfFinger() const;

    std::optional<TutorialId> Lesson;  // the running lesson
    std::string Step;                  // the name of its present step
    bool IsBlocked = false;            // a touch in the middle of the screen only reaches the lesson's layer
    bool IsAtHome = false;             // in the lobby, where the player has time to do what the text says
    bool IsFilm = false;               // the lesson shows a film: there is nothing to do
    std::string Text;                  // in the speech box; empty if there is none
    Ref<SceneObject> Answer;           // the button of the speech box; null if there is none
    std::optional<Vec2> Fingertip;     // in pixels, like the next one
    std::optional<Vec2> BoardFingertip;  // usually moving
};

}  // namespace ombrik

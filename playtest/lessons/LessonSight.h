#pragma once

#include <optional>
#include <string>

#include "common/names/TutorialId.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// What a lesson shows the player in this frame, as he sees it on the screen. What the lesson waits for is not his business.
struct LessonSight {
    static LessonSight Now();
    std::string Name() const { return Lesson ? NameOf(*Lesson) + "." + Step : "none"; }  // for messages
    // He had better look at it before he does anything else.
    bool TellsSomething() const { return Lesson && (IsBlocked || Answer || Fingertip || BoardFingertip); }
    // Nothing tells him what to touch, and nothing but the lesson can be touched.
    bool IsDeadEnd() const;
    // What is wrong with the place of the fingertip; empty for nothing.
    std::string FaultOfFinger() const;

    std::optional<TutorialId> Lesson;    // the running one
    std::string Step;                    // of it
    bool IsBlocked = false;              // a touch in the middle of the screen ends at the lessons' layer
    bool IsFilm = false;                 // there is only to watch
    std::string Text;                    // of the speech box, empty without one
    Ref<SceneObject> Answer;             // its button, null while there is none
    std::optional<Vec2> Fingertip;       // in pixels, like the next
    std::optional<Vec2> BoardFingertip;  // mostly on its way
};

}  // namespace ombrik

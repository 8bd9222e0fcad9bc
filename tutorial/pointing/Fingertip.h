#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "tutorial/pointing/WrittenThings.h"

namespace ombrik {

class SceneObject;

// The place of an object on the screen, in pixels: the middle of a UI element, or a world object as the main camera sees it.
Vec2 PlaceOnScreen(const SceneObject& object);

// Places a finger so that its tip, the pivot, is at `goal`. If it would leave the screen, it points from another side.
void LayFinger(SceneObject& finger, Vec2 goal, Quaternion rotation);

// Places it so that it points at an element, if possible without covering its name or other texts.
void PointAtElement(SceneObject& finger, const SceneObject& element, Quaternion rotation,
                    std::vector<WrittenThing> written);

}  // namespace ombrik

#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "tutorial/pointing/WrittenThings.h"

namespace ombrik {

class SceneObject;

// Where something is on the screen, in pixels: an element of the UI by its middle, all else as the main camera sees it.
Vec2 PlaceOnScreen(const SceneObject& object);

// Lays a finger, whose pivot is its tip, so that it points there. One that would leave the screen comes from another side.
void LayFinger(SceneObject& finger, Vec2 goal, Quaternion rotation);

// Lays it so that it points at an element, and hides neither its name nor what else is written there, if there is a way.
void PointAtElement(SceneObject& finger, const SceneObject& element, Quaternion rotation,
                    std::vector<WrittenThing> written);

}  // namespace ombrik

#pragma once

#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// Where something is on the screen, in pixels: an element of the UI by its middle, all else as the main camera sees it.
Vec2 PlaceOnScreen(const SceneObject& object);

// Lays a finger, whose pivot is its tip, so that it points there. One that would leave the screen comes from another side. The
// tip stops so many pixels before its goal, whose middle can then be read.
void LayFinger(SceneObject& finger, Vec2 goal, Quaternion rotation, float distance = 0);

}  // namespace ombrik

#pragma once

#include <vector>

#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// A text or a button on the screen, in pixels, which fingers and speech boxes should avoid.
struct WrittenThing {
    Rect Place;
    float Weight = 1;

    // The cost of covering that part of the screen.
    static float Cost(const std::vector<WrittenThing>& things, const Rect& covered);
};

float CommonArea(const Rect& a, const Rect& b);

// Adds all visible texts and buttons below that object. Texts are measured by their letters; buttons have a lower cost.
void CollectWrittenThings(const SceneObject& root, std::vector<WrittenThing>& things);

}  // namespace ombrik

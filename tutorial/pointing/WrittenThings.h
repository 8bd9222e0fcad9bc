#pragma once

#include <vector>

#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// A text or a button on the screen, in pixels. Fingers and speech boxes had better not hide it.
struct WrittenThing {
    Rect Place;
    float Weight = 1;

    // How bad it is to cover that part of the screen.
    static float Cost(const std::vector<WrittenThing>& things, const Rect& covered);
};

float CommonArea(const Rect& a, const Rect& b);

// All that can be seen below that object: texts, each around its letters, and buttons, which weigh less.
void CollectWrittenThings(const SceneObject& root, std::vector<WrittenThing>& things);

}  // namespace ombrik

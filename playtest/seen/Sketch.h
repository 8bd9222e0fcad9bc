#pragma once

#include <string>
#include <vector>

#include "platform/data/Geometry.h"

namespace ombrik {

// A rough picture in letters: # dark, + grey, w white, r red, y yellow, g green, b blue, v violet. So small changes of what
// is drawn show in a text.
class Sketch {
public:
    // Of a part of the screen, whose lower left corner is given in pixels. Each letter is so many wide, and twice as high. What
    // has the colour of the background stays empty. The game makes one step for it.
    static Sketch OfScreen(Vec2 corner, int columns, int rows, int width, Color background);

    void Add(const Sketch& other);  // at the right
    std::string ToText() const;     // without empty lines

private:
    std::vector<std::string> _lines;  // from above
};

}  // namespace ombrik

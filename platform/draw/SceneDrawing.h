#pragma once

#include <functional>

namespace ombrik {

class Painter;

// Draws the frame, as the last thing that happens in it: what the cameras see of the world, and over it the
// layers of the screen. Nothing is drawn while the display is closed or told not to draw.
class SceneDrawing {
public:
    static void DrawFrame();
};

// Something that is drawn over the world, such as the canvases of the UI, as a static object of its source
// file. Lower numbers come first.
class ScreenLayer {
public:
    ScreenLayer(int order, std::function<void(Painter& painter)> draw);
};

}  // namespace ombrik

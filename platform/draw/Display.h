#pragma once

#include <filesystem>
#include <string>

#include "platform/data/Geometry.h"

namespace ombrik {

class Bitmap;
class Painter;
class Rasterizer;

struct DisplayOptions {
    int Width = 720;
    int Height = 1280;
    bool IsHeadless = false;  // frames are drawn into memory, and no screen is needed
    std::string Title = "Ombrik";
};

// The screen: a window that the user can resize, or a picture in memory. The program opens it once. While it
// is closed, as in most tests, it still has a size, so cameras and layouts work; only nothing is drawn.
//
// All coordinates are pixels with the origin at the bottom left and y up.
class Display {
public:
    // Raises an Error when there is no screen to open a window on.
    static void Open(const DisplayOptions& options);
    static void Close();
    static bool IsOpen();
    static bool IsHeadless();
    // An open display draws every frame, unless told otherwise. Without drawing all looks still move as users see
    // them, at hardly any cost: for tools that want a picture now and then.
    static void SetDrawing(bool isDrawing);
    static bool IsDrawing();  // false while it is closed

    static int Width();
    static int Height();
    static Vec2 Size();
    static void SetSize(int width, int height);
    static int RefreshRate();  // pictures a second; 60 without a window

    // What is drawn with the painter between these two becomes the frame. The engine's drawing phase does it;
    // only tools and tests without scenes call it themselves.
    static Painter& BeginFrame(Color background);
    static void EndFrame();

    // The last whole frame, in a window too. Raises an InvalidOperationError when there is none.
    static Bitmap LastFrame();
    static void SaveScreenshot(const std::filesystem::path& file);

    static Rasterizer& GetRasterizer();  // for the painter
};

}  // namespace ombrik

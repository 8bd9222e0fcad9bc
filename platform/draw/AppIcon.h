#pragma once

#include <string>

namespace ombrik {

class Bitmap;

// The picture with which the system shows the program, on its window and in lists of programs: one of assets/art/app.
class AppIcon {
public:
    static void SetAlternate(const std::string& name);  // empty: the usual one
    static void Show();  // sets the icon of a window that has been opened since

private:
    static void ShowOnWindow(const Bitmap& picture);  // see Display.cpp, which has the window
};

}  // namespace ombrik

/*
 * Turns a part of a freshly drawn frame into rows of letters. OfScreen draws one frame, averages
 * the pixels of each cell, and writes a blank where the mean is near the background, or else the
 * letter of its colour. Add joins another sketch row by row, and ToText leaves out blank lines and
 * the blanks at line ends.
 */
#include "playtest/seen/Sketch.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "playtest/players/Hand.h"

namespace ombrik {

namespace {

char LetterOf(Color color) {
    const float most = std::max({color.R, color.G, color.B}), least = std::min({color.R, color.G, color.B});
    // A colour is grey when its spread is small against its brightness: (0.5, 0.45, 0.45) spreads
    // 0.05, below the limit of 0.15, and gives '+'.
    if (most - least < 0.2f * most + 0.05f) return most < 0.35f ? '#' : most < 0.75f ? '+' : 'w';
    const float middle = color.R + color.G + color.B - most - least;
    // Mixed means that the middle channel lies nearer to the greatest: in (0.9, 0.8, 0.1) it is
    // 0.7 above the least, more than half of 0.8, so the result is 'y'.
    const bool isMixed = middle - least > 0.5f * (most - least);
    if (color.R == most) return !isMixed ? 'r' : color.G > color.B ? 'y' : 'v';
    if (color.G == most) return 'g';
    return isMixed && color.R > color.G ? 'v' : 'b';
}

Color MeanOf(const Bitmap& picture, int left, int low, int width, int height) {
    Color sum{0, 0, 0};
    for (int x = left; x < left + width; ++x) {
        for (int y = low; y < low + height; ++y) {
            // Cells that reach beyond the picture repeat its border pixels.
            const Color pixel =
                picture.At(std::clamp(x, 0, picture.Width() - 1), std::clamp(y, 0, picture.Height() - 1));
            sum = {sum.R + pixel.R, sum.G + pixel.G, sum.B + pixel.B};
        }
    }
    const float part = 1 / static_cast<float>(width * height);
    return sum * Color{part, part, part};
}

}  // namespace

Sketch Sketch::OfScreen(Vec2 corner, int columns, int rows, int width, Color background) {
    Display::SetDrawing(true);
    Engine::Step(Hand::Frame);
    Display::SetDrawing(false);
    const Bitmap picture = Display::LastFrame();
    const int left = static_cast<int>(corner.X), low = static_cast<int>(corner.Y), height = 2 * width;
    Sketch sketch;
    // Row 0 is the lowest, so the last row is written first.
    for (int row = rows - 1; row >= 0; --row) {
        std::string& line = sketch._lines.emplace_back("|");
        for (int column = 0; column < columns; ++column) {
            const Color mean = MeanOf(picture, left + column * width, low + row * height, width, height);
            constexpr float hardly = 0.12f;
            const float change = std::abs(mean.R - background.R) + std::abs(mean.G - background.G) +
                                 std::abs(mean.B - background.B);
            line += change < hardly ? ' ' : LetterOf(mean);
        }
    }
    return sketch;
}

void Sketch::Add(const Sketch& other) {
    _lines.resize(std::max(_lines.size(), other._lines.size()));
    for (std::size_t i = 0; i < other._lines.size(); ++i) _lines[i] += other._lines[i];
}

std::string Sketch::ToText() const {
    std::string text;
    for (const std::string& line : _lines) {
        if (line.find_first_not_of(" |") == std::string::npos) continue;
        text += line.substr(0, line.find_last_not_of(' ') + 1) + "\n";
    }
    return text;
}

}  // namespace ombrik

#include "debug/scenes/FilmStrip.h"

#include <algorithm>

namespace ombrik {

namespace {

// Cuts out a part of the picture, in half its size.
Bitmap Halve(const Bitmap& picture, const Rect& part) {
    const int left = std::clamp(static_cast<int>(part.X), 0, picture.Width());
    const int top =
        std::clamp(picture.Height() - static_cast<int>(part.Y + part.Height), 0, picture.Height());
    Bitmap half(std::min(static_cast<int>(part.Width), picture.Width() - left) / 2,
                std::min(static_cast<int>(part.Height), picture.Height() - top) / 2);
    for (int y = 0; y < half.Height(); ++y) {
        const std::uint8_t* upper = picture.Row(top + 2 * y) + left * 4;
        const std::uint8_t* lower = picture.Row(top + 2 * y + 1) + left * 4;
        for (int x = 0; x < half.Width(); ++x) {
            for (int channel = 0; channel < 4; ++channel) {
                const int i = x * 8 + channel;
                half.Row(y)[x * 4 + channel] =
                    static_cast<std::uint8_t>((upper[i] + upper[i + 4] + lower[i] + lower[i + 4]) / 4);
            }
        }
    }
    return half;
}

}  // namespace

void FilmStrip::Add(const Bitmap& frame) { _frames.push_back(Halve(frame, _part)); }

Bitmap FilmStrip::Picture() const {
    constexpr int gap = 4, inARow = 6;
    const int width = std::ranges::max(_frames, {}, &Bitmap::Width).Width() + gap;
    const int height = std::ranges::max(_frames, {}, &Bitmap::Height).Height() + gap;
    const int count = static_cast<int>(_frames.size());
    Bitmap strip(width * std::min(count, inARow), height * ((count - 1) / inARow + 1));
    for (int i = 0; i < count; ++i) {
        const Bitmap& frame = _frames[static_cast<std::size_t>(i)];
        for (int y = 0; y < frame.Height(); ++y)
            std::copy_n(frame.Row(y), frame.Width() * 4,
                        strip.Row(i / inARow * height + y) + i % inARow * width * 4);
    }
    return strip;
}

}  // namespace ombrik

/*
 * Lays the added pictures out from left to right in one bitmap, each shrunk to half its size by
 * averaging blocks of two by two pixels, and writes it as a PNG.
 */
#include "playtest/walks/ContactSheet.h"

#include <algorithm>

namespace ombrik {

void ContactSheet::Save(const std::filesystem::path& file) const {
    constexpr int gap = 16;
    int width = 0, height = 0;
    for (const Bitmap& picture : _pictures) {
        width += picture.Width() / 2 + gap;
        height = std::max(height, picture.Height() / 2);
    }
    Bitmap sheet(width, height);
    int left = 0;
    for (const Bitmap& picture : _pictures) {
        for (int y = 0; y < picture.Height() / 2; ++y) {
            for (int x = 0; x < picture.Width() / 2; ++x) {
                for (int channel = 0; channel < 4; ++channel) {
                    // A pixel has four bytes, so the pair for x = 3 begins at byte 24 and its
                    // right pixel at byte 28. An odd last row or column is left out.
                    const auto* upper = picture.Row(2 * y) + 8 * x + channel;
                    const auto* lower = picture.Row(2 * y + 1) + 8 * x + channel;
                    sheet.Row(y)[4 * (left + x) + channel] =
                        static_cast<std::uint8_t>((upper[0] + upper[4] + lower[0] + lower[4]) / 4);
                }
            }
        }
        left += picture.Width() / 2 + gap;
    }
    std::filesystem::create_directories(file.parent_path());
    sheet.SavePng(file);
}

}  // namespace ombrik

/*
 * Derives helper pictures from a bitmap with four bytes per pixel: red, green, blue, alpha. Grey
 * and Silhouette replace the colours and leave alpha alone. Outline grows the alpha into a larger
 * white picture; Contour calls it twice, takes the shape from the wider outline and mixes its two
 * colours by the alpha of the other.
 */
#include "platform/draw/PictureForms.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace ombrik {

namespace {

void ForEachPixel(Bitmap& picture, auto change) {
    for (int y = 0; y < picture.Height(); ++y) {
        std::uint8_t* pixel = picture.Row(y);
        for (int x = 0; x < picture.Width(); ++x, pixel += 4) change(pixel, x, y);
    }
}

}  // namespace

Bitmap PictureForms::Grey(Bitmap picture) {
    ForEachPixel(picture, [](std::uint8_t* pixel, int, int) {
        // The weights add up to 1000, so white stays 255, and pure red becomes 76245 / 1000 = 76.
        const auto grey = std::uint8_t((pixel[0] * 299 + pixel[1] * 587 + pixel[2] * 114) / 1000);
        pixel[0] = pixel[1] = pixel[2] = grey;
    });
    return picture;
}

Bitmap PictureForms::Silhouette(Bitmap picture) {
    ForEachPixel(picture, [](std::uint8_t* pixel, int, int) { pixel[0] = pixel[1] = pixel[2] = 255; });
    return picture;
}

Bitmap PictureForms::Outline(const Bitmap& picture, int width) {
    const int outerWidth = picture.Width() + 2 * width, outerHeight = picture.Height() + 2 * width;
    // Outside the picture all counts as transparent, so the loops below may ask for places in the
    // added margin.
    const auto alphaAt = [&](int x, int y) -> int {
        const bool isInside = x >= 0 && y >= 0 && x < picture.Width() && y < picture.Height();
        return isInside ? picture.Row(y)[x * 4 + 3] : 0;
    };
    // Every pixel takes the strongest alpha of a disc around it. A disc is a stack of rows, and the strongest
    // of a row is found for all its widths at once, so the cost grows with the width and not with its square.
    const auto rowLength = std::size_t(outerWidth);
    std::vector<std::uint8_t> strongest(rowLength * std::size_t(outerHeight));
    std::vector<std::uint8_t> spread(rowLength);
    std::vector<int> halfWidths;
    // Width 2 gives the half widths 2, 2 and 0 for dy 0, 1 and 2. They never shrink as dy falls,
    // so going from the disc's tip to its middle only has to widen the same row further.
    for (int dy = 0; dy <= width; ++dy) {
        halfWidths.push_back(int(std::lround(std::sqrt(float(width * width - dy * dy)))));
    }
    for (int row = 0; row < picture.Height(); ++row) {
        for (int x = 0; x < outerWidth; ++x) spread[std::size_t(x)] = std::uint8_t(alphaAt(x - width, row));
        int reached = 0;
        for (int dy = width; dy >= 0; --dy) {
            for (; reached < halfWidths[std::size_t(dy)]; ++reached) {
                std::uint8_t before = 0;
                for (std::size_t x = 0; x < spread.size(); ++x) {
                    const std::uint8_t own = spread[x];
                    const std::uint8_t next = x + 1 < spread.size() ? spread[x + 1] : std::uint8_t(0);
                    // `before` holds the left neighbour as it was before this pass. Reading
                    // spread[x - 1] here would smear one opaque pixel to the end of the row in a
                    // single step.
                    spread[x] = std::max({before, own, next});
                    before = own;
                }
            }
            // Row `row` of the picture lies at `row + width` in the outline, so both targets stay
            // within its height.
            for (const int y : {row + width - dy, row + width + dy}) {
                std::uint8_t* target = strongest.data() + std::size_t(y) * rowLength;
                for (std::size_t x = 0; x < spread.size(); ++x) target[x] = std::max(target[x], spread[x]);
            }
        }
    }

    // Nothing where the picture covers it anyway: a fading picture shall not show the line through itself.
    Bitmap outline(outerWidth, outerHeight);
    ForEachPixel(outline, [&](std::uint8_t* pixel, int x, int y) {
        pixel[0] = pixel[1] = pixel[2] = 255;
        const bool isCovered = alphaAt(x - width, y - width) >= 250;
        pixel[3] = isCovered ? 0 : strongest[std::size_t(y) * rowLength + std::size_t(x)];
    });
    return outline;
}

Bitmap PictureForms::Contour(const Bitmap& picture, int lineWidth, Color line, int rimWidth, Color rim) {
    const Bitmap inner = Outline(picture, lineWidth);
    Bitmap contour = Outline(picture, rimWidth);
    const int margin = rimWidth - lineWidth;
    ForEachPixel(contour, [&](std::uint8_t* pixel, int x, int y) {
        // The two outlines share their centre. With widths 2 and 5 the margin is 3: pixel (5, 5)
        // here and (2, 2) there both lie on the picture's first pixel.
        const int left = x - margin, top = y - margin;
        const bool isInside = left >= 0 && top >= 0 && left < inner.Width() && top < inner.Height();
        const float part = isInside ? float(inner.Row(top)[left * 4 + 3]) / 255 : 0;
        const Color color = Lerp(rim, line, part);
        pixel[0] = std::uint8_t(std::lround(color.R * 255));
        pixel[1] = std::uint8_t(std::lround(color.G * 255));
        pixel[2] = std::uint8_t(std::lround(color.B * 255));
    });
    return contour;
}

}  // namespace ombrik

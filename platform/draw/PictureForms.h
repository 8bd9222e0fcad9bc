#pragma once

#include "platform/draw/Bitmap.h"

namespace ombrik {

// What effects need of a picture besides its colours. They are drawn below or over it, in the strength and
// colour that is asked for.
class PictureForms {
public:
    static Bitmap Grey(Bitmap picture);
    static Bitmap Silhouette(Bitmap picture);  // white, with the picture's own alpha
    // A white line around the shape, on a picture that is larger by `width` on each side.
    static Bitmap Outline(const Bitmap& picture, int width);
    // A line around the shape, and a rim around that; both widths count from the shape.
    static Bitmap Contour(const Bitmap& picture, int lineWidth, Color line, int rimWidth, Color rim);
};

}  // namespace ombrik

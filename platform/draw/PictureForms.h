#pragma once

#include "platform/draw/Image.h"

namespace ombrik {

// What effects need of a picture besides its colours. They are drawn below or over it, in the strength and
// colour that is asked for.
class PictureForms {
public:
    static Image Grey(Image picture);
    static Image Silhouette(Image picture);  // white, with the picture's own alpha
    // A white line around the shape, on a picture that is larger by `width` on each side.
    static Image Outline(const Image& picture, int width);
};

}  // namespace ombrik

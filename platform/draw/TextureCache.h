#pragma once

#include <functional>
#include <memory>

namespace ombrik {

class Bitmap;
class Texture;

// Keeps the pictures that were made for the sizes in which things are drawn, as long as there is room.
//
// A picture is made for the size that is asked for, so that it is sharp. While the size changes from frame to
// frame the nearest one at hand does; once the size rests, the exact one is made.
class TextureCache {
public:
    // What is shown: somebody's id, which form of it, and the letters if it is a text.
    struct Key {
        int Owner = 0;
        int Form = 0;
        std::u16string Text;
        bool operator==(const Key&) const = default;
    };
    struct Found {
        std::shared_ptr<ombrik::Texture> Texture;
        int Width = 0;  // the size for which it was made
        int Height = 0;
    };
    static Found Get(const Key& key, int width, int height, const std::function<Bitmap()>& make);

    static void BeginFrame();
    static void Clear();
};

}  // namespace ombrik

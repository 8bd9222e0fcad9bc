#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "platform/data/Geometry.h"

struct SDL_Renderer;

namespace ombrik {

class Bitmap;

enum class Blend { Normal, Additive, Multiply };

// A picture where the rasterizer that made it needs it: on the graphics card or in memory.
class Texture {
public:
    Texture(int width, int height) : _width(width), _height(height) {}
    virtual ~Texture() = default;
    int Width() const { return _width; }
    int Height() const { return _height; }

private:
    int _width;
    int _height;
};

// Fills triangles: the only thing that a display has to be able to do. In this layer y points down, as in
// pictures.
class Rasterizer {
public:
    struct Vertex {
        float X, Y;             // in pixels
        std::uint8_t Color[4];  // red, green, blue, alpha
        float U, V;             // (0, 0) is the top left corner of the texture
    };
    struct Clip {
        int X, Y, Width, Height;
    };

    virtual ~Rasterizer() = default;
    virtual std::shared_ptr<Texture> MakeTexture(const Bitmap& image) = 0;

    virtual void BeginFrame(int width, int height, Color background) = 0;
    // Without a texture the triangles have the colours of their corners.
    virtual void Draw(const std::shared_ptr<Texture>& texture, Blend blend, std::span<const Vertex> vertices,
                      std::span<const int> indices, const std::optional<Clip>& clip) = 0;
    virtual void EndFrame() = 0;
    // Between frames.
    virtual Bitmap LastFrame() = 0;
};

// With the graphics card. Does not own the renderer, which has to live longer.
std::unique_ptr<Rasterizer> MakeCardRasterizer(SDL_Renderer* renderer);
// With the processor alone: the same on every machine, and with smooth pictures at any angle. Copies each
// frame to the renderer, if there is one.
std::unique_ptr<Rasterizer> MakeSoftwareRasterizer(SDL_Renderer* renderer);

}  // namespace ombrik

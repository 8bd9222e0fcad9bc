/*
 * Draws triangles with SDL's renderer. A frame runs from BeginFrame() through calls of Draw() to
 * EndFrame(), and goes into a texture of its own that is copied to the window only at the end;
 * LastFrame() reads that texture back. Pictures become textures through MakeTexture(), which first
 * repairs the colours at their edges because they are scaled with smoothing. Errors of SDL in
 * making textures, drawing triangles and reading back are raised as Error.
 */
#include <SDL.h>

#include <algorithm>
#include <utility>

#include "platform/core/Error.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Rasterizer.h"

namespace ombrik {

namespace {

// Owns its SDL texture. It has to be gone before the renderer is destroyed, since SDL frees a
// renderer's textures along with it.
struct CardTexture : Texture {
    using Texture::Texture;
    ~CardTexture() override { SDL_DestroyTexture(Handle); }
    SDL_Texture* Handle = nullptr;
};

// Gives a nearly transparent pixel the colour of its neighbours.
void TakeColorAround(std::uint8_t* pixel, const Bitmap& image, int x, int top, int bottom) {
    // Sums over the pixel and its neighbours, each weighted by its alpha, so invisible ones add
    // nothing. Next to a single opaque (200, 100, 50) a clear pixel becomes (200, 100, 50); its
    // own alpha stays as it is.
    int red = 0, green = 0, blue = 0, alpha = 0;
    const int left = std::max(x - 1, 0), right = std::min(x + 1, image.Width() - 1);
    for (int row = top; row <= bottom; ++row) {
        const std::uint8_t* near = image.Row(row) + left * 4;
        for (int column = left; column <= right; ++column, near += 4) {
            red += near[0] * near[3];
            green += near[1] * near[3];
            blue += near[2] * near[3];
            alpha += near[3];
        }
    }
    // Without any alpha around there is no colour to take, and the division would fail.
    if (alpha == 0) return;
    pixel[0] = std::uint8_t(red / alpha);
    pixel[1] = std::uint8_t(green / alpha);
    pixel[2] = std::uint8_t(blue / alpha);
}

// The graphics card mixes the colours of neighbours, whatever their alpha. Without this, light shapes get dark edges.
Bitmap WithFullEdges(const Bitmap& image) {
    constexpr int faint = 16;
    // Colours are read from `image` and written to the copy; otherwise a filled pixel would
    // influence the next one.
    Bitmap full = image;
    for (int y = 0; y < image.Height(); ++y) {
        const int top = std::max(y - 1, 0), bottom = std::min(y + 1, image.Height() - 1);
        // Whether column x has any alpha in the rows from top to bottom. Beyond the right edge the
        // answer is no, which also covers a picture without width.
        const auto isSeen = [&](int x) {
            if (x >= image.Width()) return false;
            return (image.Row(top)[x * 4 + 3] | image.Row(y)[x * 4 + 3] | image.Row(bottom)[x * 4 + 3]) != 0;
        };
        std::uint8_t* pixel = full.Row(y);
        // The answers for columns x - 1, x and x + 1 slide along with x, so each column is
        // examined once per row, and the costly averaging runs only next to something visible.
        bool before = false, here = isSeen(0);
        for (int x = 0; x < image.Width(); ++x, pixel += 4) {
            const bool after = isSeen(x + 1);
            if (pixel[3] < faint && (before || here || after)) TakeColorAround(pixel, image, x, top, bottom);
            before = std::exchange(here, after);
        }
    }
    return full;
}

class CardRasterizer : public Rasterizer {
public:
    explicit CardRasterizer(SDL_Renderer* renderer) : _renderer(renderer) {}
    ~CardRasterizer() override {
        if (_frame) SDL_DestroyTexture(_frame);
    }

    std::shared_ptr<Texture> MakeTexture(const Bitmap& image) override {
        auto texture = std::make_shared<CardTexture>(image.Width(), image.Height());
        texture->Handle = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                            image.Width(), image.Height());
        if (!texture->Handle)
            throw Error(std::string("The graphics card takes no picture: ") + SDL_GetError());
        // The repaired copy is a temporary that lives until this call returns, by which time SDL
        // has taken the pixels.
        SDL_UpdateTexture(texture->Handle, nullptr, WithFullEdges(image).Row(0), image.Width() * 4);
        SDL_SetTextureScaleMode(texture->Handle, SDL_ScaleModeLinear);
        return texture;
    }

    void BeginFrame(int width, int height, Color background) override {
        // Both sides start at 0, so the first frame makes the texture too; later ones reuse it
        // until the size changes.
        if (width != _width || height != _height) MakeFrame(width, height);
        SDL_SetRenderTarget(_renderer, _frame);
        SDL_RenderSetClipRect(_renderer, nullptr);
        // Rounds to the nearest step: 0.5 becomes 128. The background is always opaque, whatever
        // its own alpha.
        const auto byte = [](float value) { return Uint8(value * 255 + 0.5f); };
        SDL_SetRenderDrawColor(_renderer, byte(background.R), byte(background.G), byte(background.B), 255);
        SDL_RenderClear(_renderer);
    }

    void Draw(const std::shared_ptr<Texture>& texture, Blend blend, std::span<const Vertex> vertices,
              std::span<const int> indices, const std::optional<Clip>& clip) override {
        const SDL_BlendMode mode = blend == Blend::Additive   ? SDL_BLENDMODE_ADD
                                   : blend == Blend::Multiply ? SDL_BLENDMODE_MUL
                                                              : SDL_BLENDMODE_BLEND;
        // The cast relies on the texture coming from this rasterizer's MakeTexture(). Without a
        // texture the triangles show just the colours of their vertices.
        SDL_Texture* handle = texture ? static_cast<CardTexture&>(*texture).Handle : nullptr;
        // SDL takes the blend mode from the texture when there is one, and from the renderer
        // otherwise.
        if (handle)
            SDL_SetTextureBlendMode(handle, mode);
        else
            SDL_SetRenderDrawBlendMode(_renderer, mode);
        const SDL_Rect rect = clip ? SDL_Rect{clip->X, clip->Y, clip->Width, clip->Height} : SDL_Rect{};
        SDL_RenderSetClipRect(_renderer, clip ? &rect : nullptr);
        // The vertices are handed over without conversion. This checks only the size; the order
        // and types of the fields have to match SDL_Vertex as well.
        static_assert(sizeof(Vertex) == sizeof(SDL_Vertex));
        if (SDL_RenderGeometry(_renderer, handle, reinterpret_cast<const SDL_Vertex*>(vertices.data()),
                               int(vertices.size()), indices.data(), int(indices.size())) != 0) {
            throw Error(std::string("The graphics card draws no triangles: ") + SDL_GetError());
        }
    }

    void EndFrame() override {
        // No target means the window. The frame's texture stays untouched by showing it, which is
        // what LastFrame() depends on.
        SDL_SetRenderTarget(_renderer, nullptr);
        SDL_RenderCopy(_renderer, _frame, nullptr, nullptr);
        SDL_RenderPresent(_renderer);
    }

    Bitmap LastFrame() override {
        Bitmap image(_width, _height);
        SDL_SetRenderTarget(_renderer, _frame);
        SDL_RenderSetClipRect(_renderer, nullptr);
        const int result =
            SDL_RenderReadPixels(_renderer, nullptr, SDL_PIXELFORMAT_RGBA32, image.Row(0), _width * 4);
        // Set back before the result is checked, so that an error does not leave the frame as the
        // target.
        SDL_SetRenderTarget(_renderer, nullptr);
        if (result != 0) throw Error(std::string("The frame cannot be read: ") + SDL_GetError());
        return image;
    }

private:
    // Everything is drawn into a picture first, so that a frame can be read back after it was shown.
    void MakeFrame(int width, int height) {
        if (_frame) SDL_DestroyTexture(_frame);
        _frame =
            SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height);
        if (!_frame) throw Error(std::string("The graphics card has no room for a frame: ") + SDL_GetError());
        _width = width;
        _height = height;
    }

    // Not owned: whoever passed it in destroys it, after this rasterizer.
    SDL_Renderer* _renderer;
    SDL_Texture* _frame = nullptr;
    int _width = 0;
    int _height = 0;
};

}  // namespace

std::unique_ptr<Rasterizer> MakeCardRasterizer(SDL_Renderer* renderer) {
    return std::make_unique<CardRasterizer>(renderer);
}

}  // namespace ombrik

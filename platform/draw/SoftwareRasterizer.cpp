#include <SDL.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <thread>
#include <vector>

#include "platform/draw/Bitmap.h"
#include "platform/draw/Rasterizer.h"

namespace ombrik {

namespace {

// Four channels of 16 bits: enough to multiply two bytes, and the compiler turns the arithmetic into vector
// instructions of whatever processor there is.
using Channels = std::uint16_t __attribute__((vector_size(8)));
using Bytes = std::uint8_t __attribute__((vector_size(4)));

Channels Load(const std::uint8_t* pixel) {
    Bytes bytes;
    __builtin_memcpy(&bytes, pixel, 4);
    return __builtin_convertvector(bytes, Channels);
}
using TwoPixels = std::uint16_t __attribute__((vector_size(16)));
TwoPixels LoadTwo(const std::uint8_t* pixels) {
    std::uint8_t __attribute__((vector_size(8))) bytes;
    __builtin_memcpy(&bytes, pixels, 8);
    return __builtin_convertvector(bytes, TwoPixels);
}
void Store(std::uint8_t* pixel, Channels channels) {
    const Bytes bytes = __builtin_convertvector(channels, Bytes);
    __builtin_memcpy(pixel, &bytes, 4);
}
Channels All(std::uint16_t value) { return Channels{value, value, value, value}; }
// The product of bytes that stand for 0 to 1, rounded.
Channels Times(Channels a, Channels b) {
    const Channels product = a * b + 128;
    return (product + (product >> 8)) >> 8;
}

struct MemoryTexture : Texture {
    using Texture::Texture;
    // Colours are multiplied by their alpha, so that they can be mixed. Two more columns and rows repeat the
    // edges, so that every pixel has neighbours.
    std::vector<std::uint8_t> Pixels;
    int Stride = 0;  // in bytes
};

struct Call {
    std::shared_ptr<Texture> Picture;
    Blend Mode;
    std::vector<Rasterizer::Vertex> Vertices;
    std::vector<int> Indices;
    Rasterizer::Clip Clip;
};

// Fills triangles in some rows of the frame. Several of these work side by side.
class Filler {
public:
    using Vertex = Rasterizer::Vertex;

    Filler(Bitmap& frame, int firstRow, int endRow) : _frame(frame), _firstRow(firstRow), _endRow(endRow) {}

    void Run(const Call& call) {
        _texture = static_cast<const MemoryTexture*>(call.Picture.get());
        _blend = call.Mode;
        const Rasterizer::Clip& clip = call.Clip;
        _left = std::max(clip.X, 0);
        _right = std::max(std::min(clip.X + clip.Width, _frame.Width()), _left);
        _top = std::max(clip.Y, _firstRow);
        _bottom = std::max(std::min(clip.Y + clip.Height, _endRow), _top);
        for (std::size_t i = 0; i + 2 < call.Indices.size(); i += 3) {
            const auto corner = [&](std::size_t j) -> const Vertex& {
                return call.Vertices[std::size_t(call.Indices[i + j])];
            };
            Fill(corner(0), corner(1), corner(2));
        }
    }

private:
    // A value that changes evenly over a triangle.
    struct Slope {
        float Start, PerX, PerY;  // at the frame's top left pixel
        float At(float x, float y) const { return Start + x * PerX + y * PerY; }
    };

    void Fill(const Vertex& a, const Vertex& b, const Vertex& c) {
        const auto [highest, lowest] = std::minmax({a.Y, b.Y, c.Y});
        if (lowest < float(_top) || highest > float(_bottom)) return;
        const float area = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
        if (!(std::abs(area) > 1e-6f && std::abs(area) < 1e12f)) return;  // flat, or lost in space
        const auto slope = [&](float atA, float atB, float atC) {
            const float perX = ((atB - atA) * (c.Y - a.Y) - (atC - atA) * (b.Y - a.Y)) / area;
            const float perY = ((atC - atA) * (b.X - a.X) - (atB - atA) * (c.X - a.X)) / area;
            // Pixels are measured at their middle.
            return Slope{atA + (0.5f - a.X) * perX + (0.5f - a.Y) * perY, perX, perY};
        };
        Span span;
        span.IsPlain = std::equal(a.Color, a.Color + 4, b.Color) && std::equal(a.Color, a.Color + 4, c.Color);
        for (std::size_t i = 0; i < 4; ++i) span.Colors[i] = slope(a.Color[i], b.Color[i], c.Color[i]);
        span.Tint = Load(a.Color);
        if (_texture) {
            const auto width = float(_texture->Width()), height = float(_texture->Height());
            span.U = slope(a.U * width, b.U * width, c.U * width);
            span.V = slope(a.V * height, b.V * height, c.V * height);
        }

        // Rows from the top, between the long edge and the two short ones. A pixel belongs to the triangle
        // when its middle does; on an edge that two triangles share, to exactly one of them.
        std::array<const Vertex*, 3> corners{&a, &b, &c};
        std::sort(corners.begin(), corners.end(), [](const Vertex* one, const Vertex* other) {
            return one->Y != other->Y ? one->Y < other->Y : one->X < other->X;
        });
        const auto [top, middle, low] = corners;
        const auto edgeAt = [](const Vertex& from, const Vertex& to, float y) {
            return from.X + (to.X - from.X) * (y - from.Y) / (to.Y - from.Y);
        };
        const auto firstPixel = [](float position, int minimum, int maximum) {
            return int(std::clamp(std::ceil(position - 0.5f), float(minimum), float(maximum)));
        };
        const int endRow = firstPixel(low->Y, _top, _bottom);
        for (int row = firstPixel(top->Y, _top, _bottom); row < endRow; ++row) {
            const float y = float(row) + 0.5f;
            float left = edgeAt(*top, *low, y);
            float right = y < middle->Y ? edgeAt(*top, *middle, y) : edgeAt(*middle, *low, y);
            if (left > right) std::swap(left, right);
            span.Begin = firstPixel(left, _left, _right);
            span.End = firstPixel(right, _left, _right);
            if (span.Begin < span.End) Fill(span, row);
        }
    }

    struct Span {
        int Begin = 0, End = 0;
        bool IsPlain = true;  // one tint all over
        Channels Tint{};
        std::array<Slope, 4> Colors{};
        Slope U{}, V{};  // in pixels of the texture
    };

    void Fill(const Span& span, int row) {
        if (!_texture && span.IsPlain && _blend == Blend::Normal) return Cover(span, row);
        if (!_texture) return Shade(span, row, [](int) { return All(255); });

        // Fixed-point steps through the texture, from the middle of one pixel to the next.
        constexpr float one = 65536;
        const auto x = float(span.Begin), y = float(row);
        const std::int64_t u = std::llround((span.U.At(x, y) + 0.5f) * one);
        const std::int64_t v = std::llround((span.V.At(x, y) + 0.5f) * one);
        const std::int64_t uStep = std::llround(span.U.PerX * one), vStep = std::llround(span.V.PerX * one);
        const std::int64_t uEnd = (std::int64_t(_texture->Width()) + 1) << 16;
        const std::int64_t vEnd = (std::int64_t(_texture->Height()) + 1) << 16;
        const std::uint8_t* pixels = _texture->Pixels.data();
        const std::int64_t stride = _texture->Stride;

        const std::int64_t last = span.End - span.Begin - 1;
        const bool isInside = std::min(u, u + last * uStep) >= 0 && std::max(u, u + last * uStep) < uEnd &&
                              std::min(v, v + last * vStep) >= 0 && std::max(v, v + last * vStep) < vEnd;
        // Where the pixels of the texture meet those of the screen there is nothing to mix.
        constexpr std::int64_t tolerance = 512;
        const auto isWhole = [](std::int64_t value) {
            return ((value + tolerance) & 0xffff) < 2 * tolerance;
        };
        if (isInside && uStep == 65536 && vStep == 0 && isWhole(u) && isWhole(v)) {
            const std::uint8_t* texel =
                pixels + ((v + tolerance) >> 16) * stride + ((u + tolerance) >> 16) * 4;
            return Shade(span, row, [=](int i) { return Load(texel + i * 4); });
        }
        const auto mixed = [=](std::int64_t atU, std::int64_t atV) {
            return Mix(pixels + (atV >> 16) * stride + (atU >> 16) * 4, stride, std::uint16_t(atU >> 8 & 255),
                       std::uint16_t(atV >> 8 & 255));
        };
        if (isInside) return Shade(span, row, [=](int i) { return mixed(u + i * uStep, v + i * vStep); });
        Shade(span, row, [=](int i) {
            return mixed(std::clamp<std::int64_t>(u + i * uStep, 0, uEnd - 1),
                         std::clamp<std::int64_t>(v + i * vStep, 0, vEnd - 1));
        });
    }

    // The mixture of four neighbours: first the two rows, both pixels at once, then the two pixels.
    static Channels Mix(const std::uint8_t* texel, std::int64_t stride, std::uint16_t uPart,
                        std::uint16_t vPart) {
        const auto mix = [](auto from, auto to, std::uint16_t part) {
            return (from * std::uint16_t(256 - part) + to * part) >> 8;
        };
        const TwoPixels both = mix(LoadTwo(texel), LoadTwo(texel + stride), vPart);
        return mix(__builtin_shufflevector(both, both, 0, 1, 2, 3),
                   __builtin_shufflevector(both, both, 4, 5, 6, 7), uPart);
    }

    // With one colour: dark screens behind popups and lessons are large, so this takes four pixels at once.
    void Cover(const Span& span, int row) const {
        using FourPixels = std::uint16_t __attribute__((vector_size(32)));
        using FourBytes = std::uint8_t __attribute__((vector_size(16)));
        const Channels color = Times(span.Tint, Channels{span.Tint[3], span.Tint[3], span.Tint[3], 255});
        if (color[3] == 0) return;
        const FourPixels colors =
            __builtin_shufflevector(color, color, 0, 1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3);
        const auto rest = std::uint16_t(255 - color[3]);
        std::uint8_t* pixel = _frame.Row(row) + span.Begin * 4;
        std::uint8_t* const end = _frame.Row(row) + span.End * 4;
        for (; end - pixel >= 16; pixel += 16) {
            FourBytes bytes;
            __builtin_memcpy(&bytes, pixel, 16);
            const FourPixels below = __builtin_convertvector(bytes, FourPixels) * rest + 128;
            bytes = __builtin_convertvector(colors + ((below + (below >> 8)) >> 8), FourBytes);
            __builtin_memcpy(pixel, &bytes, 16);
        }
        for (; pixel < end; pixel += 4) Put(pixel, color);
    }

    // `colorAt` gives the texture's colour for each pixel of the span.
    template <class ColorAt>
    void Shade(const Span& span, int row, ColorAt colorAt) {
        std::uint8_t* pixel = _frame.Row(row) + span.Begin * 4;
        const auto multiplied = [](Channels tint) {
            return Times(tint, Channels{tint[3], tint[3], tint[3], 255});
        };
        Channels tint = multiplied(span.Tint);
        const bool isTinted = !span.IsPlain || tint[0] + tint[1] + tint[2] + tint[3] < 4 * 255;
        const int count = span.End - span.Begin;
        for (int i = 0; i < count; ++i, pixel += 4) {
            Channels color = colorAt(i);
            if (color[3] == 0) continue;
            if (!span.IsPlain) {
                const auto x = float(span.Begin + i), y = float(row);
                for (int channel = 0; channel < 4; ++channel) {
                    const float value = span.Colors[std::size_t(channel)].At(x, y);
                    tint[channel] = std::uint16_t(std::clamp(value + 0.5f, 0.f, 255.f));
                }
                tint = multiplied(tint);
            }
            if (isTinted) color = Times(color, tint);
            Put(pixel, color);
        }
    }

    void Put(std::uint8_t* pixel, Channels color) const {
        if (color[3] == 255 && _blend == Blend::Normal) return Store(pixel, color);
        const Channels below = Load(pixel);
        const Channels rest = All(std::uint16_t(255 - color[3]));
        Channels result;
        if (_blend == Blend::Normal)
            result = color + Times(below, rest);
        else if (_blend == Blend::Additive)
            result = color + below;
        else
            result = Times(color, below) + Times(below, rest);
        result[3] = 255;
        const Channels limit = All(255);
        Store(pixel, result > limit ? limit : result);
    }

    Bitmap& _frame;
    int _firstRow;
    int _endRow;
    // Of the current call.
    const MemoryTexture* _texture = nullptr;
    Blend _blend = Blend::Normal;
    int _left = 0, _right = 0, _top = 0, _bottom = 0;
};

class SoftwareRasterizer : public Rasterizer {
public:
    explicit SoftwareRasterizer(SDL_Renderer* renderer) : _renderer(renderer) {}
    ~SoftwareRasterizer() override {
        if (_shown) SDL_DestroyTexture(_shown);
    }

    std::shared_ptr<Texture> MakeTexture(const Bitmap& image) override {
        auto texture = std::make_shared<MemoryTexture>(image.Width(), image.Height());
        texture->Stride = (image.Width() + 2) * 4;
        texture->Pixels.resize(std::size_t(texture->Stride) * std::size_t(image.Height() + 2));
        for (int y = 0; y < image.Height() + 2; ++y) {
            const std::uint8_t* pixel = image.Row(std::clamp(y - 1, 0, image.Height() - 1));
            std::uint8_t* const first = texture->Pixels.data() + y * texture->Stride + 4;
            std::uint8_t* const end = first + image.Width() * 4;
            for (std::uint8_t* target = first; target < end; target += 4, pixel += 4) {
                if (pixel[3] == 255)
                    std::copy_n(pixel, 4, target);
                else if (pixel[3] > 0)
                    Store(target, Times(Load(pixel), Channels{pixel[3], pixel[3], pixel[3], 255}));
            }
            std::copy_n(first, 4, first - 4);
            std::copy_n(end - 4, 4, end);
        }
        return texture;
    }

    void BeginFrame(int width, int height, Color background) override {
        if (width != _frame.Width() || height != _frame.Height()) _frame = Bitmap(width, height);
        const auto byte = [](float value) { return std::uint8_t(value * 255 + 0.5f); };
        const std::array<std::uint8_t, 4> pixel{byte(background.R), byte(background.G), byte(background.B),
                                                255};
        for (int x = 0; x < width; ++x) std::copy(pixel.begin(), pixel.end(), _frame.Row(0) + x * 4);
        for (int y = 1; y < height; ++y) std::copy_n(_frame.Row(0), width * 4, _frame.Row(y));
    }

    void Draw(const std::shared_ptr<Texture>& texture, Blend blend, std::span<const Vertex> vertices,
              std::span<const int> indices, const std::optional<Clip>& clip) override {
        _calls.push_back({texture,
                          blend,
                          {vertices.begin(), vertices.end()},
                          {indices.begin(), indices.end()},
                          clip.value_or(Clip{0, 0, _frame.Width(), _frame.Height()})});
    }

    void EndFrame() override {
        FillFrame();
        if (!_renderer) return;
        int width = 0, height = 0;
        if (_shown) SDL_QueryTexture(_shown, nullptr, nullptr, &width, &height);
        if (width != _frame.Width() || height != _frame.Height()) {
            if (_shown) SDL_DestroyTexture(_shown);
            _shown = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STREAMING,
                                       _frame.Width(), _frame.Height());
        }
        SDL_UpdateTexture(_shown, nullptr, _frame.Row(0), _frame.Width() * 4);
        SDL_RenderCopy(_renderer, _shown, nullptr, nullptr);
        SDL_RenderPresent(_renderer);
    }

    Bitmap LastFrame() override { return _frame; }

private:
    // Some rows have far more to draw than others, so each processor takes a few after the other.
    void FillFrame() {
        constexpr int rows = 64;
        std::atomic<int> next = 0;
        const auto fill = [&] {
            for (int row; (row = next.fetch_add(rows)) < _frame.Height();) {
                Filler filler(_frame, row, std::min(row + rows, _frame.Height()));
                for (const Call& call : _calls) filler.Run(call);
            }
        };
        {
            std::vector<std::jthread> helpers;
            for (unsigned count = std::min(std::thread::hardware_concurrency(), 4u); count > 1; --count)
                helpers.emplace_back(fill);
            fill();
        }
        _calls.clear();
    }

    SDL_Renderer* _renderer;
    SDL_Texture* _shown = nullptr;
    Bitmap _frame;
    std::vector<Call> _calls;  // of the frame that is being drawn
};

}  // namespace

std::unique_ptr<Rasterizer> MakeSoftwareRasterizer(SDL_Renderer* renderer) {
    return std::make_unique<SoftwareRasterizer>(renderer);
}

}  // namespace ombrik

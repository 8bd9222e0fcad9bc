/*
 * Draws textured and tinted triangles into rows of a bitmap with the processor alone. A picture is
 * first copied with its colours multiplied by alpha and its edges repeated. Each call is cut into
 * triangles or parallelograms and these into one span per row, and a span goes through sampling
 * and tinting to a Layer, which blends four pixels at once. Record sends the spans to a buffer
 * instead of the frame, and Lay puts them over the frame later without sampling again. The filler
 * holds the state of the current call, so two threads can't share one.
 */
#include "platform/draw/TriangleFiller.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <limits>

#include "platform/draw/Bitmap.h"

#pragma clang diagnostic ignored "-Wpsabi"  // nobody outside of this file is given the vectors

namespace ombrik {

namespace {

// Pixels with channels of 16 bits: enough to multiply two bytes, and the compiler turns the arithmetic into
// vector instructions of whatever processor there is.
template <int Count>
using Pixels = std::uint16_t __attribute__((vector_size(Count * 8)));

// Reads Count * 4 bytes from any address, since memcpy asks for no alignment, so buffers need
// spare bytes where fewer pixels are left.
template <int Count>
Pixels<Count> Load(const std::uint8_t* pixels) {
    std::uint8_t __attribute__((vector_size(Count * 4))) bytes;
    __builtin_memcpy(&bytes, pixels, sizeof bytes);
    return __builtin_convertvector(bytes, Pixels<Count>);
}
template <int Count>
void Store(std::uint8_t* to, Pixels<Count> pixels) {
    using Bytes = std::uint8_t __attribute__((vector_size(Count * 4)));
    const auto bytes = __builtin_convertvector(pixels, Bytes);
    __builtin_memcpy(to, &bytes, sizeof bytes);
}

Pixels<4> FourTimes(Pixels<1> color) {
    return __builtin_shufflevector(color, color, 0, 1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3);
}
constexpr Pixels<1> White{255, 255, 255, 255};

// The product of bytes that stand for 0 to 1, rounded.
template <class Pixels>
Pixels Times(Pixels a, Pixels b) {
    // Adding the high byte turns the shift by 8 into a division by 255. The largest product, 255 *
    // 255 + 128 = 65153, becomes 65407, which still fits into 16 bits and gives 255 again.
    const Pixels product = a * b + 128;
    return (product + (product >> 8)) >> 8;
}
// Alpha is multiplied by 255 and so stays: {200, 100, 0, 128} becomes {100, 50, 0, 128}. No
// channel then exceeds its alpha, which Layer relies on.
Pixels<1> MultipliedByAlpha(Pixels<1> color) {
    return Times(color, Pixels<1>{color[3], color[3], color[3], 255});
}

// Places in a texture are fixed-point numbers: the part behind the point says how much the next pixel counts.
constexpr std::int64_t One = 1 << 16;
std::int64_t FixedPoint(float place) { return std::int64_t(place * float(One) + 0.5f); }
// At 1.5, which is 98304, this is 128: the upper 8 of the 16 bits behind the point.
std::uint16_t PartOf(std::int64_t place) { return std::uint16_t(place >> 8 & 255); }

template <class Pixels>
Pixels Mix(Pixels from, Pixels to, std::uint16_t part) {
    return (from * std::uint16_t(256 - part) + to * part) >> 8;
}
// Two pixels, each between the two neighbours at its place.
Pixels<2> MixNeighbours(Pixels<2> a, Pixels<2> b, std::int64_t placeA, std::int64_t placeB) {
    const Pixels<2> from = __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
    const Pixels<2> to = __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
    const std::uint16_t partA = PartOf(placeA), partB = PartOf(placeB);
    // Same as in Mix, since what doesn't fit into 16 bits cancels out.
    return ((from << 8) + (to - from) * Pixels<2>{partA, partA, partA, partA, partB, partB, partB, partB}) >>
           8;
}

// Lays colours over pixels of the frame, four at once.
class Layer {
public:
    Layer(Blend blend, Pixels<1> tint) : _blend(blend), _tint(FourTimes(tint)) {
        _isTinted = tint[0] + tint[1] + tint[2] + tint[3] < 4 * 255;
    }

    // `step` leads to the next four colours.
    void Lay(const std::uint8_t* colors, int step, std::uint8_t* pixels, const std::uint8_t* end) const {
        for (; end - pixels >= 16; pixels += 16, colors += step) LayFour(colors, pixels);
        if (pixels == end) return;
        // The last one to three pixels are blended in a copy, so that nothing beyond `end` is
        // written. Their colours are still read 16 bytes at once, so every buffer of colours needs
        // room behind its last pixel.
        std::array<std::uint8_t, 16> four{};
        std::copy(static_cast<const std::uint8_t*>(pixels), end, four.data());
        LayFour(colors, four.data());
        std::copy_n(four.data(), end - pixels, pixels);
    }

private:
    void LayFour(const std::uint8_t* colors, std::uint8_t* pixels) const {
        // Most are either opaque or nothing at all.
        constexpr auto alphas =
            std::bit_cast<std::uint64_t>(std::array<std::uint8_t, 8>{0, 0, 0, 255, 0, 0, 0, 255});
        std::array<std::uint64_t, 2> pairs;
        __builtin_memcpy(&pairs, colors, sizeof pairs);
        // A colour with alpha 0 is 0 in all channels here, and that leaves the pixel below
        // unchanged in each blend.
        if (((pairs[0] | pairs[1]) & alphas) == 0) return;
        if ((pairs[0] & pairs[1] & alphas) == alphas && !_isTinted && _blend == Blend::Normal) {
            __builtin_memcpy(pixels, &pairs, sizeof pairs);
            return;
        }

        Pixels<4> color = Load<4>(colors);
        if (_isTinted) color = Times(color, _tint);
        const Pixels<4> below = Load<4>(pixels);
        const Pixels<4> rest = 255 - __builtin_shufflevector(color, color, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11,
                                                             11, 15, 15, 15, 15);
        // Colour is at most alpha and the other part at most 255 - alpha, so the sum fits into a
        // byte: 128 with alpha 128 over 100 gives 128 + 50 = 178.
        if (_blend == Blend::Normal) return Store<4>(pixels, color + Times(below, rest));
        if (_blend == Blend::Multiply) return Store<4>(pixels, Times(color, below) + Times(below, rest));
        const Pixels<4> sum = color + below, limit = FourTimes(White);
        Store<4>(pixels, sum > limit ? limit : sum);
    }

    Blend _blend;
    Pixels<4> _tint;
    bool _isTinted;
};

int NextId() {
    static int last = 0;
    return ++last;
}

using Range = MemoryTexture::Range;
constexpr float Infinity = std::numeric_limits<float>::infinity();
constexpr Range Nowhere{Infinity, -Infinity};

// Pixels 3 to 7 of 10, given as 3 and 8, make 2.5 to 8.5. At the picture's edge there is no limit,
// since the edge's colour goes on outside.
Range RangeOf(int begin, int end, int length) {
    if (begin == end) return Nowhere;
    // Half of a pixel is mixed with its neighbour.
    return {begin == 0 ? -Infinity : float(begin) - 0.5f, end == length ? Infinity : float(end) + 0.5f};
}
Range Union(Range a, Range b) { return {std::min(a.Begin, b.Begin), std::max(a.End, b.End)}; }

}  // namespace

MemoryTexture::MemoryTexture(const Bitmap& image)
    : Texture(image.Width(), image.Height()), Id(NextId()), Stride((image.Width() + 2) * 4) {
    constexpr std::size_t more = 16;  // whoever reads four pixels at once may read beyond the last
    Pixels.resize(std::size_t(Stride) * std::size_t(image.Height() + 2) + more);
    for (int y = 0; y < image.Height() + 2; ++y) {
        // Row y of the copy is row y - 1 of the picture, so its first and last rows come twice.
        const std::uint8_t* pixel = image.Row(std::clamp(y - 1, 0, image.Height() - 1));
        std::uint8_t* const first = Pixels.data() + y * Stride + 4;
        std::uint8_t* const end = first + image.Width() * 4;
        for (std::uint8_t* target = first; target < end; target += 4, pixel += 4) {
            // Transparent pixels stay at the zeros of resize, whatever colour they had, so that
            // none of it is mixed into their neighbours.
            if (pixel[3] == 255)
                std::copy_n(pixel, 4, target);
            else if (pixel[3] > 0)
                Store<1>(target, MultipliedByAlpha(Load<1>(pixel)));
        }
        std::copy_n(first, 4, first - 4);
        std::copy_n(end - 4, 4, end);
    }

    ShownColumns = ShownRows = Nowhere;
    for (int y = 0; y < image.Height(); ++y) {
        const std::uint8_t* const row = image.Row(y);
        int begin = 0, end = image.Width();
        while (begin < end && row[begin * 4 + 3] == 0) ++begin;
        while (begin < end && row[end * 4 - 1] == 0) --end;
        ShownInRows.push_back(RangeOf(begin, end, image.Width()));
        if (begin == end) continue;
        ShownColumns = Union(ShownColumns, ShownInRows.back());
        ShownRows = Union(ShownRows, RangeOf(y, y + 1, image.Height()));
    }
}

namespace {

// A value that changes evenly over a triangle.
struct Slope {
    float Start = 0, PerX = 0, PerY = 0;  // at the frame's top left pixel
    float At(float x, float y) const { return Start + x * PerX + y * PerY; }
};

}  // namespace

// Begin and End are set for each row, the rest once for the whole shape. Tint counts if IsPlain,
// Colors otherwise; neither is multiplied by alpha yet.
struct TriangleFiller::Span {
    int Begin = 0, End = 0;
    bool IsPlain = true;  // one tint all over
    Pixels<1> Tint{};
    std::array<Slope, 4> Colors;
    Slope U, V;  // in pixels of the texture
    std::int64_t UStep = 0, VStep = 0;
};

namespace {

// Of two triangles with a common side, whether colours and picture change evenly over both.
bool IsParallelogram(const Rasterizer::Vertex& a, const Rasterizer::Vertex& b, const Rasterizer::Vertex& c,
                     const Rasterizer::Vertex& d) {
    // In a parallelogram a + c equals b + d: X of 0, 10, 10, 0 gives 0 - 10 + 10 - 0 = 0. Colours
    // are bytes, so below 0.5 means exactly 0.
    const auto isEven = [](float atA, float atB, float atC, float atD, float tolerance) {
        return std::abs(atA - atB + atC - atD) < tolerance;
    };
    for (int i = 0; i < 4; ++i) {
        if (!isEven(a.Color[i], b.Color[i], c.Color[i], d.Color[i], 0.5f)) return false;
    }
    return isEven(a.X, b.X, c.X, d.X, 0.01f) && isEven(a.Y, b.Y, c.Y, d.Y, 0.01f) &&
           isEven(a.U, b.U, c.U, d.U, 1e-5f) && isEven(a.V, b.V, c.V, d.V, 1e-5f);
}

}  // namespace

// Samples are written in twos and read in fours, hence the four spare pixels. _mixedRows has room
// for two texture pixels for each one of the frame, the most that Sample puts there.
TriangleFiller::TriangleFiller(Bitmap& frame, int firstRow, int endRow)
    : _frame(frame),
      _firstRow(firstRow),
      _endRow(endRow),
      _colors(std::size_t(frame.Width() + 4) * 4),
      _mixedRows(std::size_t(frame.Width() + 4) * 8) {}

void TriangleFiller::Fill(const DrawCall& call) {
    _texture = static_cast<const MemoryTexture*>(call.Picture.get());
    _blend = call.Blend;
    const Rasterizer::Clip& clip = call.Clip;
    _left = std::max(clip.X, 0);
    _right = std::max(std::min(clip.X + clip.Width, _frame.Width()), _left);
    _top = std::max(clip.Y, _firstRow);
    _bottom = std::max(std::min(clip.Y + clip.Height, _endRow), _top);
    const auto& indices = call.Indices;
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto corner = [&](std::size_t j) -> const Vertex& {
            return call.Vertices[std::size_t(indices[i + j])];
        };
        // Indices 0, 1, 2, 0, 2, 3 are the halves of a quad with 3 as fourth corner. If values run
        // evenly over both, one Fill covers them and the second half is skipped.
        const bool hasNeighbour = i + 5 < indices.size() && indices[i] == indices[i + 3] &&
                                  indices[i + 2] == indices[i + 4] &&
                                  IsParallelogram(corner(0), corner(1), corner(2), corner(5));
        Fill(corner(0), corner(1), corner(2), hasNeighbour ? &corner(5) : nullptr);
        if (hasNeighbour) i += 3;
    }
}

// Goes the same way as drawing, but Fill for a span sees _record and writes there. The colours are
// kept tinted but not blended; Lay does that.
FilledCall TriangleFiller::Record(const DrawCall& call) {
    FilledCall filled;
    _record = &filled;
    Fill(call);
    _record = nullptr;
    filled.Colors.resize(filled.Colors.size() + 16);  // since four pixels are read at once
    filled.Colors.shrink_to_fit();
    return filled;
}

// Each span's colours start where the last one's end. Nothing is clipped here, so the spans must
// lie within this frame.
void TriangleFiller::Lay(const FilledCall& filled, Blend blend) {
    const Layer layer(blend, White);
    const std::uint8_t* colors = filled.Colors.data();
    for (const FilledCall::Span& span : filled.Spans) {
        std::uint8_t* const row = _frame.Row(span.Row);
        layer.Lay(colors, 16, row + span.Begin * 4, row + span.End * 4);
        colors += (span.End - span.Begin) * 4;
    }
}

// A triangle, or with a fourth corner a parallelogram.
void TriangleFiller::Fill(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex* d) {
    const auto [highest, lowest] = std::minmax({a.Y, b.Y, c.Y, d ? d->Y : a.Y});
    if (lowest < float(_top) || highest > float(_bottom)) return;
    const float area = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
    // Written as a negation so that NaN, which fails both comparisons, returns here too.
    if (!(std::abs(area) > 1e-6f && std::abs(area) < 1e12f)) return;  // flat, or far too large
    // Finds the plane through three values. Corners (0, 0), (10, 0), (10, 10) with 0, 10, 10 have
    // area 100, so perX is 1, perY 0 and Start 0.5.
    const auto slope = [&](float atA, float atB, float atC) {
        const float perX = ((atB - atA) * (c.Y - a.Y) - (atC - atA) * (b.Y - a.Y)) / area;
        const float perY = ((atC - atA) * (b.X - a.X) - (atB - atA) * (c.X - a.X)) / area;
        // Pixels are measured at their middle.
        return Slope{atA + (0.5f - a.X) * perX + (0.5f - a.Y) * perY, perX, perY};
    };
    Span span;
    span.IsPlain = std::equal(a.Color, a.Color + 4, b.Color) && std::equal(a.Color, a.Color + 4, c.Color);
    for (std::size_t i = 0; i < 4; ++i) span.Colors[i] = slope(a.Color[i], b.Color[i], c.Color[i]);
    span.Tint = Load<1>(a.Color);
    if (_texture) {
        const auto width = float(_texture->Width()), height = float(_texture->Height());
        span.U = slope(a.U * width, b.U * width, c.U * width);
        span.V = slope(a.V * height, b.V * height, c.V * height);
        span.UStep = std::llround(span.U.PerX * float(One));
        span.VStep = std::llround(span.V.PerX * float(One));
    }

    // Rows from the top, between two ways down that lead over one corner each; in a triangle one of them is straight. A
    // pixel belongs to the shape when its middle does; on an edge that two shapes share, to exactly one of them.
    std::array<const Vertex*, 4> corners{&a, &b, &c, d};
    const auto end = corners.begin() + (d ? 4 : 3);
    // Ties go by X so that in an upright rectangle the first and last corner are opposite ones;
    // otherwise a way could cut across the shape.
    std::sort(corners.begin(), end, [](const Vertex* one, const Vertex* other) {
        return one->Y != other->Y ? one->Y < other->Y : one->X < other->X;
    });
    const Vertex &top = *corners[0], &low = *end[-1];
    const auto wayAt = [&](const Vertex& over, float y) {
        // Only rows with top.Y <= y < low.Y get here, so the chosen side has some height and
        // nothing is divided by 0.
        const Vertex &from = y < over.Y ? top : over, &to = y < over.Y ? over : low;
        return from.X + (to.X - from.X) * (y - from.Y) / (to.Y - from.Y);
    };
    // The first pixel whose middle is at or after the position: 2.5 gives 2, 2.6 gives 3. Clamping
    // comes before the conversion, so that far corners don't overflow the int.
    const auto firstPixel = [](float position, int minimum, int maximum) {
        const float inside = std::clamp(position - 0.5f, float(minimum), float(maximum));
        const int whole = int(inside);
        return float(whole) < inside ? whole + 1 : whole;
    };
    const int endRow = firstPixel(low.Y, _top, _bottom);
    for (int row = firstPixel(top.Y, _top, _bottom); row < endRow; ++row) {
        const float y = float(row) + 0.5f;
        float left = wayAt(*corners[1], y), right = wayAt(*corners[2], y);
        if (left > right) std::swap(left, right);
        span.Begin = firstPixel(left, _left, _right);
        span.End = firstPixel(right, _left, _right);
        if (_texture) LeaveMargins(span, row);
        if (span.Begin < span.End) Fill(span, row);
    }
}

// Many pictures have much around them where nothing shows.
void TriangleFiller::LeaveMargins(Span& span, int row) const {
    // Solves the slope for the pixels where the range begins and ends. A start of 0.25, PerX 0.5
    // and a range from 2.5 to 8.5 give 4.5 and 16.5, so the span becomes 4 to 17. PerX must not be
    // 0; an empty range makes Begin equal to End.
    const auto narrow = [&](const Slope& slope, Range shown) {
        const float start = slope.At(0, float(row)), pixels = 1 / slope.PerX;
        float begin = (shown.Begin - start) * pixels, end = (shown.End - start) * pixels;
        if (slope.PerX < 0) std::swap(begin, end);
        const auto pixel = [&](float place) {
            return int(std::clamp(place, float(span.Begin), float(span.End)));
        };
        span.Begin = pixel(begin);
        span.End = pixel(end + 1);
    };
    // Each pixel of a turned picture may hit another row, so only the bounds of all rows help.
    if (span.VStep != 0) {
        narrow(span.V, _texture->ShownRows);
        if (span.UStep != 0) narrow(span.U, _texture->ShownColumns);
        return;
    }
    if (span.UStep == 0) return;
    const int height = _texture->Height();
    // At V 3.5, the middle of row 3, this is 4: rows 3 and 4 are the two that Sample mixes.
    const int lower = int(std::clamp(span.V.At(0, float(row)) + 0.5f, 0.f, float(height)));
    const auto shownIn = [&](int at) {
        return _texture->ShownInRows[std::size_t(std::clamp(at, 0, height - 1))];
    };
    narrow(span.U, Union(shownIn(lower - 1), shownIn(lower)));
}

void TriangleFiller::Fill(const Span& span, int row) {
    const std::uint8_t* colors = _texture ? Sample(span, row) : nullptr;
    std::uint8_t* pixels = _frame.Row(row) + span.Begin * 4;
    const int length = (span.End - span.Begin) * 4;
    Blend blend = _blend;
    if (_record) {
        _record->Spans.push_back({row, span.Begin, span.End});
        const std::size_t before = _record->Colors.size();
        // The new bytes are zeros, and Blend::Normal over zeros gives the colours themselves;
        // Layer skips transparent ones, which so stay 0.
        _record->Colors.resize(before + std::size_t(length));
        pixels = _record->Colors.data() + before;
        blend = Blend::Normal;
    }
    std::uint8_t* const end = pixels + length;
    if (!span.IsPlain) return Layer(blend, White).Lay(Tinted(span, row, colors), 16, pixels, end);
    const Pixels<1> tint = MultipliedByAlpha(span.Tint);
    if (colors) return Layer(blend, tint).Lay(colors, 16, pixels, end);
    std::array<std::uint8_t, 16> four;
    Store<4>(four.data(), FourTimes(tint));
    // A step of 0 reads the same four pixels each time.
    Layer(blend, White).Lay(four.data(), 0, pixels, end);
}

// The texture's colours for the pixels of the span, which are often in the texture itself.
const std::uint8_t* TriangleFiller::Sample(const Span& span, int row) {
    // Fixed-point steps through the texture, from the middle of one pixel to the next.
    const auto x = float(span.Begin), y = float(row);
    const std::int64_t uEnd = (std::int64_t(_texture->Width()) + 1) * One;
    const std::int64_t vEnd = (std::int64_t(_texture->Height()) + 1) * One;
    // The half leads from the picture to the copy with its extra column: the middle of the first
    // pixel, U 0.5, becomes 1.0, so column 1 and no part of the next.
    const std::int64_t u = FixedPoint(span.U.At(x, y) + 0.5f);
    const std::int64_t v = FixedPoint(span.V.At(x, y) + 0.5f);
    const std::int64_t uStep = span.UStep, vStep = span.VStep;
    const int count = span.End - span.Begin;
    const std::int64_t uLast = u + (count - 1) * uStep, vLast = v + (count - 1) * vStep;
    // Places change evenly, so both ends inside means all are.
    const bool isInside = std::min(u, uLast) >= 0 && std::max(u, uLast) < uEnd && std::min(v, vLast) >= 0 &&
                          std::max(v, vLast) < vEnd;
    const auto texel = [&](std::int64_t atU, std::int64_t atV) {
        return _texture->Pixels.data() + (atV >> 16) * _texture->Stride + (atU >> 16) * 4;
    };

    // Where the pixels of the texture meet those of the screen there is nothing to mix.
    constexpr std::int64_t tolerance = 512;
    const auto isWhole = [](std::int64_t value) { return ((value + tolerance) & (One - 1)) < 2 * tolerance; };
    // Adding the tolerance, 1/128 of a pixel, makes a place just short of a whole one find that
    // pixel and not the one before.
    if (isInside && uStep == One && vStep == 0 && isWhole(u) && isWhole(v))
        return texel(u + tolerance, v + tolerance);

    std::uint8_t* color = _colors.data();
    if (isInside && vStep == 0 && std::abs(uStep) <= 2 * One) {
        // Upright pictures have the same two rows all along, so these are mixed first.
        const std::int64_t first = std::min(u, uLast) >> 16, end = (std::max(u, uLast) >> 16) + 2;
        const std::uint8_t* const upper = texel(first << 16, v);
        // Up to three pixels beyond `end` are read, hence the spare bytes of MemoryTexture.
        for (std::int64_t i = 0; i < end - first; i += 4) {
            const auto mixed =
                Mix(Load<4>(upper + i * 4), Load<4>(upper + _texture->Stride + i * 4), PartOf(v));
            __builtin_memcpy(_mixedRows.data() + i * 4, &mixed, sizeof mixed);
        }
        const auto neighboursAt = [&](std::int64_t place) {
            Pixels<2> both;
            __builtin_memcpy(&both, _mixedRows.data() + ((place >> 16) - first) * 4, sizeof both);
            return both;
        };
        std::int64_t place = u;
        for (int i = 0; i < count; i += 2, place += 2 * uStep, color += 8) {
            // The last of an odd count is paired with itself, so that no place beyond the span is
            // read.
            const std::int64_t next = i + 1 < count ? place + uStep : place;
            Store<2>(color, MixNeighbours(neighboursAt(place), neighboursAt(next), place, next));
        }
        return _colors.data();
    }
    const auto sampleEach = [&](auto insideTexture) {
        const auto neighboursAt = [&](std::int64_t atU, std::int64_t atV) {
            const std::uint8_t* const upper = texel(atU, atV);
            return Mix(Load<2>(upper), Load<2>(upper + _texture->Stride), PartOf(atV));
        };
        for (int i = 0; i < count; i += 2, color += 8) {
            const int next = std::min(i + 1, count - 1);
            const std::int64_t uA = insideTexture(u + i * uStep, uEnd),
                               uB = insideTexture(u + next * uStep, uEnd);
            const std::int64_t vA = insideTexture(v + i * vStep, vEnd),
                               vB = insideTexture(v + next * vStep, vEnd);
            Store<2>(color, MixNeighbours(neighboursAt(uA, vA), neighboursAt(uB, vB), uA, uB));
        }
    };
    // Places outside are held at the border, so that the edge's colour goes on.
    if (isInside)
        sampleEach([](std::int64_t place, std::int64_t) { return place; });
    else
        sampleEach(
            [](std::int64_t place, std::int64_t end) { return std::clamp<std::int64_t>(place, 0, end - 1); });
    return _colors.data();
}

// Multiplies each colour, or white, with the tint of its pixel.
const std::uint8_t* TriangleFiller::Tinted(const Span& span, int row, const std::uint8_t* colors) {
    for (int i = 0; i < span.End - span.Begin; ++i) {
        Pixels<1> tint;
        for (int channel = 0; channel < 4; ++channel) {
            const float value = span.Colors[std::size_t(channel)].At(float(span.Begin + i), float(row));
            // A half is added to round; the clamp catches what float errors push out of the range.
            tint[channel] = std::uint16_t(std::clamp(value + 0.5f, 0.f, 255.f));
        }
        tint = MultipliedByAlpha(tint);
        // `colors` may be _colors itself; each pixel is read before it is written.
        Store<1>(_colors.data() + i * 4, colors ? Times(Load<1>(colors + i * 4), tint) : tint);
    }
    return _colors.data();
}

}  // namespace ombrik

#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/draw/Rasterizer.h"

namespace ombrik {

// A picture for the processor. Colours are multiplied by their alpha, so that they can be mixed. Two more
// columns and rows repeat the edges, so that every pixel has neighbours.
struct MemoryTexture : Texture {
    explicit MemoryTexture(const Bitmap& image);

    // From where to where something shows, in pixels of the picture; without end where it reaches an edge.
    struct Range {
        float Begin, End;
    };

    const int Id;    // never given again
    int Stride = 0;  // in bytes
    std::vector<std::uint8_t> Pixels;
    std::vector<Range> ShownInRows;
    Range ShownColumns, ShownRows;
};

// What is drawn with one texture.
struct DrawCall {
    std::shared_ptr<Texture> Picture;
    ombrik::Blend Blend;
    std::vector<Rasterizer::Vertex> Vertices;
    std::vector<int> Indices;
    Rasterizer::Clip Clip;
};

// What a call looks like in some rows, to lay it over them again as long as it doesn't change.
struct FilledCall {
    struct Span {
        int Row, Begin, End;
    };
    std::vector<Span> Spans;
    std::vector<std::uint8_t> Colors;  // of all spans, one after the other
};

// Fills triangles in some rows of the frame. Several of these work side by side.
class TriangleFiller {
public:
    TriangleFiller(Bitmap& frame, int firstRow, int endRow);

    void Fill(const DrawCall& call);
    FilledCall Record(const DrawCall& call);  // changes nothing in the frame
    void Lay(const FilledCall& filled, Blend blend);

private:
    using Vertex = Rasterizer::Vertex;
    struct Span;

    void Fill(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex* d);
    void LeaveMargins(Span& span, int row) const;
    void Fill(const Span& span, int row);
    const std::uint8_t* Sample(const Span& span, int row);
    const std::uint8_t* Tinted(const Span& span, int row, const std::uint8_t* colors);

    Bitmap& _frame;
    int _firstRow;
    int _endRow;
    // Of the current call.
    const MemoryTexture* _texture = nullptr;
    Blend _blend = Blend::Normal;
    int _left = 0, _right = 0, _top = 0, _bottom = 0;
    FilledCall* _record = nullptr;  // takes what otherwise goes to the frame
    // Of the current span.
    std::vector<std::uint8_t> _colors;
    std::vector<std::uint16_t> _mixedRows;
};

}  // namespace ombrik

#include <SDL.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <functional>
#include <optional>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/draw/Bitmap.h"
#include "platform/draw/TriangleFiller.h"

namespace ombrik {

namespace {

struct CallInFrame : DrawCall {
    explicit CallInFrame(DrawCall call) : DrawCall(std::move(call)) {
        const auto [highest, lowest] = std::ranges::minmax(Vertices, {}, &Rasterizer::Vertex::Y);
        Top = std::max(highest.Y, float(Clip.Y));
        Bottom = std::min(lowest.Y, float(Clip.Y + Clip.Height));
        const auto add = [&](const auto& list) {
            const std::string_view bytes(reinterpret_cast<const char*>(list.data()),
                                         list.size() * sizeof *list.data());
            Hash = Hash * 31 + std::hash<std::string_view>()(bytes);
        };
        add(std::array{Picture ? static_cast<const MemoryTexture&>(*Picture).Id : 0, int(Blend), Clip.X,
                       Clip.Y, Clip.Width, Clip.Height});
        add(Vertices);
        add(Indices);
    }

    float Top, Bottom;
    std::size_t Hash = 0;  // of all that it draws
};

// Some rows of the frame. Much of a frame is the same as in the one before, or at least all that lies below the
// first thing that moved: this is kept, and only the rest is drawn. What stands still there is sampled only once.
struct Band {
    static constexpr int Rows = 64;

    std::vector<std::size_t> Calls{};  // the hashes of those that it shows
    std::size_t SameCalls = 0;         // how many of the first were the same in the frame before
    std::size_t KeptCalls = 0;         // how many of the first are in the picture that is kept
    std::unordered_map<std::size_t, FilledCall> Still{};  // what stands still over it, by hash
    std::array<std::size_t, 1024> Seen{};  // hashes that were drawn lately, each in the place that it names
};

class SoftwareRasterizer : public Rasterizer {
public:
    explicit SoftwareRasterizer(SDL_Renderer* renderer) : _renderer(renderer) {}
    ~SoftwareRasterizer() override {
        if (_shown) SDL_DestroyTexture(_shown);
    }

    std::shared_ptr<Texture> MakeTexture(const Bitmap& image) override {
        return std::make_shared<MemoryTexture>(image);
    }

    void BeginFrame(int width, int height, Color background) override {
        const auto byte = [](float value) { return std::uint8_t(value * 255 + 0.5f); };
        const std::array<std::uint8_t, 4> pixel{byte(background.R), byte(background.G), byte(background.B),
                                                255};
        if (width == _frame.Width() && height == _frame.Height() && pixel == _background) return;
        _frame = _kept = Bitmap(width, height);
        _background = pixel;
        _bands.assign(std::size_t((height + Band::Rows - 1) / Band::Rows), {});
        Clear(0, height);
    }

    void Draw(const std::shared_ptr<Texture>& texture, Blend blend, std::span<const Vertex> vertices,
              std::span<const int> indices, const std::optional<Clip>& clip) override {
        if (vertices.empty()) return;
        _calls.emplace_back(DrawCall{texture,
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
    void Fill(Band& band, int row) {
        const int endRow = std::min(row + Band::Rows, _frame.Height());
        std::vector<const CallInFrame*> calls;
        std::vector<std::size_t> hashes;
        for (const CallInFrame& call : _calls) {
            if (call.Top >= float(endRow) || call.Bottom <= float(row)) continue;
            calls.push_back(&call);
            hashes.push_back(call.Hash);
        }
        if (hashes == band.Calls) return;

        const auto copyRows = [&](Bitmap& from, Bitmap& to) {
            std::copy_n(from.Row(row), (endRow - row) * from.Width() * 4, to.Row(row));
        };
        const auto same = std::size_t(std::ranges::mismatch(hashes, band.Calls).in1 - hashes.begin());
        if (band.KeptCalls > same) band.KeptCalls = 0;
        if (band.KeptCalls > 0)
            copyRows(_kept, _frame);
        else
            Clear(row, endRow);
        // What moves only in every second frame is no part of what is kept.
        const std::size_t still = std::min(same, std::exchange(band.SameCalls, same));
        TriangleFiller filler(_frame, row, endRow);
        auto stillBefore = std::exchange(band.Still, {});
        band.Still.reserve(stillBefore.size());
        for (std::size_t i = band.KeptCalls; i < calls.size(); ++i) {
            if (i == still && still > band.KeptCalls) {
                copyRows(_frame, _kept);
                band.KeptCalls = still;
            }
            const CallInFrame& call = *calls[i];
            if (auto before = stillBefore.extract(call.Hash)) {
                filler.Lay(before.mapped(), call.Blend);
                band.Still.insert(std::move(before));
            } else if (call.Picture &&
                       std::exchange(band.Seen[call.Hash % band.Seen.size()], call.Hash) == call.Hash) {
                const auto [filled, isNew] = band.Still.emplace(call.Hash, filler.Record(call));
                filler.Lay(filled->second, call.Blend);
            } else {
                filler.Fill(call);
            }
        }
        band.Calls = std::move(hashes);
    }

    void Clear(int row, int endRow) {
        for (int x = 0; x < _frame.Width(); ++x) std::ranges::copy(_background, _frame.Row(row) + x * 4);
        for (int y = row + 1; y < endRow; ++y)
            std::copy_n(_frame.Row(row), _frame.Width() * 4, _frame.Row(y));
    }

    // Some bands have far more to draw than others, so each processor takes one after the other.
    void FillFrame() {
        std::atomic<std::size_t> next = 0;
        const auto fill = [&] {
            for (std::size_t i; (i = next++) < _bands.size();) Fill(_bands[i], int(i) * Band::Rows);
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
    Bitmap _kept;  // by the bands
    std::array<std::uint8_t, 4> _background{};
    std::vector<Band> _bands;
    std::vector<CallInFrame> _calls;  // of the frame that is being drawn
};

}  // namespace

std::unique_ptr<Rasterizer> MakeSoftwareRasterizer(SDL_Renderer* renderer) {
    return std::make_unique<SoftwareRasterizer>(renderer);
}

}  // namespace ombrik

/*
 * Holds the one screen of the program: window, renderer, rasterizer and the painter of the current
 * frame, all in one shared record. Open() closes what was there and builds either a window or a
 * rasterizer in memory. BeginFrame() then hands out a painter, and EndFrame() flushes it and lets
 * the rasterizer finish the frame, which LastFrame() can read afterwards. Size changes only alter
 * the record and the window; the rasterizer learns of them at the next BeginFrame().
 */
#include "platform/draw/Display.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <string_view>
#include <utility>

#include "platform/core/Error.h"
#include "platform/draw/AppIcon.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Rasterizer.h"
#include "platform/draw/TextureCache.h"
#include "platform/draw/WindowLoss.h"

namespace ombrik {

namespace {

struct Screen {
    SDL_Window* Window = nullptr;  // without one, and without a renderer, frames stay in memory
    SDL_Renderer* Renderer = nullptr;
    std::unique_ptr<ombrik::Rasterizer> Rasterizer;
    std::unique_ptr<ombrik::Painter> Painter;  // of the current frame
    // Set from the start, so that there is a size before anything is opened. Close() leaves it
    // alone.
    int Width = DisplayOptions().Width;
    int Height = DisplayOptions().Height;
    bool HasFrame = false;
    bool IsDrawing = true;
};

Screen screen;

[[noreturn]] void Fail(const std::string& what) {
    // Copied first, because closing calls SDL again, which may replace its error text.
    const std::string reason = SDL_GetError();
    Display::Close();
    throw Error(what + ": " + reason);
}

// Limits the size of pictures in memory to what graphics card and library support.
int CheckedSide(int pixels) {
    constexpr int longest = 16384;
    if (pixels > longest)
        throw Error(fmt::format("A screen has at most {} pixels on a side, not {}.", longest, pixels));
    // Zero and negative sides become 1, so 0 x 300 turns into 1 x 300.
    return std::max(pixels, 1);
}

// If there is no display, the library chooses an invisible driver, with which the game would run unseen. Such
// a driver is only used if the user has named it.
bool IsInvisible(std::string_view driver) {
    // The hint is also set by SDL's environment variable for the video driver, so a driver named
    // there is accepted even if it is invisible.
    if (SDL_GetHint(SDL_HINT_VIDEODRIVER) ||
        (driver != "offscreen" && driver != "dummy" && driver != "evdev"))
        return false;
    // Leaves the reason where Fail() looks for it.
    SDL_SetError("neither X11 nor Wayland answers (--headless plays without one)");
    return true;
}

// A window that is larger than the desktop becomes smaller in its own shape.
void FitDesktop() {
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(0, &room) != 0 || (screen.Width <= room.w && screen.Height <= room.h))
        return;
    constexpr float withoutFrame = 0.92f;  // what is left for the picture
    // The tighter side decides. For 720 x 1280 on a free area of 1920 x 1040 that is 1040 / 1280 =
    // 0.8125, times 0.92 = 0.7475, which makes a window of 538 x 956.
    const float scale =
        withoutFrame * std::min(float(room.w) / float(screen.Width), float(room.h) / float(screen.Height));
    if (scale <= 0) return;
    screen.Width = std::max(int(float(screen.Width) * scale), 1);
    screen.Height = std::max(int(float(screen.Height) * scale), 1);
}

void OpenWindow(const std::string& title) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // touches don't come as mouse events too
    EndWithXServer();
    // The driver is asked for only after a successful start; before that SDL has none and returns
    // null, from which no string_view may be made.
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || IsInvisible(SDL_GetCurrentVideoDriver()))
        Fail("There is no screen to open a window on");
    FitDesktop();
    screen.Window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                     screen.Width, screen.Height, SDL_WINDOW_RESIZABLE);
    if (!screen.Window) Fail("The window cannot be opened");
    screen.Renderer =
        SDL_CreateRenderer(screen.Window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
    // Without an accelerated renderer the window gets SDL's software renderer, together with the
    // kind of rasterizer that also serves headless displays.
    if (screen.Renderer) {
        screen.Rasterizer = MakeCardRasterizer(screen.Renderer);
        return;
    }
    screen.Renderer = SDL_CreateRenderer(screen.Window, -1, SDL_RENDERER_SOFTWARE);
    if (!screen.Renderer) Fail("Nothing can be drawn in the window");
    screen.Rasterizer = MakeSoftwareRasterizer(screen.Renderer);
}

}  // namespace

void Display::Open(const DisplayOptions& options) {
    // Comes before the sizes are checked, so a size that is refused leaves the display closed.
    Close();
    screen.Width = CheckedSide(options.Width);
    screen.Height = CheckedSide(options.Height);
    screen.IsDrawing = true;
    if (options.IsHeadless)
        screen.Rasterizer = MakeSoftwareRasterizer(nullptr);
    else
        OpenWindow(options.Title);
}

// Takes things down in the reverse order of their dependence: textures and rasterizer need the
// renderer, and the renderer needs the window. Each step copes with something that is not there,
// so closing twice, or after a failed opening, does no harm.
void Display::Close() {
    screen.Painter.reset();
    TextureCache::Clear();
    screen.Rasterizer.reset();
    if (screen.Renderer) SDL_DestroyRenderer(std::exchange(screen.Renderer, nullptr));
    if (screen.Window) {
        SDL_DestroyWindow(std::exchange(screen.Window, nullptr));
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    // The frame went with the rasterizer.
    screen.HasFrame = false;
}

// After this Close() neither destroys the window nor shuts down SDL's video part, and the display
// counts as headless.
void ForgetWindow() { screen.Window = nullptr; }

void AppIcon::ShowOnWindow(const Bitmap& picture) {
    if (!screen.Window) return;
    // The surface borrows the picture's pixels. SDL makes its own copy for the icon, so both may
    // go afterwards.
    const auto surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint8_t*>(picture.Row(0)), picture.Width(),
                                           picture.Height(), 32, picture.Width() * 4, SDL_PIXELFORMAT_RGBA32);
    if (!surface) return;
    SDL_SetWindowIcon(screen.Window, surface);
    SDL_FreeSurface(surface);
}

bool Display::IsOpen() { return screen.Rasterizer != nullptr; }
// Also true while the display is closed.
bool Display::IsHeadless() { return screen.Window == nullptr; }
void Display::SetDrawing(bool isDrawing) { screen.IsDrawing = isDrawing; }
bool Display::IsDrawing() { return IsOpen() && screen.IsDrawing; }
int Display::Width() { return screen.Width; }
int Display::Height() { return screen.Height; }
Vec2 Display::Size() { return {float(screen.Width), float(screen.Height)}; }

void Display::SetSize(int width, int height) {
    // Both sides are checked before either is stored, so an error leaves the old size in place.
    width = CheckedSide(width);
    height = CheckedSide(height);
    if (width == screen.Width && height == screen.Height) return;
    screen.Width = width;
    screen.Height = height;
    if (!screen.Window) return;
    // If the user has resized the window it has this size already. Setting it again would block the game for a moment.
    int shownWidth = 0, shownHeight = 0;
    SDL_GetWindowSize(screen.Window, &shownWidth, &shownHeight);
    if (width != shownWidth || height != shownHeight) SDL_SetWindowSize(screen.Window, width, height);
}

int Display::RefreshRate() {
    SDL_DisplayMode mode{};
    if (screen.Window) SDL_GetWindowDisplayMode(screen.Window, &mode);
    // SDL reports 0 for a rate that it does not know.
    return mode.refresh_rate > 0 ? mode.refresh_rate : 60;
}

Painter& Display::BeginFrame(Color background) {
    // Goes through GetRasterizer(), which raises an error on a closed display before anything of
    // the frame is touched.
    GetRasterizer().BeginFrame(screen.Width, screen.Height, background);
    TextureCache::BeginFrame();
    screen.Painter = std::make_unique<Painter>();
    return *screen.Painter;
}

void Display::EndFrame() {
    if (!screen.Painter) throw InvalidOperationError("No frame has been begun.");
    // What the painter still holds must reach the rasterizer before that one finishes the frame.
    screen.Painter->Flush();
    screen.Painter.reset();
    screen.Rasterizer->EndFrame();
    screen.HasFrame = true;
}

Bitmap Display::LastFrame() {
    if (!screen.HasFrame) throw InvalidOperationError("No frame has been drawn yet.");
    return screen.Rasterizer->LastFrame();
}

void Display::SaveScreenshot(const std::filesystem::path& file) { LastFrame().SavePng(file); }

Rasterizer& Display::GetRasterizer() {
    if (!screen.Rasterizer) throw InvalidOperationError("Nothing can be drawn: the display is closed.");
    return *screen.Rasterizer;
}

}  // namespace ombrik

// Takes what the window reports before each frame and hands it on: to Input, to the display and to the
// engine.

#include <SDL.h>

#include <algorithm>
#include <map>

#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/ScreenFrame.h"
#include "platform/sound/AudioMixer.h"

namespace ombrik {

namespace {

KeyCode KeyOf(SDL_Keycode key) {
    // Relies on KeyCode naming the letters, digits and function keys without gaps and in SDL's
    // order: SDLK_c lies 2 after SDLK_a and becomes C.
    const auto following = [](KeyCode first, int steps) { return KeyCode(int(first) + steps); };
    if (key >= SDLK_a && key <= SDLK_z) return following(KeyCode::A, key - SDLK_a);
    if (key >= SDLK_0 && key <= SDLK_9) return following(KeyCode::Digit0, key - SDLK_0);
    if (key >= SDLK_F1 && key <= SDLK_F12) return following(KeyCode::F1, key - SDLK_F1);
    static const std::map<SDL_Keycode, KeyCode> others{
        {SDLK_ESCAPE, KeyCode::Escape},
        {SDLK_AC_BACK, KeyCode::Escape},
        {SDLK_RETURN, KeyCode::Return},
        {SDLK_KP_ENTER, KeyCode::Return},
        {SDLK_SPACE, KeyCode::Space},
        {SDLK_TAB, KeyCode::Tab},
        {SDLK_BACKSPACE, KeyCode::Backspace},
        {SDLK_DELETE, KeyCode::Delete},
        {SDLK_LEFT, KeyCode::Left},
        {SDLK_RIGHT, KeyCode::Right},
        {SDLK_UP, KeyCode::Up},
        {SDLK_DOWN, KeyCode::Down},
        {SDLK_HOME, KeyCode::Home},
        {SDLK_END, KeyCode::End},
        {SDLK_PAGEUP, KeyCode::PageUp},
        {SDLK_PAGEDOWN, KeyCode::PageDown},
        {SDLK_LSHIFT, KeyCode::Shift},
        {SDLK_RSHIFT, KeyCode::Shift},
        {SDLK_LCTRL, KeyCode::Control},
        {SDLK_RCTRL, KeyCode::Control},
        {SDLK_LALT, KeyCode::Alt},
        {SDLK_RALT, KeyCode::Alt},
    };
    const auto found = others.find(key);
    // Keys without a counterpart all become None. They are still reported, so IsAnyKeyHeld notices
    // them.
    return found == others.end() ? KeyCode::None : found->second;
}

// Fingers get the smallest number that is free: the first one is touch 0.
int TouchOf(SDL_FingerID finger, bool isOver) {
    static std::map<SDL_FingerID, int> touches;
    if (const auto found = touches.find(finger); found != touches.end()) {
        // Copied before the erasure, which ends what the iterator points to.
        const int touch = found->second;
        if (isOver) touches.erase(found);
        return touch;
    }
    // With 0 and 2 taken, a new finger becomes 1. When the first finger lifts and another stays
    // down, the next to come is touch 0 again, and so the pointer.
    int touch = 0;
    while (std::ranges::any_of(touches, [&](const auto& each) { return each.second == touch; })) ++touch;
    // The end of a finger that isn't known must not leave an entry, or its number would stay
    // taken.
    if (!isOver) touches[finger] = touch;
    return touch;
}

// SDL counts y down from the upper edge: in a height of 720, a y of 100 becomes 620.
Vec2 PlaceOf(int x, int y) { return {float(x), float(Display::Height() - y)}; }

void Resize(int width, int height) {
    // This has to come first, since PlaceOf counts from the new height: if it grows from 600 to
    // 800, a mouse at y 100 goes from 500 to 700.
    Display::SetSize(width, height);
    // The mouse rests, but has another height above the lower edge now.
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    Input::Move(PlaceOf(x, y));
}

void HandleWindow(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            Resize(event.data1, event.data2);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:  // the release of the button isn't reported any more
            // A cancelled touch isn't a released one, so it can't count as a tap. When the button
            // isn't down, Input drops the report.
            Input::Cancel();
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            AudioMixer::SetPaused(true);
            Engine::SetPaused(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            Engine::SetPaused(false);
            AudioMixer::SetPaused(false);
            break;
        default:
            break;
    }
}

void Handle(const SDL_Event& event) {
    // Fingers are reported in parts of the window, with y downwards: in 800 by 600, (0.25, 0.25)
    // becomes (200, 450).
    const auto finger = [&] {
        return Vec2{event.tfinger.x * float(Display::Width()),
                    (1 - event.tfinger.y) * float(Display::Height())};
    };
    switch (event.type) {
        case SDL_QUIT:
            Engine::Quit();
            break;
        case SDL_APP_LOWMEMORY:
            Engine::LowMemory().RaiseGuarded("Engine.LowMemory");
            break;
        case SDL_WINDOWEVENT:
            HandleWindow(event.window);
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button == SDL_BUTTON_LEFT) Input::Press(PlaceOf(event.button.x, event.button.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) Input::Release();
            break;
        case SDL_MOUSEMOTION:
            Input::Move(PlaceOf(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEWHEEL:
            Input::TurnWheel(event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN:
            Input::Press(finger(), TouchOf(event.tfinger.fingerId, false));
            break;
        case SDL_FINGERMOTION:
            Input::Move(finger(), TouchOf(event.tfinger.fingerId, false));
            break;
        case SDL_FINGERUP:
            // Frees the number at once. If a new finger takes it before the end has been seen, its
            // press waits in Input's queue.
            Input::Release(TouchOf(event.tfinger.fingerId, true));
            break;
        case SDL_KEYDOWN:
            // SDL sends this again while a key is held. Input takes that for a repeat, which
            // IsKeyTyped answers to and IsKeyPressed doesn't.
            Input::PressKey(KeyOf(event.key.keysym.sym));
            break;
        case SDL_KEYUP:
            Input::ReleaseKey(KeyOf(event.key.keysym.sym));
            break;
        case SDL_TEXTINPUT:
            Input::Type(event.text.text);
            break;
        default:
            break;
    }
}

const FrameHook hook(FramePhase::Input, -1, [] {
    // What isn't polled stays in SDL's queue for a later frame.
    if (Display::IsHeadless() || ScreenFrame::IsCatchingUp()) return;  // a pause ends with all its time
    SDL_Event event;
    while (SDL_PollEvent(&event)) Handle(event);
});

}  // namespace

void ScreenFrame::WaitWhileMinimised() {
    constexpr int longest = 500;  // milliseconds; signals to end are only noticed between two waits
    // The null leaves the event in the queue, where the next poll finds it. An event ends the loop
    // even if the engine is still paused; a wait that runs out only begins another.
    while (Engine::IsPaused() && !SDL_WaitEventTimeout(nullptr, longest)) {
    }
}

}  // namespace ombrik

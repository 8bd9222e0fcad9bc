#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int Id = 0;
    Vec2 Position;
    Vec2 Delta;  // since the last frame
    TouchPhase Phase = TouchPhase::Began;
};

DESCRIBED_ENUM(KeyCode, None, Escape, Return, Space, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End,
               PageUp, PageDown, Shift, Control, Alt, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S,
               T, U, V, W, X, Y, Z, Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8,
               Digit9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12)

// What the user does in this frame: all who ask in one frame get the same answer. Positions are pixels with
// the origin at the bottom left. The left mouse button is touch 0, and so is the first finger: the pointer.
//
// What happens faster than the frames is spread over several: the beginning of a touch, a movement and its
// end are always seen in different frames, and so are a key's way down and up.
class Input {
public:
    static Vec2 PointerPosition();    // of the mouse also when no button is down
    static bool IsPointerPressed();   // went down in this frame
    static bool IsPointerHeld();      // is down, from the frame of the press on
    static bool IsPointerReleased();  // was let go in this frame; not when the system took the touch away
    // It was let go in this frame, and down no longer than that. On a slow machine the quickest tap takes a few frames.
    static bool IsPointerTapped(double longest);
    // With those that end in this frame.
    static const std::vector<Touch>& Touches();
    static void SetMultiTouch(bool isOn);  // otherwise only the first finger counts; on at first

    static bool IsKeyPressed(KeyCode key);  // went down in this frame
    static bool IsKeyReleased(KeyCode key);
    static bool IsKeyTyped(KeyCode key);  // went down, or repeats itself while it is held
    static bool IsKeyHeld(KeyCode key);
    static bool IsAnyKeyHeld();
    static const std::string& TypedText();
    static float Wheel();  // steps in this frame; up is positive
    // What a script says in this frame to whoever plays it: its lines that begin with @, without that.
    static const std::vector<std::string>& Notes();

    // What devices report, and what tests and scripts pretend. It waits in a line, and the next frame takes
    // as much of it as can happen at once.
    static void Press(Vec2 position, int touch = 0);
    static void Move(Vec2 position, int touch = 0);
    static void Release(int touch = 0);
    static void Cancel(int touch = 0);  // the system took the touch away
    static void PressKey(KeyCode key);  // again while it is held: it repeats itself
    static void ReleaseKey(KeyCode key);
    static void Type(std::string_view text);
    static void TurnWheel(float steps);
    static void Wait(int frames);  // what comes after it happens that many frames later

    static void Tap(Vec2 position);
    static void Drag(Vec2 from, Vec2 to, int frames);  // `frames` even steps between press and release
    // One of the above in each line: "tap 360 640", "press 10 20", "move 30 40", "release", "cancel", "drag 0 0
    // 90 50 10", "wait 30", "key Escape", "type hello", "wheel -1", "@a note". Raises a FormatError that names the line.
    static void RunScript(std::string_view script);
    static bool IsWaiting();  // something is still to happen

    static void BeginFrame();  // for the frame loop
    static void Reset();
};

}  // namespace ombrik

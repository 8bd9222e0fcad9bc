#pragma once

namespace ombrik {

// The frames of a player who looks at the screen. If one covers much of the game's time, since the device is slow or the
// game fast, that passes in several short steps, so that fights go as they do elsewhere. Only the last one is drawn; what
// the user does and the real time come in it, too.
class ScreenFrame {
public:
    // As Engine::Step.
    static void Step(double seconds, double longest);
    static bool IsCatchingUp();  // in a step that isn't drawn
    // For the program, between two frames: a minimised game stands still, as on a phone that is put aside, until the
    // system reports something. The next frame has all that time.
    static void WaitWhileMinimised();
};

}  // namespace ombrik

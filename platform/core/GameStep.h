#pragma once

namespace ombrik {

// For the frame loop: begins a frame in which only the game's time passes, `seconds` of it at the usual scale. The
// real time stands still.
void BeginGameStep(double seconds);

}  // namespace ombrik

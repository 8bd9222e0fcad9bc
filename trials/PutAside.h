#pragma once

namespace ombrik {

// For games that are paused as on a phone that is put aside: the next frame ends the pause. The system tells of that only
// then, when the frame has all the time that has passed meanwhile.
void TakeUpInNextFrame();

}  // namespace ombrik

#pragma once

namespace ombrik::tasks {

// Between two frames: returns when the worker thread has done all that it was given. After the first call it works only
// inside the next ones, so that no frame depends on how fast it is. For programs whose seeds repeat a game exactly.
void FinishWork();
// The thread works by itself again, until the next of those calls.
void ReleaseWork();

}  // namespace ombrik::tasks

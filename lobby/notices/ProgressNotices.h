#pragma once

namespace ombrik {

// Tells the player, once each, what happens to his progress without his doing: the device has no room left to save it, or
// what he has played on another device counts.
class ProgressNotices {
public:
    static void Update();  // call it in every frame of the lobby
};

}  // namespace ombrik

#pragma once

namespace ombrik {

// Tells the player once that the device has no room left to save his progress.
class FullDiskNotice {
public:
    static void Update();  // call it in every frame of the lobby
};

}  // namespace ombrik

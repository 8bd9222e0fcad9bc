#pragma once

namespace ombrik {

// Tells the player, once, that the device has no room for what he plays.
class FullDiskNotice {
public:
    static void Update();  // in every frame of the lobby
};

}  // namespace ombrik

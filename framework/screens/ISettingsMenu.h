#pragma once

namespace ombrik {

// The settings menu, for screens that know nothing of the lobby.
class ISettingsMenu {
public:
    virtual ~ISettingsMenu() = default;
    virtual void Activate(bool inGame) = 0;  // in its form for a run, or for the lobby
};

}  // namespace ombrik

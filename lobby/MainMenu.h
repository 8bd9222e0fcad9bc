#pragma once

#include "framework/modes/Mode.h"

namespace ombrik {

class PreGameRootCanvasController;

// The lobby as a mode of the application. A new player goes straight into his first run.
class MainMenu : public Mode {
    DESCRIBED_CLASS(MainMenu, Mode)

public:
    void PlayGame();

protected:
    void OnEnterInternal() override;
    void OnExitInternal() override;

private:
    void InitGameState();

    Ref<PreGameRootCanvasController> _home;
};

}  // namespace ombrik

#pragma once

#include <memory>

#include "framework/GameMode.h"
#include "framework/IService.h"

namespace ombrik {

// Holds the one active game mode and switches it.
class GameModeService : public Service, public IUpdate, public IPausable {
    DESCRIBED_CLASS(GameModeService, Service)

public:
    // Exits the active mode and enters the new one, which is ticked from before its entry on. A failure is
    // logged and leaves whatever mode is active then.
    Task<> Start(std::shared_ptr<IGameMode> gameMode);
    Task<> Stop();
    const std::shared_ptr<IGameMode>& ActiveGameMode() const { return _activeGameMode; }

    void Update(float deltaTime) override;
    Task<> Pause() override;
    Task<> Resume() override;

private:
    std::shared_ptr<IGameMode> _activeGameMode = std::make_shared<NullGameMode>();
};

}  // namespace ombrik

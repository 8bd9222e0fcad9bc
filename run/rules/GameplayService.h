#pragma once

#include <memory>

#include "battlefield/actions/skills/SkillSystemData.h"
#include "framework/IService.h"
#include "run/rules/IMode.h"

namespace ombrik {

// Holds the modes, and knows which one is being played.
class GameplayService : public Service {
    DESCRIBED_CLASS(GameplayService, Service)

public:
    Task<> InitializeAsync() override;

    const std::shared_ptr<IMode>& GetCurrentMode() const { return _currentMode; }  // null before the start
    // Null for the tower, whose mode is made anew for each event.
    std::shared_ptr<IMode> GetMode(GameplayMode gameplayMode) const;

    // Leaves the old mode, gives the battlefield the look of the new one and creates all fights of its run.
    // Ready when it returns. Errors are logged.
    void SetModeAsync(GameplayMode gameplayMode, const IModeArgs* args = nullptr);
    void SetModeAsync(std::shared_ptr<IMode> mode, const IModeArgs* args = nullptr);

    const ombrik::SkillSystemData SkillSystemData;

private:
    std::shared_ptr<IMode> _defaultMode, _bossMode;
    std::shared_ptr<IMode> _currentMode;
};

const std::shared_ptr<IMode>& CurrentMode();  // the one of the GameplayService

}  // namespace ombrik

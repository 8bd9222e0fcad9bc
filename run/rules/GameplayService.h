#pragma once

#include <memory>

#include "battlefield/actions/skills/SkillSystemData.h"
#include "framework/IService.h"
#include "run/rules/IMode.h"

namespace ombrik {

// The tower has no number here: its mode is made anew for each of its events.
DESCRIBED_ENUM(GameplayMode, NotDefined, Default, Boss)

// Knows by which rules the player plays.
class GameplayService : public Service {
    DESCRIBED_CLASS(GameplayService, Service)

public:
    Task<> InitializeAsync() override;

    const std::shared_ptr<IMode>& GetCurrentMode() const { return _currentMode; }  // null before the start
    std::shared_ptr<IMode> GetMode(GameplayMode gameplayMode) const;  // null when it is not defined

    // Leaves the old mode, dresses the battlefield for the new one and makes all fights of its run. Done when it returns;
    // what goes wrong is logged.
    void SetModeAsync(GameplayMode gameplayMode, const IModeArgs* args = nullptr);
    void SetModeAsync(std::shared_ptr<IMode> mode, const IModeArgs* args = nullptr);

    const ombrik::SkillSystemData SkillSystemData;

private:
    std::shared_ptr<IMode> _defaultMode, _bossMode;
    std::shared_ptr<IMode> _currentMode;
};

const std::shared_ptr<IMode>& CurrentMode();  // of the service

}  // namespace ombrik

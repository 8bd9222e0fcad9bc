#include "run/rules/GameplayService.h"

#include "commerce/ads/RewardedADButtonController.h"
#include "framework/BaseGameContext.h"
#include "modes/DefaultMode.h"
#include "modes/boss/BossMode.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/ChapterSetupController.h"

namespace ombrik {

DESCRIBE(GameplayService)

Task<> GameplayService::InitializeAsync() {
    _currentMode = _defaultMode = std::make_shared<DefaultMode>();  // there also when the bosses' settings are broken
    _bossMode = std::make_shared<BossMode>(
        Assets::Load<BossGameplayImplementationSettings>("campaign/bosses/Settings"));
    return Service::InitializeAsync();
}

std::shared_ptr<IMode> GameplayService::GetMode(GameplayMode gameplayMode) const {
    switch (gameplayMode) {
        case GameplayMode::NotDefined:
            return nullptr;
        case GameplayMode::Default:
            return _defaultMode;
        case GameplayMode::Boss:
            return _bossMode;
    }
    throw OutOfRangeError(Format("gameplayMode: {0}", static_cast<int>(gameplayMode)));
}

void GameplayService::SetModeAsync(GameplayMode gameplayMode, const IModeArgs* args) {
    SetModeAsync(GetMode(gameplayMode), args);
}

void GameplayService::SetModeAsync(std::shared_ptr<IMode> mode, const IModeArgs* args) {
    try {
        if (!mode) throw InvalidArgumentError("There is no mode to set.");
        _currentMode->OnExit();
        _currentMode->Dispose();
        _currentMode = mode;
        mode->OnModeEnter(args);
        mode->PreInit();
        const auto rewards = mode->TryGetModuleOfType<IRewardModeModule>();
        RewardedADButtonController::ModeSuffix() = rewards ? rewards->GetRewardedAdButtonId() : std::string();
        ChapterSetupController::Instance()->Setup(*mode);
        GameProgressManager::Instance()->GenerateFight(*mode);
    } catch (...) {
        GetLogger().LogException(std::current_exception());
    }
}

const std::shared_ptr<IMode>& CurrentMode() {
    return BaseGameContext::Get<GameplayService>()->GetCurrentMode();
}

}  // namespace ombrik

#include "lobby/MainMenu.h"

#include "common/RemoteConfigService.h"
#include "common/WorldSettingsManager.h"
#include "common/config/Difficulty.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "items/flight/FlyingCurrencyService.h"
#include "lobby/PreGameRootCanvasController.h"
#include "modes/GameplayService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/GameStateManager.h"
#include "run/flow/Gameplay.h"
#include "sdk_bridge/analytics/GameplayAnalyticsService.h"

namespace ombrik {

DESCRIBE(MainMenu)

void MainMenu::OnEnterInternal() {
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Default);
    const auto screen = UIManager::Instance()->Open<MainMenuScreen>();
    _home = screen->ScreenSystem()->Open<PreGameRootCanvasController>();
    _home->OnPlayButtonPressed.Add(this, &MainMenu::PlayGame);
    InitGameState();
}

void MainMenu::InitGameState() {
    const auto settings = WorldSettingsManager::Instance();
    if (settings) settings->AttachToGameStateManager(GameStateManager::Instance());
    const bool isNew =
        !GetData<GameVariables>()->FirstTutorial && GetData<GameParams>()->AnalyticsTracking == 0;
    if (isNew) {
        PlayGame();
        return;
    }
    GameStateManager::Instance()->SetGameState(GameState::Pregame);
}

void MainMenu::PlayGame() {
    const auto mode = BaseGameContext::Get<GameplayService>()->GetCurrentMode();
    if (const auto analytics = mode->TryGetModuleOfType<IAnalyticsModeModule>())
        GetGameplayAnalyticsService()->GameMode = analytics->AnalyticsTrackingID();
    ChangeMode<Gameplay>();
}

void MainMenu::OnExitInternal() { _home->OnPlayButtonPressed.Remove(this, &MainMenu::PlayGame); }

}  // namespace ombrik

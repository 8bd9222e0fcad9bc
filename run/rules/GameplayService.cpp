/*
 * Keeps the campaign and boss modes, switches between modes, and lets other systems ask the
 * present mode for its rules. InitializeAsync makes the campaign the current mode and installs
 * hooks for skills, factions and the board. These hooks look up the mode at each call, so they
 * need no update after a switch. SetModeAsync tears down the old mode, builds the new one and then
 * prepares the battlefield and the fights from it.
 */
#include "run/rules/GameplayService.h"

#include "board/grid/BoardLevel.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "framework/BaseGameContext.h"
#include "items/definitions/FactionService.h"
#include "items/skills/CurrencyService.h"
#include "modes/DefaultMode.h"
#include "modes/boss/BossMode.h"
#include "persistence/PlayerLevel.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/ChapterSetupController.h"
#include "run/generation/SpawnSchedules.h"
#include "run/rules/ModeDifficultySettings.h"

namespace ombrik {

DESCRIBE(GameplayService)

namespace {

// Returns a shared copy, which keeps the mode alive while the caller questions it.
std::shared_ptr<IMode> PresentMode() {  // null without a game
    const auto service = BaseGameContext::TryGet<GameplayService>();
    return service ? service->GetCurrentMode() : nullptr;
}

// Null if the present mode has no such module, or when there is no mode.
template <class Module>
Ref<Module> ModuleOfMode() {
    const auto mode = PresentMode();
    return mode ? mode->TryGetModuleOfType<Module>() : nullptr;
}

BoardLevel LevelOfBoard() {
    const auto mode = PresentMode();
    if (!mode) return {};
    BoardLevel level{.Level = mode->GetLevelOn()};
    // Without a level the index keeps its default.
    if (level.Level) level.Index = mode->GetProgressionLevel();
    // The divisor is a floating-point number, so fractions survive: a required power of 100 gives
    // 12.5.
    level.GearPower = mode->GetDifficultySettings().GetRequiredPlayerPower(PlayerLevel()) / 8.0;
    if (mode->ShouldDelaySpawnGemGearLevel() && GemGearSpawningController::IsCurrentLevelAGemGearLevel())
        level.GemGear = GemGearSpawningController::GetRandomGear();
    return level;
}

}  // namespace

Task<> GameplayService::InitializeAsync() {
    // Made first, so that the campaign is there even if the settings of the bosses are broken.
    _currentMode = _defaultMode = std::make_shared<DefaultMode>();
    _bossMode = std::make_shared<BossMode>(
        Assets::Load<BossGameplayImplementationSettings>("campaign/bosses/Settings"));
    if (const auto skills = BaseGameContext::TryGet<CurrencyService>()) {
        skills->ShouldUseSkills = [] {
            const auto rule = ModuleOfMode<ISkillModeModule>();
            // Skills count unless a module says otherwise.
            return !rule || rule->ShouldUseSkills();
        };
    }
    if (const auto factions = BaseGameContext::TryGet<FactionService>()) {
        factions->ModifiersOfMode = [](FactionName faction) {
            const auto rule = ModuleOfMode<IFactionStatsModifierModeModule>();
            return rule ? rule->GetData(faction) : std::vector<FactionStatModifierData>();
        };
    }
    BoardLevel::OfRun = LevelOfBoard;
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
    // Reached only by a number outside the enum, for instance one cast from stored data.
    throw OutOfRangeError(Format("gameplayMode: {0}", static_cast<int>(gameplayMode)));
}

void GameplayService::SetModeAsync(GameplayMode gameplayMode, const IModeArgs* args) {
    SetModeAsync(GetMode(gameplayMode), args);
}

// Needs InitializeAsync first, as it leaves _currentMode without a null check. A null argument is
// refused before the old mode is touched.
void GameplayService::SetModeAsync(std::shared_ptr<IMode> mode, const IModeArgs* args) {
    try {
        if (!mode) throw InvalidArgumentError("There is no mode to set.");
        // OnExit comes before Dispose so that the old mode can still use its modules.
        _currentMode->OnExit();
        _currentMode->Dispose();
        // Replaced before the mode is entered, so that code asking for the current mode from here
        // on gets the new one.
        _currentMode = mode;
        mode->OnModeEnter(args);
        // Creates the modules, so it must precede the lookup of the rewards and the setup below.
        mode->PreInit();
        const auto rewards = mode->TryGetModuleOfType<IRewardModeModule>();
        // Set to empty without a reward module, or the suffix of the previous mode would remain.
        RewardedADButtonController::ModeSuffix() = rewards ? rewards->GetRewardedAdButtonId() : std::string();
        ChapterSetupController::Instance()->Setup(*mode);
        GameProgressManager::Instance()->GenerateFight(*mode);
    } catch (...) {
        GetLogger().LogException(std::current_exception());
    }
}

// The reference follows later switches; copy the pointer to hold on to one mode.
const std::shared_ptr<IMode>& CurrentMode() {
    return BaseGameContext::Get<GameplayService>()->GetCurrentMode();
}

}  // namespace ombrik

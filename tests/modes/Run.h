/*
 * Gives tests a started game in the default mode, with short ways to the current mode, its modules
 * and the shared data.
 */
#pragma once

#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "tests/Game.h"

namespace ombrik {

// A started game with a battlefield, before the run.
class RunTest : public GameTest {
protected:
    RunTest() {
        // A manager that is there already is kept, so no second battlefield appears.
        if (!GameProgressManager::Instance()) Instantiate(Assets::Load<SceneObject>("battle/Battlefield"));
        Engine::Step(1.0 / 60);
        service->SetModeAsync(GameplayMode::Default);
    }

    const IMode& Mode() const { return *service->GetCurrentMode(); }
    template <class Module>
    Module& Get() const {
        // Does not check for null: ask only for modules that the mode has, otherwise use
        // TryGetModuleOfType.
        return *Mode().TryGetModuleOfType<Module>();
    }

    Ref<GameplayService> service = BaseGameContext::Get<GameplayService>();
    Ref<GameParams> params = GetData<GameParams>();
    Ref<GameVariables> variables = GetData<GameVariables>();
    GameProgressManager& Progress() const { return *GameProgressManager::Instance(); }
};

}  // namespace ombrik

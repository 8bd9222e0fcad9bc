#include "start/GameStart.h"

#include "framework/widgets/StartFailure.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "sdk_bridge/CheatSettings.h"
#include "start/OmbrikContext.h"

namespace ombrik {

DESCRIBE(GameStart, _mainScene)

namespace {

Task<> Boot() {
    try {
        co_await Scenes::Load("Boot")->Done();
    } catch (const std::exception& error) {
        Log::Exception(std::current_exception());
        StartFailure::Show(error.what());
        Engine::Quit();  // there is no loading screen that could say so
    }
}

}  // namespace

void GameStart::OnFirstFrame() {
    OmbrikContext::SetMainScene(_mainScene);
    CheatSettings::PlayWithoutLessons();
    Boot().Forget();
}

}  // namespace ombrik

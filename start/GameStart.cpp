#include <string>

#include "framework/widgets/StartFailure.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "sdk_bridge/CheatSettings.h"
#include "start/OmbrikContext.h"

namespace ombrik {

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

// Starts the game with a scene of your own, which can use its services. This is a whole file of such a scene:
//     {"scene": [{"name": "Start", "GameStart": "WorkshopHall"}]}
class GameStart : public Component {
    DESCRIBED_CLASS(GameStart, Component)

public:
    void OnFirstFrame() override {
        OmbrikContext::SetMainScene(_mainScene);
        CheatSettings::PlayWithoutLessons();
        Boot().Forget();
    }

private:
    std::string _mainScene;
};
DESCRIBE(GameStart, _mainScene)

}  // namespace ombrik

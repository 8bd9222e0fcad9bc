/*
 * Carries the application-wide context from creation to quit. Creation publishes the component as
 * the shared instance and registers the update service; the first frame then runs the three start
 * phases in turn. After that, frame, pause and quit callbacks are passed to the service registry.
 * BlockAllInputs and UnblockAllInputs ask the token handler first and tell the boards only when it
 * reports a change.
 */
#include "framework/BaseGameContext.h"

#include "framework/IBoardInput.h"
#include "framework/UpdateService.h"
#include "framework/widgets/StartFailure.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

DESCRIBE(BaseContextSettings)
DESCRIBE(BaseGameContext, (_settings, Optional))

namespace {

Ref<BaseGameContext> instance;
const ResetHook reset([] { instance = nullptr; });

}  // namespace

Ref<BaseGameContext> BaseGameContext::Instance() {
    // Serves callers that come before OnCreated; while nothing is found, each call searches again.
    if (!instance) instance = Scenes::FindFirst<BaseGameContext>();
    return instance;
}

void BaseGameContext::OnCreated() {
    instance = this;
    Owner()->SurviveSceneChanges();
    _serviceLocator.Add(SceneObject::Create("Updater", Owner())->AddComponent<UpdateService>());
    Engine::Quitting().Add(this, &BaseGameContext::OnApplicationQuit);
}

// Nobody awaits the start, so StartAsync has to report its failures itself.
void BaseGameContext::OnFirstFrame() { StartAsync().Forget(); }

Task<> BaseGameContext::StartAsync() {
    try {
        // Each phase waits for the one before; an exception skips the rest and ends in the failure
        // display.
        co_await PreInitializeAsync();
        co_await InitializeAsync();
        co_await PostInitializeAsync();
    } catch (const std::exception& error) {
        Log::Error(std::string("Error initializing game context: ") + error.what());
        Log::Exception(std::current_exception());
        StartFailure::Show(error.what());
    }
}

void BaseGameContext::Update() { _serviceLocator.Update(static_cast<float>(Clock::DeltaTime())); }

void BaseGameContext::OnApplicationPause(bool isPaused) {
    if (isPaused)
        _serviceLocator.Pause();
    else
        _serviceLocator.Resume();
}

void BaseGameContext::OnApplicationQuit() { _serviceLocator.ShutdownAsync().Forget(); }

bool BaseGameContext::BlockAllInputs(const std::string& token) {
    // A token that changes nothing stops here, so the boards are not told twice.
    if (!_inputTokenHandler.DisableWithToken(token)) return false;
    BlockInputOnGrid(token);
    return true;
}

bool BaseGameContext::UnblockAllInputs(const std::string& token) {
    if (!_inputTokenHandler.EnableWithToken(token)) return false;
    UnblockInputOnGrid(token);
    return true;
}

void BaseGameContext::BlockInputOnGrid(const std::string& token) {
    // Reaches the boards found at this moment.
    for (const auto& input : Scenes::FindAll<IBoardInput>()) input->BlockInput(token);
}

void BaseGameContext::UnblockInputOnGrid(const std::string& token) {
    for (const auto& input : Scenes::FindAll<IBoardInput>()) input->UnblockInput(token);
}

// Both need an existing context; unlike GetLogger they have no fallback.
bool BlockInput(const std::string& token) { return BaseGameContext::Instance()->BlockAllInputs(token); }
bool UnblockInput(const std::string& token) { return BaseGameContext::Instance()->UnblockAllInputs(token); }

Task<> BaseGameContext::RestartAsync(std::shared_ptr<ISceneTransition>) { return Task<>::Completed(); }

ILogger& GetLogger() {
    // Static, so the returned reference stays valid after the call.
    static EngineLogger engineLogger;
    const auto context = BaseGameContext::Instance();
    return context ? *context->Logger : engineLogger;
}

}  // namespace ombrik

#pragma once

#include <functional>
#include <memory>

#include "framework/ILogger.h"
#include "framework/ServiceLocator.h"
#include "framework/localization/TokenHandler.h"
#include "platform/content/Asset.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Covers the screen around a reload of the main scene.
class ISceneTransition {
public:
    virtual ~ISceneTransition() = default;
    virtual Task<> EnterAsync() = 0;
    virtual Task<> ExitAsync() = 0;
};

// What the game's context is authored with; the game derives its own.
class BaseContextSettings : public Asset {
    DESCRIBED_CLASS(BaseContextSettings, Asset)
};

// The one object that lives as long as the application. It owns the registry of services, starts them in
// three phases on its first frame, ticks them, and passes pause, resume and quit on. Any code reaches a
// service with `BaseGameContext::Get<T>()`.
class BaseGameContext : public Component {
    DESCRIBED_CLASS(BaseGameContext, Component)

public:
    // Found in the loaded scenes when none is known; null when there is none.
    static Ref<BaseGameContext> Instance();
    // The service of exactly that class: null without a context, a NotFoundError when it was never
    // registered.
    template <class T>
    static Ref<T> Get() {
        const auto context = Instance();
        return context ? context->GetService<T>() : nullptr;
    }
    // For whoever can do without it: null also when it was never registered.
    template <class T>
    static Ref<T> TryGet() {
        const auto context = Instance();
        return context ? context->_serviceLocator.TryGetService<T>() : nullptr;
    }
    template <class T>
    Ref<T> GetService() const {
        return _serviceLocator.GetService<T>();
    }

    ServiceLocator& Services() { return _serviceLocator; }

    // Reloads the main scene; the services stay. `transition` may be none.
    virtual Task<> RestartAsync(std::shared_ptr<ISceneTransition> transition);

    // Each tells whether the token changed something; input is free when no token is left.
    bool BlockAllInputs(const std::string& token);
    bool UnblockAllInputs(const std::string& token);
    bool IsInputFree() const { return _inputTokenHandler.IsTokenFree(); }
    // The gear board alone.
    static void BlockInputOnGrid(const std::string& token);
    static void UnblockInputOnGrid(const std::string& token);

    std::unique_ptr<ILogger> Logger = std::make_unique<EngineLogger>();

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;
    void OnApplicationPause(bool isPaused) override;
    virtual void OnApplicationQuit();

protected:
    virtual Task<> PreInitializeAsync() { return Task<>::Completed(); }
    virtual Task<> InitializeAsync() { return Task<>::Completed(); }
    virtual Task<> PostInitializeAsync() { return _serviceLocator.PostInitializeAsync(); }

    Ref<BaseContextSettings> _settings;
    ServiceLocator _serviceLocator;

private:
    Task<> StartAsync();

    TokenHandler _inputTokenHandler{"InputTokenHandler"};
};

// The logger of the current context; the engine's own without one.
ILogger& GetLogger();

// BlockAllInputs and UnblockAllInputs of the current context.
bool BlockInput(const std::string& token);
bool UnblockInput(const std::string& token);

}  // namespace ombrik

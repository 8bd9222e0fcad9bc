#pragma once

#include <exception>
#include <string>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"

namespace ombrik {

// The life of a service. It implements what it needs of these; the ServiceLocator calls them.

// Data that may be passed to an initialisation.
class IInitializeData {
public:
    virtual ~IInitializeData() = default;
};

class IInitializable {
public:
    virtual ~IInitializable() = default;
    virtual bool IsInitialized() const = 0;
    virtual Task<> InitializeAsync() = 0;
};

class IService : public IInitializable {
public:
    virtual std::string Name() const = 0;  // by convention the name of the class
};

// After all services are initialised.
class IPostInitialization {
public:
    virtual ~IPostInitialization() = default;
    virtual Task<> PostInitializeAsync() = 0;
};

class IUpdate {
public:
    virtual ~IUpdate() = default;
    virtual void Update(float deltaTime) = 0;
};

class ILateUpdate {
public:
    virtual ~ILateUpdate() = default;
    virtual void LateUpdate(float deltaTime) = 0;
};

class IFixedUpdate {
public:
    virtual ~IFixedUpdate() = default;
    virtual void FixedUpdate(float fixedDeltaTime) = 0;
};

class IPausable {
public:
    virtual ~IPausable() = default;
    virtual Task<> Pause() = 0;
    virtual Task<> Resume() = 0;
};

class IShutdown {
public:
    virtual ~IShutdown() = default;
    virtual Task<> ShutdownAsync() = 0;
};

// Around a reload of the main scene, which services outlive.
class ISceneAwareService {
public:
    virtual ~ISceneAwareService() = default;
    virtual void OnBeforeSceneUnloaded(const std::string& sceneName) = 0;
};

class ISceneAwareServiceAsync {
public:
    virtual ~ISceneAwareServiceAsync() = default;
    virtual Task<> OnSceneUnloadedAsync(std::string sceneName) = 0;
    virtual Task<> OnBeforeSceneLoadAsync(std::string sceneName) = 0;
};

// A service that is neither a component nor an asset: what most services derive from.
class Service : public Object, public IService {
    DESCRIBED_CLASS(Service, Object)

public:
    std::string Name() const override { return Object::Name(); }
    bool IsInitialized() const override { return _isInitialized; }
    // By default there is nothing to wait for.
    Task<> InitializeAsync() override {
        _isInitialized = true;
        return Task<>::Completed();
    }

protected:
    bool _isInitialized = false;
};

}  // namespace ombrik

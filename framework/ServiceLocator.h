#pragma once

#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "framework/IService.h"
#include "platform/core/Event.h"
#include "platform/core/TypeName.h"

namespace ombrik {

// The registry of all services, and their common life: initialised one after another, ticked every frame,
// paused, resumed and shut down, always in the order of their registration. It owns none of them.
class ServiceLocator {
public:
    Event<> InitializationStarted;
    Event<> InitializationCompleted;
    Event<std::string, float> InitializationProgress;  // name of the service, part of all that are done

    // Registers a service under its exact class. A second one of a class is refused with an error in the log.
    ServiceLocator& Add(Ref<IService> service);

    // Looks up the exact class: an interface or base class finds nothing. Raises a NotFoundError.
    template <class T>
    Ref<T> GetService() const {
        if (const auto service = TryGetService<T>()) return service;
        ThrowNotFound(ShortName<T>());
    }
    template <class T>
    Ref<T> TryGetService() const {  // null when there is none
        return Find(typeid(T)).template As<T>();
    }
    // Everything that is a T, also by base class or interface.
    template <class T>
    std::vector<Ref<T>> GetServicesOfType() const {
        std::vector<Ref<T>> found;
        for (const Ref<IService>& service : _services) {
            if (const auto match = service.As<T>()) found.push_back(match);
        }
        return found;
    }
    int ServiceCount() const { return static_cast<int>(_services.size()); }

    // A service that fails is logged and left out; the next one follows.
    Task<> InitializeAsync();
    Task<> PostInitializeAsync();
    bool IsInitialized() const { return _isInitialized; }

    // Nothing happens in these before the initialisation is over.
    void Update(float deltaTime);
    void Pause();
    void Resume();
    Task<> ShutdownAsync();

private:
    Ref<IService> Find(std::type_index type) const;
    [[noreturn]] static void ThrowNotFound(std::string_view name);

    std::vector<Ref<IService>> _services;
    std::unordered_map<std::type_index, Ref<IService>> _byType;
    std::vector<Ref<IUpdate>> _updates;
    int _initializationCounter = 0;
    bool _isInitialized = false;
};

}  // namespace ombrik

/*
 * Keeps services in registration order and drives them through their phases. Add fills a list for
 * the order, a map for lookups by exact class and a separate list of those that want a tick.
 * InitializeAsync has to finish before Update, Pause, Resume and ShutdownAsync do anything, and it
 * runs its pass only once.
 */
#include "framework/ServiceLocator.h"

#include "platform/core/Log.h"

namespace ombrik {

ServiceLocator& ServiceLocator::Add(Ref<IService> service) {
    // typeid of a reference to a polymorphic object gives the dynamic class; applied to the Ref
    // itself it would give the same key for every service.
    const IService& registered = *service;
    if (!_byType.try_emplace(typeid(registered), service).second) {
        Log::Error("Service already exists: " + service->Name());
        return *this;
    }
    _services.push_back(service);
    // Sorted out at registration, so the tick of each frame need not ask every service for the
    // interface.
    if (const auto update = service.As<IUpdate>()) _updates.push_back(update);
    return *this;
}

Ref<IService> ServiceLocator::Find(std::type_index type) const {
    const auto found = _byType.find(type);
    return found == _byType.end() ? nullptr : found->second;
}

void ServiceLocator::ThrowNotFound(std::string_view name) {
    throw NotFoundError("There is no service " + std::string(name) + ".");
}

Task<> ServiceLocator::InitializeAsync() {
    if (_isInitialized) co_return;
    InitializationStarted.Raise();
    // The size is read anew in each round, so a service that is added during another's
    // initialisation is still initialised in this pass. The index and the copied reference remain
    // valid when the list reallocates across the await.
    for (std::size_t i = 0; i < _services.size(); ++i) {
        const Ref<IService> service = _services[i];
        try {
            co_await service->InitializeAsync();
            // Counted only while somebody listens, and only after success. With four services, the
            // third success reports 0.75.
            if (!InitializationProgress.IsEmpty()) {
                ++_initializationCounter;
                InitializationProgress.Raise(service->Name(), static_cast<float>(_initializationCounter) /
                                                                  static_cast<float>(_services.size()));
            }
        } catch (const std::exception& error) {
            Log::Error("Initialize service failed: " + service->Name() + " :" + error.what());
            Log::Exception(std::current_exception());
        }
    }
    InitializationCompleted.Raise();
    // Set after the event, so its handlers still see IsInitialized() as false.
    _isInitialized = true;
}

Task<> ServiceLocator::PostInitializeAsync() {
    // This list is a snapshot: a service that is added meanwhile gets no post-initialisation here.
    for (const Ref<IPostInitialization>& service : GetServicesOfType<IPostInitialization>()) {
        try {
            co_await service->PostInitializeAsync();
        } catch (const std::exception& error) {
            Log::Error(std::string("PostInitialize service failed: ") + error.what());
        }
    }
}

void ServiceLocator::Update(float deltaTime) {
    if (!_isInitialized) return;
    for (std::size_t i = 0; i < _updates.size(); ++i) {
        const Ref<IUpdate> service = _updates[i];  // the list grows when a service adds another
        service->Update(deltaTime);
    }
}

void ServiceLocator::Pause() {
    if (!_isInitialized) return;
    // Started without waiting, so the pauses of several services can overlap, unlike the shutdown
    // below, which awaits each service before the next.
    for (const Ref<IPausable>& service : GetServicesOfType<IPausable>()) service->Pause().Forget();
}

void ServiceLocator::Resume() {
    if (!_isInitialized) return;
    for (const Ref<IPausable>& service : GetServicesOfType<IPausable>()) service->Resume().Forget();
}

Task<> ServiceLocator::ShutdownAsync() {
    if (!_isInitialized) co_return;
    for (const Ref<IShutdown>& service : GetServicesOfType<IShutdown>()) co_await service->ShutdownAsync();
}

}  // namespace ombrik

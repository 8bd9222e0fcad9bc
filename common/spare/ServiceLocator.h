#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "platform/core/Error.h"
#include "platform/core/TypeName.h"

namespace ombrik::Utility {

class IService {
public:
    virtual ~IService() = default;
};

// A plain map from classes to services, without a life of its own: for tools that run without the game's context,
// which has the ombrik::ServiceLocator.
class ServiceLocator {
public:
    // In place of an earlier one of that class.
    template <class T>
    void Register(std::shared_ptr<T> service) {
        _services[typeid(T)] = std::move(service);
    }
    template <class T>
    std::shared_ptr<T> TryGet() const {  // null when there is none
        const auto found = _services.find(typeid(T));
        return found == _services.end() ? nullptr : std::static_pointer_cast<T>(found->second);
    }
    template <class T>
    std::shared_ptr<T> Get() const {
        if (auto service = TryGet<T>()) return service;
        throw NotFoundError("There is no service " + std::string(ShortName<T>()) + ".");
    }
    template <class T>
    void Unregister() {
        _services.erase(typeid(T));
    }

private:
    std::unordered_map<std::type_index, std::shared_ptr<IService>> _services;
};

}  // namespace ombrik::Utility

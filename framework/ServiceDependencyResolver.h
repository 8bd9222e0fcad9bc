#pragma once

#include <vector>

#include "framework/IService.h"
#include "platform/core/Error.h"
#include "platform/core/Ref.h"

namespace ombrik {

// The services are wired wrongly. The message names the culprit.
class ServiceDependencyException : public Error {
public:
    using Error::Error;
};

// Fills the Inject members of services and puts every service behind those that it depends on. Where the
// dependencies leave a choice, the order of construction decides.
class ServiceDependencyResolver {
public:
    // `externalServices` may satisfy members without being ordered themselves; entries may be null there.
    // Raises a ServiceDependencyException; members filled before keep their values.
    static std::vector<Ref<IService>> Resolve(const std::vector<Ref<IService>>& services,
                                              const std::vector<Ref<IService>>& externalServices);
};

}  // namespace ombrik

#pragma once

#include <functional>
#include <string_view>

#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// What stands behind the publisher SDK's facade: an SDK, or the local stand-in. Answers come on a later
// frame, never inside the call.
class IGrindleBackend {
public:
    virtual ~IGrindleBackend() = default;

    // Begins with the program.
    virtual void Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) = 0;
    virtual void OnGameInteractable() = 0;
    // The remote values of the record class with that name, or null when there are none.
    virtual const Json* FindRemoteItem(std::string_view className) const = 0;
};

}  // namespace ombrik

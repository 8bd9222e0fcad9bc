#pragma once

#include <functional>
#include <string>

#include "framework/IService.h"

namespace ombrik {

// Decides whether an advertisement covers the screen at certain moments of the game. None does yet.
class FullScreenInterstitialService : public Service {
    DESCRIBED_CLASS(FullScreenInterstitialService, Service)

public:
    // Done when it is over. The callback, and then the result, tell whether there was one.
    Task<bool> ShowInterstitialAsync(std::string triggerId, std::function<void(bool)> onCompleted = nullptr);
};

}  // namespace ombrik

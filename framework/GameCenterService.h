#pragma once

#include "framework/IService.h"

namespace ombrik {

// The sign-in to the platform's game centre, which only some platforms have: here there is none.
class GameCenterService : public Service {
    DESCRIBED_CLASS(GameCenterService, Service)

public:
    Task<> AuthenticateAsync() { return Task<>::Completed(); }
};

}  // namespace ombrik

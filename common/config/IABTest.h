#pragma once

#include "common/IRemoteConfig.h"

namespace ombrik {

// A remote record that is mainly a switch: the player's side of a test.
class IABTest : public IRemoteConfig {
    DESCRIBED_CLASS(IABTest, IRemoteConfig)

public:
    virtual bool IsEnabled() const = 0;
};

}  // namespace ombrik

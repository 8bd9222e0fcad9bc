#pragma once

#include "platform/core/Object.h"

namespace ombrik {

// Base of the remote-configuration records. The stored names of a record's members are its keys in the remote
// configuration; the members' initial values hold wherever that is silent.
//
//     class ReviveConfig : public IRemoteConfig {
//         DESCRIBED_CLASS(ReviveConfig, IRemoteConfig)
//     public:
//         int RerollCost = 10;
//     };
//     DESCRIBE(ReviveConfig, RerollCost)
//
class IRemoteConfig : public Object {
    DESCRIBED_CLASS(IRemoteConfig, Object)

protected:
    IRemoteConfig() = default;  // there are only records of derived classes
};

}  // namespace ombrik

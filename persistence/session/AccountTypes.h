#pragma once

#include <memory>
#include <vector>

#include "persistence/ServerBaseData.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// The identities with which players can log in, and find their account from any device.
DESCRIBED_ENUM(ELoginType, Apple, Google, Email)
DESCRIBED_ENUM(LinkResult, Success, Fail, Cancel, AnotherAccountAlreadyExists)

// What to do when an identity belongs to another account already.
DESCRIBED_ENUM(AccountMergeOption, KeepCurrent, KeepOther, Cancel)

using ServerRecords = std::vector<std::unique_ptr<ServerBaseData>>;

}  // namespace ombrik

#pragma once

#include <memory>
#include <vector>

#include "persistence/ServerBaseData.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// The identities with which players log in; they lead to their account from any device.
DESCRIBED_ENUM(ELoginType, Apple, Google, Email)
DESCRIBED_ENUM(LinkResult, Success, Fail, Cancel, AnotherAccountAlreadyExists)

// What becomes of two accounts to which one identity would lead.
DESCRIBED_ENUM(AccountMergeOption, KeepCurrent, KeepOther, Cancel)

using ServerRecords = std::vector<std::unique_ptr<ServerBaseData>>;

}  // namespace ombrik

#pragma once

#include "platform/core/Error.h"

namespace ombrik {

// Converts the saves of an earlier generation of the game into today's records.
class IGameSaveConverter {
public:
    virtual ~IGameSaveConverter() = default;
    virtual bool ConvertToSaveData() = 0;  // false if there are none
};

// For saves from before the records were regrouped. No player has any, so it converts nothing.
class RefactorMigration : public IGameSaveConverter {
public:
    bool ConvertToSaveData() override { throw InvalidOperationError("Such saves can't be converted."); }
};

}  // namespace ombrik

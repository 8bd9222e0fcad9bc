#pragma once

#include "platform/core/Error.h"

namespace ombrik {

// Brings saved progress of another generation of the game into today's records.
class IGameSaveConverter {
public:
    virtual ~IGameSaveConverter() = default;
    virtual bool ConvertToSaveData() = 0;  // false when there is none
};

// Reserved for saves from before the records were regrouped, of which no player has any.
class RefactorMigration : public IGameSaveConverter {
public:
    bool ConvertToSaveData() override { throw InvalidOperationError("Such saves can't be converted."); }
};

}  // namespace ombrik

/*
 * Defines the fixed set of faction names and the asset that gives one of them its translated name,
 * colour, icon and order.
 */
#pragma once

#include "platform/content/Asset.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBED_ENUM(FactionName, NOT_ASSIGNED, EVIL_CORP, INFERNAL, ORIGINS, SAVAGE, UNDEAD)

class FactionSO : public Asset {
    DESCRIBED_CLASS(FactionSO, Asset)

public:
    std::string Name() const override;  // for players

    // FactionService uses this as its key, so no two listed factions may share it.
    FactionName ID{};
    ombrik::Color Color;
    Ref<Sprite> Icon;
    int Order = 0;

private:
    std::string _locaKey;
};

}  // namespace ombrik

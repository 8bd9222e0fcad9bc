#pragma once

#include <string>
#include <vector>

#include "common/names/ItemNames.h"
#include "persistence/ServerBaseData.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class Json;
template <class T>
struct JsonForm;

struct PerkSerializer {
    DESCRIBED_RECORD(PerkSerializer)
    ItemNames Id{};
    int Level = 0;
};

// An ability: an owned perk that sits on a gear, or waits to.
struct GearPerkSerializer {
    DESCRIBED_RECORD(GearPerkSerializer)
    ItemNames Id{};
    int Level = 0;
    bool IsShared = true;  // the player owns it freely
    int Slot = -1;
    int GearIndex = -1;  // in the inventory
};

// 0 and false say something here, so that every member is stored.
template <>
struct JsonForm<GearPerkSerializer> {
    static GearPerkSerializer Read(const Json& json);
    static Json Write(const GearPerkSerializer& perk);
};

struct PerkServiceData {
    DESCRIBED_RECORD(PerkServiceData)
    std::vector<PerkSerializer> Perks;
    std::vector<PerkSerializer> Pool;
};

// The perks of the modes that keep them between runs.
class PerkData : public ServerBaseData {
    DESCRIBED_CLASS(PerkData, ServerBaseData)

public:
    OrderedMap<std::string, PerkServiceData> Instances;
};

}  // namespace ombrik

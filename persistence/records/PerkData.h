#pragma once

#include <string>
#include <vector>

#include "common/names/ItemId.h"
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

// The ability of a gear, which may sit in one of its slots.
struct GearPerkSerializer {
    DESCRIBED_RECORD(GearPerkSerializer)
    ItemNames Id{};
    int Level = 0;
    bool IsShared = true;  // any gear may have it
    int Slot = -1;
    int GearIndex = -1;  // in the inventory
};

// Every member is stored, because 0 and false have a meaning here.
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

// The perks of modes that keep them between two runs.
class PerkData : public ServerBaseData {
    DESCRIBED_CLASS(PerkData, ServerBaseData)

public:
    OrderedMap<std::string, PerkServiceData> Instances;
};

}  // namespace ombrik

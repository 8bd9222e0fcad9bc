/*
 * Describes the perk records and gives gear perks a JSON form of their own.
 */
#include "persistence/records/PerkData.h"

#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PerkSerializer, Id, Level)
DESCRIBE(GearPerkSerializer, Id, Level, IsShared, Slot, GearIndex)
DESCRIBE(PerkServiceData, Perks, Pool)
DESCRIBE(PerkData, Instances)

GearPerkSerializer JsonForm<GearPerkSerializer>::Read(const Json& json) {
    GearPerkSerializer perk;
    JsonReader().Read(perk, json);
    return perk;
}

Json JsonForm<GearPerkSerializer>::Write(const GearPerkSerializer& perk) {
    // Enums such as Id are not written by name in this form, unlike what the option's name
    // suggests for other writers.
    return JsonWriter({.EnumsAsNames = false}).Write(perk);
}

}  // namespace ombrik

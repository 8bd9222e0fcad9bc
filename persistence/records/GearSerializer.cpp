/*
 * Describes a gear under short keys, without its Guid, and copies gears.
 */
#include "persistence/records/GearSerializer.h"

#include "platform/data/Describe.h"
#include "platform/system/Device.h"

namespace ombrik {

DESCRIBE(GearSerializer, Exp, Id, (Rarity, "R"), (Level, "Lv"), (Rank, "Rk"))

std::shared_ptr<GearSerializer> GearSerializer::Copy() const {
    auto copy = std::make_shared<GearSerializer>(*this);
    // Equality compares only the Guid; sharing it would make the copy equal to its original.
    copy->Guid = Device::NewUuid();
    return copy;
}

}  // namespace ombrik

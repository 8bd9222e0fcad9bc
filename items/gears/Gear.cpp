/*
 * Builds a gear over its saved record: the constructor looks up the balancing by id and writes
 * identity and rarity back to the record, and Equals compares by the guid that was made there.
 */
#include "items/gears/Gear.h"

#include "items/balancing/EntityDataProvider.h"
#include "platform/data/Describe.h"
#include "platform/system/Device.h"

namespace ombrik {

DESCRIBE(Gear)

namespace {

std::shared_ptr<GearSerializer> NewRecord() {
    auto record = std::make_shared<GearSerializer>();
    record->Level = record->Rank = 1;
    return record;
}

}  // namespace

// Members are initialized in the order of the header, GearSettings before _rarity, so the fallback
// to its Rarity finds a definition that is already in place.
Gear::Gear(Ref<ScriptableGear> settings, Ref<RaritySO> rarity, std::shared_ptr<GearSerializer> record,
           const EntityDataProvider& balancing)
    : GearSettings(std::move(settings)),
      Data(std::move(record)),
      _guid(Device::NewUuid()),
      _rarity(rarity ? rarity : GearSettings->Rarity) {
    if (const auto* component = balancing.TryGet<GearComponent>(Id())) GearData = *component;
    Data->Guid = _guid;
    Data->Id = static_cast<int>(Id());
    if (_rarity) Data->Rarity = _rarity->Order;
}

Gear::Gear(Ref<ScriptableGear> settings, Ref<RaritySO> rarity, const EntityDataProvider& balancing)
    : Gear(std::move(settings), std::move(rarity), NewRecord(), balancing) {}

bool Gear::Equals(const Item& other) const {
    const auto* gear = dynamic_cast<const Gear*>(&other);
    return gear && gear->_guid == _guid;
}

}  // namespace ombrik

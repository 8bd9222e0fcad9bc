#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/data/Described.h"

namespace ombrik {

// The saved state of one owned gear. The save record and the Gear share it, so a change of the gear changes the record.
class GearSerializer : public Described {
    DESCRIBED_CLASS(GearSerializer, Described)

public:
    // For previews of a gear. The copy has its own identity.
    std::shared_ptr<GearSerializer> Copy() const;
    bool operator==(const GearSerializer& other) const { return Guid == other.Guid; }

    std::string Guid;  // identifies it in this session; not saved
    float Exp = 0;     // towards the next level
    int Id = 0;        // its ItemNames
    int Rarity = -1;   // -1: the rarity of its definition
    std::int16_t Level = 0;
    std::int16_t Rank = 0;
};

}  // namespace ombrik

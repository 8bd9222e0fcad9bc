#pragma once

#include <string_view>
#include <unordered_map>

#include "battlefield/actions/blackboard/ParametersContainer.h"
#include "common/names/ItemId.h"
#include "platform/content/Asset.h"

namespace ombrik {

// The packaged table.
class PerkBalancing : public Asset {
    DESCRIBED_CLASS(PerkBalancing, Asset)

public:
    Json Perks;
};

// The balancing values of all perks: {"Perk_AttackAll": {"Percent1": 10, "Percent2": 20}}.
class PerkDataProvider {
public:
    // A later row takes the place of an earlier one. One that can't be read is logged and left out.
    void Load(std::string_view json);
    void LoadRows(const Json& rows);
    const ParametersComponent* TryGet(ItemNames id) const;           // null without a row
    double GetNumber(ItemNames id, const std::string& value) const;  // 0 if there is none

private:
    std::unordered_map<ItemNames, ParametersComponent> _perks;
};

}  // namespace ombrik

/*
 * Reads the balancing rows of perks from JSON and looks them up by item. An unreadable text or row
 * is logged, and rows loaded before it stay.
 */
#include "actions/perks/PerkDataProvider.h"

#include "common/names/ItemNames.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PerkBalancing, Perks)

void PerkDataProvider::Load(std::string_view json) {
    try {
        LoadRows(Json::Parse(json, {.AllowComments = true}));
    } catch (const Error& error) {
        Log::Error(std::string("Failed to deserialize JSON asset: PerkDataConfig: ") + error.what());
    }
}

void PerkDataProvider::LoadRows(const Json& rows) {
    for (const auto& [name, values] : rows.AsObject()) {
        // One try for each row, so that a bad one doesn't stop those after it.
        try {
            const auto id = EnumFromName<ItemNames>(name);
            if (!id) throw JsonError("there is no item " + name);
            ParametersComponent row;
            for (const auto& [key, value] : values.AsObject()) row.Values[key] = value;
            // The row is stored once it is complete, so a failure halfway leaves an earlier row
            // untouched.
            _perks.insert_or_assign(*id, std::move(row));
        } catch (const Error& error) {
            Log::Warning("Failed to deserialize JSON entry: " + name + ": " + error.what());
        }
    }
}

const ParametersComponent* PerkDataProvider::TryGet(ItemNames id) const {
    const auto found = _perks.find(id);
    return found == _perks.end() ? nullptr : &found->second;
}

double PerkDataProvider::GetNumber(ItemNames id, const std::string& value) const {
    const auto* row = TryGet(id);
    if (!row) return 0;
    const auto found = row->Values.find(value);
    // A value that isn't a number counts as 0, like a missing one.
    return found != row->Values.end() && found->second.IsNumber() ? found->second.AsDouble() : 0;
}

}  // namespace ombrik

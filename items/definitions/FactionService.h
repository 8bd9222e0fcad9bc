#pragma once

#include <functional>
#include <map>
#include <vector>

#include "framework/IService.h"
#include "items/definitions/StatModifier.h"

namespace ombrik {

// The list of all factions.
class FactionServiceSettings : public Asset {
    DESCRIBED_CLASS(FactionServiceSettings, Asset)

public:
    const std::vector<Ref<FactionSO>>& Factions() const { return _factions; }

private:
    std::vector<Ref<FactionSO>> _factions;
};

// Finds factions, and tells which of them the current mode favours.
class FactionService : public Service {
    DESCRIBED_CLASS(FactionService, Service)

public:
    FactionService();

    Ref<FactionSO> GetFactionSo(FactionName name) const;  // raises a NotFoundError
    bool FactionBuffed(const Ref<FactionSO>& faction) const;
    // How the current mode changes the stats of a faction's units.
    std::vector<FactionStatModifierData> Modifiers(FactionName faction) const {
        return ModifiersOfMode ? ModifiersOfMode(faction) : std::vector<FactionStatModifierData>();
    }
    // Set by whoever knows the mode; without it there are none.
    std::function<std::vector<FactionStatModifierData>(FactionName)> ModifiersOfMode;

private:
    std::map<FactionName, Ref<FactionSO>> _factionItem;
};

}  // namespace ombrik

#pragma once

#include <map>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/definitions/FactionSO.h"

namespace ombrik {

class GameplayService;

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

private:
    Inject<GameplayService> _gameplayService;
    std::map<FactionName, Ref<FactionSO>> _factionItem;
};

}  // namespace ombrik

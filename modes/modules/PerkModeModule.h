#pragma once

#include "actions/perks/PerkService.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

// Offers perks between the fights of a mode. Each run begins without any.
class PerkModeModule : public IPerkModeModule {
public:
    PerkModeModule(std::string perkId, Ref<PerksSet> perksSet, OrderedMap<PerkSetId, Ref<PerksSet>> perkSets,
                   bool featureEnable, bool playOnlyOnCheckpoint)
        : _perkService(std::move(perkId)),
          _perksSet(std::move(perksSet)),
          _perkSets(std::move(perkSets)),
          _enable(featureEnable),
          _playOnlyOnCheckpoint(playOnlyOnCheckpoint) {}

    void InitModule() override {
        _perkService.InitializeAsync().Forget();
        for (const auto& [id, set] : _perkSets) _perkService.RegisterPerksSet(id, set);
        _perkService.Clear();
        if (_perksSet) _perkService.AddToPerkPool(_perksSet->Perks);
    }
    ombrik::PerkService& PerkService() override { return _perkService; }
    bool Enable() const override { return _enable; }
    bool PlayOnlyOnCheckpoint() const override { return _playOnlyOnCheckpoint; }

private:
    ombrik::PerkService _perkService;
    const Ref<PerksSet> _perksSet;
    const OrderedMap<PerkSetId, Ref<PerksSet>> _perkSets;
    const bool _enable, _playOnlyOnCheckpoint;
};

}  // namespace ombrik

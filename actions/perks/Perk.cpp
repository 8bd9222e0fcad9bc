/*
 * Starts and stops a perk's actions, with repeated calls of either kind having no effect.
 */
#include "actions/perks/Perk.h"

#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "common/names/ItemNames.h"
#include "framework/sequences/SequenceService.h"
#include "platform/data/Format.h"

namespace ombrik {

// The runner is built from _data, which must therefore stay declared before it.
Perk::Perk(Ref<PerkSO> data, int level, const ActionReferences& references)
    : _data(std::move(data)),
      _level(level),
      _runner(std::make_shared<ActionSequenceRunner>(_data->GetActions(level),
                                                     LiveContext{references, _data->CreateParameters()},
                                                     Format("{0} Lv.{1}", NameOf(_data->Id), level))) {}

void Perk::Activate() {
    if (std::exchange(_isActive, true)) return;
    Run(_runner);
}

void Perk::Deactivate() {
    if (!std::exchange(_isActive, false)) return;
    // The run is cancelled before cleanup, so no action continues afterwards.
    Cancel(_runner);
    _runner->Cleanup();
}

}  // namespace ombrik

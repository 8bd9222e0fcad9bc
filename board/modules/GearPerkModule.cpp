/*
 * Starts an action sequence for each unlocked perk of a gear and stops them when the module is
 * destroyed. The list _sequences links the two ends: what initialization starts is kept there for
 * the teardown.
 */
#include "board/modules/GearPerkModule.h"

#include "actions/perks/PerkExtension.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "board/gear/GearController.h"
#include "board/modules/GearStatModule.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/RemoteConfigService.h"
#include "framework/sequences/SequenceService.h"
#include "items/config/RunSettings.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

void GearPerkModule::OnInitialize() {
    if (!GetRemoteConfiguration<GearPerkConfig>()->Enable) return;
    for (const auto& perk : PerkExtension::GetPerks(*Gear.Data)) {
        // Asked only at initialization, so a perk unlocked later doesn't start on a gear that is
        // already set up.
        if (!GetGearPerkService()->IsPerkUnlocked(perk)) continue;
        const auto parameters = perk->Data->CreateParameters();
        parameters->SetParameter(SkillSystemData().Gear, Ref<GearController>(&Gear));
        const ActionReferences references{&Gear, &Gear, &Gear.StatsModule()};
        _sequences.push_back(std::make_shared<ActionSequenceRunner>(
            perk->Data->GetActions(perk->Level()), LiveContext{references, parameters},
            Format("{0} Lv.{1} - {2}", NameOf(perk->Id()), perk->Level(), Gear.Owner()->Name())));
        Run(_sequences.back());
    }
}

void GearPerkModule::OnModuleDestroy() {
    // Emptying the member first means that a repeated call finds nothing to stop a second time.
    for (const auto& sequence : std::exchange(_sequences, {})) {
        // Cancelled before the cleanup, so that the sequence isn't still running while its effects
        // are taken back.
        Cancel(sequence);
        sequence->Cleanup();
    }
}

}  // namespace ombrik

/*
 * On its first frame it hands its side, its place and a share of the summoner's power to the
 * troop's definition, then destroys its own object.
 */
#include "battlefield/structures/SummonedTroop.h"

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SummonedTroop, _troop, _powerShare)

void SummonedTroop::OnFirstFrame() {
    _troop->InstantiateAndInitializeTroop(IsAlly, SummonerPower * _powerShare, 1, 1, SuperHyperTier::None,
                                          Owner()->Position());
    Destroy(Owner(), 1);  // its smoke stays for a moment
}

}  // namespace ombrik

/*
 * Puts an icon under one of its anchors whenever the game enters a fight or the shop. Initialize
 * keeps one getter for each of the two phases, and Apply asks the matching one for an index in the
 * remote configuration.
 */
#include "run/hud/ABIconAnchor.h"

#include "common/utility/MiscUtility.h"
#include "framework/RemoteConfigService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(ABIconPositioningConfig, HealthCombatAnchorIndex, HealthStoreAnchorIndex,
         EnemyCountCombatAnchorIndex, EnemyCountStoreAnchorIndex, CurrencyCombatAnchorIndex,
         CurrencyStoreAnchorIndex)
DESCRIBE(ABIconAnchor, _icon, _anchors)

void ABIconAnchor::Initialize(AnchorGetter combatAnchor, AnchorGetter storeAnchor) {
    _combatAnchor = std::move(combatAnchor);
    _storeAnchor = std::move(storeAnchor);
    const auto phases = GameStateManager::Instance();
    phases->OnStateChanged.Add(this, &ABIconAnchor::Apply);
    // The current phase began before the subscription, so it is applied here by hand.
    Apply(phases->CurrentGameState());
}

void ABIconAnchor::Apply(GameState state) {
    if (state != GameState::Combat && state != GameState::Store) return;
    const auto& anchorOf = state == GameState::Combat ? _combatAnchor : _storeAnchor;
    int index = anchorOf(*GetRemoteConfiguration<ABIconPositioningConfig>());
    // A negative index leaves the icon where it is, without a warning.
    if (index < 0) return;
    if (!MiscUtility::IsInRangeOf(index, _anchors) || !_anchors[index]) {
        Log::Warning(Format("[ABIconAnchor] {0}: anchor index {1} is invalid, falling back to control.",
                            Name(), index),
                     this);
        index = 0;
    }
    // The list needs at least one anchor, since index 0 is the fallback and at() throws on an
    // empty list.
    _icon->SetParent(_anchors.at(index), false);
    _icon->SetLocalPosition({});
}

}  // namespace ombrik

/*
 * Slows and damages units while they stand in its area. Initialize stores the values and starts
 * the routine, which waits, treats the affected troops in every frame of the duration, releases
 * them and destroys the owner after the end animation. The list _slowedTroops records who carries
 * the slow, so that it is put on once at entering and taken off once at leaving or at the end.
 */
#include "battlefield/spells/Blizzard.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/statuses/Status.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/Routine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Blizzard, _initDuration, _endAnimationDuration, _initEvent, _startEvent, _endEvent)

void Blizzard::Initialize(const BlizzardData& data) {
    _data = data;
    // One status object serves all troops, and SetSlow removes the same one that it has added.
    _slowStatus = std::make_shared<Status>(StatusType::SLOW, -1.0f);
    GameStateManager::Instance()->OnStateChanged.Add(this, [this](GameState state) {
        if (state != GameState::Combat) Destroy(Owner());
    });
    StartRoutine(Blow());
}

Routine Blizzard::Blow() {
    _initEvent.Raise();
    if (_initDuration > 0) co_await wait::Seconds(_initDuration);
    _startEvent.Raise();
    // The step is added after the wait, so it is the time of the frame that is about to be
    // treated.
    for (float elapsed = 0; elapsed < _data.Duration; elapsed += static_cast<float>(Clock::DeltaTime())) {
        TroopHelper::ApplyOnTroops(true, _data.AffectedSides,
                                   [this](TroopController& troop) { Treat(troop); });
        co_await wait::NextFrame();
    }
    ReleaseAll();
    _endEvent.Raise();
    Destroy(Owner(), _endAnimationDuration);
}

void Blizzard::Treat(TroopController& troop) {
    // A size of 4 reaches 2 to either side, edges included.
    const bool isInside = std::abs(troop.Owner()->Position().X - Owner()->Position().X) <= _data.Size / 2;
    const auto slowed = std::ranges::find(_slowedTroops, &troop);
    if (isInside && slowed == _slowedTroops.end()) {
        _slowedTroops.emplace_back(&troop);
        SetSlow(troop, true);
    } else if (!isInside && slowed != _slowedTroops.end()) {
        _slowedTroops.erase(slowed);
        SetSlow(troop, false);
    }
    // Dealt in portions: 10 per second in a frame of 0.02 seconds is 0.2, so the sum hardly
    // depends on the frame rate.
    if (isInside) troop.HealthController->DamageThis(_data.DamagePerSecond * Clock::DeltaTime(), 1, nullptr);
}

void Blizzard::SetSlow(TroopController& troop, bool isSlow) {
    if (isSlow)
        troop.AddStatus(_slowStatus);
    else
        troop.RemoveStatus(_slowStatus);
    // A troop that cannot move gets the status without a change of speed.
    if (!troop.MovementController) return;
    auto& speed = troop.MovementController->ValueMultiplierHelper;
    if (isSlow)
        speed.AddMultiplier(this, _data.SlowFactor, OverwriteInstructions::AlwaysOverwrite);
    else
        speed.RemoveMultiplier(this);
}

void Blizzard::ReleaseAll() {
    // Empties the list before the loop, so the second call, from OnDestroyed, finds nothing left
    // to release. Troops that are gone by now are skipped.
    for (const auto& troop : std::exchange(_slowedTroops, {})) {
        if (troop) SetSlow(*troop, false);
    }
}

}  // namespace ombrik

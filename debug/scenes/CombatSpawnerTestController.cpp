#include "debug/scenes/CombatSpawnerTestController.h"

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "debug/simulator/FightSetup.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/WorldText.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(CombatSpawnerTestController::SpawnDetail, Code, SpawnObject, Level, IsActive, Num,
         SpawnIncrementTimer)
DESCRIBE(CombatSpawnerTestController, AllySpawnDetails, EnemySpawnDetails, _damagePerSecondReadout, _resetKey,
         ResetDamage)

void CombatSpawnerTestController::OnFirstFrame() { GameWorldStatsManager::Instance()->UnlimitedHealth(); }

void CombatSpawnerTestController::Update() {
    if (!IsInCombat()) return;
    SpawnDue(AllySpawnDetails, true);
    SpawnDue(EnemySpawnDetails, false);
    if (Input::IsKeyPressed(_resetKey)) ResetDamage();
    const auto step = static_cast<float>(Clock::DeltaTime());
    _timer += step;
    _totalTimer += step;
    if (_timer < 0.1f) return;
    _timer = 0;
    _damagePerSecondReadout->SetText(Format("DPS: {0:0.00}", _currentDamagePerSecond / _totalTimer));
}

void CombatSpawnerTestController::SpawnDue(std::vector<SpawnDetail>& details, bool isAlly) {
    const auto side = TroopHelper::GetCharacterManager(isAlly);
    for (SpawnDetail& detail : details) {
        const bool isTimeOver = detail.SpawnIncrementTimer > 0 &&
                                Clock::Time() - detail.LastSpawnTime >= detail.SpawnIncrementTimer;
        if (!detail.IsActive || !(isTimeOver || Input::IsKeyPressed(detail.Code))) continue;
        detail.LastSpawnTime = Clock::Time();
        for (int i = 0; i < detail.Num; ++i) {
            const float x = side->GetSideBound() + side->GetSideDirection() * 0.5f;
            Spawn(detail, isAlly, {x, side->GetYSpawn()});
        }
    }
}

Ref<TroopController> CombatSpawnerTestController::Spawn(const SpawnDetail& detail, bool isAlly, Vec2 place) {
    const auto unit = FightSetup::Send(*detail.SpawnObject, isAlly, detail.Level, place);
    unit->HealthController->OnHealthChanged.Add(this, &CombatSpawnerTestController::OnHealthChanged);
    return unit;
}

void CombatSpawnerTestController::OnHealthChanged(TroopHealthController& health, double) {
    _currentDamagePerSecond += health.LastHealth() - health.Health();
}

void CombatSpawnerTestController::ResetDamage() {
    const auto copy = Instantiate(_damagePerSecondReadout);
    copy->SetColor({0.9f, 0.2f, 0.2f, 1});
    copy->Owner()->SetPosition(_damagePerSecondReadout->Owner()->Position() - Vec3{0, 0.5f, 0});
    Destroy(copy->Owner(), 30);
    _currentDamagePerSecond = 0;
    _totalTimer = 0;
}

}  // namespace ombrik

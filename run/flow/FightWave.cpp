/*
 * Runs the combat of one fight up to its outcome and tidies the field afterwards. StartWave
 * listens for deaths and for the player's health, sends the enemies and waits on a task source,
 * which the handlers complete through SetOutcome. The plain wave counts deaths, while the
 * structure and boss waves watch for the fall of one unit, which has to stand before StartWave is
 * called. A victory goes on through FinishWon, and a defeat clears both sides.
 */
#include "run/flow/FightWave.h"

#include "battlefield/effects/Remains.h"
#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/stage/AllyManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHealthController.h"
#include "board/grid/GearGridController.h"
#include "common/haptics/HapticService.h"
#include "common/pooling/ResourceManager.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/flow/RunRecorder.h"
#include "run/flow/SlowMotion.h"
#include "run/flow/StructureSpawnWaveHook.h"
#include "run/generation/ChapterSetupController.h"
#include "run/generation/FightDetail.h"
#include "run/generation/FightRules.h"
#include "run/hud/MiniBossCollectableHead.h"

namespace ombrik {

// The handler keeps a bare pointer to the rule, which belongs to the fight. The wave holds both
// the handler and a share of the fight, so the pointer lasts as long as it is needed.
FightWave::FightWave(WaveSetting setting) : _setting(std::move(setting)) {
    if (const auto* rule = Fight().TryGetExtraFightRule<FightWaveEventComponent>())
        OnWaveFinished.Add(
            [rule](CompletionStatus status, int fight) { rule->OnWaveFinished(status, fight); });
}

Task<CompletionStatus> FightWave::StartWave(int fightIndex, bool isLastWave, CancellationToken run) {
    const auto self = shared_from_this();
    _isLast = isLastWave;
    const auto analytics = GetGameplayAnalyticsService();
    if (analytics) analytics->StartWave(fightIndex, isLastWave);
    NotificationEventData data;
    data.SetValue("wave", std::shared_ptr<IWave>(self));
    GetNotificationService()->Notify(NotificationGameplay::WaveStarted, data);
    if (const auto board = GearGridController::Instance()) board->MuteGearRotation(false);

    // A source can be completed only once, and a revive may start the same wave again, so each
    // start makes a new one. It must exist before the handlers are connected: SetOutcome does
    // nothing without it.
    _onStatusChanged.emplace();
    const Task<CompletionStatus> status = _onStatusChanged->Task();
    ScopedConnection kills = _setting.EnemyManager->OnCharacterKilled.Add(
        [this](TroopController& unit) { OnCharacterKilled(unit); });
    ScopedConnection health =
        _setting.StatsManager->OnHealthChanged.Add([this](int health) { OnHealthChanged(health); });
    if (const auto chapter = ChapterSetupController::Instance()) chapter->EnterFightMusic();
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    _totalSpawned = _setting.EnemyManager->StartFight(_setting.Fight, SpawnedStructure(), SpawnOrigin());
    // Without any enemies the fight is won at once.
    if (_totalSpawned == 0 && EndsWithItsEnemies() && !Fight().IsEndless)
        SetOutcome(CompletionStatus::SUCCESS);
    // The callback has its own copy of the source, since the member is emptied after the combat.
    // Cancelling makes the wait below throw, so neither the notification of the end nor
    // OnWaveFinished follows.
    const auto cancelling = run.Register([source = *_onStatusChanged] { source.TrySetCancelled(); });
    const CompletionStatus outcome = co_await status;
    _onStatusChanged.reset();
    kills = {};  // deaths from now on don't count
    health = {};
    if (outcome == CompletionStatus::SUCCESS) GameProgressManager::Instance()->NoteVictory();

    data.SetValue("status", outcome);
    GetNotificationService()->Notify(NotificationGameplay::WaveFinished, data);
    BaseGameContext::Get<ProjectileService>()->DespawnAll();
    if (outcome == CompletionStatus::SUCCESS) {
        co_await FinishWon(fightIndex, isLastWave, run);
    } else {
        _setting.EnemyManager->ClearNow(true);
        _setting.AllyManager->ClearNow(false);
    }
    OnWaveFinished.Raise(outcome, Fight().FightIndex());
    co_return outcome;
}

Task<> FightWave::FinishWon(int fightIndex, bool isLastWave, CancellationToken run) {
    // An enemy may have taken the last heart just after the victory. The next fight needs one that can be lost.
    if (_setting.StatsManager->CurrentHealth() < 1) _setting.StatsManager->Heal(1);
    // The enemies that fall here aren't added to the number killed, because StartWave has already
    // dropped its connection to their deaths.
    _setting.EnemyManager->OnFightFinished();
    _setting.AllyManager->OnFightFinished();
    run.ThrowIfCancelled();
    HapticService::Play(HapticIntensity::Success);
    GameStateManager::Instance()->SetGameState(GameState::Transition);
    // After the last fight Gameplay::WinFight goes on, with a slow motion of its own.
    if (isLastWave) co_return;
    if (HasFelledGiant() && Display::IsOpen()) {
        // Measured in real time, since the slow motion would stretch a delay in game time.
        constexpr double moment = Remains::FallSeconds + 1.4;
        PlaySlowMotion(_setting.AllyManager);
        co_await tasks::DelayRealtime(moment, run);
    }
    if (const auto analytics = GetGameplayAnalyticsService())
        analytics->WinWave(fightIndex, false, EnemyMiniBossController::MiniBossThisWave,
                           EnemyMiniBossController::MiniBossDefeatedThisWave);
    GameProgressManager::Instance()->OnWinWave();
    if (!_isSkipping) co_await tasks::Delay(2, run);
}

void FightWave::SetOutcome(CompletionStatus outcome) {
    if (_onStatusChanged) _onStatusChanged->TrySetResult(outcome);
}

void FightWave::OnHealthChanged(int health) {
    if (health < 1) SetOutcome(CompletionStatus::FAIL);
}

void FightWave::CountKill(const TroopController& unit) {
    if (unit.Data.DamageWhenReachingOtherSide > 0)
        _setting.Fight->SetNumberKilled(_setting.Fight->NumberKilled() + 1);
}

// Victory needs both counts used up. With 3 enemies the third death brings _totalSpawned to 0. If
// a unit outside that number has fallen too, 0 is reached one death early, and NumSpawnsRemaining
// keeps the fight open while an enemy is still to land.
void FightWave::OnCharacterKilled(TroopController& unit) {
    --_totalSpawned;
    CountKill(unit);
    if (_setting.EnemyManager->NumSpawnsRemaining() < 1 && _totalSpawned < 1)
        SetOutcome(CompletionStatus::SUCCESS);
}

// During the combat this sets the outcome, and FinishWon then leaves out its pause of two seconds.
// At other times the status isn't used: the structure is killed, if there is one.
void FightWave::SkipWave(CompletionStatus status) {
    _isSkipping = true;
    if (_onStatusChanged)
        SetOutcome(status);
    else if (const auto structure = SpawnedStructure())
        structure->HealthController()->KillThis();
}

// Structures

Ref<EnemyStructureController> StructureWave::SpawnedStructure() const {
    return _structure->SpawnedStructure();
}

// Leaves out the base method, so the deaths of other enemies are counted but end nothing. Unit and
// structure are separate components, hence the comparison of their owners.
void StructureWave::OnCharacterKilled(TroopController& unit) {
    CountKill(unit);
    const auto structure = SpawnedStructure();
    if (!structure || structure->Owner() != unit.Owner()) return;
    _hasGotThrough = unit.HasGotThrough();
    if (!_hasGotThrough) return OnStructureKilled();
    // The fight counts as won though nobody has beaten the boss. HasFelledGiant then says no, and
    // BossWave drops no head.
    if (!_isLast) return SetOutcome(CompletionStatus::SUCCESS);
    // A boss who reaches the castle in the last fight takes it, however many hearts are left.
    _setting.StatsManager->TakeDamage(_setting.StatsManager->CurrentHealth());
    SetOutcome(CompletionStatus::FAIL);
}

// Uses SetOutcome where StructureWave uses SkipWave, so the pause at the end of FinishWon is kept
// after a boss.
void BossWave::OnStructureKilled() {
    EnemyMiniBossController::MiniBossDefeatedThisWave = true;
    SetOutcome(CompletionStatus::SUCCESS);
}

Task<CompletionStatus> BossWave::StartWave(int fightIndex, bool isLastWave, CancellationToken run) {
    const auto self = shared_from_this();
    // Stays alive through the whole combat, because its connection to the boss's death ends with
    // it.
    const MiniBossHeadDrop head(SpawnedStructure());
    const auto outcome = co_await FightWave::StartWave(fightIndex, isLastWave, run);
    if (!_hasGotThrough) head.DropIfWon(outcome);
    co_return outcome;
}

MiniBossHeadDrop::MiniBossHeadDrop(const Ref<EnemyStructureController>& structure) {
    const auto boss = structure.As<EnemyMiniBossController>();
    if (!boss || !boss->HeadSpawnTransform()) return;
    _headSprite = boss->HeadSprite();
    _position = boss->HeadSpawnTransform()->Position();
    // Owed from his fall on: the app may end before the head comes out of the dust.
    _fall = boss->Owner()->GetComponent<TroopController>()->OnCharacterKilled.Add([](TroopController& unit) {
        if (const auto run = RunRecorder::Current(); run && !unit.HasGotThrough()) run->AddChest();
    });
}

// TrophyWaveHook reads the flag that is set here to decide whether there is a trophy to wait for.
void MiniBossHeadDrop::DropIfWon(CompletionStatus outcome) const {
    if (outcome != CompletionStatus::SUCCESS || !_headSprite) return;
    EnemyMiniBossController::MiniBossDefeatedThisWave = true;
    if (const auto head = ResourceManager::SpawnFromPool("MiniBossHead", _position))
        head->GetComponent<MiniBossCollectableHead>()->Initialize(_headSprite, false, nullptr);
}

}  // namespace ombrik

/*
 * Runs the enemy side of a fight. StartFight shares out the coins and starts routines: a normal
 * fight schedules its whole list at once, an endless one builds and schedules wave after wave.
 * Each enemy waits in its own routine until its time, or the damage to a structure, lets it out,
 * then falls in and counts as spawned when its falling troop reports so. Two more routines shorten
 * empty pauses and break a stalemate. They share _timesToCome, _ahead and the counters, which
 * StartFight resets; OnFightFinished stops the routines and clears the list.
 */
#include "run/flow/EnemyManager.h"

#include <algorithm>
#include <limits>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/FallingTroopController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHealthController.h"
#include "battlefield/units/TroopHelper.h"
#include "board/grid/GearGridController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/utility/MiscUtility.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/skills/CurrencyService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Scene.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/FightDetail.h"
#include "run/generation/TroopSetSO.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(EnemyManager)

namespace {

constexpr float OriginDepth = 5.5f;
constexpr int BehindUnits = -5499;   // sorting order of enemies that come out of a gate, behind all others
constexpr float LongestFight = 180;  // seconds
constexpr double LongestPause = 2;   // seconds of a fight without anybody to fight

// The production of the player's board, in units per second.
float TroopProduction() {
    // Stays 0 without a board or without spawner gears, which DelayMultiplier takes as no change
    // of the delays.
    float production = 0;
    if (const auto board = GearGridController::Instance()) {
        board->ForEachGear([&](GearController& gear) {
            if (const auto* spawner = dynamic_cast<GearTroopSpawnerController*>(&gear))
                production += spawner->RawProductionValue();
        });
    }
    return production;
}

// Enemies come faster to a board that produces much.
float DelayMultiplier(const FightDetail& fight) {
    // With the default base of 5, a production of 10 halves the delays; a production of 4 would
    // give 1.25 and is capped at 1, so a weak board never slows the enemies down. The test for 0
    // also keeps the division valid.
    const float production = TroopProduction();
    if (fight.SkipProductionBasedDelayMultiplier || production <= 0) return 1;
    return std::min(GetRemoteConfiguration<WaveGenerationConfig>()->BaseSpawnDelayMultiplier / production,
                    1.0f);
}

}  // namespace

float EnemyManager::GetSideBound() const { return CameraManager2D::Instance()->GetRightBound(); }

// A fight

int EnemyManager::StartFight(std::shared_ptr<FightDetail> fight, Ref<EnemyStructureController> structure,
                             std::optional<Vec3> spawnOrigin) {
    const auto state = GameStateManager::Instance();
    // Removing first keeps a single subscription, however many fights this manager starts.
    state->OnStateChanged.Remove(this, &EnemyManager::OnGameStateChanged);
    state->OnStateChanged.Add(this, &EnemyManager::OnGameStateChanged);
    _activeFight = fight;
    // Times and a lead left from the fight before would bring the new enemies too early.
    _timesToCome.clear();
    _ahead = 0;
    // Has to come before the list is cleared for a mini boss, since the number of enemies divides
    // the coins, and before Join, which sets the shares to zero.
    ShareCoins(*fight);
    _numFalling = 0;
    const int number = static_cast<int>(fight->Enemies.size());
    Source source{structure, spawnOrigin};
    const bool isMiniBoss = structure.As<EnemyMiniBossController>() != nullptr;
    if (isMiniBoss) fight->Enemies.clear();
    if (structure) {
        Join(*structure);
        source.Origin = structure->SpawnTransform()->Position();
    }
    // Both kinds of origin, the structure's and the one passed in, get the same depth.
    if (source.Origin) source.Origin->Z = OriginDepth;
    // The shares add up to the coins again: 17 coins for 5 enemies are 2 + 5 * 3. After Join the
    // sum is 0, as the structure holds the value.
    _unspawnedCoinValue = _valueRemainder + number * _valuePerKill;
    fight->SetNumberKilled(0);

    if (fight->Enemies.empty()) {
        if (!isMiniBoss) _numSpawnsRemaining = 0;
    } else if (fight->IsEndless) {
        // Each landing counts this down, so the largest int keeps an endless fight from looking
        // finished.
        _numSpawnsRemaining = std::numeric_limits<int>::max();
        StartRoutine(SpawnEndlessly(source));
    } else {
        _numSpawnsRemaining = number;
        const float multiplier = DelayMultiplier(*fight);
        const float longest = std::ranges::max(fight->Enemies, {}, &EnemyDetail::Delay).Delay;
        // The longest delay is scaled like the single delays, so that their ratio in SpawnEnemies
        // stays between 0 and 1. ShortenPauses follows because it lasts only while _timesToCome
        // has entries, and this call fills it.
        SpawnEnemies(source, {.Multiplier = multiplier, .MaximumDelay = longest * multiplier});
        StartRoutine(ShortenPauses());
    }
    StartRoutine(StormTheCastle());
    OnFightStarted.Raise(*fight);
    return _numSpawnsRemaining;
}

// In a fight with a structure its fall brings all coins, and the other enemies bring none.
void EnemyManager::Join(EnemyStructureController& structure) {
    // Needs _activeFight to be set already, for the value of the structure.
    const auto unit = structure.Owner()->GetComponent<TroopController>();
    AddCharacterToList(*unit);
    unit->KillValue = _activeFight->ValueOfFight;
    _valuePerKill = _valueRemainder = 0;
    if (unit->CombatController) structure.DamageWhenNoAllies = false;
}

void EnemyManager::ShareCoins(const FightDetail& fight) {
    const int coins = FloorToInt(GetBlessingsService()->Increase(
        BlessingType::Currency, GetCurrencyService()->GetSkillPower(SkillID::Income) + fight.ValueOfFight));
    // A fight without enemies would otherwise divide by zero.
    const int number = std::max(static_cast<int>(fight.Enemies.size()), 1);
    _valuePerKill = coins / number;
    _valueRemainder = coins % number;
}

void EnemyManager::OnGameStateChanged(GameState state) {
    // Enemies that are still to come belong to the lost attempt.
    if (state == GameState::FailGame) StopAllRoutines();
}

void EnemyManager::OnFightFinished() {
    const auto scene = Owner()->GetScene();
    if (!scene || !scene->IsLoaded()) return;
    CharacterManager::OnFightFinished();
    // Ends the waiting SpawnLater routines too, so nobody new comes out after the fight.
    StopAllRoutines();
    for (std::size_t i = AllCharacters().size(); i-- > 0;) {
        const auto unit = AllCharacters()[i];
        Forget(i);
        if (!unit) continue;
        // A random delay of up to a quarter of a second spreads the deaths over several frames.
        Tween::DelayedCall(Random::Shared().Float(0, 0.25f), [unit] {
            unit->HealthController->KillThis();
        }).BindTo(unit);
    }
    // The fight is taken out of the member before the event, so a listener may start the next one
    // without losing it, and a second call raises nothing.
    if (const auto fight = std::exchange(_activeFight, nullptr)) OnFightEnded.Raise(*fight);
}

// Its enemies

void EnemyManager::SpawnEnemies(const Source& source, const Schedule& schedule) {
    const float offset = _activeFight->SpawnDelayOffset;
    float steps = 0;
    int index = 0;
    for (const EnemyDetail& enemy : _activeFight->Enemies) {
        steps += schedule.Multiplier;
        // In steps, a multiplier of 0.5 lets enemies without a delay of their own come after 0.5,
        // 1 and 1.5 seconds. Otherwise it scales each delay, so 8 seconds become 4.
        const float delay = schedule.IsInSteps ? steps + enemy.Delay : enemy.Delay * schedule.Multiplier;
        // Damage to the structure can replace waiting. With a maximum of 5 seconds, an enemy due
        // after 1 second also comes once health is at 0.8 or less, and the last one at 0. Without
        // a structure the -1 stands for no threshold.
        const float threshold =
            source.Structure && schedule.MaximumDelay > 0 ? 1 - delay / schedule.MaximumDelay : -1;
        // The first enemies take the remainder, one coin each: 17 coins for 5 enemies become 4, 4,
        // 3, 3, 3.
        const int coins = _valuePerKill + (index++ < _valueRemainder ? 1 : 0);
        const double time = Clock::Time() + delay + offset;
        _timesToCome.insert(time);
        StartRoutine(SpawnLater(enemy, coins, time, threshold, source));
    }
}

// Whoever beats enemies faster than they come doesn't wait for each of them: the next one comes, and all others that much
// earlier.
Routine EnemyManager::ShortenPauses() {
    // The waiting time adds up over the whole fight and isn't reset when an enemy appears; once it
    // is above the limit, each empty moment calls the next enemy at once.
    for (double waited = 0; !_timesToCome.empty(); co_await wait::NextFrame()) {
        // An enemy in the air isn't in the list yet, so it is checked separately.
        if (_numFalling > 0 || !AllCharacters().empty()) continue;
        waited += Clock::DeltaTime();
        // At time 20, with enemies due at 26 and 30, the lead becomes 6: the first comes now, the
        // second at 24. The maximum keeps a lead once given from shrinking.
        if (waited > LongestPause) _ahead = std::max(_ahead, *_timesToCome.begin() - Clock::Time());
    }
}

// Enemy and source are taken by value, because the routine outlives the loop that starts it and
// the fight's list may be rebuilt while it waits.
Routine EnemyManager::SpawnLater(EnemyDetail enemy, int coins, double time, float healthThreshold,
                                 Source source) {
    co_await wait::Until([&] {
        return Clock::Time() + _ahead >= time ||
               (source.Structure &&
                source.Structure->HealthController()->GetHealthPercentage() <= healthThreshold);
    });
    // Takes out one entry at most, even if two enemies share a time, and does so before the combat
    // check, so an enemy that no longer comes doesn't stay in the schedule.
    _timesToCome.extract(time);
    if (IsInCombat()) Spawn(enemy, coins, source);
}

// Falling enemies count as attackers already; bosses, structures and the dead don't.
int EnemyManager::NumAttackers() const {
    const auto fights = [](const auto& enemy) {
        return enemy && enemy->IsAlive() && !TroopHelper::IsBossOrStructure(*enemy);
    };
    return _numFalling + static_cast<int>(std::ranges::count_if(AllCharacters(), fights));
}

void EnemyManager::Spawn(const EnemyDetail& enemy, int coins, const Source& source) {
    const auto falling =
        enemy.Character->InstantiateAndInitializeFallingTroop(false, enemy.Power, 1, 1, SuperHyperTier::None);
    const bool isNearCenter = enemy.Character->ShouldSpawnNearCenter(false);
    if (!source.Origin) {
        const Vec2 place = isNearCenter ? GetSpawnPositionNearCenter() : GetSpawnPositionAwayFromLast();
        falling->Owner()->SetPosition(place);
        falling->OverrideYPosition(place.Y);
        falling->LeapIn();
        // An enemy that leaps in from the side is worth at least one coin. Those with an origin
        // keep a share of 0, which fights with a structure rely on.
        coins = std::max(coins, 1);
    } else {
        falling->Owner()->SetPosition(*source.Origin);
        if (source.Structure) {
            // From a structure the enemy stays at the height of its origin; from a gate without
            // one it spreads over the field and is drawn behind the others.
            falling->OverrideYPosition(source.Origin->Y);
        } else {
            falling->OverrideYPosition(isNearCenter ? GetYSpawnNearCenter() : GetYSpawnAwayFromLast());
            falling->GuaranteeUpwardArc();
            falling->OverrideSortingOrder(BehindUnits);
        }
    }
    ++_numFalling;
    falling->OnThrown.Add(this, [this] { OnEnemyThrown.Raise(); });
    // Coins and beast flag are captured by value, since the enemy passed in may be gone when the
    // troop lands. Until then the enemy counts both as falling and as still to spawn.
    falling->OnSpawned.Add(this, [this, coins, isBeast = enemy.IsBeast](TroopController& unit) {
        unit.KillValue = coins;
        if (isBeast) unit.ActivateBeastMode();
        --_numSpawnsRemaining;
        --_numFalling;
        _unspawnedCoinValue -= coins;
    });
}

Routine EnemyManager::SpawnEndlessly(Source source) {
    // Holding the fight here keeps it alive for the two rule pointers, even after OnFightFinished
    // has emptied _activeFight.
    const auto fight = _activeFight;
    const auto* spawning = fight->TryGetExtraFightRule<FightSpawningComponent>();
    const auto* power = fight->TryGetExtraFightRule<FightEnemyPowerComponent>();
    for (int wave = 0; IsInCombat(); ++wave) {
        NewWaveStarted.Raise(wave);
        OverrideTroops(*fight, wave);
        const float betweenUnits = spawning ? spawning->GetDelayBetweenUnits() : 0;
        const float pause = spawning ? spawning->GetDelayBetweenWaves(wave)
                                     : FightSpawningComponent::DELAY_BETWEEN_UNITS_DEFAULT;
        if (power) {
            // Must follow OverrideTroops, which refills the list, from a troop set with plain
            // FightGearPower; a factor applied earlier would be lost there.
            for (EnemyDetail& enemy : fight->Enemies) enemy.Power *= power->GetPowerEvolution(wave);
        }
        // The wait grows with the coming wave: a pause of 5, 10 enemies and 0.5 between them make
        // 10 seconds.
        const float time = pause + betweenUnits * static_cast<float>(fight->Enemies.size());
        float timer = 0;
        // Waits at least one frame for each wave, so delays of zero can't turn the outer loop into
        // one that never yields.
        do {
            co_await wait::NextFrame();
            timer += static_cast<float>(Clock::DeltaTime());
            // The lower bound avoids a division by zero. The last progress can lie slightly above
            // 1, while the remaining time stops at 0.
            WaveDelayUpdated.Raise(timer / std::max(time, 0.01f), std::max(time - timer, 0.0f));
        } while (timer < time);
        SpawnEnemies(source, {.Multiplier = betweenUnits, .MaximumDelay = betweenUnits, .IsInSteps = true});
    }
}

// A weak board that always has a unit in their way would hold the enemies for ever, and a gate would stand for ever before
// a board that can't break it. So after some time nothing stops them, and buildings crumble: in endless fights within a
// minute, which whoever is too weak doesn't hold. Where the player has a tower, too, the enemies stay with it, and the weaker
// of the two falls first.
Routine EnemyManager::StormTheCastle() {
    // A building that isn't healed falls after about 60 checks in an endless fight and 10 in
    // others.
    const double crumbling = _activeFight->IsEndless ? 1.0 / 60 : 0.1;  // of a building's health, each second
    for (co_await wait::Seconds(LongestFight); IsInCombat(); co_await wait::Seconds(1)) {
        // Asked again each second, because the tower can fall meanwhile; then the enemies are
        // released too. An empty reference is skipped in the loop.
        const Ref<TroopController> tower = GetSiegeTowerService()->PlayerTower();
        auto units = AllCharacters();  // a copy: whoever falls leaves the list
        units.push_back(tower);
        for (const auto& unit : units) {
            if (!unit) continue;
            if (TroopHelper::IsStructure(*unit))
                unit->HealthController->IncrementHealth(-crumbling * unit->HealthController->MaxHealth());
            else if (!tower && !unit->BelongsToAllies(TroopController::Possession::Lasting))
                unit->StopForNobody();
        }
    }
}

void EnemyManager::OverrideTroops(FightDetail& fight, int wave) {
    const auto* rule = fight.TryGetExtraFightRule<EnemiesWaveSpawnComponent>();
    // Without this rule the fight keeps its list as it is.
    if (!rule) return;
    std::vector<EnemyDetail> candidates;
    if (const auto set = rule->GetTroopSet()) {
        // The set's evolution runs over a number of waves: with 20 of them, wave 5 is at 0.25, and
        // from wave 20 on it stays at 1.
        const float percent =
            std::clamp(static_cast<float>(wave) / static_cast<float>(rule->GetTroopSetEvolutionWaveSample()),
                       0.0f, 1.0f);
        for (const auto& spawn : set->EnemySpawns) {
            if (spawn.IsInPercent(percent))
                candidates.push_back({.Character = spawn.Enemy, .Power = fight.FightGearPower});
        }
    } else {
        // A copy is needed, because the list is cleared before the draw.
        candidates = fight.Enemies;
    }
    fight.Enemies.clear();
    // There is nothing to draw from, so this wave stays empty.
    if (candidates.empty()) return;
    // Draws with repetition, so the wave can be larger than the list of candidates.
    for (int i = rule->GetNumberOfEnemies(wave); i > 0; --i)
        fight.Enemies.push_back(MiscUtility::GetRandom(candidates));
}

// Their deaths

void EnemyManager::AddCharacterToList(TroopController& unit) {
    // A unit added twice would otherwise report its death twice; this also drops an old
    // subscription when reports are switched off.
    unit.OnCharacterKilled.Remove(this, &EnemyManager::ReportKill);
    if (ReportsKills) unit.OnCharacterKilled.Add(this, &EnemyManager::ReportKill);
    CharacterManager::AddCharacterToList(unit);
}

void EnemyManager::Ignore(TroopController& unit) {
    CharacterManager::Ignore(unit);
    // The later death of an ignored unit must not count as a kill.
    unit.OnCharacterKilled.Remove(this, &EnemyManager::ReportKill);
}

void EnemyManager::ReportKill(TroopController& unit) {
    const auto bus = GetNotificationService();
    const auto scene = Owner()->GetScene();
    // Whoever got through wasn't beaten, and deaths while the scene is unloading aren't kills
    // either.
    if (unit.HasGotThrough() || !bus || !scene || !scene->IsLoaded()) return;
    NotificationEventData data;
    data.SetValue("type", unit.Data.TroopCategory);
    // Without the service the key is left out; with it but without a current mode the value is
    // false.
    if (const auto modes = BaseGameContext::TryGet<GameplayService>()) {
        const auto mode = modes->GetCurrentMode();
        data.SetValue("isBossLevel", mode && mode->Kind() == GameplayMode::Boss);
    }
    data.SetValue("isMiniBoss", unit.Troop && unit.Troop->IsMiniBoss);
    bus->Notify(NotificationGameplay::EntityKilled, data);
}

}  // namespace ombrik

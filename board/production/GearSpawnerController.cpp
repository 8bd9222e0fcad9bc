/*
 * Collects energy from pushes, releases something when the requirement is filled, and shows the
 * production that results. In combat the rotation module passes pushes to TakeEnergyTick, which
 * counts _currentNumber down; at zero DoSpawn starts DelaySpawn, which may wait for targets before
 * it calls DoSpawnAction. UpdateProduction derives the energy per tick from the gear's chain.
 * Changes merely set _pendingValueUpdate, and LateUpdate does the recalculation. Remote
 * configuration chooses between a model with power loss and one without, which differ in how
 * energy counts and when a release starts.
 */
#include "board/production/GearSpawnerController.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/targeting/TargetingService.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearStatModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/modules/SpawnerMergeModule.h"
#include "board/production/BoardForecast.h"
#include "board/production/ProductionChangeLabel.h"
#include "board/production/ProductionDisplayModule.h"
#include "board/production/ProductionVariants.h"
#include "board/production/SpawnerProductionCalculator.h"
#include "common/components/AudioSourceVariable.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearSpawnerReferenceContainer, (SpawnObject, Optional), (FillSprite, Optional), ValueDisplayRoot,
         (ValueDisplayAnimator, Optional), SpawnTransform, (SpawnSource, Optional), ValueDisplayText,
         LowProductionColor, HighProductionColor, HighProductionTextScale, (ChangeLabel, Optional),
         (LockObject, Optional), (SpawnerVfxRoot, Optional))
DESCRIBE(GearSpawnerController, ProductionLocked, ResetProgressBetweenFights, _fillSpriteYRemap)

namespace {

const ResetHook reset([] { GearSpawnerController::OnAnyProductionFeedback.RemoveAll(); });

// If the requirement is smaller, each tick releases a fixed number.
constexpr float SmallestRequirement = 0.1f;
constexpr int SmallRequirementBurst = 5;

// Without a manager the state counts as Pregame, so pushes give no energy then.
GameState CurrentState() {
    const auto states = GameStateManager::Instance();
    return states ? states->CurrentGameState() : GameState::Pregame;
}

// With power loss, the external multiplier is left out of ticks and calculations, and a release
// starts in the frame of the push. Otherwise ticks are multiplied and the release starts a frame
// later.
bool UsesPowerLoss() { return GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula; }

}  // namespace

void SpawnerRotationModule::Rotate(float rotation, const Ref<GearPeg>& previousPeg, bool isAccepted) {
    GearRotationModule::Rotate(rotation, previousPeg, isAccepted);
    if (CurrentState() != GameState::Combat || !_spawner.CurrentPeg()) return;
    // Only a push that comes from a peg with a gear on it brings energy; other rotations just turn
    // the gear.
    if (previousPeg && previousPeg->GearDisplay()) _spawner.TakeEnergyTick();
}

std::unique_ptr<GearMergeModule> GearSpawnerController::CreateMergeModule() {
    return std::make_unique<SpawnerMergeModule>(*this);
}

// This module links pushes to the production: without it the gear would turn but gather nothing.
std::unique_ptr<GearRotationModule> GearSpawnerController::CreateRotationModule() {
    return std::make_unique<SpawnerRotationModule>(*this);
}

void GearSpawnerController::OnCreated() {
    GearController::OnCreated();
    _spawnerData.LimitLock = -1;  // no limit, unless its balancing row sets one
    if (const auto* data = GetDataProvider()->Gears().TryGet<SpawnerComponent>(gearName))
        _spawnerData = *data;
    // The methods below use this container without a null test, so the gear's object must have
    // one.
    _parts = Owner()->GetComponent<GearSpawnerReferenceContainer>();
    _displayModule = std::make_unique<ProductionDisplayModule>(*this, _fillSpriteYRemap);
}

void GearSpawnerController::PostInitialize() {
    GearController::PostInitialize();
    // A fill sprite without a picture of its own borrows that of the display icon.
    if (_parts->FillSprite && !_parts->FillSprite->Sprite() && baseReferenceContainer->DisplayIcon)
        _parts->FillSprite->SetSprite(baseReferenceContainer->DisplayIcon->Sprite());
    StatsModule().Stats().onStatChanged.Add(this, [this](StatNames stat, double) {
        if (stat != StatNames::PRODUCTION_REQUIREMENT && stat != StatNames::PRODUCTION_COOLDOWN) return;
        // Keeps the share that is still missing, and must be read before the restart overwrites
        // the numbers. With 30 of 40 missing the share is 0.75, so a new requirement of 20 leaves
        // 15 missing.
        const float missing = _fullNumber > 0 ? _currentNumber / _fullNumber : 1;
        RestartRequirement();
        if (!ResetProgressBetweenFights) _currentNumber *= missing;
        _pendingValueUpdate = true;
    });
    // The requirement comes first, because RestartProduction reads the progress for the fill and
    // restarts the requirement itself only if progress is reset between fights.
    RestartRequirement();
    RestartProduction(CurrentState());
}

void GearSpawnerController::OnDestroyed() {
    GearController::OnDestroyed();
    // The gear can be destroyed before it was initialized, and then the visual module must not be
    // touched.
    if (IsInitialized()) VisualModule().KillProductionTextScaleTween();
}

float GearSpawnerController::RequiredNumber() const {
    return static_cast<float>(StatsModule().GetStatValue(StatNames::PRODUCTION_REQUIREMENT));
}
float GearSpawnerController::Cooldown() const {
    const auto cooldown = static_cast<float>(StatsModule().GetStatValue(StatNames::PRODUCTION_COOLDOWN));
    // A speed blessing of 2 turns 3 seconds into 1.5. The result 0 means that there is no
    // cooldown, also for negative stats.
    return cooldown > 0 ? cooldown / GearSpinnerController::SpeedBlessing() : 0;
}
bool GearSpawnerController::IsActiveProducer() const { return CurrentPeg() && !LockModule().IsFrozen(); }

float GearSpawnerController::RoundToDisplayPrecision(float value) const {
    // The number of outputs comes in before the rounding: 0.333 with two outputs gives 0.67, not
    // 0.66.
    return Round(GetProductionDisplayValue(value) * 100) / 100;
}

// Bonuses

void GearSpawnerController::AddExternalProductionModifier(const Ref<Object>& source,
                                                          float additionalMultiplier) {
    auto& all = _allExternalProductionMultipliers;
    // Each source has one entry. Adding it again is ignored even with another value, so a changed
    // bonus has to be removed first.
    if (std::ranges::find(all, source, &std::pair<Ref<Object>, float>::first) != all.end()) return;
    all.emplace_back(source, additionalMultiplier);
    RefreshExternalProductionMultiplier();
}

void GearSpawnerController::RemoveExternalProductionMultiplier(const Ref<Object>& source) {
    const auto isFromIt = [&](const auto& entry) { return entry.first == source; };
    if (std::erase_if(_allExternalProductionMultipliers, isFromIt) > 0) RefreshExternalProductionMultiplier();
}

void GearSpawnerController::RefreshExternalProductionMultiplier() {
    float sum = 1;
    for (const auto& modifier : _allExternalProductionMultipliers) sum += modifier.second;
    // Modifiers add up instead of multiplying, and can't push production below its base: -0.4 and
    // 0.1 would give 0.7, which becomes 1.
    _externalProductionMultiplier = std::max(sum, 1.0f);
    _pendingValueUpdate = true;
}

// Energy and releases

void GearSpawnerController::TakeEnergyTick() {
    const bool usesPowerLoss = UsesPowerLoss();
    // Two spinners often push just a cooldown apart: without half a frame of margin, rounding would decide whether that counts.
    const bool isOnCooldown = _currentCooldown > Clock::DeltaTime() / 2;
    // At 60 frames per second the margin is about 0.008 seconds. The lock stops energy only in the
    // model with power loss; in the other one energy still gathers, and DelaySpawn holds back the
    // release.
    if (LockModule().IsFrozen() || ProductionLocked || isOnCooldown || (usesPowerLoss && _isLocked)) return;
    // Counts down: with a requirement of 10 and 4 per tick it goes 10, 6, 2, -2, and the value
    // below zero is the surplus.
    _currentNumber -= usesPowerLoss ? _energyPerTick : _energyPerTick * _externalProductionMultiplier;
    _targetFillValue = RequiredNumber() > 0 ? 1 - _currentNumber / RequiredNumber() : 1;
    if (!usesPowerLoss) {
        StartRoutine(DelaySpin());
        return;
    }
    // While a release waits, the fills are not taken, so the surplus keeps growing here. DelaySpin
    // takes them even then, and they are lost.
    if (_currentNumber <= 0 && !_pendingLaunch) DoSpawn(TakeWholeFills());
    ShowTick();
}

float GearSpawnerController::Gathered01() const {
    return RequiredNumber() > 0 ? Clamp01(1 - _currentNumber / RequiredNumber()) : 0;
}

void GearSpawnerController::SetGathered01(float part) {
    // Up to two fills can be set: 1.5 at a requirement of 10 stores -5, so the next accepted tick
    // releases and still keeps the surplus.
    _currentNumber = RequiredNumber() * (1 - Clamp(part, 0, 2));
}

// In the usual model of production the release comes one frame later.
Routine GearSpawnerController::DelaySpin() {
    co_await wait::NextFrame();
    // Several ticks in one frame each start this routine. The first one takes the fills of all of
    // them, and the others normally find a positive number and only show the tick.
    if (_currentNumber <= 0) {
        const int fills = TakeWholeFills();
        if (!_pendingLaunch) DoSpawn(fills);
    }
    ShowTick();
}

void GearSpawnerController::ShowTick() {
    // Calculated again because taking the fills has changed the number: the emblem drops from full
    // to the rest.
    _targetFillValue = RequiredNumber() > 0 ? 1 - _currentNumber / RequiredNumber() : 1;
    if (const auto& animator = baseReferenceContainer->Anim) animator->SetTrigger("Boop");
}

// Returns how often the energy fills the requirement. The rest is kept for the next release.
int GearSpawnerController::TakeWholeFills() {
    const float required = RequiredNumber();
    // For a tiny requirement the division would give huge or infinite counts. The number is not
    // refilled in that case, so it stays at or below zero and the next tick releases again.
    int fills = SmallRequirementBurst;
    if (required > SmallestRequirement) {
        // With a requirement of 10 and -23 left, floor(2.3) + 1 = 3 fills are taken and -23 + 30 =
        // 7 are missing for the next one. At exactly 0 it is one fill, and the full 10 are missing
        // again.
        const float missing = std::floor(-_currentNumber / required) + 1;
        fills = std::max(ToInt(missing), 1);
        _currentNumber += missing * required;
        // The numbers are too large for exact sums: begins with a full requirement.
        if (!(_currentNumber > 0 && _currentNumber <= required)) _currentNumber = required;
        if (GetRemoteConfiguration<ABProductionCap>()->UseProductionCap) {
            // The cap drops the surplus, but only the model without power loss is also cut to a
            // single release.
            _currentNumber = required;
            if (!UsesPowerLoss()) fills = 1;
        }
    }
    // With a cooldown one release goes out per push, although all fills were taken off above.
    return Cooldown() > 0 ? 1 : fills;
}

void GearSpawnerController::DoSpawn(int spawnNumber) {
    // Counts once per push, however many releases follow, so a burst of 3 uses up 1 of the limit.
    ++_lockNum;
    StartCooldown();
    StartRoutine(DelaySpawn(spawnNumber));
}

Routine GearSpawnerController::DelaySpawn(int spawnNumber) {
    // A release that waits goes on in the next fight, unless the gear was taken off the board in between.
    const auto canGoOn = [this] { return CurrentState() == GameState::Combat && !_isLocked && CurrentPeg(); };
    // Checked anew for each release, because the fight can end or the gear can lock in the middle
    // of a burst.
    for (int i = 0; i < spawnNumber && canGoOn(); ++i) {
        const bool needsEnemies = _spawnerData.OnlySpawnWhenEnemiesExist;
        const bool needsAllies = _spawnerData.OnlySpawnWhenAlliesExist;
        if (needsEnemies || needsAllies) {
            // Meanwhile ticks start no second release, and LateUpdate shows the fill as full.
            _pendingLaunch = true;
            co_await wait::Until([needsEnemies, needsAllies] {
                const auto sides = CharacterManagerContainer::Instance();
                return (!needsEnemies || !sides->EnemyManager->AllCharacters().empty()) &&
                       (!needsAllies || !sides->AllyManager->AllCharacters().empty());
            });
            co_await wait::NextFrame();
            _pendingLaunch = false;
        }
        // Comes after the wait for characters, since their mere existence doesn't put one in range
        // of the spell.
        if (!CanReleaseSpawn()) {
            _pendingLaunch = true;
            co_await wait::Until([this] { return CanReleaseSpawn(); });
            _pendingLaunch = false;
        }
        // The waits can outlast the fight or the gear's stay on the board; the rest of the burst
        // is dropped then.
        if (!canGoOn()) co_return;
        // Locks before the release, so the one that reaches the limit still goes out, while
        // further ones of the same burst fail canGoOn.
        LockAtLimit();
        ++_numberOfReleases;
        DoSpawnAction();
        if (_parts->SpawnSource) _parts->SpawnSource->Play();
        // Starts again after the one in DoSpawn, so that time spent waiting for a target doesn't
        // use up the cooldown.
        StartCooldown();
        // The frame that passed since the push counts, or long frames would slow spells.
        if (needsEnemies || needsAllies) _currentCooldown -= static_cast<float>(Clock::DeltaTime());
        // Spreads a burst: three releases without waits go out about 0.1 seconds apart.
        co_await wait::Seconds(0.1);
    }
}

const std::shared_ptr<SpellCaster>& GearSpawnerController::Caster() {
    // Made on first use and shared by later calls.
    if (!_caster) _caster = std::make_shared<SpellCaster>(this);
    return _caster;
}

// In some modes whoever aims waits until an enemy is below the gear.
bool GearSpawnerController::CanReleaseSpawn() {
    const auto targeting = GetTargetingService();
    // Outside of combat nothing waits, so a pending wait in DelaySpawn ends with the fight, and
    // canGoOn then decides about the release.
    const bool waits = IsInCombat() && targeting->IsSpellBelow() && IsTargetedSpell();
    return !waits || targeting->HasSpellCandidateInRange(*Caster());
}

// Does the counting of DoSpawn and DelaySpawn for a release that didn't pass through them; it
// starts no cooldown.
void GearSpawnerController::CountRelease() {
    ++_lockNum;
    ++_numberOfReleases;
    LockAtLimit();
}

void GearSpawnerController::LockAtLimit() {
    // The limit is inclusive: with 3, the third count locks the gear. StateChanged clears both the
    // count and the lock.
    if (_spawnerData.LimitLock == -1 || _lockNum < _spawnerData.LimitLock) return;
    if (_parts->LockObject) _parts->LockObject->SetActive(true);
    _isLocked = true;
}

void GearSpawnerController::DoSpawnAction() {
    const auto object = SpawnObject(true);
    // The object is already in place when this hook and then the listeners get it.
    ObjectSpawned(object);
    InvokeOnObjectSpawned(object);
}

Ref<SceneObject> GearSpawnerController::InstantiateSpawnObject() { return Instantiate(_parts->SpawnObject); }

Ref<SceneObject> GearSpawnerController::SpawnObject(bool setPosition) {
    const auto object = InstantiateSpawnObject();
    if (setPosition && !KeepsSpawnPlace()) {
        object->SetPosition(_parts->SpawnTransform->Position());
        object->SetRotation(_parts->SpawnTransform->Rotation());
    }
    // Sent from here and not from DoSpawnAction, so overrides that call SpawnObject directly are
    // announced as well.
    GetNotificationService()->Notify(
        NotificationGameplay::EntitySpawned,
        NotificationEventData().SetValue("type", static_cast<int>(ScriptableGear->GoalEntityType())));
    return object;
}

// The production that the player sees

ChainKind GearSpawnerController::ChainsThatCount() {
    // The forecast asks here too, so that it builds its chains as UpdateProduction does.
    return UsesPowerLoss() ? ChainKind::Meshing : ChainKind::Turning;
}

ProductionCalculationResult GearSpawnerController::Calculate(GearChain& chain,
                                                             float externalMultiplier) const {
    const auto config = GetRemoteConfiguration<ABTestingProductionGearDisplay>();
    // Changes no field of the gear, so forecasts can call it for chains that don't exist on the
    // board. Release time and cooldown together form the pause between releases.
    const float pause = ReleaseSeconds() + Cooldown();
    if (config->UsePowerLossFormula)
        return SpawnerProductionCalculator::CalculateNewPath(chain, *config, RequiredNumber(), pause);
    return SpawnerProductionCalculator::CalculateOldPath(chain, *config, RequiredNumber(), externalMultiplier,
                                                         pause);
}

void GearSpawnerController::ShowForecast(std::optional<float> production) {
    _displayModule->ShowForecast(production,
                                 GetProductionDisplayText(production.value_or(_lastDisplayValue)));
}

void GearSpawnerController::UpdateProduction() {
    _pendingValueUpdate = false;
    const auto config = GetRemoteConfiguration<ABTestingProductionGearDisplay>();
    const auto board = GearGridController::Instance();
    const bool isProducer = board && IsActiveProducer();
    float production = 0;
    // Clears what an earlier chain gave, so a gear that is frozen or off the board keeps no energy
    // in this model.
    if (config->UsePowerLossFormula) _energyPerTick = _rawProductionPerSecond = 0;
    if (isProducer) {
        GearChain& chain = board->ChainOf(*CurrentPeg(), ChainsThatCount());
        const auto result = Calculate(chain, _externalProductionMultiplier);
        _energyPerTick = result.EnergyPerTick;
        _totalTicksPerSecond = result.TotalTicksPerSecond;
        production = std::max(result.SpawnsPerSecond, 0.0f);
        if (config->UsePowerLossFormula)
            _rawProductionPerSecond = SpawnerProductionCalculator::CalculateRawOutput(chain, *config);
    }
    if (config->UsePowerLossFormula) {
        _actualProductionOutput = _energyPerTick * _totalTicksPerSecond;
    } else {
        // This model has no separate loss, so raw and actual output are the same.
        _rawProductionPerSecond = _actualProductionOutput = _energyPerTick;
    }
    const float before = std::exchange(_lastDisplayValue, production);
    _displayModule->ShowProduction(before, production, GetProductionDisplayText(production));
    // Brings fill and display in line with the state. It also sets the pending flag, which would
    // repeat this update each frame if it stayed.
    RestartProduction(CurrentState());
    if (isProducer && config->UsePowerLossFormula) _displayModule->ApplyPowerLoadRotationSpeed();
    _displayModule->RefreshLowProductionVisuals();
    _pendingValueUpdate = false;  // the restart has asked for an update again
}

float GearSpawnerController::GetProductionDisplayValue(float output) const {
    return output * static_cast<float>(MergeModule().OutputCount());
}

std::string GearSpawnerController::GetProductionDisplayText(float output) const {
    // Only the rate per second includes the number of outputs. The other mode shows seconds per
    // release: 0.25 becomes 4.00, and a dash avoids a division by zero.
    if (GetRemoteConfiguration<ABTestingProductionGearDisplay>()->DisplayMode ==
        ProductionDisplayMode::PER_SECOND)
        return Format("{0:0.00}<size=80%>/s", GetProductionDisplayValue(output));
    return output <= 0 ? "-" : Format("{0:0.00}<size=80%>s", 1 / output);
}

void GearSpawnerController::StateChanged(GameState state) {
    GearController::StateChanged(state);
    // A limit thus holds for one state only, and each fight starts unlocked.
    _lockNum = 0;
    _isLocked = false;
    if (_parts->LockObject) _parts->LockObject->SetActive(false);
    RestartProduction(state);
}

void GearSpawnerController::RestartProduction(GameState state) {
    if (ResetProgressBetweenFights) RestartRequirement();
    if (state == GameState::Store) {
        _currentCooldown = 0;
        _targetFillValue = 1;  // whole emblems are easier to tell apart
        _displayModule->OpenInShop();
        // Returns before an update is requested, as the shop needs new numbers only for power loss
        // or the low production warning.
        if (!UsesPowerLoss() && !ProductionDisplayModule::IsLowProductionWarningOn()) return;
    } else {
        // Kept progress must not be emptied between fights, so without a reset this happens only
        // the first time.
        if (ResetProgressBetweenFights || !_hasInitializedDisplayValue) {
            _displayModule->EmptyFill();
            _hasInitializedDisplayValue = true;
        }
        _targetFillValue = Gathered01();
        _displayModule->CloseAfterShop();
    }
    _pendingValueUpdate = true;
}

void GearSpawnerController::LateUpdate() {
    GearController::LateUpdate();
    // Comes before the fill is drawn, since a running cooldown replaces the target that the fill
    // moves to.
    CoolDown();
    _displayModule->UpdateFill(_pendingLaunch ? 1 : _targetFillValue, _isLocked);
    // While a gear is in hand in the shop the flag stays set, so the update is only put off until
    // the gear is let go.
    if (_pendingValueUpdate && !(CurrentState() == GameState::Store && IsGearInHand())) UpdateProduction();
    // Outside of the board it produces nothing.
    if (!CurrentPeg() && !_displayModule->ShowsForecast()) _displayModule->Hide();
}

void GearSpawnerController::CoolDown() {
    if (_currentCooldown == 0) return;
    // A running cooldown ends if a perk has removed the cooldown meanwhile.
    const float cooldown = Cooldown();
    _currentCooldown =
        cooldown > 0 ? std::max(_currentCooldown - static_cast<float>(Clock::DeltaTime()), 0.0f) : 0;
    // During a cooldown the fill shows the time left instead of energy: 0.5 of 2 seconds gives
    // 0.25.
    _targetFillValue = cooldown > 0 ? _currentCooldown / cooldown : 0;
}

}  // namespace ombrik

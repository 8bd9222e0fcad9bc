#include "board/production/GearSpawnerController.h"

#include <algorithm>
#include <cmath>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearScoreModule.h"
#include "board/modules/GearStatModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/modules/SpawnerMergeModule.h"
#include "board/production/ProductionChangeLabel.h"
#include "board/production/SpawnerProductionCalculator.h"
#include "common/RemoteConfigService.h"
#include "common/components/AudioSourceVariable.h"
#include "common/config/BoardVariants.h"
#include "common/config/ProductionFeedback.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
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
#include "run/flow/CharacterManager.h"
#include "run/flow/CharacterManagerContainer.h"
#include "run/flow/GameStateManager.h"

namespace ombrik {

DESCRIBE(GearSpawnerReferenceContainer, (SpawnObject, Optional), (FillSprite, Optional), ValueDisplayRoot,
         (ValueDisplayAnimator, Optional), SpawnTransform, (SpawnSource, Optional), ValueDisplayText,
         LowProductionColor, HighProductionColor, HighProductionTextScale, (ChangeLabel, Optional),
         (LockObject, Optional), (SpawnerVfxRoot, Optional))
DESCRIBE(GearSpawnerController, ProductionLocked, ResetProgressBetweenFights, _fillSpriteYRemap)

namespace {

const ResetHook reset([] { GearSpawnerController::OnAnyProductionFeedback.RemoveAll(); });

// With a smaller requirement each tick is a burst.
constexpr float SmallestRequirement = 0.1f;
constexpr int SmallRequirementBurst = 5;
constexpr float PRODUCTION_CHANGE_EPSILON = 0.0001f;

GameState CurrentState() {
    const auto states = GameStateManager::Instance();
    return states ? states->CurrentGameState() : GameState::Pregame;
}

bool UsesPowerLoss() { return GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula; }

}  // namespace

void SpawnerRotationModule::Rotate(float rotation, const Ref<GearPeg>& previousPeg, bool isAccepted) {
    GearRotationModule::Rotate(rotation, previousPeg, isAccepted);
    if (CurrentState() != GameState::Combat || !_spawner.CurrentPeg()) return;
    if (previousPeg && previousPeg->GearDisplay()) _spawner.TakeEnergyTick();
}

std::unique_ptr<GearMergeModule> GearSpawnerController::CreateMergeModule() {
    return std::make_unique<SpawnerMergeModule>(*this);
}

std::unique_ptr<GearRotationModule> GearSpawnerController::CreateRotationModule() {
    return std::make_unique<SpawnerRotationModule>(*this);
}

void GearSpawnerController::OnCreated() {
    GearController::OnCreated();
    _spawnerData.LimitLock = -1;  // unless its row says otherwise, it releases without end
    if (const auto* data = GetDataProvider()->Gears().TryGet<SpawnerComponent>(gearName))
        _spawnerData = *data;
    _parts = Owner()->GetComponent<GearSpawnerReferenceContainer>();
    _baseProductionTextColor = _parts->ValueDisplayText->Color();
    _parts->ValueDisplayRoot->SetActive(false);
    if (_parts->FillSprite) FillBlock = _parts->FillSprite->Properties();
    FillBlock.SetVector("_RemapY", _fillSpriteYRemap);
}

void GearSpawnerController::PostInitialize() {
    GearController::PostInitialize();
    if (_parts->FillSprite && !_parts->FillSprite->Sprite() && baseReferenceContainer->DisplayIcon)
        _parts->FillSprite->SetSprite(baseReferenceContainer->DisplayIcon->Sprite());
    StatsModule().Stats().onStatChanged.Add(
        this, std::function<void(StatNames, double)>([this](StatNames stat, double) {
            if (stat != StatNames::PRODUCTION_REQUIREMENT && stat != StatNames::PRODUCTION_COOLDOWN) return;
            RestartRequirement();
            _pendingValueUpdate = true;
        }));
    RestartRequirement();
    RestartProduction(CurrentState());
}

void GearSpawnerController::OnDestroyed() {
    GearController::OnDestroyed();
    if (IsInitialized()) VisualModule().KillProductionTextScaleTween();
}

float GearSpawnerController::RequiredNumber() const {
    return static_cast<float>(StatsModule().GetStatValue(StatNames::PRODUCTION_REQUIREMENT));
}
float GearSpawnerController::Cooldown() const {
    return static_cast<float>(StatsModule().GetStatValue(StatNames::PRODUCTION_COOLDOWN));
}
bool GearSpawnerController::IsActiveProducer() const { return CurrentPeg() && !LockModule().IsFrozen(); }

float GearSpawnerController::RoundToDisplayPrecision(float value) const {
    return Round(GetProductionDisplayValue(value) * 100) / 100;
}

void GearSpawnerController::SetFillSpriteInstances(std::vector<Ref<SpriteRenderer>> sprites) {
    _fillSpriteInstances = std::move(sprites);
    ShowFill();
}

// Bonuses

void GearSpawnerController::AddExternalProductionModifier(const Ref<Object>& source,
                                                          float additionalMultiplier) {
    auto& all = _allExternalProductionMultipliers;
    if (std::ranges::find(all, source, &std::pair<Ref<Object>, float>::first) != all.end()) return;
    all.emplace_back(source, additionalMultiplier);
    RefreshExternalProductionMultiplier();
}

void GearSpawnerController::RemoveExternalProductionMultiplier(const Ref<Object>& source) {
    const auto isFromIt = [&](const auto& entry) { return entry.first == source; };
    if (std::erase_if(_allExternalProductionMultipliers, isFromIt) > 0) RefreshExternalProductionMultiplier();
}

float GearSpawnerController::SumUpExternalMultipliers(const GearPeg* otherPeg) const {
    float sum = 1;
    for (const auto& [source, value] : _allExternalProductionMultipliers) {
        if (!otherPeg || source != Ref<Object>(CurrentPeg())) sum += value;
    }
    if (otherPeg && otherPeg->AdditionalProductionMultiplier != 1)
        sum += otherPeg->AdditionalProductionMultiplier;
    return std::max(sum, 1.0f);
}

void GearSpawnerController::RefreshExternalProductionMultiplier() {
    _externalProductionMultiplier = SumUpExternalMultipliers(nullptr);
    _pendingValueUpdate = true;
}

// Energy and releases

void GearSpawnerController::TakeEnergyTick() {
    const bool usesPowerLoss = UsesPowerLoss();
    if (LockModule().IsFrozen() || ProductionLocked || IsOnCooldown() || (usesPowerLoss && _isLocked)) return;
    _currentNumber -= usesPowerLoss ? _energyPerTick : _energyPerTick * _externalProductionMultiplier;
    _targetFillValue = RequiredNumber() > 0 ? 1 - _currentNumber / RequiredNumber() : 1;
    if (!usesPowerLoss) {
        StartRoutine(DelaySpin());
        return;
    }
    if (_currentNumber <= 0 && !_pendingLaunch) DoSpawn(TakeWholeFills());
    ShowTick();
}

// In the usual model the release comes a frame later.
Routine GearSpawnerController::DelaySpin() {
    co_await wait::NextFrame();
    if (_currentNumber <= 0) {
        const int fills = TakeWholeFills();
        if (!_pendingLaunch) DoSpawn(fills);
    }
    ShowTick();
}

void GearSpawnerController::ShowTick() {
    _targetFillValue = RequiredNumber() > 0 ? 1 - _currentNumber / RequiredNumber() : 1;
    if (const auto& animator = baseReferenceContainer->Anim) animator->SetTrigger("Boop");
}

// How often the energy fills the requirement; what is left counts for the next time.
int GearSpawnerController::TakeWholeFills() {
    const float required = RequiredNumber();
    int fills = SmallRequirementBurst;
    if (required > SmallestRequirement) {
        const float missing = std::floor(-_currentNumber / required) + 1;
        fills = std::max(ToInt(missing), 1);
        _currentNumber += missing * required;
        // Beyond the precision of the sum: begin anew.
        if (!(_currentNumber > 0 && _currentNumber <= required)) _currentNumber = required;
        if (GetRemoteConfiguration<ABProductionCap>()->UseProductionCap) {
            _currentNumber = required;
            if (!UsesPowerLoss()) fills = 1;
        }
    }
    return Cooldown() > 0 ? 1 : fills;
}

void GearSpawnerController::DoSpawn(int spawnNumber) {
    ++_lockNum;
    StartCooldown();
    StartRoutine(DelaySpawn(spawnNumber));
}

Routine GearSpawnerController::DelaySpawn(int spawnNumber) {
    const auto canGoOn = [this] { return CurrentState() == GameState::Combat && !_isLocked; };
    for (int i = 0; i < spawnNumber && canGoOn(); ++i) {
        const bool needsEnemies = _spawnerData.OnlySpawnWhenEnemiesExist;
        const bool needsAllies = _spawnerData.OnlySpawnWhenAlliesExist;
        if (needsEnemies || needsAllies) {
            _pendingLaunch = true;
            co_await wait::Until([needsEnemies, needsAllies] {
                const auto sides = CharacterManagerContainer::Instance();
                return (!needsEnemies || !sides->EnemyManager->AllCharacters().empty()) &&
                       (!needsAllies || !sides->AllyManager->AllCharacters().empty());
            });
            co_await wait::NextFrame();
            _pendingLaunch = false;
        }
        if (!CanReleaseSpawn()) {
            _pendingLaunch = true;
            co_await wait::Until([this] { return CanReleaseSpawn(); });
            _pendingLaunch = false;
        }
        if (!canGoOn()) co_return;
        LockAtLimit();
        ++_numberOfReleases;
        DoSpawnAction();
        if (_parts->SpawnSource) _parts->SpawnSource->Play();
        StartCooldown();
        co_await wait::Seconds(0.1);
    }
}

void GearSpawnerController::CountRelease() {
    ++_lockNum;
    ++_numberOfReleases;
    LockAtLimit();
}

void GearSpawnerController::LockAtLimit() {
    if (_spawnerData.LimitLock == -1 || _lockNum < _spawnerData.LimitLock) return;
    if (_parts->LockObject) _parts->LockObject->SetActive(true);
    _isLocked = true;
}

void GearSpawnerController::DoSpawnAction() {
    const auto object = SpawnObject(true);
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
    GetNotificationService()->Notify(
        NotificationGameplay::EntitySpawned,
        NotificationEventData().SetValue("type", static_cast<int>(ScriptableGear->GoalEntityType())));
    return object;
}

// What it promises

ChainKind GearSpawnerController::ChainsThatCount() {
    return UsesPowerLoss() ? ChainKind::Meshing : ChainKind::Turning;
}

ProductionCalculationResult GearSpawnerController::Calculate(GearChain& chain, const GearPeg& peg) const {
    const auto config = GetRemoteConfiguration<ABTestingProductionGearDisplay>();
    if (config->UsePowerLossFormula)
        return SpawnerProductionCalculator::CalculateNewPath(chain, *config, RequiredNumber(), Cooldown());
    return SpawnerProductionCalculator::CalculateOldPath(chain, *config, RequiredNumber(),
                                                         SumUpExternalMultipliers(&peg), Cooldown());
}

void GearSpawnerController::UpdateProduction() {
    _pendingValueUpdate = false;
    const auto config = GetRemoteConfiguration<ABTestingProductionGearDisplay>();
    const auto board = GearGridController::Instance();
    const bool isProducer = board && IsActiveProducer();
    float production = 0;
    if (config->UsePowerLossFormula) _energyPerTick = _rawProductionPerSecond = 0;
    if (isProducer) {
        GearChain& chain = board->ChainOf(*CurrentPeg(), ChainsThatCount());
        const auto result = Calculate(chain, *CurrentPeg());
        _energyPerTick = result.EnergyPerTick;
        _totalTicksPerSecond = result.TotalTicksPerSecond;
        production = std::max(result.SpawnsPerSecond, 0.0f);
        if (config->UsePowerLossFormula)
            _rawProductionPerSecond = SpawnerProductionCalculator::CalculateRawOutput(chain, *config);
    }
    if (config->UsePowerLossFormula) {
        _actualProductionOutput = _energyPerTick * _totalTicksPerSecond;
    } else {
        _rawProductionPerSecond = _actualProductionOutput = _energyPerTick;
    }
    PlayProductionChangeFeedback(std::exchange(_lastDisplayValue, production), production);
    _parts->ValueDisplayText->SetText(GetProductionDisplayText(production));
    UpdateProductionDisplayHighlight();
    RestartProduction(CurrentState());
    if (isProducer && config->UsePowerLossFormula) ShowPowerLoad();
    RefreshLowProductionVisuals();
    _pendingValueUpdate = false;
}

std::string GearSpawnerController::GetProductionDisplayText(float output) const {
    if (GetRemoteConfiguration<ABTestingProductionGearDisplay>()->DisplayMode ==
        ProductionDisplayMode::PER_SECOND)
        return Format("{0:0.00}", GetProductionDisplayValue(output));
    return output <= 0 ? "-" : Format("{0:0.00}<size=80%>s", 1 / output);
}

void GearSpawnerController::PlayProductionChangeFeedback(float oldValue, float newValue) {
    const bool wasShown = std::exchange(_shownOnBoardAtLastUpdate, IsActiveProducer());
    if (std::abs(newValue - oldValue) < PRODUCTION_CHANGE_EPSILON) return;
    if (_parts->ValueDisplayAnimator)
        _parts->ValueDisplayAnimator->SetTrigger(newValue > oldValue ? "IncrementPowerLoss"
                                                                     : "DeincrementPowerLoss");
    if (!wasShown || !_shownOnBoardAtLastUpdate) return;
    const float change = RoundToDisplayPrecision(newValue) - RoundToDisplayPrecision(oldValue);
    const bool showsSeconds = GetRemoteConfiguration<ABTestingProductionGearDisplay>()->DisplayMode ==
                              ProductionDisplayMode::SECONDS_PER_PRODUCTION;
    if (_parts->ChangeLabel && change != 0 && !showsSeconds &&
        GetRemoteConfiguration<HighProductionHighlightConfig>()->ShowProductionChangeLabel)
        _parts->ChangeLabel->Show(change);
    OnAnyProductionFeedback.Raise(newValue - oldValue);
}

void GearSpawnerController::UpdateProductionDisplayHighlight() {
    const float value = RoundedDisplayValue();
    const auto highlight = GetRemoteConfiguration<HighProductionHighlightConfig>();
    const bool isLow = IsLowProductionWarningOn() &&
                       value < GetRemoteConfiguration<LowProductionWarningConfig>()->ProductionThreshold;
    const bool isHigh = !isLow && highlight->Enabled && value >= highlight->ProductionThreshold;
    _parts->ValueDisplayText->SetColor(isLow    ? _parts->LowProductionColor
                                       : isHigh ? _parts->HighProductionColor
                                                : _baseProductionTextColor);
    VisualModule().SetProductionTextRestScale(_parts->ValueDisplayRoot,
                                              isHigh ? _parts->HighProductionTextScale : 1);
}

bool GearSpawnerController::IsLowProductionWarningOn() const {
    if (!GetRemoteConfiguration<LowProductionWarningConfig>()->Enabled) return false;
    const auto board = GearGridController::Instance();
    return !board || !board->HidesLowProductionNow();
}

void GearSpawnerController::RefreshLowProductionVisuals() {
    if (!IsLowProductionWarningOn() || CurrentState() != GameState::Store) return;
    const bool isLow =
        IsActiveProducer() &&
        RoundedDisplayValue() < GetRemoteConfiguration<LowProductionWarningConfig>()->ProductionThreshold;
    VisualModule().SetLowProductionGlow(isLow);
    VisualModule().SetLowProductionTextPulse(_parts->ValueDisplayRoot, isLow);
    const float speed = isLow ? GetRemoteConfiguration<ABTestingPowerLoadAnimation>()->MinAnimationSpeed : 1;
    RotationModule().SetRotationSpeedMultiplier(speed);
    const auto board = GearGridController::Instance();
    if (board && CurrentPeg())
        ApplyChainRotationSpeed(board->ChainOf(*CurrentPeg(), ChainKind::Meshing), speed);
    if (std::exchange(_wasLowProduction, isLow) != isLow && board) board->RefreshGlobalLowProductionState();
}

// A chain with much to turn is seen to labour.
void GearSpawnerController::ShowPowerLoad() {
    if (IsLowProductionWarningOn() && CurrentState() == GameState::Store) return;  // that shows in its speed
    GearChain& chain = GearGridController::Instance()->ChainOf(*CurrentPeg(), ChainKind::Meshing);
    const float speed = ComputePowerLoadSpeed(chain);
    RotationModule().SetRotationSpeedMultiplier(speed);
    ApplyChainRotationSpeed(chain, speed);
}

float GearSpawnerController::ComputePowerLoadSpeed(const GearChain& chain) const {
    const auto config = GetRemoteConfiguration<ABTestingPowerLoadAnimation>();
    float spawners = 0, load = 0;
    for (const auto& each : chain.Gears) {
        const GearController& gear = *each;
        if (gear.GetType().Is(GearSpawnerController::StaticType()))
            ++spawners;
        else
            load += gear.GearType() == GearType::Producer
                        ? gear.ScoreModule().ScoreValue() * config->ProductionWeightScale
                        : 1;
    }
    spawners = std::max(spawners, 1.0f);
    const float base = std::pow(1 / spawners, config->Intensity);
    const float loaded = std::pow(std::max((load + 1) / spawners, 0.0f), config->Intensity);
    const float speed =
        base < config->MinAnimationSpeed ? config->MinAnimationSpeed + (loaded - base) : loaded;
    return std::isfinite(speed) ? Clamp(speed, config->MinAnimationSpeed, config->MaxAnimationSpeed)
                                : config->MinAnimationSpeed;
}

void GearSpawnerController::ApplyChainRotationSpeed(GearChain& chain, float speedMultiplier) {
    if (chain.RotationSpeed == speedMultiplier) return;
    chain.RotationSpeed = speedMultiplier;
    const auto config = GetRemoteConfiguration<ABTestingPowerLoadAnimation>();
    const float degreesPerSecond = SpawnerProductionCalculator::CalculateChainTicksPerSecond(chain, true) *
                                   GearGridController::Instance()->RotationDegreesPerTick();
    const float minimum = config->BaseRotationSpeed <= 0 || degreesPerSecond <= 0
                              ? 0
                              : degreesPerSecond / config->BaseRotationSpeed + config->SpinnerSyncSpeedOffset;
    for (const auto& gear : chain.Gears) {
        if (!gear) continue;
        GearRotationModule& rotation = gear->RotationModule();
        rotation.SetMinRotationSpeedMultiplier(minimum);
        rotation.SetRotationSpeedMultiplier(speedMultiplier);
    }
}

void GearSpawnerController::StateChanged(GameState state) {
    GearController::StateChanged(state);
    RestartProduction(state);
}

void GearSpawnerController::RestartProduction(GameState state) {
    if (ResetProgressBetweenFights) RestartRequirement();
    _lockNum = 0;
    _isLocked = false;
    if (_parts->LockObject) _parts->LockObject->SetActive(false);
    if (state == GameState::Store) {
        _currentCooldown = 0;
        if (ResetProgressBetweenFights) _targetFillValue = 1;
        _parts->ValueDisplayRoot->SetActive(IsActiveProducer());
        if (!UsesPowerLoss() && !IsLowProductionWarningOn()) {
            RotationModule().ResetRotationSpeedMultiplier();
            return;
        }
    } else {
        _parts->ValueDisplayRoot->SetActive(false);
        if (ResetProgressBetweenFights || !_hasInitializedDisplayValue) {
            _targetFillValue = _currentFillValue = 0;
            _hasInitializedDisplayValue = true;
        }
        if (IsLowProductionWarningOn()) {
            VisualModule().SetLowProductionGlow(false);
            VisualModule().SetLowProductionTextPulse(_parts->ValueDisplayRoot, false);
            _parts->ValueDisplayText->SetColor(_baseProductionTextColor);
            _wasLowProduction = false;
            RotationModule().SetRotationSpeedMultiplier(1);
            if (const auto board = GearGridController::Instance()) board->ResetLowProductionGlobalState();
        }
    }
    _pendingValueUpdate = true;
}

void GearSpawnerController::LateUpdate() {
    GearController::LateUpdate();
    UpdateFill();
    if (_pendingValueUpdate) UpdateProduction();
    if (!CurrentPeg()) _parts->ValueDisplayRoot->SetActive(false);  // whoever is put aside promises nothing
}

void GearSpawnerController::UpdateFill() {
    const float frameTime = static_cast<float>(Clock::DeltaTime());
    if (_currentCooldown != 0) {
        // Without a cooldown one that runs ends: a perk may have taken it away.
        const float cooldown = Cooldown();
        _currentCooldown = cooldown > 0 ? std::max(_currentCooldown - frameTime, 0.0f) : 0;
        _targetFillValue = cooldown > 0 ? _currentCooldown / cooldown : 0;
    }
    const float target = _pendingLaunch ? 1 : _targetFillValue;
    _currentFillValue =
        _isLocked ? 0 : _currentFillValue + (target - _currentFillValue) * Clamp01(12 * frameTime);
    if (std::abs(_currentFillValue - _shownFillValue) > 0.002f) ShowFill();
}

void GearSpawnerController::ShowFill() {
    _shownFillValue = _currentFillValue;
    FillBlock.SetFloat("_ClipUvDown", Clamp01(_currentFillValue));
    if (_parts->FillSprite) _parts->FillSprite->SetProperties(FillBlock);
    for (const auto& sprite : _fillSpriteInstances) {
        if (sprite) sprite->SetProperties(FillBlock);
    }
}

}  // namespace ombrik

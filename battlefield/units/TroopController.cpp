/*
 * Leads a unit from its setup with balancing data through combat to its removal. Initialize has to
 * come before the first frame, or the unit is destroyed. In combat Update runs the skills, keeps a
 * target and then sleeps until one of them is due again, so whatever changes their answer earlier
 * must wake the unit. Deaths and units that become untargetable raise a loss counter, by which
 * others notice that their target may be gone. Each death ends in OnDestroyed, which pays coins,
 * tells listeners and disposes of the modules.
 */
#include "battlefield/units/TroopController.h"

#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IRun.h"
#include "battlefield/stage/ISceneStructure.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "battlefield/units/TroopStatsModule.h"
#include "battlefield/units/TroopView.h"
#include "common/config/BoardVariants.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Sleep.h"

namespace ombrik {

DESCRIBE(TroopController, Priority, TargetStrategy, OnThisKilled)

namespace {

constexpr float FarAway = 999999;
constexpr double LongestHoldOfATarget = 1.5;  // seconds until it checks whether another one is nearer

}  // namespace

// Defined here because destroying the modules through their std::unique_ptr needs the complete
// types.
TroopController::TroopController() = default;
TroopController::~TroopController() = default;

// Life

void TroopController::OnCreated() {
    const auto& object = *Owner();
    HealthController = object.GetComponent<TroopHealthController>();
    CombatController = object.GetComponent<TroopCombatController>();
    MovementController = object.GetComponent<TroopMovementController>();
    AnimationController = object.GetComponent<TroopAnimationController>();
    References = object.GetComponent<TroopReferenceContainer>();
    View = object.GetComponent<TroopView>();
    _targetingService = GetTargetingService();
    // The health controller is required; the other components may be missing and are tested before
    // they are used.
    HealthController->OnKilled.Add(this, &TroopController::OnKilled);
}

void TroopController::Initialize(bool isAlly, Ref<ScriptableTroop> troop, double power, SuperHyperTier tier) {
    Tier = tier;
    InitializeData(isAlly, troop, power);
    SetSuperUnit(tier != SuperHyperTier::None);
    // Joins the list of its side last, so others meet it only when it is completely set up.
    if (const auto side = TroopHelper::GetCharacterManager(isAlly)) side->AddCharacterToList(*this);
}

void TroopController::InitializeData(bool isAlly, Ref<ScriptableTroop> troop, double power) {
    // The first side is kept apart, since BelongsToAllies falls back on it when no possession
    // counts.
    _isAlly = _wasAllyAtFirst = isAlly;
    Troop = troop;
    Power = power;
    const auto balancing = GetDataProvider();
    // Chosen once by the first side. ChangeSide leaves it alone, so a possessed unit keeps its own
    // balancing values.
    Provider = isAlly ? &balancing->Gears() : &balancing->Enemies();
    const ItemNames id = ItemID();
    Data = Provider->Get<TroopComponent>(id);
    CombatData = Provider->Get<CombatComponent>(id);
    IdealTargetMask = Provider->GetIdealTargets(id);
    const auto kind = troop ? troop->EffectiveClass() : nullptr;
    // Structures count as towers whatever their class says; a unit without a class has no
    // category.
    TargetCategory = IsStructureKind() ? ombrik::TargetCategory::TOWER
                     : kind            ? kind->TargetCategory
                                       : ombrik::TargetCategory::NONE;
    _killPositionX = GetKillPositionX();
    InitializeTroopGraphics(troop, isAlly);
    InitializeModules();
    InitializeComponents();
    if (View) View->Init(*this);
}

void TroopController::InitializeModules() {
    // Static, so that it outlives every module that was given a reference to it.
    static const TroopAIModuleData withoutSkills;
    StatsModule = std::make_unique<TroopStatsModule>(*this);
    AIModule = std::make_unique<TroopAIModule>(*this, Troop ? Troop->AIModule : withoutSkills);
    WakeAIModule();
}

void TroopController::InitializeTroopGraphics(const Ref<ScriptableTroop>& troop, bool isAlly) {
    const auto renderer = References ? References->DisplaySprite : nullptr;
    if (!renderer || !Display::IsOpen()) return;
    const auto sprite = !troop ? nullptr : isAlly ? troop->DisplaySpriteAlly : troop->DisplaySpriteEnemy;
    if (sprite) renderer->SetSprite(sprite);
}

// Returns the object that now stands at the position: the unit itself, or a parent made to carry
// the scale, which leaves the unit's own scale free. OnDestroyed recognises that parent by its
// TroopScaleRoot and removes it too.
Ref<SceneObject> TroopController::ApplyTierScale(SuperHyperTier tier, Vec3 position) {
    const float scale = GetRemoteConfiguration<ABTestingMergeBeyondConfig>()->GetSizeMultiplier(tier);
    if (scale == 1) {
        Owner()->SetPosition(position);
        return Owner();
    }
    const auto root = SceneObject::Create(Name() + " (Scale Root)");
    root->SetPosition(position);
    root->SetLocalScale({scale, scale, scale});
    root->AddComponent<TroopScaleRoot>();
    Owner()->SetParent(root, false);
    Owner()->SetLocalPosition({});
    return root;
}

void TroopController::SetSuperUnit(bool isSuperUnit) {
    IsSuperUnit = isSuperUnit;
    if (References && References->SuperUnitAuraVfx) References->SuperUnitAuraVfx->SetActive(isSuperUnit);
}

void TroopController::OnFirstFrame() {
    if (!AIModule) Destroy(Owner());  // not completely initialised: no list has it, and nothing could hit it
    // Outside combat only scene structures may stay. They wait for its beginning.
    if (IsInCombat()) return;
    if (!Owner()->GetComponent<ISceneStructure>()) Destroy(Owner());
    if (const auto state = GameStateManager::Instance())
        state->OnStateChanged.Add(this, &TroopController::OnGameStateChanged);
}

void TroopController::OnGameStateChanged(GameState state) {
    if (state != GameState::Combat) return;
    GameStateManager::Instance()->OnStateChanged.Remove(this, &TroopController::OnGameStateChanged);
    // Taken again, as the bounds of the camera may have changed since the setup.
    _killPositionX = GetKillPositionX();
}

void TroopController::Update() {
    if (!AIModule) return;  // not initialised
    if (IsInCombat()) {
        const bool canExecuteSkill = CanExecuteSkill();
        // The time returned by the last run of the skills spares further runs until then, unless
        // WakeAIModule sets it back to 0.
        if (canExecuteSkill && static_cast<float>(Clock::Time()) >= _aiRestsUntil)
            _aiRestsUntil = AIModule->Update();
        if (IsTargetRefreshDue()) RefreshTarget();
        // Read after the refresh on purpose. A refresh sets _knownLosses to -1, so the unit stays
        // awake for another frame, in which IsTargetRefreshDue confirms the target. With ideal
        // targeting it does not sleep here at all.
        const bool keepsTarget = _knownLosses == _losses && !_targetingService->IsUnitIdeal();
        constexpr double shortly = 0.001;  // shortly before that time it checks in every frame
        // Sleeps until the earlier of both times. If the skills rest until 12 and the target was
        // chosen at 10, it wakes shortly before 11.5.
        if (canExecuteSkill && keepsTarget)
            SleepUntil(*this,
                       std::min<double>(_aiRestsUntil, _lastCheckTime + LongestHoldOfATarget) - shortly);
    }
    CheckPastKillPosition();
}

// For events that give the skills something to do before the time they named: waking alone would
// not run them, as the old time would still hold.
void TroopController::WakeAIModule() {
    _aiRestsUntil = 0;
    Wake(*this);
}

void TroopController::OnKilled(TroopHealthController&) {
    CancelSkill();
    if (Display::IsOpen() && Owner()->IsActiveInHierarchy()) {
        const auto effect = !References ? nullptr
                            : _isAlly   ? References->DeathObjectAllies
                                        : References->DeathObjectEnemies;
        if (effect) {
            // Detached first, because the unit is destroyed right afterwards and would take its
            // children along.
            effect->SetParent(nullptr);
            effect->SetPosition(effect->Position() + CrowdView::AsideOf(*Owner()));
            effect->SetActive(true);
        }
        if (View) View->ShowDeath();
    }
    DoKill();
}

void TroopController::DoKill() {
    // Only marks the coins as due; OnDestroyed pays them. A unit removed by a plain Destroy
    // therefore pays nothing.
    _shouldCollectCoins = KillValue > 0;
    Destroy(Owner());
}

void TroopController::OnDestroyed() {
    // Comes before the modules go, and makes the others drop this unit as their target.
    NoteLoss();
    if (Engine::IsQuitting()) return;
    Tween::KillAll(Owner());
    if (_shouldCollectCoins) PayKillCoins();
    // Listeners are told while the modules still exist, so they can ask the unit for its skills
    // and stats.
    RaiseOnCharacterKilled();
    OnThisKilled.Raise();
    // Missing if the unit was never initialised; StatsModule is created just before it and is then
    // missing too.
    if (AIModule) {
        AIModule->Dispose();
        AIModule->Retire();
        StatsModule->Retire();
    }
    const auto parent = Owner()->Parent();
    if (parent && parent->GetComponent<TroopScaleRoot>()) Destroy(parent);
}

void TroopController::PayKillCoins() {
    // Set to 0 while it is read, so that a second call pays nothing.
    const int coins = std::exchange(KillValue, 0);
    if (coins > 0 && IRun::Current())
        IRun::Current()->CollectCoins(CrowdView::OnScreen(*Owner()), coins, CoinSource::KILL);
}

// Sides

bool TroopController::CanChangeSide(bool newSide) const {
    // ChangeSide itself does not ask for life or immunity, so callers who care must check here
    // first.
    return IsAlive() && _isAlly != newSide && !Data.PossessionImmune;
}

// The order matters: the unit leaves the list of its old side before _isAlly changes and joins the
// new one after it. Kill position, sprite and target search all read the new value. The running
// skill and the locked target were meant for former enemies and are dropped. Listeners hear of it
// last.
void TroopController::ChangeSide(bool newSide) {
    if (_isAlly == newSide) return;
    if (const auto side = TroopHelper::GetCharacterManager(_isAlly)) side->UnregisterTroop(*this);
    _isAlly = newSide;
    if (const auto side = TroopHelper::GetCharacterManager(_isAlly)) side->RegisterTroop(*this);
    _killPositionX = GetKillPositionX();
    InitializeTroopGraphics(Troop, newSide);
    CancelSkill();
    if (AIModule) AIModule->AttackTargetLock.Clear();
    RefreshTarget();
    OnSideChanged.Raise(newSide);
}

float TroopController::GetKillPositionX() const {
    const auto camera = CameraManager2D::Instance();
    // So far out that such a unit never counts as past it.
    if (!camera) return _isAlly ? FarAway : -FarAway;  // it is only a picture of a unit
    return _isAlly ? camera->GetRightBound() : camera->GetLeftBound();
}

bool TroopController::IsPastKillPosition(float x) const {
    // Half a unit of tolerance beyond the edge: with the right bound at 10 an ally is past it
    // above 10.5, not at 10.5 itself.
    return _isAlly ? x > _killPositionX + 0.5f : x < _killPositionX - 0.5f;
}

bool TroopController::HasGotThrough() const { return IsAlive() && IsPastKillPosition(Owner()->Position().X); }

// Called in Update: when a sleeping unit may have got this far, its side wakes it.
void TroopController::CheckPastKillPosition() {
    if (!IsPastKillPosition(Owner()->Position().X)) return;
    // Only a living enemy in combat costs the run health. Both sides are then removed by DoKill
    // directly, without the death effect of OnKilled.
    if (!_isAlly && IsAlive() && IsInCombat() && IRun::Current())
        IRun::Current()->TakeDamage(Data.DamageWhenReachingOtherSide);
    DoKill();
}

// Targets

void TroopController::NoteLoss() {
    ++_losses;
    // Sleeping units would otherwise keep a lost target until their next check, up to 1.5 seconds
    // later.
    WakeAll();
}

void TroopController::SetTargetable(bool isTargetable) {
    _isTargetable = isTargetable;
    // Only a loss is urgent. A unit that becomes targetable is found at the next regular check.
    if (!isTargetable) NoteLoss();
}

// Asks the cheap questions first: the time, then whether the loss counter has moved. If it has and
// the own target still stands, the new count is stored and this loss is not looked at again.
bool TroopController::IsTargetRefreshDue() {
    if (Clock::Time() - _lastCheckTime >= LongestHoldOfATarget) return true;
    if (_knownLosses != _losses) {
        if (!TargetEnemy || !TargetEnemy->IsTargetable() || !TargetEnemy->IsAlive()) return true;
        _knownLosses = _losses;
    }
    // TargetEnemy is set here: the count is taken over only beside a living target, RefreshTarget
    // resets it, and a target that goes raises _losses.
    return _targetingService->IsUnitIdeal() && _targetingService->IsMovementTargetStale(*this, *TargetEnemy);
}

void TroopController::RefreshTarget() {
    // No real count, so the next frame looks at the new target once more.
    _knownLosses = -1;
    Wake(*this);
    const bool isIdeal = _targetingService->IsUnitIdeal() && CombatController && Troop &&
                         TargetStrategy != TargetingStrategies::None;
    TargetEnemy =
        isIdeal ? _targetingService->SelectMovementTarget(*this) : TryFindTarget(TargetStrategy, false);
    // Without a target the time stays as it was, and the missing target makes the search run again
    // in the next frame.
    if (TargetEnemy) _lastCheckTime = Clock::Time();
}

Ref<TroopController> TroopController::TryFindTarget(TargetingStrategies strategy, bool fromSameTeam) const {
    if (!CombatController || !Troop || strategy == TargetingStrategies::None) return nullptr;
    // An ally looking for opponents compares true with false and gets the enemies; an enemy
    // compares false with false and gets the allies. With fromSameTeam each gets its own side.
    const auto side = TroopHelper::GetCharacterManager(_isAlly == fromSameTeam);
    if (!side) return nullptr;
    const CharacterManager::Search search{
        .X = Owner()->Position().X,
        .AllowBehind = CombatData.TargetEnemiesBehind || TroopHelper::AllowTargetingBehind,
        .Ignored = this,
        .AllowFrozen = !CombatData.IgnoreFrozenEnemies};
    // Any strategy other than Nearest ends up with the one furthest forward.
    return strategy == TargetingStrategies::Nearest ? side->GetNearest(search)
                                                    : side->GetFurthestForward(search);
}

bool TroopController::IsTargetInRange() const {
    const auto* target = TargetEnemy.Get();
    if (!target) return false;
    constexpr int alwaysInReach = 50;
    // Targets of lower priority must be within the camera's bounds; from 50 on they can be
    // attacked outside them as well.
    if (target->Priority < alwaysInReach &&
        !CameraManager2D::Instance()->IsInBounds(target->Owner()->Position()))
        return false;
    const float range = _targetingService->GetUnitAttackRange(*this);
    // Without ideal targeting a unit goes closer than it must, to 0.6 of its range, but its own
    // width is always enough: a range of 5 gives 3, and a range of 1 with a width of 0.8 gives
    // 0.8.
    const float reach = _targetingService->IsUnitIdeal() ? range : std::max(0.6f * range, Data.Width);
    return TroopHelper::GetDistance(Owner()->Position(), Data.Width, *target) <= reach;
}

// For actions

Ref<Animator> TroopController::Animator() const {
    return AnimationController ? AnimationController->Animator() : nullptr;
}

std::span<const GameObjectReference> TroopController::ReferencedGameObjects() const {
    // The span only points into the view, so it must not be kept longer than the view lives.
    if (!View) return {};
    return View->ReferencedObjects;
}

}  // namespace ombrik

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battlefield/actions/runtime/ActionReferences.h"
#include "battlefield/units/ITeamAffiliated.h"
#include "battlefield/units/TroopHealthController.h"
#include "common/names/ItemNames.h"
#include "common/names/SuperHyperTier.h"
#include "items/balancing/Components.h"
#include "platform/core/Announcement.h"
#include "platform/motion/AnimatorController.h"
#include "platform/motion/Tween.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class EntityDataProvider;
class IActionData;
class ScriptableTroop;
class SpriteRenderer;
class Status;
class TargetingService;
class TroopAIModule;
class TroopAnimationController;
class TroopCombatController;
class TroopMovementController;
class TroopReferenceContainer;
class TroopStatsModule;
class TroopView;
enum class GameState;

// How a unit picks whom it walks to.
DESCRIBED_ENUM(TargetingStrategies, FurthestForward, Nearest, None)

// A unit on the battlefield. Its object carries its parts, each a component; what it can do stands in its definition.
// Whoever creates a unit says at once for which side it fights:
//
//     troop->InstantiateAndInitializeTroop(isAlly, power, 1, 1, SuperHyperTier::None, place);
//
// Hold it with a Ref: it reads as null once the unit is gone. A dead one is still listed for a moment.
class TroopController : public Component, public ITeamAffiliated, public IActionSourceView {
    DESCRIBED_CLASS(TroopController, Component)

public:
    static constexpr int Order = -10;  // it decides before its parts move
    static constexpr float BEAST_MODE_DURATION = 15;

    TroopController();
    ~TroopController() override;

    // By which its numbers are found.
    virtual ItemNames ItemID() const = 0;
    virtual bool IsStructureKind() const { return false; }  // for damage, not by its numbers

    void Initialize(bool isAlly, Ref<ScriptableTroop> troop, double power, SuperHyperTier tier);
    // For a puppet: neither side lists it.
    void InitializeData(bool isAlly, Ref<ScriptableTroop> troop, double power);
    // Puts it there. Returns the object that stands for it, which is a parent when its tier makes it larger.
    Ref<SceneObject> ApplyTierScale(SuperHyperTier tier, Vec3 position);

    AuthoredEvent<> OnThisKilled;
    Announcement<TroopController&> OnCharacterKilled;  // it is being destroyed, for whatever reason
    Announcement<bool> OnSideChanged;                  // whether it is an ally now
    Announcement<Status&> OnStatusAdded;
    Announcement<Status&> OnStatusRemoved;

    bool IsAlly() const override { return _isAlly; }
    bool IsAlive() const { return HealthController->IsAlive(); }
    TroopCategory Category() const { return Data.TroopCategory; }
    bool CanChangeSide(bool newSide) const;
    void ChangeSide(bool newSide);

    // Targets.
    bool IsTargetable() const { return _isTargetable; }
    void SetTargetable(bool isTargetable);  // otherwise searches pass it over
    // A unit has fallen or is out of reach. All units keep their targets until this is called.
    static void NoteLoss();
    // Its AI module has something to do sooner than it said.
    void WakeAIModule();
    Ref<TroopController> TryFindTarget(TargetingStrategies strategy, bool fromSameTeam) const;
    void RefreshTarget();
    bool IsTargetInRange() const;

    // Behind that line it has reached the other side, and goes.
    float KillPositionX() const { return _killPositionX; }
    bool IsPastKillPosition(float x) const;

    // Conditions. Durations are in game time, and resistances shorten them.
    void FreezeThis(float duration);
    void StunThis(float duration);
    void StopForNobody();  // from now on it only wants to get across, and nothing holds it
    bool Frozen() const { return _frozenBuffer > 0; }
    bool CanExecuteSkill() const { return _stunBuffer == 0 && _frozenBuffer == 0; }
    virtual void CancelSkill();
    void ActivateBeastMode();
    void EatMeat(float healthMultiplier, float additionalKnockback);
    void EatStar(float duration, float damageMultiplier, float healthMultiplier, float speedMultiplier);
    bool CanBeExecuted(float threshold) const;
    // A status is on a unit once. One with a duration goes by itself.
    void AddStatus(std::shared_ptr<Status> status);
    void RemoveStatus(std::shared_ptr<Status> status);
    bool IsPossessed() const;  // for a while: it comes back to its own side

    void SetSuperUnit(bool isSuperUnit);
    void RaiseOnCharacterKilled() { OnCharacterKilled.Raise(*this); }

    // As actions see it.
    Ref<ombrik::Animator> Animator() const override;
    Ref<SceneObject> Transform() const override { return Owner(); }
    std::span<const GameObjectReference> ReferencedGameObjects() const override;

    // What it is.
    Ref<ScriptableTroop> Troop;
    double Power = 1;
    SuperHyperTier Tier{};
    const EntityDataProvider* Provider = nullptr;  // of the numbers of its side
    CombatComponent CombatData;
    ombrik::TargetCategory TargetCategory{};   // what it is for others
    ombrik::TargetCategory IdealTargetMask{};  // whom it likes to attack
    int KillValue = 0;                         // run coins
    bool HasMeat = false;
    bool HasStar = false;
    bool IsBeast = false;
    bool IsSuperUnit = false;

    // Its parts. Without a movement controller it stands where it is.
    Ref<TroopCombatController> CombatController;
    Ref<TroopAnimationController> AnimationController;
    Ref<TroopReferenceContainer> References;
    Ref<TroopView> View;
    TroopComponent Data;
    Ref<TroopMovementController> MovementController;
    std::unique_ptr<TroopStatsModule> StatsModule;
    Ref<TroopHealthController> HealthController;

    Ref<TroopController> TargetEnemy;
    TargetingStrategies TargetStrategy = TargetingStrategies::Nearest;
    int Priority = 0;  // up to 49 it is out of reach while it is out of sight
    bool CanPushMovementControllers = true;

    // From here on it is what every frame reads, in one line of the processor's cache.
    alignas(64) std::unique_ptr<TroopAIModule> AIModule;

    void OnCreated() override;
    void OnFirstFrame() override;
    void Update() override;
    void OnDestroyed() override;

protected:
    virtual void InitializeModules();
    virtual void InitializeComponents() {}
    virtual void InitializeTroopGraphics(const Ref<ScriptableTroop>& troop, bool isAlly);
    virtual void CheckPastKillPosition();
    virtual void OnKilled(TroopHealthController& health);
    void DoKill();

private:
    void OnGameStateChanged(GameState state);
    bool IsTargetRefreshDue();
    float GetKillPositionX() const;
    Tween BlockMotion(float duration, const char* tag);
    Tween BlockAnimation(float duration, const char* tag);
    void EndStun();
    void Later(float seconds, std::function<void()> function);
    void SetAnimation(AnimatorId flag, bool value);
    std::shared_ptr<const IActionData> AddKnockbackOnHit(float force);

    static inline int _losses = 0;  // of all units so far

    float _aiRestsUntil = 0;
    bool _isTargetable = true;
    bool _isAlly = false;
    bool _shouldCollectCoins = false;
    int _stunBuffer = 0;
    int _frozenBuffer = 0;
    float _killPositionX = 0;
    int _knownLosses = -1;        // at which its target was found to be still there
    double _lastCheckTime = -99;  // when it last chose somebody
    Ref<TargetingService> _targetingService;
    std::vector<std::shared_ptr<Status>> _statuses;
};

// A green line around the player's units.
void SetTroopOutline(SpriteRenderer& renderer, bool isAlly);

}  // namespace ombrik

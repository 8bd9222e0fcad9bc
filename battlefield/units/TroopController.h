#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battlefield/actions/runtime/ActionReferences.h"
#include "battlefield/units/ITeamAffiliated.h"
#include "battlefield/units/TroopHealthController.h"
#include "common/names/ItemId.h"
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
    static constexpr int Order = -10;  // decides before its parts move
    static constexpr float BEAST_MODE_DURATION = 15;

    TroopController();
    ~TroopController() override;

    // Identifies its balancing values.
    virtual ItemNames ItemID() const = 0;
    virtual bool IsStructureKind() const { return false; }  // takes damage as a structure does

    void Initialize(bool isAlly, Ref<ScriptableTroop> troop, double power, SuperHyperTier tier);
    // The same for a puppet, which joins no side.
    void InitializeData(bool isAlly, Ref<ScriptableTroop> troop, double power);
    // Puts the unit there. Returns its object, or the parent that makes a unit of a higher tier larger.
    Ref<SceneObject> ApplyTierScale(SuperHyperTier tier, Vec3 position);

    AuthoredEvent<> OnThisKilled;
    Announcement<TroopController&> OnCharacterKilled;  // the unit is being destroyed, for whatever reason
    Announcement<bool> OnSideChanged;                  // whether it is an ally now
    Announcement<Status&> OnStatusAdded;
    Announcement<Status&> OnStatusRemoved;

    bool IsAlly() const override { return _isAlly; }
    bool IsAlive() const { return HealthController->IsAlive(); }
    TroopCategory Category() const { return Data.TroopCategory; }
    bool CanChangeSide(bool newSide) const;
    void ChangeSide(bool newSide);
    // Whether it is an ally: the last who possesses it decides, otherwise its own side.
    enum class Possession { Any, Lasting };
    bool BelongsToAllies(Possession counted) const;

    // Choosing a target.
    bool IsTargetable() const { return _isTargetable; }
    void SetTargetable(bool isTargetable);  // searches pass over a unit that isn't
    // Call this when a unit has fallen or is out of reach: until then all units keep their targets.
    static void NoteLoss();
    // Call this when its AI module has something to do sooner than it said.
    void WakeAIModule();
    Ref<TroopController> TryFindTarget(TargetingStrategies strategy, bool fromSameTeam) const;
    void RefreshTarget();
    bool IsTargetInRange() const;

    // Beyond this line it has reached the other side, and is removed.
    float KillPositionX() const { return _killPositionX; }
    bool IsPastKillPosition(float x) const;
    bool HasGotThrough() const;  // alive
    void PayKillCoins();         // once: what it is worth to the player

    // Conditions. Durations are in game time, and resistances shorten them.
    void FreezeThis(float duration);
    void StunThis(float duration);
    void StopForNobody();  // from now on it only walks to the other side, and nothing holds it up
    bool Frozen() const { return _frozenBuffer > 0; }
    bool CanExecuteSkill() const { return _stunBuffer == 0 && _frozenBuffer == 0; }
    virtual void CancelSkill();
    void ActivateBeastMode();
    void EatMeat(float healthMultiplier, float additionalKnockback);
    void EatStar(float duration, float damageMultiplier, float healthMultiplier, float speedMultiplier);
    bool CanBeExecuted(float threshold) const;
    // A unit has each status only once. One with a duration ends by itself.
    void AddStatus(std::shared_ptr<Status> status);
    void RemoveStatus(std::shared_ptr<Status> status);

    void SetSuperUnit(bool isSuperUnit);
    void RaiseOnCharacterKilled() { OnCharacterKilled.Raise(*this); }

    // What actions may use.
    Ref<ombrik::Animator> Animator() const override;
    Ref<SceneObject> Transform() const override { return Owner(); }
    std::span<const GameObjectReference> ReferencedGameObjects() const override;

    // What the unit is.
    Ref<ScriptableTroop> Troop;
    double Power = 1;
    SuperHyperTier Tier{};
    const EntityDataProvider* Provider = nullptr;  // the balancing values of its side
    CombatComponent CombatData;
    ombrik::TargetCategory TargetCategory{};   // what it counts as when others choose their targets
    ombrik::TargetCategory IdealTargetMask{};  // whom it prefers to attack
    int KillValue = 0;                         // run coins
    bool HasMeat = false;
    bool HasStar = false;
    bool IsBeast = false;
    bool IsSuperUnit = false;

    // Its parts. A unit without a movement controller never moves.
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
    int Priority = 0;  // at up to 49 it can't be attacked while it is off the screen
    bool CanPushMovementControllers = true;

    // What follows is read in every frame, so it shares one cache line.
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

    static inline int _losses = 0;  // how many there were, of all units

    float _aiRestsUntil = 0;
    bool _isTargetable = true;
    bool _isAlly = false, _wasAllyAtFirst = false;
    bool _shouldCollectCoins = false;
    int _stunBuffer = 0;
    int _frozenBuffer = 0;
    float _killPositionX = 0;
    int _knownLosses = -1;        // the count of losses when its target was last checked
    double _lastCheckTime = -99;  // when it last chose somebody
    Ref<TargetingService> _targetingService;
    std::vector<std::shared_ptr<Status>> _statuses;
};

}  // namespace ombrik

/*
 * Carries spell objects to a chosen enemy, or in one case to a stone gear on the board, and
 * strikes there. The chasers and the pickaxe strike in described methods such as OnSlice, while
 * the claw attack, the targeter and the flying axe time their own blows. MakeBlow supplies the
 * damage, which goes straight to Hit or into a GroundAOEEffect that must receive its numbers
 * before it is applied. Chasers, targeter and axe also book the enemy they have chosen; the claw
 * attack doesn't.
 */
#include <algorithm>

#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/spells/ASpell.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "board/grid/GearGridController.h"
#include "board/pieces/SpecialSpellGears.h"
#include "common/components/AudioSourceVariable.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

// A spell that moves to one enemy and stays with him. Its animation decides when it hits.
class AChaser : public ASpell, public SpellTargeting {
    DESCRIBED_CLASS(AChaser, ASpell)

public:
    void OnFirstFrame() override {
        EndWithCombat();
        if (!TakeTarget()) Destroy(Owner());
    }
    void LateUpdate() override {
        // The movement below starts from the current position, so without the check for a stopped
        // clock the spell would creep closer in each frame of a pause, although its progress
        // stands still.
        if (!_targetEnemy || Clock::TimeScale() == 0) return;
        // The progress grows by 1 per second and is applied to the way that is still left, not to
        // the whole way. Frames of 0.1 s that start at 0 cover 0.1, 0.2 and 0.3 of the rest, which
        // leaves 0.9, 0.72 and 0.504 of the distance to a standing enemy. At 1 the spell sits on
        // the enemy and follows him.
        _currentLerp01 = std::min(_currentLerp01 + static_cast<float>(Clock::DeltaTime()), 1.0f);
        Owner()->SetPosition(Lerp(Owner()->Position(), _targetEnemy->Owner()->Position(), _currentLerp01));
    }

protected:
    AChaser(ItemNames item, float lerp) : ASpell(item), _currentLerp01(lerp) {}

    // Chooses and books in one step, so a replacement for a lost enemy is booked as well. If
    // nobody is found, _targetEnemy ends up empty and nothing is booked.
    bool TakeTarget() {
        _targetEnemy = ChooseTarget();
        if (_targetEnemy) Book(_targetEnemy);
        return bool(_targetEnemy);
    }

    Ref<TroopController> _targetEnemy;
    float _currentLerp01;  // 1: it has arrived
};
DESCRIBE(AChaser)

class SpellSavageBiteController : public AChaser {
    DESCRIBED_CLASS(SpellSavageBiteController, AChaser)

public:
    // Starts with full progress, so its first moving frame puts it right on the enemy instead of
    // letting it travel.
    SpellSavageBiteController() : AChaser(ItemNames::GearSavageBite, 1) {}
    void OnBite() { Hit(_targetEnemy, MakeBlow(Crit::ByChance, 1.5f)); }
};
DESCRIBE(SpellSavageBiteController, OnBite)

class ABlade : public AChaser {
    DESCRIBED_CLASS(ABlade, AChaser)

public:
    // Looks for a new enemy as long as the blade is still on its way. If there is none, the
    // progress decides: beyond 0.8 the blade slices where it is, otherwise its object goes.
    void LateUpdate() override {
        // A dead enemy counts as lost only under the targeting rules. Without them the blade
        // follows him until the reference is empty.
        const bool isLost = !_targetEnemy || (UsesTargetingRules() && !_targetEnemy->IsAlive());
        if (isLost && !_isSlicing) {
            // The progress isn't reset for the new enemy: a blade at 0.9 covers at least nine
            // tenths of the way to him in its next moving frame.
            if (TakeTarget()) return;
            if (_currentLerp01 <= 0.8f) return Destroy(Owner());
            // _targetEnemy is empty by now, so the base update below doesn't move the blade any
            // more.
            Slice();
        }
        AChaser::LateUpdate();
        if (!_isSlicing && _currentLerp01 >= 1) Slice();
    }
    void OnSlice() { Hit(_targetEnemy, MakeBlow(Crit::ByChance)); }

protected:
    explicit ABlade(ItemNames item) : AChaser(item, 0) {}

private:
    // _isSlicing keeps the trigger from being set again in each frame after the arrival, and it
    // also ends the search for other enemies.
    void Slice() {
        _isSlicing = true;
        _animator->SetTrigger("Slice");
    }

    Ref<Animator> _animator;
    bool _isSlicing = false;
};
DESCRIBE(ABlade, _animator, OnSlice)

class SpellKnifeController : public ABlade {
    DESCRIBED_CLASS(SpellKnifeController, ABlade)

public:
    SpellKnifeController() : ABlade(ItemNames::GearKnife) {}
};
DESCRIBE(SpellKnifeController)

class SpellSwordController : public ABlade {
    DESCRIBED_CLASS(SpellSwordController, ABlade)

public:
    SpellSwordController() : ABlade(ItemNames::GearSword) {}
};
DESCRIBE(SpellSwordController)

// Goes to a stone gear on the board and mines it. If there is none, the sword on the same object is used instead.
class SpellPickAxeController : public Component {
    DESCRIBED_CLASS(SpellPickAxeController, Component)

public:
    // Chooses between two behaviours on one object. With a stone to mine the sword component is
    // switched off; without one it stays on, and LateUpdate here returns at once.
    void OnCreated() override {
        if (const auto board = GearGridController::Instance()) {
            board->ForEachGear([this](GearController& gear) {
                auto* stone = gear.As<GearStoneController>();
                // ForEachGear can't be stopped from here, so the last condition keeps the first
                // match.
                if (stone && stone->NumMineRemaining() > 0 && !_targetMineGear) _targetMineGear = stone;
            });
        }
        // Kept apart from the reference, so that a stone that vanishes on the way ends the pickaxe
        // instead of looking like a board without stones.
        _isMining = bool(_targetMineGear);
        _sliceController->SetEnabled(!_isMining);
    }
    void OnFirstFrame() override { _startingPosition = Owner()->Position(); }
    void LateUpdate() override {
        if (!_isMining) return;
        if (!_targetMineGear) return Destroy(Owner());
        const Vec3 goal = _targetMineGear->Position() + _offset;
        // Unlike the chasers, this measures from a fixed starting point, so _currentLerp is the
        // true share of the way to the stone.
        const Vec3 place = _startingPosition + (goal - _startingPosition) * Clamp01(_currentLerp);
        Owner()->SetPosition({place.X, place.Y, 0});
        // Covers a share of the rest in each frame, so the pickaxe slows down as it nears the
        // stone. With frames of 0.05 s that is a fifth: 0, 0.2, 0.36, 0.488. Such steps come close
        // to 1 without reaching it, which is why 0.99 counts as arrival.
        _currentLerp += (1 - _currentLerp) * Clamp01(4 * Clock::DeltaTime());
        if (_hasArrived || _currentLerp < 0.99f) return;
        _hasArrived = true;
        _animator->SetTrigger("Slice");
    }
    // When mining, the sword's hit is left out even if the stone has vanished since the trigger
    // was set.
    void OnSlice() {
        if (!_isMining)
            _sliceController->OnSlice();
        else if (_targetMineGear)
            _targetMineGear->MineThis();
    }
    void AnimationCompleted() { Destroy(Owner()); }

private:
    Ref<Animator> _animator;
    Ref<SpellSwordController> _sliceController;
    Vec2 _offset{0.3f, 0.5f};
    Ref<GearStoneController> _targetMineGear;
    Vec3 _startingPosition;
    float _currentLerp = 0;
    bool _isMining = false;
    bool _hasArrived = false;
};
DESCRIBE(SpellPickAxeController, _animator, _sliceController, _offset, OnSlice, AnimationCompleted)

// Also hits enemies near its target.
class SpellScytheController : public ABlade {
    DESCRIBED_CLASS(SpellScytheController, ABlade)

public:
    SpellScytheController() : ABlade(ItemNames::GearScythe) {}
    void OnFirstFrame() override {
        // The area effect gets its blow before the base class looks for a target. This roll for a
        // critical hit is separate from the one that OnSlice makes for the target itself.
        const Blow blow = MakeBlow(Crit::ByChance);
        _attackEffector->SetDamageInformation(blow.Damage, blow.StructureDamage, 0, blow.CritMultiplier);
        ABlade::OnFirstFrame();
    }

private:
    Ref<GroundAOEEffect> _attackEffector;
};
DESCRIBE(SpellScytheController, _attackEffector)

// Several slashes within three seconds. The last two of the highest possible number are critical.
class SpellTheClawAttackController : public ASpell, public SpellTargeting {
    DESCRIBED_CLASS(SpellTheClawAttackController, ASpell)

public:
    SpellTheClawAttackController() : ASpell(ItemNames::GearTheClaw) {}
    void OnRead() const {
        // Slash takes its index modulo the size of this list, so an empty one would mean a
        // division by zero.
        if (_slashSystems.empty()) throw FormatError("\"slashSystems\" is missing");
    }

    void OnFirstFrame() override {
        const auto& claw = Data<TheClawComponent>();
        _slashesRemaining = Random::Shared().Int(claw.MinNumberSwipes, claw.MaxNumberSwipes + 1);
        _maxSwipe = claw.MaxNumberSwipes;
        // Spreads the slashes evenly: five of them come 0.6 s apart. _slashDelay starts full, so
        // the first one falls in the first LateUpdate. The lower limit of 1 avoids a division by
        // zero if no slashes are drawn.
        _delayBetweenAttacks = _slashDelay = 3 / static_cast<float>(std::max(_slashesRemaining, 1));
        FindTarget();
        if (!_targetEnemy) Destroy(Owner());
    }

    void LateUpdate() override {
        const auto seconds = static_cast<float>(Clock::DeltaTime());
        // After the last slash the object stays for the three seconds of _delayDestroy and no
        // longer follows anybody.
        if (_slashesRemaining == 0) {
            _delayDestroy -= seconds;
            if (_delayDestroy <= 0) Destroy(Owner());
            return;
        }
        FindTarget();
        if (_targetEnemy) Owner()->SetPosition(_targetEnemy->Owner()->Position());
        _slashDelay += seconds;
        if (_slashDelay < _delayBetweenAttacks) return;
        // Starts again from 0 instead of subtracting the delay, so a long frame yields one slash
        // and its surplus time is dropped.
        _slashDelay = 0;
        // Counts down even when nobody is there: that slash is lost. _slashOn, in contrast, counts
        // only slashes that were carried out.
        --_slashesRemaining;
        if (_targetEnemy) Slash();
    }

private:
    // Under the targeting rules the lock is resolved anew in each call, so the enemy may change
    // between slashes. Without them an enemy is kept until his reference is empty.
    void FindTarget() {
        if (UsesTargetingRules())
            _targetEnemy = GetTargetingService()->ResolveSpellLock(_targetLock, Caster());
        else if (!_targetEnemy)
            _targetEnemy = ChooseTarget();
    }

    void Slash() {
        Blow blow = MakeBlow(Crit::Never);
        // Measured against the highest possible number, not the drawn one. With a maximum of 5 the
        // slashes 3 and 4, counted from 0, are critical, so a draw of 3 brings none.
        if (_slashOn >= _maxSwipe - 2) blow.CritMultiplier = 2;
        Hit(_targetEnemy, blow);
        // Takes the systems in turn when there are more slashes than systems: three of them play
        // as 0, 1, 2, 0, 1.
        _slashSystems.at(static_cast<std::size_t>(_slashOn) % _slashSystems.size())->Play();
        _attackSource->Play();
        if (blow.CritMultiplier > 1) _critSource->Play();
        ++_slashOn;
    }

    std::vector<Ref<ParticleSystem>> _slashSystems;
    Ref<AudioSourceVariable> _attackSource;
    Ref<AudioSource> _critSource;
    TargetLock _targetLock;
    Ref<TroopController> _targetEnemy;
    float _delayBetweenAttacks = 0, _slashDelay = 0, _delayDestroy = 3;
    int _slashesRemaining = 0, _slashOn = 0, _maxSwipe = 0;
};
DESCRIBE(SpellTheClawAttackController, _slashSystems, _attackSource, _critSource)

// Settles above an enemy and shoots once.
class SpellShootingTargeterController : public ASpell, public SpellTargeting {
    DESCRIBED_CLASS(SpellShootingTargeterController, ASpell)

public:
    SpellShootingTargeterController() : ASpell(ItemNames::GearTargeting) {}

    void OnFirstFrame() override {
        // The enemy isn't chosen here but in the first Approach, which also ends the spell if
        // there is none.
        if (!EndWithCombat()) Destroy(Owner());
    }

    void Update() override {
        if (_hasShot || Clock::TimeScale() == 0) return;
        const auto seconds = static_cast<float>(Clock::DeltaTime());
        if (!_isLocked)
            Approach(seconds);
        else if (_targetPoint)
            Owner()->SetPosition(Above());
        // Asked a second time because Approach may have locked on just now; the delay before the
        // shot then begins in the same frame.
        if (!_isLocked) return;
        _shootDelay -= seconds;
        if (_shootDelay <= 0) Shoot();
    }

private:
    Vec3 Above() const { return _targetPoint->Position() + Vec3{0, 0.5f, 0}; }

    // An enemy who is lost on the way is replaced, and progress and shot delay start over. Once
    // _isLocked is set this method isn't called any more, so no other enemy is chosen.
    void Approach(float seconds) {
        const auto& data = Data<TargetingComponent>();
        if (!_targetEnemy) {
            _targetEnemy = ChooseTarget();
            if (!_targetEnemy) return Destroy(Owner());
            Book(_targetEnemy);
            _currentLerp = 0;
            _shootDelay = data.ShotDelay;
            const auto parts = _targetEnemy->References;
            _targetPoint =
                parts && parts->DisplaySprite ? parts->DisplaySprite->Owner() : _targetEnemy->Owner();
        }
        // Moves with the progress of the frame before. The frame that reaches 1 therefore doesn't
        // quite arrive; from the next one on, Update places the spell exactly above its target.
        Owner()->SetPosition(Lerp(Owner()->Position(), Above(), _currentLerp));
        _currentLerp = std::min(_currentLerp + data.MovementSpeed * seconds, 1.0f);
        if (_currentLerp < 1) return;
        _isLocked = true;
        _animator->SetBool("Locked", true);
    }

    void Shoot() {
        _animator->SetTrigger("Shoot");
        // Set before the enemy is checked, so the one shot is used up even if he has gone in the
        // meantime; sound and hit are then left out.
        _hasShot = true;
        if (!_targetEnemy) return;
        _shootSource->Play();
        Hit(_targetEnemy, MakeBlow(Crit::ByChance));
    }

    Ref<Animator> _animator;
    Ref<AudioSourceVariable> _shootSource;
    Ref<TroopController> _targetEnemy;
    Ref<SceneObject> _targetPoint;
    float _currentLerp = 0, _shootDelay = 0;
    bool _isLocked = false, _hasShot = false;
};
DESCRIBE(SpellShootingTargeterController, _animator, _shootSource)

// Comes down on one enemy and hops on to another.
class SpellFlyingAxeAttackController : public ASpell, public SpellTargeting {
    DESCRIBED_CLASS(SpellFlyingAxeAttackController, ASpell)

public:
    SpellFlyingAxeAttackController() : ASpell(ItemNames::GearFlyingAxe) {}

    void OnFirstFrame() override {
        EndWithCombat();
        const auto first = ChooseTarget();
        if (!first) return Destroy(Owner());
        Book(first);
        // Aims at the place where the enemy stands now. The axe doesn't follow him, and Land
        // strikes wherever the flight has ended.
        Tween::Move(Owner(), first->Owner()->Position(), _firstMotionTime)
            .SetEase(_firstMotionCurve)
            .OnComplete([this, first] {
                Land();
                // Must come after Land: the second enemy is then chosen when the first landing has
                // dealt its damage, and Land would otherwise clear the booking that HopOn makes.
                HopOn(ChooseTarget(first));
            });
    }

private:
    void HopOn(const Ref<TroopController>& second) {
        if (!second) return Destroy(Owner());
        Book(second);
        Tween::Move(Owner(), second->Owner()->Position(), _secondMotionTime)
            .AsJump(_secondMotionHeight)
            .SetEase(_secondMotionCurve)
            .OnComplete([this] {
                Land();
                Destroy(Owner());
            });
    }

    void Land() {
        Book(nullptr);
        const auto impact = Instantiate(_groundImpactPrefab, Owner()->Position(), {});
        // Made anew for each landing, so the two landings roll separately for a critical hit.
        const Blow blow = MakeBlow(Crit::ByChance);
        impact->SetDamageInformation(blow.Damage, blow.StructureDamage, 0, blow.CritMultiplier);
        impact->ApplyBaseDamage();
    }

    Easing _firstMotionCurve{Ease::InQuad}, _secondMotionCurve{Ease::Linear};
    float _firstMotionTime = 0.5f, _secondMotionTime = 0.6f, _secondMotionHeight = 2;
    Ref<GroundAOEEffect> _groundImpactPrefab;
};
DESCRIBE(SpellFlyingAxeAttackController, _firstMotionCurve, _firstMotionTime, _secondMotionCurve,
         _secondMotionTime, _secondMotionHeight, _groundImpactPrefab)

}  // namespace ombrik

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/spells/ASpell.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// The only snake in a combat. Its animation decides when it strikes, and with which part of its body.
class SpellSnakeController : public ASpell {
    DESCRIBED_CLASS(SpellSnakeController, ASpell)

public:
    SpellSnakeController() : ASpell(ItemNames::GearSnake) {}

    static Ref<SpellSnakeController> Instance() { return _instance; }
    void Trigger() { ++_calls; }

    void OnCreated() override {
        if (!_instance) {
            _instance = this;
            return;
        }
        Log::Error(Format("Instance of this singleton already exists! New: {0} | Existing: {1}", Name(),
                          _instance->Name()),
                   this);
        Destroy(Owner());
    }
    void OnFirstFrame() override {
        const auto state = GameStateManager::Instance();
        const auto leave = [this](GameState now) {
            if (now == GameState::Combat) return;
            constexpr float down = 9, seconds = 0.8f;  // below what has fallen and who celebrates
            Tween::Move(Owner(), Axis::Y, Owner()->Position().Y - down, seconds)
                .SetEase(Ease::InBack)
                .SetRealTime();
            Destroy(Owner(), 3);
        };
        state->OnStateChanged.Add(this, leave);
        leave(state->CurrentGameState());
        const auto& snake = Data<SnakeComponent>();
        for (const auto& effect : Owner()->GetComponentsInChildren<GroundAOEEffect>(true))
            Arm(*effect, snake.ImpactAOE, MakeBlow(Crit::Never, snake.Knockback));
    }

    // Gears of one chain are full in the same moment, but a bite needs its time.
    void Update() override {
        if (_calls == 0 || _animator->GetBool("Next")) return;
        --_calls;
        _animator->SetTrigger("Next");
    }

private:
    static inline Ref<SpellSnakeController> _instance;
    Ref<Animator> _animator;
    int _calls = 0;
};
DESCRIBE(SpellSnakeController, _animator)

// Released by the gear: the first one creates the snake, later ones let it strike again.
class SnakeMonsterSpawner : public ASpell {
    DESCRIBED_CLASS(SnakeMonsterSpawner, ASpell)

public:
    SnakeMonsterSpawner() : ASpell(ItemNames::GearSnake) {}

    void OnFirstFrame() override {
        if (const auto snake = SpellSnakeController::Instance()) {
            snake->Trigger();
        } else {
            const Vec3 place = _spawnPrefab->Owner()->Position();
            const auto spawned = Instantiate(
                _spawnPrefab, {CameraManager2D::Instance()->Owner()->Position().X, place.Y, place.Z}, {});
            spawned->SetPower(Power());
        }
        Destroy(Owner());
    }

private:
    Ref<SpellSnakeController> _spawnPrefab;
};
DESCRIBE(SnakeMonsterSpawner, _spawnPrefab)

// The links of a body, each of which follows the one before. The first link follows the object to which it is attached.
// They stay in the snake's tree, since the camera spreads the ground tree by tree and would pull them apart.
class SnakeMonsterBodyController : public Component {
    DESCRIBED_CLASS(SnakeMonsterBodyController, Component)

public:
    void OnFirstFrame() override {
        Ref<SceneObject> followed = _allLinks.at(0)->Parent();
        for (const auto& link : _allLinks) {
            link->SetParent(Owner());
            const Vec3 offset = Vec2::Of(link->Position() - followed->Position());
            _chain.push_back({link, followed, offset.Length(), offset, link->Rotation()});
            followed = link;
        }
    }

    void LateUpdate() override {
        for (std::size_t i = 0; i < _chain.size(); ++i) {
            ChainLink& link = _chain[i];
            const Vec3 followed = link.FollowTransform->Position();
            Vec3 offset = Vec2::Of(link.Link->Position() - followed);
            const float distance = offset.Length();
            if (distance > link.DefaultOffset) offset = offset * (link.DefaultOffset / distance);
            link.Link->SetPosition({followed.X + offset.X, followed.Y + offset.Y,
                                    Owner()->Position().Z + static_cast<float>(i) * 0.01f});
            const float turn =
                std::atan2(offset.Y, offset.X) - std::atan2(link.LastPoint.Y, link.LastPoint.X);
            link.TargetRotation =
                Quaternion::FromEuler({0, 0, turn * 180 / std::numbers::pi_v<float>}) * link.TargetRotation;
            link.LastPoint = offset;
            // The first link turns smoothly.
            const float share = i == 0 ? std::min(64 * static_cast<float>(Clock::DeltaTime()), 1.0f) : 1;
            link.Link->SetRotation(Slerp(link.Link->Rotation(), link.TargetRotation, share));
        }
    }

private:
    struct ChainLink {
        Ref<SceneObject> Link, FollowTransform;
        float DefaultOffset = 0;  // links are pulled, but never pushed
        Vec3 LastPoint;
        Quaternion TargetRotation;
    };

    std::vector<Ref<SceneObject>> _allLinks;  // beginning with the head
    std::vector<ChainLink> _chain;
};
DESCRIBE(SnakeMonsterBodyController, _allLinks)

}  // namespace ombrik

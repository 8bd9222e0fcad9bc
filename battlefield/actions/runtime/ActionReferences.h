#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "battlefield/stats/Stat.h"
#include "platform/core/Event.h"
#include "platform/core/Ref.h"

namespace ombrik {

class AProjectile;
class Animator;
class ITrigger;
class ProjectileActionData;
class SceneObject;

// Who performs an action: a unit's AI module, a gear, the player.
class IActionSource {
public:
    virtual ~IActionSource() = default;
    virtual double Power() const = 0;
    virtual bool IsAlly() const = 0;
    // Hooked triggers go with their source.
    void AddTrigger(std::shared_ptr<ITrigger> trigger) { _hookedTriggers.push_back(std::move(trigger)); }
    void RemoveTrigger(const std::shared_ptr<ITrigger>& trigger) { std::erase(_hookedTriggers, trigger); }
    void UnhookAllTriggers();
    bool HasTriggers() const { return !_hookedTriggers.empty(); }
    void NotifyProjectileLaunched(AProjectile& projectile, const ProjectileActionData& data) {
        OnProjectileLaunched.Raise(projectile, data);
    }

    Event<AProjectile&, const ProjectileActionData&> OnProjectileLaunched;

private:
    std::vector<std::shared_ptr<ITrigger>> _hookedTriggers;
};

// A scene object that actions find by a name.
struct GameObjectReference {
    DESCRIBED_RECORD(GameObjectReference)
    std::string ID;
    Ref<SceneObject> GameObject;
};

// The performer's body. The player has none of these.
class IActionSourceView {
public:
    virtual ~IActionSourceView() = default;
    virtual Ref<ombrik::Animator> Animator() const { return nullptr; }
    virtual Ref<SceneObject> Transform() const { return nullptr; }
    virtual std::span<const GameObjectReference> ReferencedGameObjects() const { return {}; }
};

struct ActionReferences {
    Ref<IActionSource> Source;
    Ref<IActionSourceView> SourceView;
    Ref<IStatHolder> StatHolder;

    bool IsSourceViewNull() const { return !SourceView; }
};

}  // namespace ombrik

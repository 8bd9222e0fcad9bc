// Targeting nodes that find places, and objects of a unit's view.

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/targeting/NodeSupport.h"
#include "platform/motion/Particles.h"

namespace ombrik {

// The place from which the units of a side come.
class BoundTargeting : public ITargeting {
    DESCRIBED_CLASS(BoundTargeting, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const bool isOwn = _side == TroopSide::ALLY;
        const auto camera = CameraManager2D::Instance();
        // The side is meant as seen from the source: ALLY is the left bound for an ally and the
        // right bound for an enemy. A side other than ALLY gives the opposite bound.
        const float x = source.IsAlly() == isOwn ? camera->GetLeftBound() : camera->GetRightBound();
        // Only the X comes from the camera; Y and Z come from the offset alone. The offset isn't
        // mirrored, so it shifts the place the same way for both sides.
        parameters.SetParameter(_positionOutput, Vec3{x, 0, 0} + (isOwn ? _allyOffset : _enemyOffset));
        return true;
    }

private:
    TroopSide _side{};
    Vec3 _allyOffset, _enemyOffset;
    Vector3Parameter _positionOutput;
};
DESCRIBE(BoundTargeting, _side, _allyOffset, _enemyOffset, _positionOutput)

// Beside a target.
class Offset : public ITargeting {
    DESCRIBED_CLASS(Offset, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const float offset = _offset.GetValue(parameters);
        Vec3 position = _target.GetTargetPosition(parameters);
        // With an offset of 2 and a target at 10, an ally gets 12. An enemy gets 8 if mirroring is
        // on, so that the place lies equally far along its own way, otherwise 12 too.
        position.X += _mirrorOffsetForEnemies && !source.IsAlly() ? -offset : offset;
        parameters.SetParameter(_positionOutput, position);
        return true;
    }

private:
    TargetParameter _target;
    OptionalFloatParameter _offset;
    bool _mirrorOffsetForEnemies = false;
    Vector3Parameter _positionOutput;
};
DESCRIBE(Offset, _target, _offset, _mirrorOffsetForEnemies, _positionOutput)

class ExtractPosition : public ITargeting {
    DESCRIBED_CLASS(ExtractPosition, ITargeting)

public:
    bool TryFindTarget(ITargetingSource&, ParametersContainer& parameters) const override {
        const auto target = parameters.GetParameter(_target);
        // A dead target gives no place, and the output key isn't touched.
        if (!target || !target->IsAlive()) return false;
        Vec3 position = target->Owner()->Position();
        const auto structure = target->Owner()->GetComponent<EnemyStructureController>();
        if (_offsetIfStructure && structure) {
            // The configured offset is added and the structure's own one for damage taken off: at
            // X 10 with offsets 1 and 3 the place is 8. Other units keep their plain position.
            position = position + _structureOffset;
            position.X -= structure->OriginOffsetForDamage();
        }
        parameters.SetParameter(_positionOutput, position);
        return true;
    }

private:
    bool _offsetIfStructure = false;
    Vec3 _structureOffset;
    TroopParameter _target;
    Vector3Parameter _positionOutput;
};
DESCRIBE(ExtractPosition, _offsetIfStructure, _structureOffset, _target, _positionOutput)

namespace {

// The first object with this name for which the function returns true.
bool FindReferenced(ITargetingSource& source, std::string_view id, auto takes) {
    // A gear has no list of referenced objects, so it finds nothing.
    const TroopController* self = UnitOf(source);
    if (!self) return false;
    for (const auto& reference : self->ReferencedGameObjects()) {
        // If the function refuses an object, the walk goes on to the next with the same name; a
        // missing object is passed over.
        if (reference.ID == id && reference.GameObject && takes(*reference.GameObject)) return true;
    }
    return false;
}

}  // namespace

class ExtractReferencedObjectPosition : public ITargeting {
    DESCRIBED_CLASS(ExtractReferencedObjectPosition, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // The function accepts the first object that exists, so others with the same name are
        // never asked.
        return FindReferenced(source, _id, [&](const SceneObject& object) {
            parameters.SetParameter(_positionOutput, object.Position());
            return true;
        });
    }

private:
    std::string _id;
    Vector3Parameter _positionOutput;
};
DESCRIBE(ExtractReferencedObjectPosition, _id, _positionOutput)

class ExtractReferencedObjectParticle : public ITargeting {
    DESCRIBED_CLASS(ExtractReferencedObjectParticle, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        return FindReferenced(source, _id, [&](const SceneObject& object) {
            const auto particles = object.GetComponent<ParticleSystem>();
            if (particles) parameters.SetParameter(_particleSystemOutput, particles);
            // False for an object without particles lets FindReferenced try the next one with this
            // name; the key is written only for one that has them.
            return bool(particles);
        });
    }

private:
    std::string _id;
    ParticleSystemParameter _particleSystemOutput;
};
DESCRIBE(ExtractReferencedObjectParticle, _id, _particleSystemOutput)

}  // namespace ombrik

#pragma once

#include <memory>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// The way from one point to another: where something is after the part `t` of its time, from 0 to 1.
class ITrajectory {
public:
    virtual ~ITrajectory() = default;
    virtual Vec3 Evaluate(Vec3 start, Vec3 end, float t) const = 0;
};

// As content writes it: {"JumpTrajectory": 1.5}.
class ATrajectoryData : public Described, public std::enable_shared_from_this<ATrajectoryData> {
    DESCRIBED_CLASS(ATrajectoryData, Described)

public:
    virtual std::shared_ptr<const ITrajectory> CreateTrajectory() const = 0;
};

// A trajectory that several objects share.
class TrajectorySO : public Asset {
    DESCRIBED_CLASS(TrajectorySO, Asset)

public:
    std::shared_ptr<const ATrajectoryData> TrajectoryData;
};

// Holds either of the two above.
class TrajectoryField {
public:
    DESCRIBED_RECORD(TrajectoryField)

    TrajectoryField() = default;
    explicit TrajectoryField(std::shared_ptr<const ATrajectoryData> data) : _data(std::move(data)) {}
    std::shared_ptr<const ITrajectory> CreateTrajectory() const;

private:
    std::shared_ptr<const ATrajectoryData> _data;
    Ref<TrajectorySO> _so;
    bool _useSO = false;
};

namespace TrajectoryExtensions {
// Drives an object from one point to the other.
Tween CreateTween(std::shared_ptr<const ITrajectory> trajectory, const Ref<SceneObject>& object, Vec3 start,
                  Vec3 end, float seconds);
}  // namespace TrajectoryExtensions

}  // namespace ombrik

/*
 * Computes places between two points from a part of time and moves objects along them. Data
 * objects describe a trajectory, and their CreateTrajectory yields what is evaluated: the data
 * object itself for the fixed kinds, a new wrapper for the eased kind and a drawn entry for the
 * random kind. CreateTween then runs the time evenly from 0 to 1 and sets the position at each
 * step, so a change of speed has to come from the trajectory.
 */
#include "battlefield/projectiles/Trajectory.h"

#include <algorithm>

#include "common/utility/MiscUtility.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ATrajectoryData)
DESCRIBE(TrajectorySO, TrajectoryData)
DESCRIBE(TrajectoryField, _data, _so, _useSO)

std::shared_ptr<const ITrajectory> TrajectoryField::CreateTrajectory() const {
    // The flag alone decides. If the chosen side has no data this throws, even when the other side
    // has some.
    const auto& data = _useSO ? _so->TrajectoryData : _data;
    if (!data) throw InvalidOperationError("A trajectory is missing.");
    return data->CreateTrajectory();
}

Tween TrajectoryExtensions::CreateTween(std::shared_ptr<const ITrajectory> trajectory,
                                        const Ref<SceneObject>& object, Vec3 start, Vec3 end, float seconds) {
    // Captures copies, because the tween runs on after this call. The shared pointer keeps the
    // trajectory alive for as long as the tween holds the function.
    const auto place = [=](SceneObject& moved, float t) {
        moved.SetPosition(trajectory->Evaluate(start, end, t));
    };
    // Animates a plain number from 0 to 1 instead of a property of the object, hence the getter
    // that returns 0.
    return Tween::To(
               object, [](SceneObject&) { return 0.0f; }, place, 1.0f, seconds)
        .SetEase(Ease::Linear);
}

namespace {

// A time outside 0 to 1 stays at the nearer end. Offsets that callers add to the result are not
// limited by this.
Vec3 Between(Vec3 start, Vec3 end, float t) { return Lerp(start, end, std::clamp(t, 0.0f, 1.0f)); }

}  // namespace

// Trajectories without a state: the data object itself is used.
class FixedTrajectoryData : public ATrajectoryData, public ITrajectory {
    DESCRIBED_CLASS(FixedTrajectoryData, ATrajectoryData)

public:
    std::shared_ptr<const ITrajectory> CreateTrajectory() const override {
        // Shares ownership with the data object but points to its ITrajectory base. The data must
        // already belong to a shared_ptr, otherwise shared_from_this throws.
        return {shared_from_this(), this};
    }
};
DESCRIBE(FixedTrajectoryData)

class LerpTrajectoryData : public FixedTrajectoryData {
    DESCRIBED_CLASS(LerpTrajectoryData, FixedTrajectoryData)
public:
    Vec3 Evaluate(Vec3 start, Vec3 end, float t) const override { return Between(start, end, t); }
};
DESCRIBE(LerpTrajectoryData)

// There and back.
class BoomerangTrajectoryData : public FixedTrajectoryData {
    DESCRIBED_CLASS(BoomerangTrajectoryData, FixedTrajectoryData)
public:
    Vec3 Evaluate(Vec3 start, Vec3 end, float t) const override {
        // The factor is 0.75 at t = 0.25, 1 at t = 0.5 and 0 at t = 1, so the end is touched at
        // half time and the flight finishes at the start.
        return Between(start, end, 4 * t * (1 - t));
    }
};
DESCRIBE(BoomerangTrajectoryData)

// One arc. The force is its height. Behind the end it keeps falling.
class JumpTrajectoryData : public FixedTrajectoryData {
    DESCRIBED_CLASS(JumpTrajectoryData, FixedTrajectoryData)
public:
    Vec3 Evaluate(Vec3 start, Vec3 end, float t) const override {
        // With a force of 2 the offset is 2 at t = 0.5 and -2.5 at t = 1.25, while the straight
        // part stays at the end.
        return Between(start, end, t) + Vec3{0, 4 * _force * t * (1 - t), 0};
    }

private:
    float _force = 0;
};
DESCRIBE(JumpTrajectoryData, _force)

class ZigZagTrajectoryData : public FixedTrajectoryData {
    DESCRIBED_CLASS(ZigZagTrajectoryData, FixedTrajectoryData)
public:
    Vec3 Evaluate(Vec3 start, Vec3 end, float t) const override {
        // The flight meets its end point only if the curve is 0 at t = 1.
        return Between(start, end, t) + Vec3{0, _force * _yDisplacementCurve.Evaluate(t), 0};
    }

private:
    float _force = 0;
    Curve _yDisplacementCurve;
};
DESCRIBE(ZigZagTrajectoryData, _force, _yDisplacementCurve)

class CurvedTrajectoryData : public FixedTrajectoryData {
    DESCRIBED_CLASS(CurvedTrajectoryData, FixedTrajectoryData)
public:
    Vec3 Evaluate(Vec3 start, Vec3 end, float t) const override {
        // The easing changes just the progress along the straight line. Both offsets read the
        // unchanged t.
        return Between(start, end, TimeEasing.Evaluate(t)) +
               Vec3{XOffset.Evaluate(t), YOffset.Evaluate(t), 0};
    }

    Curve TimeEasing = Curve::Linear(0, 0, 1, 1);
    Curve XOffset, YOffset;
};
DESCRIBE(CurvedTrajectoryData, TimeEasing, XOffset, YOffset)

// Changes the speed along another trajectory.
class EasedTrajectoryData : public ATrajectoryData {
    DESCRIBED_CLASS(EasedTrajectoryData, ATrajectoryData)
public:
    std::shared_ptr<const ITrajectory> CreateTrajectory() const override {
        struct EasedTrajectory : ITrajectory {
            Vec3 Evaluate(Vec3 start, Vec3 end, float t) const override {
                // The eased value is passed on without a limit, so a curve that rises above 1 can
                // carry a jump below its end point.
                return Inner->Evaluate(start, end, Ease.Evaluate(t));
            }
            Curve Ease;
            std::shared_ptr<const ITrajectory> Inner;
        };
        // Each flight gets its own wrapper and its own inner trajectory. A random inner one is
        // therefore drawn once per flight and not at each step.
        const auto eased = std::make_shared<EasedTrajectory>();
        eased->Ease = _ease;
        eased->Inner = _trajectory->CreateTrajectory();
        return eased;
    }

private:
    Curve _ease;
    std::shared_ptr<const ATrajectoryData> _trajectory;
};
DESCRIBE(EasedTrajectoryData, _ease, _trajectory)

// Draws one of several trajectories for each flight.
class RandomTrajectoryData : public ATrajectoryData {
    DESCRIBED_CLASS(RandomTrajectoryData, ATrajectoryData)
public:
    std::shared_ptr<const ITrajectory> CreateTrajectory() const override {
        if (_trajectories.empty()) throw InvalidOperationError("There is no trajectory to choose from.");
        return MiscUtility::GetRandom(_trajectories).CreateTrajectory();
    }

private:
    std::vector<TrajectoryField> _trajectories;
};
DESCRIBE(RandomTrajectoryData, _trajectories)

}  // namespace ombrik

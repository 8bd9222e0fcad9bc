/*
 * Spawns arrows over a stretch that reaches one radius to either side of the owner. The first
 * frame places one at each end and schedules the others with random places and delays, followed by
 * a call that destroys the owner. The radius must be set before that frame.
 */
#include "battlefield/spells/ArrowBarrageController.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ArrowBarrageController, _rootArrowPrefab, _numberArrowsPerDistance, _yPositionRange,
         _delaySpawnTimeRange, _spawnWiggle, _radius)

void ArrowBarrageController::OnFirstFrame() {
    auto& random = Random::Shared();
    const Vec3 left = Owner()->Position() - Vec3{_radius, 0, 0}, right = left + Vec3{2 * _radius, 0, 0};
    SpawnArrow(left);
    SpawnArrow(right);
    // A radius of 1.5 with 2 arrows per unit gives 6, besides the two at the ends.
    const int count = static_cast<int>(std::ceil(2 * _radius * static_cast<float>(_numberArrowsPerDistance)));
    for (int i = 0; i < count; ++i) {
        // Leaves out both ends: 3 arrows sit at 0.25, 0.5 and 0.75 before the wiggle, which may
        // push them past an end and is therefore clamped below.
        const float t = static_cast<float>(i + 1) / static_cast<float>(count + 1) +
                        random.Float(-_spawnWiggle, _spawnWiggle);
        const float delay = random.Float(_delaySpawnTimeRange.X, _delaySpawnTimeRange.Y);
        Vec3 place = Lerp(left, right, std::clamp(t, 0.0f, 1.0f));
        place.Y += random.Float(_yPositionRange.X, _yPositionRange.Y);
        place.Z = place.Y;
        Tween::DelayedCall(delay, [this, place] { SpawnArrow(place); }).SetRealTime().BindTo(this);
    }
    // Waits two seconds beyond the longest delay, because the arrows are children of the owner and
    // go with it.
    Tween::DelayedCall(_delaySpawnTimeRange.Y + 2, [this] { Destroy(Owner()); }).SetRealTime().BindTo(this);
}

void ArrowBarrageController::SpawnArrow(Vec3 position) {
    Instantiate(_rootArrowPrefab, position, {}, Owner())->SetActive(true);
}

}  // namespace ombrik

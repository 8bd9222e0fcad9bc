#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Rains arrows on a stretch of the field, first on both of its ends. It goes by itself.
class ArrowBarrageController : public Component {
    DESCRIBED_CLASS(ArrowBarrageController, Component)

public:
    void Initialize(float radius) { _radius = radius; }  // before its first frame

    void OnFirstFrame() override;

private:
    void SpawnArrow(Vec3 position);

    Ref<SceneObject> _rootArrowPrefab;
    int _numberArrowsPerDistance = 0;
    Vec2 _yPositionRange;       // lowest, highest
    Vec2 _delaySpawnTimeRange;  // in seconds of real time
    float _spawnWiggle = 0;     // as a part of the stretch
    float _radius = 0;
};

}  // namespace ombrik

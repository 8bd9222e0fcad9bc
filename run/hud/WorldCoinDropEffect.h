#pragma once

#include <string>
#include <vector>

#include "framework/notifications/NotificationEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CoinDisplayController;
enum class CoinSource;

// Drops the coins of a fight onto the battlefield, where they lie until the end of the wave. Then they fly to the counter.
class WorldCoinDropEffect : public Component {
    DESCRIBED_CLASS(WorldCoinDropEffect, Component)

public:
    static constexpr int MAX_COINS_PER_DROP = 35;

    void OnFirstFrame() override;

private:
    void WaveStarted(NotificationEventData);
    void WaveFinished(NotificationEventData);
    void CoinsCollected(Vec2 screenPosition, int amount, CoinSource source);
    void Drop(Vec3 from);
    Routine BurstAndDestroyCoins(std::vector<Ref<SceneObject>> coins);
    static Ref<CoinDisplayController> Counter();

    Ref<SceneObject> _coinPrefab;
    std::string _shadowChildName = "Shadow";
    float _floorY = -3;
    float _abFloorY = -3;  // used when there are siege towers
    float _arcHeight = 0.8f;
    float _popDuration = 0.15f;
    float _fallDuration = 0.5f;
    float _spawnYOffset = 0.3f;
    float _xSpreadRadius = 0.4f, _ySpreadRadius = 0.2f, _zSpreadRadius = 0.3f;
    float _worldDepth = 0;

    bool _isInCombat = false;
    std::vector<Ref<SceneObject>> _allSpawnedCoins;
};

// Gives the player some coins at its place as soon as it appears.
class CoinBurst : public Component {
    DESCRIBED_CLASS(CoinBurst, Component)

public:
    void OnFirstFrame() override;

private:
    int numberCoins = 5;
};

}  // namespace ombrik

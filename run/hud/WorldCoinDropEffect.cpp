/*
 * Turns the coins earned in a fight into objects that pop up, fall to the floor and lie there
 * until the wave ends. While a wave runs, each accepted collection adds its full amount to the
 * pending total in the coin counter and drops a capped number of coins. The end of the wave hands
 * the list of coins to a routine, which divides that total among them and bursts them one by one.
 * CoinBurst is independent of this: it credits its coins with the GENERIC source, which the drop
 * effect ignores.
 */
#include "run/hud/WorldCoinDropEffect.h"

#include <algorithm>
#include <utility>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Camera.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/hud/CoinDisplayController.h"
#include "run/towers/SiegeTowers.h"

namespace ombrik {

// Holds the tunable values only; the state of the wave, _isInCombat and _allSpawnedCoins, is left
// out.
DESCRIBE(WorldCoinDropEffect, _coinPrefab, _shadowChildName, _floorY, _abFloorY, _arcHeight, _popDuration,
         _fallDuration, _spawnYOffset, _xSpreadRadius, _ySpreadRadius, _zSpreadRadius, _worldDepth)
DESCRIBE(CoinBurst, numberCoins)

void WorldCoinDropEffect::OnFirstFrame() {
    GameWorldStatsManager::Instance()->OnCoinsCollected.Add(this, &WorldCoinDropEffect::CoinsCollected);
    const auto bus = GetNotificationService();
    bus->Subscribe(NotificationGameplay::WaveStarted, this, &WorldCoinDropEffect::WaveStarted);
    bus->Subscribe(NotificationGameplay::WaveFinished, this, &WorldCoinDropEffect::WaveFinished);
}

// Looked up anew at each use, so callers have to handle null. They then skip the counting but
// still move and destroy the coins.
Ref<CoinDisplayController> WorldCoinDropEffect::Counter() {
    const auto counter = CoinDisplayController::Active();
    if (!counter)
        Log::Warning(
            "[WorldCoinDropEffect] CoinDisplayController.Active is unresolved — coin tracking/bursts are "
            "no-oping.");
    return counter;
}

void WorldCoinDropEffect::WaveStarted(NotificationEventData) {
    _isInCombat = true;
    // Only forgets the references. The coins of the wave before are already in the routine's own
    // list.
    _allSpawnedCoins.clear();
    if (const auto counter = Counter()) counter->ResetPendingWorldCoins();
}

void WorldCoinDropEffect::CoinsCollected(Vec2 screenPosition, int amount, CoinSource source) {
    if (!_isInCombat || amount <= 0 || source == CoinSource::GENERIC) return;
    if (const auto counter = Counter()) counter->AddPendingWorldCoins(amount);
    const Vec3 from = CameraManager2D::Instance()->Cam()->ScreenToWorld(screenPosition);
    // The cap limits the objects, not the money: 100 coins add 100 to the pending total but drop
    // 35 objects, which share the 100 at the end.
    for (int i = std::min(amount, MAX_COINS_PER_DROP); i > 0; --i) Drop(from);
}

void WorldCoinDropEffect::Drop(Vec3 from) {
    const auto coin = Instantiate(_coinPrefab, Owner());
    coin->SetPosition({from.X, from.Y + _spawnYOffset, _worldDepth});
    coin->SetActive(true);
    _allSpawnedCoins.push_back(coin);
    const auto shadow = coin->Find(_shadowChildName);
    if (shadow) shadow->SetActive(false);

    auto& random = Random::Looks();
    const float x = random.Float(-_xSpreadRadius, _xSpreadRadius);
    // Spreads upwards only, so that no coin comes to rest below the floor.
    const float y = random.Float(0, _ySpreadRadius);
    const float z = random.Float(-_zSpreadRadius, _zSpreadRadius);
    constexpr float aboveEdge = 0.2f;  // low pictures end above the floor
    // The higher of the two wins: with a floor of -3 and a view that ends at -2.5, coins land at
    // -2.3 and stay visible.
    const float floor = std::max(DoSiegeTowersFight() ? _abFloorY : _floorY,
                                 CameraManager2D::Instance()->Cam()->Bounds().Y + aboveEdge);
    // Sideways movement lasts as long as pop and fall together, 0.15 + 0.5 = 0.65 seconds by
    // default, so it stops just as the coin lands.
    const float flight = _popDuration + _fallDuration;
    // Read before the squash on landing, whose second step returns to it.
    const Vec3 scale = coin->LocalScale();
    TweenSequence()
        .Append(Tween::Move(coin, Axis::Y, from.Y + _spawnYOffset + _arcHeight, _popDuration))
        .Append(Tween::Move(coin, Axis::Y, floor + y, _fallDuration).SetEase(Ease::InQuad))
        .Insert(0, Tween::Move(coin, Axis::X, from.X + x, flight))
        .Insert(0, Tween::Move(coin, Axis::Z, _worldDepth + z, flight))
        .AppendCallback([shadow] {
            // The shadow stays hidden during the flight and appears on landing.
            if (shadow) shadow->SetActive(true);
        })
        .Append(Tween::Scale(coin, {scale.X * 1.2f, scale.Y * 0.8f, scale.Z}, 0.08f))
        .Append(Tween::Scale(coin, scale, 0.06f))
        .BindTo(coin);
}

void WorldCoinDropEffect::WaveFinished(NotificationEventData) {
    _isInCombat = false;
    // Moving the list out leaves an empty one for the next wave while the routine still works on
    // this one.
    StartRoutine(BurstAndDestroyCoins(std::exchange(_allSpawnedCoins, {})));
}

// Takes the list by value, because it has to outlive the waits inside the routine.
Routine WorldCoinDropEffect::BurstAndDestroyCoins(std::vector<Ref<SceneObject>> coins) {
    if (const float seconds = Remains::SecondsToWatch(); seconds > 0) co_await wait::RealSeconds(seconds);
    const int amount = Counter() ? Counter()->PendingWorldCoins() : 0;
    if (amount == 0 && coins.empty()) co_return;
    if (const auto counter = Counter()) counter->ShowAmountGained(amount);
    // Coins can vanish during the wait above. They must not be counted, or their shares would be
    // missing from the burst.
    std::erase(coins, nullptr);
    if (coins.empty()) {
        if (amount == 0) co_return;
        Log::Warning(
            "[WorldCoinDropEffect] BurstAndDestroyCoins: all spawned coins were destroyed before flush — "
            "pending total lost.");
        if (const auto counter = Counter()) counter->ResetPendingWorldCoins();
        co_return;
    }
    const int count = static_cast<int>(coins.size());
    // For 100 coins on 35 objects, perCoin is 2 and the remainder 30: the first 30 objects carry 3
    // and the other 5 carry 2.
    const int perCoin = std::max(1, amount / count), remainder = amount - count * perCoin;
    int used = 0;
    for (const auto& coin : coins) {
        // Checked again since a frame passes between two coins.
        if (!coin) continue;
        const auto camera = CameraManager2D::Instance()->Cam();
        if (const auto counter = Counter())
            counter->PlayWaveEndBurstFromPosition(Vec2::Of(camera->WorldToScreen(coin->Position())),
                                                  perCoin + (used < remainder ? 1 : 0));
        ++used;
        // A coin that dropped late may still be falling or being squashed, which would work
        // against the shrinking.
        Tween::KillAll(coin);
        Tween::Scale(coin, 0, 0.25f).SetEase(Ease::InBack).OnComplete([coin] { Destroy(coin); });
        // One coin per frame makes a stream instead of a single flash.
        co_await wait::NextFrame();
    }
}

void CoinBurst::OnFirstFrame() {
    const Vec3 place = Camera::Main()->WorldToScreen(Owner()->Position());
    GameWorldStatsManager::Instance()->CollectCoins(Vec2::Of(place), numberCoins, CoinSource::GENERIC);
    Destroy(Owner());
}

}  // namespace ombrik

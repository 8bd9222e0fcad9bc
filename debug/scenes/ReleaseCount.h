#pragma once

#include "platform/core/Event.h"
#include "platform/core/Ref.h"

namespace ombrik {

class GearSpawnerController;
struct GearChain;

// Holds what a spawner promises in the shop against what it releases in a fight. The promise is a mean, and energy comes in
// ticks. So without a cooldown the count may be off by a release and a tick of each contact with a spinner. With one, ticks
// that come while it rests are lost: each release may be as much too late or too early as two ticks are apart. The promise
// knows nothing of enemies that a release waits for, of guns that empty their magazine first, of how often a gear may release
// in a fight, and of spinners that hurry for a while.
class ReleaseCount {
public:
    explicit ReleaseCount(GearSpawnerController& spawner);  // from now on
    ReleaseCount(const ReleaseCount&) = delete;

    void Watch();  // in each frame

    const Ref<GearSpawnerController>& Spawner() const { return _spawner; }
    float Promised() const { return _rate * Seconds(); }
    int Counted() const;
    bool HasChanged() const;  // the board did in the meantime, and with it the promise
    struct Range {
        float Least, Most;
    };
    Range Possible() const;

private:
    float Seconds() const;
    GearChain& Chain() const;

    Ref<GearSpawnerController> _spawner;
    double _start, _lastTick, _longestGap = 0;
    double _busy = 0;        // seconds in which it waited for enemies or shot
    double _won = 0;         // seconds more that it would have taken without hurry
    int _before;             // releases
    float _rate;             // releases a second
    float _releasesOfATurn;  // of each contact with a spinner, once
    ScopedConnection _ticks;
};

}  // namespace ombrik

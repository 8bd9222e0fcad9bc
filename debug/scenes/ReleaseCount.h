#pragma once

#include "platform/core/Event.h"
#include "platform/core/Ref.h"

namespace ombrik {

class GearSpawnerController;
struct GearChain;

// Compares what a spawner promises in the shop with what it releases in a fight. The promise is a mean, but
// energy comes in ticks: without a cooldown the count may differ by one release and one tick for each contact
// with a spinner. With a cooldown, ticks during the pause are lost, so each release may also be early or late
// by twice the time between two ticks. The promise ignores releases that wait for enemies, guns that
// look for another enemy in between, limits on the releases of a fight, and spinners that run faster for a while.
class ReleaseCount {
public:
    explicit ReleaseCount(GearSpawnerController& spawner);  // counts from now on
    ReleaseCount(const ReleaseCount&) = delete;

    void Watch();  // call it in each frame

    const Ref<GearSpawnerController>& Spawner() const { return _spawner; }
    float Promised() const { return _rate * Seconds(); }
    int Counted() const;
    bool HasChanged() const;  // whether the board has changed since, so that the promise no longer holds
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
    double _won = 0;         // seconds saved by spinners that ran faster
    int _before;             // how many there were at the start
    float _rate;             // the promise, per second
    float _releasesOfATurn;  // in one turn, of each contact with a spinner
    ScopedConnection _ticks;
};

}  // namespace ombrik

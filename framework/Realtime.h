#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/core/Task.h"
#include "platform/data/DateTime.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// A clock that tells the UTC time.
class ITimeSource {
public:
    virtual ~ITimeSource() = default;
    virtual DateTime UtcNow() const = 0;
    // Once the synchronisation has ended, with or without an answer.
    virtual bool IsInitialized() const = 0;
    virtual bool IsConfirmed() const = 0;  // by a server, or by the developer who has set it
    virtual void SubscribeOnInitFinishedEventInternal(std::function<void()> callback) = 0;
};

// The clock of all that outlasts a battle: timers, cooldowns, daily resets, offers. It reads the device's
// time once and counts on from there, so changing the device's clock does not move it, and takes the
// network's time as soon as a time server answers. Developers with debug access get a clock over it that they
// can shift.
class Realtime {
public:
    static DateTime UtcNow() { return Source().UtcNow(); }
    // Whether the network has corrected it, or can't. Before that nothing may be given or begin because time has passed.
    static bool IsKnown() { return Source().IsInitialized(); }
    // Whether whoever waits until then may go on. Timers answer the same by themselves.
    static bool HasPassed(DateTime moment) { return IsKnown() && UtcNow() >= moment; }
    // Whether a server tells the same time. Without one the clock may be days ahead, and what was paid for must not be over then.
    static bool IsConfirmed();
    // Calls back once it is, at once if it is already.
    static void WhenKnown(std::function<void()> callback) {
        Source().SubscribeOnInitFinishedEventInternal(std::move(callback));
    }
    // Made at the first use, for good.
    static ITimeSource& Source();
};

// Asks web servers for the time: any that sends a "Date" header will do.
class RealTimeSource : public ITimeSource {
public:
    // Begins to synchronise at once.
    static std::shared_ptr<RealTimeSource> Start(std::vector<std::string> timeServers);

    DateTime UtcNow() const override;
    bool IsInitialized() const override { return _isInitialized; }
    bool IsConfirmed() const override { return _isConfirmed; }
    void SubscribeOnInitFinishedEventInternal(std::function<void()> callback) override;

    // The addresses that the game asks, from the preference "TimeServers" when it is set (separated by
    // blanks). None without a network.
    static std::vector<std::string> DefaultServers();

private:
    RealTimeSource();
    static Task<> RequestNetworkTime(std::shared_ptr<RealTimeSource> self,
                                     std::vector<std::string> timeServers);
    void SetReference(DateTime utc);

    DateTime _networkUtcTime;
    double _offset = 0;  // of the real time since start-up at which the reference was taken
    bool _isInitialized = false, _isConfirmed = false;
    Event<> _onRealtimeLoaded;
};

DESCRIBED_ENUM(TimeMode, Server, Manual)

// The debug clock: the wrapped one with an offset, or a fixed time that runs on. Its state survives restarts.
class CheatTimeSource : public ITimeSource {
public:
    explicit CheatTimeSource(std::shared_ptr<ITimeSource> source);

    DateTime UtcNow() const override;
    bool IsInitialized() const override { return _source->IsInitialized(); }
    bool IsConfirmed() const override { return true; }
    void SubscribeOnInitFinishedEventInternal(std::function<void()> callback) override {
        _source->SubscribeOnInitFinishedEventInternal(std::move(callback));
    }

    TimeMode Mode() const { return _mode; }
    void SetMode(TimeMode mode);
    void SetManualTime(DateTime utc);
    void FastForward(TimeSpan span);
    void Reset();
    Event<> OnTimeChanged;  // after each of these

private:
    std::shared_ptr<ITimeSource> _source;
    TimeMode _mode = TimeMode::Server;
    TimeSpan _offset;
    DateTime _manualUtc;
    double _manualSetAtRealtime = 0;
};

}  // namespace ombrik

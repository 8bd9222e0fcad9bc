#pragma once

#include <memory>

#include "platform/data/DateTime.h"

namespace ombrik::Tesker {

class IDateTimeProvider {
public:
    virtual ~IDateTimeProvider() = default;
    virtual DateTime Now() const = 0;
    DateTime Today() const { return Now().Date(); }
};

// The game's time, which doesn't depend on the device's clock.
class OmbrikDateTimeProvider : public IDateTimeProvider {
    DateTime Now() const override;
};

// The device's local time.
class DefaultDateTimeProvider : public IDateTimeProvider {
    DateTime Now() const override;
};

// The clock of all offers. By default the game's.
class TimeProvider {
public:
    static const std::shared_ptr<IDateTimeProvider>& Current();
    static void SetCurrent(std::shared_ptr<IDateTimeProvider> provider);
    static DateTime Now() { return Current()->Now(); }
    static DateTime Today() { return Current()->Today(); }
};

}  // namespace ombrik::Tesker

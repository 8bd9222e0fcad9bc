#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

class TroopController;

DESCRIBED_ENUM(StatusType, POSSESSION_ALLY, POSSESSION_ENEMY, SLOW, INVULNERABLE)

// An effect that a source puts on units for a while, shown as an icon above them. Several units may share one object.
class Status {
public:
    // A negative duration lasts until somebody removes it.
    Status(StatusType type, float duration) : Type(type), Duration(duration) {}
    virtual ~Status() = default;

    virtual void Start(TroopController& target) {}
    virtual void End(TroopController& target) {}

    const StatusType Type;
    const float Duration;
};

class InvulnerableStatus : public Status {
public:
    explicit InvulnerableStatus(float duration) : Status(StatusType::INVULNERABLE, duration) {}
    void Start(TroopController& target) override;
    void End(TroopController& target) override;
};

// The unit fights for the other side.
class PossessionStatus : public Status {
public:
    PossessionStatus(bool toAlly, float duration)
        : Status(toAlly ? StatusType::POSSESSION_ALLY : StatusType::POSSESSION_ENEMY, duration),
          _toAlly(toAlly) {}
    void Start(TroopController& target) override;
    void End(TroopController& target) override;

private:
    const bool _toAlly;
};

}  // namespace ombrik

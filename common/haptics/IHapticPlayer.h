#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(HapticIntensity, VerySoft, Soft, Moderate, Strong, Selection, Success, Warning, Failure)

// What HapticService plays its vibrations with.
class IHapticPlayer {
public:
    virtual ~IHapticPlayer() = default;
    virtual void Play(HapticIntensity intensity) = 0;
};

}  // namespace ombrik

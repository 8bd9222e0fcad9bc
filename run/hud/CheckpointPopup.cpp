/*
 * AnimateAsync only waits for the duration described here; it starts no animation.
 */
#include "run/hud/CheckpointPopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CheckpointPopup, _animationDuration)

}  // namespace ombrik

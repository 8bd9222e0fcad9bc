#include "run/hud/EndGameCanvasController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(EndGameCanvasController)
DESCRIBE(WinGameCanvasController)
DESCRIBE(FailGameCanvasController)

}  // namespace ombrik

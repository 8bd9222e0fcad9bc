#include "framework/screens/MainMenuScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MainMenuScreen, _screenSystem)

}  // namespace ombrik

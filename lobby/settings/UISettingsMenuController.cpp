#include "lobby/settings/UISettingsMenuController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UISettingsMenuController)

}  // namespace ombrik

/*
 * Describes the popup, which adds no members to Popup.
 */
#include "lobby/IncompleteDeckPopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IncompleteDeckPopup)

}  // namespace ombrik

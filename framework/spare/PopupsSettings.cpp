/*
 * Describes the asset's one field, the list that GetPopup searches in order.
 */
#include "framework/spare/PopupsSettings.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PopupsSettings, Popups)

}  // namespace ombrik

#include "progression/chests/DailyChestView.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

DESCRIBE(DailyChestView)

void DailyChestView::Initialize() { Owner()->SetActive(GetDailyChestService()->IsFeatureEnabled()); }

}  // namespace ombrik

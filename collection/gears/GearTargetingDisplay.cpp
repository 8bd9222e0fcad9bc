/*
 * Decides whether a gear's card shows preferred targets, and fills the row of target icons.
 * IsShownFor is the shared test: SetupClassIcon applies it to the class icon, and
 * PreferredTargetView::Setup to the row. Setup takes its icons from a pool that GetIcon grows, so
 * one view can be set up again for another gear.
 */
#include "collection/gears/GearTargetingDisplay.h"

#include "battlefield/targeting/TargetingService.h"
#include "board/gear/GearController.h"
#include "framework/BaseGameContext.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(PreferredTargetView, _iconTemplate, _targetClasses, _icons)

bool GearTargetingDisplay::IsShownFor(const ScriptableGear& gear) {
    const auto targeting = BaseGameContext::TryGet<TargetingService>();
    // Either ideal mode is enough, but without the service nothing is shown.
    if (!targeting || !(targeting->IsUnitIdeal() || targeting->IsSpellIdeal())) return false;
    return gear.HasGearController() && targeting->IsIdealTargetingShownFor(gear.ThisGearType());
}

void GearTargetingDisplay::SetupClassIcon(Image& classIcon, const Ref<SceneObject>& iconRoot,
                                          const ScriptableGear& gear) {
    const bool isShown = IsShownFor(gear) && gear.Class && gear.Class->Icon;
    classIcon.Owner()->SetActive(isShown);
    if (iconRoot) iconRoot->SetActive(isShown);
    if (isShown) classIcon.SetSprite(gear.Class->Icon);
}

void PreferredTargetView::Setup(const ScriptableGear& gear) {
    std::size_t used = 0;
    if (GearTargetingDisplay::IsShownFor(gear)) {
        const int targets = static_cast<int>(GetDataProvider()->Gears().GetIdealTargets(gear.Id));
        for (const auto& category : _targetClasses) {
            // The targets are a bit set: with 5 (binary 101), categories 1 and 4 match and 2
            // doesn't. Counting up only on a match leaves no gap in the row.
            if (!category || !(targets & static_cast<int>(category->TargetCategory))) continue;
            const auto icon = GetIcon(used++);
            icon->SetSprite(category->Icon);
            icon->Owner()->SetActive(true);
        }
    }
    // Hides what a gear with more targets left behind: after 3 icons, a gear with 1 hides entries
    // 1 and 2.
    for (std::size_t i = used; i < _icons.size(); ++i) _icons[i]->Owner()->SetActive(false);
    Owner()->SetActive(used > 0);
}

Ref<Image> PreferredTargetView::GetIcon(std::size_t index) {
    while (_icons.size() <= index)
        _icons.push_back(Instantiate(_iconTemplate, _iconTemplate->Owner()->Parent()));
    return _icons[index];
}

}  // namespace ombrik

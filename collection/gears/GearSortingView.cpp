/*
 * Lets the player step through sort criteria and flip the direction. The buttons change _sortIndex
 * or _direction, and Show then updates the labels and raises onSortSettingChanged for whoever does
 * the sorting.
 */
#include "collection/gears/GearSortingView.h"

#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "items/config/Economy.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(SortData, Behaviour, Name)
DESCRIBE(GearSortingView, _sortDatas, _sortDatasAbGxp, _isLocalizedName, _sortBehaviour, _sortName,
         _sortDirection, _sortDirectionIcon, _descending, _ascending)

const std::vector<ombrik::SortData>& GearSortingView::SortData() const {
    const auto cards = GetRemoteConfiguration<GearGxpUpgradeSystem>();
    // The other list is used only while the card system is active without faction icons. It is
    // chosen anew on each call.
    return cards->Activate && !cards->FactionIcons ? _sortDatasAbGxp : _sortDatas;
}

void GearSortingView::OnCreated() {
    _sortBehaviour->Clicked.Add(this, &GearSortingView::NextBehaviour);
    _sortDirection->Clicked.Add(this, &GearSortingView::ToggleDirection);
}

void GearSortingView::Reset() {
    _sortIndex = 0;
    // True stands for descending, as the icon in Show tells.
    _direction = true;
    Show(false);
}

void GearSortingView::NextBehaviour() {
    // Wraps to the first choice: with 3 entries, 2 is followed by 0.
    _sortIndex = (_sortIndex + 1) % SortData().size();
    Show(true);
}

void GearSortingView::ToggleDirection() {
    _direction = !_direction;
    Show(true);
}

void GearSortingView::Show(bool animated) {
    // An index beyond the current list throws here.
    const auto& choice = SortData().at(_sortIndex);
    _sortName->SetText(_isLocalizedName ? Localization::GetTranslation(choice.Name) : choice.Name);
    _sortDirectionIcon->SetSprite(_direction ? _descending : _ascending);
    onSortSettingChanged.Raise(choice.Behaviour, _direction, animated);
}

}  // namespace ombrik

#pragma once

#include <string>
#include <vector>

#include "items/gears/GearSorting.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Image;
class Text;

struct SortData {
    DESCRIBED_RECORD(SortData)
    SortBehaviour Behaviour{};
    std::string Name;  // a text, or its translation key
};

// Chooses how gears are sorted.
class GearSortingView : public Component {
    DESCRIBED_CLASS(GearSortingView, Component)

public:
    const std::vector<ombrik::SortData>& SortData() const;  // the choices
    // To the first choice, descending, whenever it is shown.
    void Reset();

    // The order, whether it is descending, and whether the gears should be seen moving.
    Event<SortBehaviour, bool, bool> onSortSettingChanged;

    void OnCreated() override;
    void OnEnabled() override { Reset(); }

private:
    void NextBehaviour();
    void ToggleDirection();
    void Show(bool animated);

    std::vector<ombrik::SortData> _sortDatas, _sortDatasAbGxp;
    bool _isLocalizedName = false;
    std::size_t _sortIndex = 0;
    Ref<Button> _sortBehaviour;
    Ref<Text> _sortName;
    Ref<Button> _sortDirection;
    Ref<Image> _sortDirectionIcon;
    Ref<Sprite> _descending, _ascending;
    bool _direction = true;  // descending
};

}  // namespace ombrik

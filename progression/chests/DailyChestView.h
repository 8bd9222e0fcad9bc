#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scene/Component.h"
#include "platform/ui/RectTransform.h"
#include "progression/chests/DailyChestSlotView.h"

namespace ombrik {

class CanvasGroup;
class Text;
class Timer;

// Shows the daily chests on the lobby's home page.
class DailyChestView : public Component {
    DESCRIBED_CLASS(DailyChestView, Component)

public:
    void Initialize();  // hides it if the feature isn't available
    const std::vector<Ref<DailyChestSlotView>>& SlotViews() const { return _slotViews; }
    const Ref<CanvasGroup>& Canvas() const { return _canvasGroup; }

    void OnCreated() override;
    void Update() override;

private:
    void UpdateSlots();
    void UpdateTimer();
    void OpenTooltipAt(ToolTipType type, const RectTransform& place);

    Ref<CanvasGroup> _canvasGroup;
    Ref<DailyChestSlotView> _slotViewPrefab;
    Ref<SceneObject> _slotContainer, _refreshPlate;
    Ref<Text> _refreshTimer;
    Ref<RectTransform> _toolTip;
    Ref<Text> _toolTipText;
    std::vector<Ref<DailyChestSlotView>> _slotViews;
    std::shared_ptr<Timer> _timer;  // the one that is shown
    ToolTipType _toolTipType{};
    bool _isInitialized = false;
};

}  // namespace ombrik

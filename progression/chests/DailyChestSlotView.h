#pragma once

#include <functional>

#include "items/flight/TabAttractors.h"
#include "platform/core/Event.h"

namespace ombrik {

class Button;
class Image;
class RectTransform;
class Text;

// A new chest flies to its slot here.
class DailyChestAttractor : public TabElementAttractorBase {
    DESCRIBED_CLASS(DailyChestAttractor, TabElementAttractorBase)

public:
    Event<> onAttracted;
    void OnFirstFrame() override;

protected:
    std::vector<ItemNames> GetTargetedItems() const override;
};

// What a tap on a slot without a chest explains.
DESCRIBED_ENUM(ToolTipType, REFRESH_TIMER, PLAY_TO_EARN)

// A slot for a chest of the day: closed, empty, with a chest, or with one that was opened.
class DailyChestSlotView : public Component {
    DESCRIBED_CLASS(DailyChestSlotView, Component)

public:
    using OpenToolTip = std::function<void(ToolTipType, const RectTransform&)>;

    void Initialize(int slotIndex, OpenToolTip openToolTipAt);
    void UpdateView();
    void SetProgress(float normalized);  // towards the next chest; hidden if 0
    void EnableAttractor();
    void OnClick();

    // For tutorials.
    void SetEmpty();
    const Ref<Image>& Icon() const { return _icon; }
    const Ref<ombrik::Button>& Button() const { return _button; }

private:
    void MarkUpgrade();

    Ref<Image> _icon;
    Ref<ombrik::Button> _button;
    Ref<SceneObject> _locked, _empty, _consumed;
    Ref<SceneObject> _chestWithUpgradeAvailable;
    Ref<DailyChestAttractor> _attractor;
    Ref<SceneObject> _progressRoot;
    Ref<Image> _progressFill;
    Ref<Text> _progressText;
    int _slotIndex = 0;
    OpenToolTip _openToolTipAt;
};

}  // namespace ombrik

#pragma once

#include "common/names/ItemNames.h"
#include "framework/sequences/SequenceItem.h"
#include "framework/views/BaseView.h"

namespace ombrik {

class Text;

// Comforts a player who has lost: some videos give a chest, and further ones a better chest.
class RvConsecutiveLossPopUp : public BasePopUp {
    DESCRIBED_CLASS(RvConsecutiveLossPopUp, BasePopUp)

public:
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void OnWoodChestClicked() { RequestVideo(ItemNames::ChestWood); }
    void OnSteelChestClicked() { RequestVideo(ItemNames::ChestSteel); }

private:
    void RequestVideo(ItemNames chest);
    static void CountVideo(const Ref<RvConsecutiveLossPopUp>& self, ItemNames chest);
    void ShowCounters();

    Ref<SceneObject> _woodChest, _steelChest;
    Ref<Text> _woodChestCounterText, _steelChestCounterText;
};

// The step of the lobby's chain that offers them.
class RvConsecutiveLossSequenceItem : public SequenceItem {
public:
    using SequenceItem::SequenceItem;
    Task<> StartAsync() override;
};

}  // namespace ombrik

/*
 * Keeps a text in step with the amount of one inventory item by listening to the inventory's
 * update event from its creation on.
 */
#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/payments/InventorySystem.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik::Tesker {

// Shows how many of an item are in the package's inventory.
class InventoryLabel : public Component {
    DESCRIBED_CLASS(InventoryLabel, Component)

public:
    void OnCreated() override {
        _itemIcon->SetSprite(UIOffersConfigSO::Load()->GetItemImageById(_item));
        InventorySystem::OnItemUpdated.Add(this, &InventoryLabel::OnItemUpdated);
        // The event covers later changes, so the starting amount is passed through the same
        // handler by hand.
        OnItemUpdated(_item, InventorySystem::GetItemAmount(_item));
    }

private:
    void OnItemUpdated(const std::string& name, int amount) {
        // The update may be about another item. Case is ignored, so "Gem" matches "gem".
        if (EqualIgnoringCase(name, _item)) _amountTxt->SetText(std::to_string(amount));
    }

    std::string _item;
    Ref<Image> _itemIcon;
    Ref<Text> _amountTxt;
};
DESCRIBE(InventoryLabel, _item, _itemIcon, _amountTxt)

}  // namespace ombrik::Tesker

#include "liveops/sample/InventoryLabel.h"

#include "liveops/package/UIOffersConfigSO.h"
#include "liveops/payments/InventorySystem.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik::Tesker {

DESCRIBE(InventoryLabel, _item, _itemIcon, _amountTxt)

void InventoryLabel::OnCreated() {
    _itemIcon->SetSprite(UIOffersConfigSO::Load()->GetItemImageById(_item));
    InventorySystem::OnItemUpdated.Add(this, &InventoryLabel::OnItemUpdated);
    OnItemUpdated(_item, InventorySystem::GetItemAmount(_item));
}

void InventoryLabel::OnItemUpdated(const std::string& name, int amount) {
    if (EqualIgnoringCase(name, _item)) _amountTxt->SetText(std::to_string(amount));
}

}  // namespace ombrik::Tesker

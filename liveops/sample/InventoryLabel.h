#pragma once

#include "platform/scene/Component.h"

namespace ombrik {
class Image;
class Text;
}  // namespace ombrik

namespace ombrik::Tesker {

// Shows how many of an item are in the package's inventory.
class InventoryLabel : public Component {
    DESCRIBED_CLASS(InventoryLabel, Component)

public:
    void OnCreated() override;

private:
    void OnItemUpdated(const std::string& name, int amount);

    std::string _item;
    Ref<Image> _itemIcon;
    Ref<Text> _amountTxt;
};

}  // namespace ombrik::Tesker

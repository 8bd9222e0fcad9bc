#pragma once

#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

class DropView;
class PurchaseButton;

// Shows the contents of a purchase button.
class PurchaseView : public Component {
    DESCRIBED_CLASS(PurchaseView, Component)

public:
    void Initialize();
    void OnFirstFrame() override { Initialize(); }

    Ref<ombrik::PurchaseButton> PurchaseButton;

private:
    std::string _headerLoc;         // the key of the button's header; may be empty
    Ref<DropView> _dropView;        // for a single item
    Ref<DropView> _dropViewPrefab;  // for each of several items
    Ref<SceneObject> _dropViewParent;
};

}  // namespace ombrik

#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class GearView;

// A slot of the deck with the card that lies in it.
class GearSlotView : public Component {
    DESCRIBED_CLASS(GearSlotView, Component)

public:
    void SetContent(int inventoryIndex);                                 // -1: empty
    void UpdateIndex(int inventoryIndex) { _content = inventoryIndex; }  // the gear's new index
    void SetLocked();
    void UnlockAnimation();  // removes the lock's mark; nothing else does
    int Content() const { return _content; }
    bool IsEmpty() const { return _content < 0; }

    void OnDisabled() override;

    Ref<GearView> View;

private:
    Ref<SceneObject> _lockRoot;
    Ref<Animator> _animator;  // may be null
    std::vector<Ref<SceneObject>> _objectsToDisableOnDisable;
    int _content = -1;
};

}  // namespace ombrik

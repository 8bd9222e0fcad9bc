#pragma once

#include "platform/core/Announcement.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AudioSource;
class Button;
class PurchaseShopController;
class Text;
class UIWhiteFlashEffect;

// Rerolls the offers, and shows the price.
class RerollButton : public Component {
    DESCRIBED_CLASS(RerollButton, Component)

public:
    Announcement<> OnClickEvent;  // after each press

    void Initialize(PurchaseShopController& shop);
    int CurrentCost() const { return _currentRerollCost; }
    bool IsInteractable() const;  // whether it is shown and can be pressed
    void SetInteractable(bool isInteractable);
    // While it is locked it stays hidden, even if the shop wants to show it.
    bool Locked() const { return _locked; }
    void SetLocked(bool isLocked);
    void SetVisible(bool isVisible);  // does nothing while it is locked

    void PlayPunch();
    void StopPunch() { _punchTween.Complete(); }
    void SetHighlighted(bool isHighlighted);
    void TryReroll();

private:
    void PressReroll();  // the second half of a double click pays for nothing
    void ShowCost(bool isPremiumShop, int freeRerolls, bool isAutomatic);
    void CoinsChanged(bool isPremiumShop, float coins);

    Ref<Button> _button;
    Ref<Text> _rerollCostText;
    Ref<SceneObject> _purchaseOnRoot, _purchaseOffRoot;
    Ref<SceneObject> _highlight;
    Ref<UIWhiteFlashEffect> _punchHighlightTweener;
    Ref<AudioSource> _rolled, _refused;
    Vec3 _punchStrength{0.15f, 0.15f, 0};
    float _punchDuration = 0.4f;
    int _punchVibrato = 6;
    float _punchElasticity = 0.5f;

    Ref<PurchaseShopController> _purchaseShopController;
    int _currentRerollCost = 0;
    bool _locked = false;
    double _pressedAt = -1;
    Tween _punchTween;
};

}  // namespace ombrik

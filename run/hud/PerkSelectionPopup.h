#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class AudioSource;
class Perk;
class PerkRandomWheelView;
class PerkService;
class PurchaseButton;

// The choice of a perk between two fights. Other perks can be dealt, for a price.
class PerkSelectionPopup : public Popup {
    DESCRIBED_CLASS(PerkSelectionPopup, Popup)

public:
    // `isRepeated`: offers what was dealt last.
    void Initialize(PerkService& perkService, bool isRepeated = false);
    void Reroll();
    void Update() override;
    Event<> RerollPaid;    // in the same call as the payment
    Event<> PerkSelected;  // the player has it; the popup closes next

private:
    void Deal(const std::vector<std::shared_ptr<Perk>>& perks);

    Ref<PerkRandomWheelView> _perkSelectionPrefab, _perkSelectionPremiumPrefab;
    Ref<PurchaseButton> _rerollButton;
    Ref<SceneObject> _container;
    int _perksCount = 3;
    Ref<SceneObject> _topCurrencySection;
    Ref<AudioSource> _taken;  // outlives the popup
    Ref<PerkService> _perkService;
    std::vector<Ref<PerkRandomWheelView>> _perksSelectionViews;
};

}  // namespace ombrik

#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class ParticleSystem;
class Text;

// Offers the gift of the CompensationService. Open it only while CanCompensate is true.
class CompensationPopup : public Popup {
    DESCRIBED_CLASS(CompensationPopup, Popup)

public:
    void OnClaimClicked();

protected:
    void OnOpen() override;

private:
    Ref<Button> _claimButton;
    Ref<Text> _currencyText;
    Ref<ParticleSystem> _onClaimParticles;
};

}  // namespace ombrik

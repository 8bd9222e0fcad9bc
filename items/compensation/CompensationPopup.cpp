/*
 * Shows the amount of the gift when it opens and, on a claim, starts the particles, has
 * CompensationService pay out and closes.
 */
#include "items/compensation/CompensationPopup.h"

#include "items/NumberExtension.h"
#include "items/compensation/CompensationService.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(CompensationPopup, _claimButton, _currencyText, _onClaimParticles, OnClaimClicked)

void CompensationPopup::OnOpen() {
    _currencyText->SetText(NumberExtension::Format(CompensationService::GetCompensationAmount()));
}

void CompensationPopup::OnClaimClicked() {
    if (!CompensationService::CanCompensate()) return;         // a second tap before it has closed
    _onClaimParticles->Owner()->SetParent(Owner()->Parent());  // they outlive the popup
    _onClaimParticles->Play();
    _onClaimParticles->DestroysItself = true;
    // Comes before Close, while the button can still give the icons the position they start from.
    CompensationService::Compensate(_claimButton->Owner());
    Close();
}

}  // namespace ombrik

#include "board/production/ProductionVariants.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/APopupOpener.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/GearPlacementPopup.h"
#include "tutorial/TutorialHelpers.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

// Explains again that gears far from a spinner produce less.
class PowerLossHelpButton : public ADismissiblePopupOpener<GearPlacementPopup> {
    DESCRIBED_CLASS(PowerLossHelpButton, PopupOpener)

public:
    void OnEnabled() override {
        PopupOpener::OnEnabled();
        Refresh();
        if (const auto lessons = TutorialSystem::Instance())
            _lesson = lessons->TutorialCompleted.Add([this](TutorialId) { Refresh(); });
    }

private:
    void Refresh() const {
        _button->Owner()->SetActive(
            GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula &&
            TutorialHelpers::AreTutorialsCompleted(TutorialId::PowerLoss));
    }

    ScopedConnection _lesson;  // the lesson may end while the shop is open
};
DESCRIBE(PowerLossHelpButton)

}  // namespace ombrik

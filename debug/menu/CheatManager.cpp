#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

// Shows the developers' overlay while there is access to it. Nothing of the overlay is created before; this
// component is all that the main scene holds of the tools.
class CheatManager : public Component {
    DESCRIBED_CLASS(CheatManager, Component)

public:
    void ShowCheatMenu() { UIManager::Instance()->EnableCheatOverlay(true); }
    void HideCheatMenu() {
        if (const auto ui = UIManager::Instance()) ui->EnableCheatOverlay(false);
    }

    void OnCreated() override {
        if (AccessProcess::IsGranted()) ShowCheatMenu();
        AccessProcess::InstantiateAccessButton().Add(this, &CheatManager::ShowCheatMenu);
        AccessProcess::DisposeAccessButton().Add(this, &CheatManager::HideCheatMenu);
    }

    void OnDestroyed() override { HideCheatMenu(); }
};
DESCRIBE(CheatManager)

}  // namespace ombrik

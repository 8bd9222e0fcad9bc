#include "debug/menu/CheatManager.h"

#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(CheatManager)

void CheatManager::OnCreated() {
    if (AccessProcess::IsGranted()) ShowCheatMenu();
    AccessProcess::InstantiateAccessButton().Add(this, &CheatManager::ShowCheatMenu);
    AccessProcess::DisposeAccessButton().Add(this, &CheatManager::HideCheatMenu);
}

void CheatManager::ShowCheatMenu() { UIManager::Instance()->EnableCheatOverlay(true); }

void CheatManager::HideCheatMenu() {
    if (const auto ui = UIManager::Instance()) ui->EnableCheatOverlay(false);
}

}  // namespace ombrik

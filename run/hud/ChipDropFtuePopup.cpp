#include "run/hud/ChipDropFtuePopup.h"

#include "platform/data/Describe.h"
#include "run/WorldSettingsManager.h"

namespace ombrik {

DESCRIBE(ChipDropFtuePopup)

void ChipDropFtuePopup::Show() { Popup::New<ChipDropFtuePopup>().SetBackdrop(BackdropUsage::TriggerEvent); }

void ChipDropFtuePopup::OnOpen() {
    Popup::OnOpen();
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(true);
}

void ChipDropFtuePopup::OnClose() {
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(false);
    Popup::OnClose();
}

}  // namespace ombrik

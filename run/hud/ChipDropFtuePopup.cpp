/*
 * Pauses the world while the popup is open, and on closing resumes it and sends a single boss gem
 * flying from the middle of the screen.
 */
#include "run/hud/ChipDropFtuePopup.h"

#include "common/names/ItemNames.h"
#include "framework/screens/UIManager.h"
#include "items/flight/FlyingCurrencyService.h"
#include "platform/data/Describe.h"
#include "run/WorldSettingsManager.h"

namespace ombrik {

DESCRIBE(ChipDropFtuePopup)

namespace {
// Names the pause; SetPause gets the same token for pausing and resuming.
constexpr const char* Token = "ChipDropFtuePopup";
}

void ChipDropFtuePopup::Show() { Popup::New<ChipDropFtuePopup>().SetBackdrop(BackdropUsage::TriggerEvent); }

void ChipDropFtuePopup::OnOpen() {
    Popup::OnOpen();
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(true, Token);
}

void ChipDropFtuePopup::OnClose() {
    // Either service may be absent, in which case closing skips its step.
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(false, Token);
    if (const auto flight = FlyingCurrencyService::Instance())
        flight->BurstCurrency(1, Vec2::Of(UIManager::ScreenCenter), ItemNames::BossGem);
    Popup::OnClose();
}

}  // namespace ombrik

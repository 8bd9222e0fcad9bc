/*
 * Asks whether a gear should be broken, shows what that yields, and does it on confirmation.
 * Initialize fills in the texts and keeps the gear; the break button then has the gear service
 * break it, tells the listener, closes this popup and opens another with the rewards.
 */
#include "collection/upgrade/popups/BreakGearPopup.h"

#include "collection/gears/GearView.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/NumberExtension.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/views/RewardPopup.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(BreakGearPopup, _gearView, _refundQuestion, _refundInfo, _refund, _cancel, _break)

void BreakGearPopup::OnCreated() {
    Popup::OnCreated();
    _cancel->Clicked.Add([this] { Close(); });
    _break->Clicked.Add(this, &BreakGearPopup::BreakGear);
}

void BreakGearPopup::Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onBreak) {
    _gear = gear;
    _onBreak = std::move(onBreak);
    _gearView->Initialize(gear);
    // Name and level are joined first and then put into the translated question as one piece, in
    // the form "Name (level text)".
    _refundQuestion->SetText(Format(
        Localization::GetTranslation("l_refund_question"),
        gear->Name() + " (" + Format(Localization::GetTranslation("l_gear_level"), gear->Level()) + ")"));
    _refundInfo->SetText(Format(Localization::GetTranslation("l_refund_info"),
                                GetRemoteConfiguration<GearGxpUpgradeSystem>()->BreakValuePct));
    // Only calculates the amount for display; the gear is not broken until BreakGear runs.
    const double amount = GetGearService()->UpgradeSystem().GetGxpBreakAmount(*gear);
    _refund->SetText(Format("<uppercase>{0}</uppercase> {1} <sprite={2}>",
                            Localization::GetTranslation("l_refund"), NumberExtension::Format(amount),
                            GetWallet()->Get(ItemNames::Gxp)->SpriteIndex));
}

void BreakGearPopup::BreakGear() {
    const auto rewards = GetGearService()->UpgradeSystem().Break(_gear, TransactionLocation::BreakingCard);
    if (rewards.empty()) return;  // a second tap
    // Only reached when the break gave rewards, so the listener runs after the gear has been
    // broken and before this popup closes.
    if (_onBreak) _onBreak();
    Close();
    // The rewards are copied into the callback, which therefore needs nothing from this popup
    // after it has closed.
    Popup::New<RewardPopup>().OnOpen([=](RewardPopup& popup) { popup.Initialize(rewards, false); });
}

}  // namespace ombrik

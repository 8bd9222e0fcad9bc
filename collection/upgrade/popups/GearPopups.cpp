/*
 * Fills the popups for a gear, an experience card and a skill node, and the view of an experience
 * card. The gear popup doesn't upgrade anything itself: a tap with access runs the listener its
 * opener has set and closes the popup, and a tap without access explains the refusal. The skill
 * popup does sell, through its purchase button, and closes once paid.
 */
#include "collection/upgrade/popups/GearPopups.h"

#include "collection/gears/GearView.h"
#include "collection/gears/XpBar.h"
#include "collection/skilltree/SkillButtonController.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/rewards/RewardSO.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

DESCRIBE(GearPopup, _rankup, _levelup, _notifRankup, _notifLevelup, _close, _closeButtonText, _gearView,
         _header, _newGearHeader)
DESCRIBE(GxpPopup, _info, _bgRarity)
DESCRIBE(GxpCardView, (_bgRarity, Optional))
DESCRIBE(SkillPopup, _buyButton, _skillIcon, _title, _description)

void GearPopup::OnCreated() {
    Popup::OnCreated();
    _close->Clicked.Add([this] { Close(); });
    _levelup->Clicked.Add([this](bool hasAccess) {
        // Put together at each tap, because it depends on the rank button's access at that moment.
        // A gear at its highest level that can rank up gets a second line pointing to the rank-up.
        std::string refusal = Localization::GetTranslation("l_max_level_reach");
        if (_rankup->HasAccess()) refusal += "\n" + Localization::GetTranslation("l_rank_up") + "!";
        Upgrade(hasAccess, _onLevelup, refusal);
    });
    _rankup->Clicked.Add([this](bool hasAccess) {
        Upgrade(hasAccess, _onRankup, Localization::GetTranslation("l_max_rank_reached"));
    });
}

void GearPopup::Initialize(const std::shared_ptr<Gear>& gear, int buttons) {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    _gearView->Initialize(gear);
    _header->SetMaterial(gear->Rarity()->CardHeaderMaterial);
    // Visibility and access are separate: the flags decide whether a button is there, and the
    // upgrade rules decide whether it works. With Rankup | Levelup, which is 6, both upgrade
    // buttons show and the close button is hidden.
    _rankup->Owner()->SetActive((buttons & Rankup) != 0);
    _rankup->SetHasAccess(upgrades.CanRankUp(*gear));
    _notifRankup->SetActive(Has(gear->NotifTag, GearNotifTag::CanRankup));
    _levelup->Owner()->SetActive((buttons & Levelup) != 0);
    _levelup->SetHasAccess(upgrades.CanLevelUp(*gear));
    _notifLevelup->SetActive(Has(gear->NotifTag, GearNotifTag::CanLevelup));
    _close->Owner()->SetActive((buttons & CloseButton) != 0);
    SetCloseButtonText(Localization::GetTranslation("l_close"));
    // The rest concerns only the experience bar, which a gear view may lack.
    if (!_gearView->XpBar) return;
    _gearView->XpBar->Owner()->SetActive(!GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate);
    // Relies on the access set above. The bar keeps its normal content while another level is
    // possible; otherwise its numbers give way to the text for the highest level.
    if (_levelup->HasAccess()) return;
    _gearView->XpBar->Xp->SetText(Localization::GetTranslation("l_max_level"));
    _gearView->XpBar->SetFillingUpState(false);
}

void GearPopup::Initialize(const ScriptableGear& definition) {
    // A temporary gear made from the definition, as the other overload needs a real one. Its stats
    // are updated before they are shown.
    const auto gear = definition.AsGear(1, 1);
    GetGearService()->UpgradeSystem().UpdateGearStats(*gear);
    // Only the close flag is passed, so neither upgrade button appears.
    Initialize(gear, CloseButton);
}

void GearPopup::Upgrade(bool hasAccess, const std::function<void()>& listener, const std::string& refusal) {
    // The popup stays open after a refusal, so the player can still choose something else.
    if (!hasAccess) return InfoPopupController::Say(refusal, UIManager::ScreenCenter);
    // Runs before Close. Without a listener the tap just closes the popup.
    if (listener) listener();
    Close();
}

void GearPopup::SetCloseButtonText(const std::string& text) { _closeButtonText->SetText(text); }

void GxpPopup::Show(const Ref<RewardSO>& card) {
    Popup::New<GxpPopup>()
        .OnOpen([card](GxpPopup& popup) { popup.Initialize(*card); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void GxpPopup::Initialize(const RewardSO& card) {
    // The lower bound of the first drop is what counts as guaranteed: a range from 50 to 80 shows
    // 50. Further drops are not looked at, and a card needs at least one.
    _info->SetText(Format(Localization::GetTranslation("l_guaranteed_atleast"),
                          Format("{0} <sprite={1}>", card.Drops.at(0)->GetDropRange().Min,
                                 GetWallet()->Get(ItemNames::Gxp)->SpriteIndex)));
    // A rarity without a card background falls back on the card's own icon.
    _bgRarity->SetSprite(card.Rarity->GxpCardBg ? card.Rarity->GxpCardBg : card.Icon);
}

void GxpCardView::Initialize(const Ref<ombrik::ItemSO>& item, const Ref<RaritySO>& rarity,
                             const Ref<Sprite>& icon, OnSelect onSelect) {
    ItemView::Initialize(item, rarity, icon, std::move(onSelect));
    // This image is described as optional, so a view without it keeps what the base class has set
    // up.
    if (_bgRarity) _bgRarity->SetSprite(rarity->GxpCardBg);
}

void SkillPopup::Initialize(const SkillButtonController& button,
                            std::function<void()> onTransactionCompleted) {
    using Status = SkillButtonController::Status;
    const auto& entry = button.SkillEntry();
    _skillIcon->SetSprite(entry.Skill->Sprite);
    // A locked node hides its amount and reads "+?" before the skill's name, where an open one
    // with amount 5 reads "+5".
    _title->SetText(Format("+{0} {1}",
                           button.ButtonStatus() == Status::Locked ? "?" : std::to_string(entry.Amount),
                           entry.Skill->GetLocalizedName()));
    _description->SetText(entry.Skill->GetLocalizedDescription());
    _buyButton->Owner()->SetActive(button.ButtonStatus() == Status::Current);
    // Nodes in another state are only described. Their buy button is hidden above and gets no
    // transaction.
    if (button.ButtonStatus() != Status::Current) return;
    _buyButton->Initialize(std::make_shared<CurrencyTransaction>(button.Currency(), entry.Cost),
                           [this, done = std::move(onTransactionCompleted)](bool paid) {
                               if (!paid) return;
                               // The listener runs before the popup closes, and only for a
                               // completed payment.
                               if (done) done();
                               Close();
                           });
}

}  // namespace ombrik

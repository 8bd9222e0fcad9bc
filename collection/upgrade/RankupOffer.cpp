/*
 * Shows a gear beside its next rank and carries out the purchase. The right-hand state comes from
 * a changed copy of the gear's record, so nothing is altered before the payment. Once paid, the
 * old record is copied, the rank is raised, and both states go to the popups that present the
 * result.
 */
#include "collection/upgrade/RankupOffer.h"

#include "collection/gears/GearChange.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/MissingCurrency.h"
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(RankupOffer, _gearView, _gearViewEvolved, _levelRequirementText, _activateOnCantRankup,
         _activateOnCanRankup, _purchaseRankup)

std::shared_ptr<GearSerializer> RankupOffer::Evolved(const Gear& gear) {
    auto record = gear.Data->Copy();
    // The level starts over with the rank: a gear of rank 2 and level 20 becomes rank 3, level 1.
    record->Level = 1;
    ++record->Rank;
    return record;
}

void RankupOffer::Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onDone) {
    _gear = gear;
    _onDone = std::move(onDone);
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const int maxLevel = upgrades.GetMaxLevel(*gear);
    const bool isMaxLevel = gear->Level() >= maxLevel;
    const auto evolved = Evolved(*gear);

    _gearView->Initialize(gear);
    _gearView->HideNotif();
    // The view gets the real gear together with the evolved record, as the gear itself still has
    // its old rank.
    _gearViewEvolved->Initialize(gear, *evolved);
    ShowGearChange(*_gearViewEvolved, *gear, *gear->Data, *evolved);
    PulseStar(*_gearViewEvolved, evolved->Rank);

    _purchaseRankup->Initialize(upgrades.GetRankupTransaction(*gear),
                                [this](bool paid) { OnPurchase(paid); });
    // The price may be affordable before the level is reached, so the level needs a block of its
    // own. With a highest level of 20, a gear at 19 is blocked and one at 20 is not.
    _purchaseRankup->ForceBlockPurchase(!isMaxLevel);
    _levelRequirementText->SetText(
        isMaxLevel ? "" : Format(Localization::GetTranslation("l_gear_level_to_rank_up"), maxLevel));
    SetShown(_activateOnCantRankup, !isMaxLevel);
    SetShown(_activateOnCanRankup, isMaxLevel);
}

void RankupOffer::OnPurchase(bool paid) const {
    if (!paid) return SayMissing(*_purchaseRankup, ItemNames::RankToken, "l_rankup_charm");
    // The copy has to be taken before RankUpGear changes the gear; afterwards there would be no
    // earlier state to compare with.
    const UpgradeReport report{_gear, _gear->Data->Copy()};
    _purchaseRankup->ForceBlockPurchase(true);  // so that a second tap can't pay
    GetGearService()->UpgradeSystem().RankUpGear(*_gear);
    PresentUpgrade<GearRankupAnimationPopup, GearRankupPopup>(report, _onDone);
}

}  // namespace ombrik

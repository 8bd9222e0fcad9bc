/*
 * Lists the odds of a banner by category, each with a header and a grid of its drops. Show opens
 * the popup and passes the banner to Initialize, which calls Add for the categories that have a
 * chance above zero. Percent turns the rates into text for the headers and the drops alike. A tap
 * on a drop opens a further popup with its details.
 */
#include "collection/reveal/DropRatesPopup.h"

#include "collection/gears/CardPopUp.h"
#include "collection/gears/GearView.h"
#include "collection/summon/BannerSO.h"
#include "collection/upgrade/popups/GearPopups.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/PopupBuilder.h"
#include "framework/views/UIService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/Gear.h"
#include "items/rewards/RewardLook.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(ABTestingGearDropRateDisplay, Enable)
DESCRIBE(SummonCategoryHeader, _titleText, _gearDropChanceText)
DESCRIBE(DropRatesPopup, _scrollRect, _itemViewPrefab, _gxpViewPrefab, _categoryHeaderPrefab,
         _gridDropViewPrefab, _dropViewRoot)

std::string DropRatesPopup::Percent(float rate, std::string_view format) {
    // The rate is already in percent and isn't multiplied here. The format writes a point, and the
    // first one found is replaced, so 12.50% reads 12,50% on a device that uses a comma. A text
    // without a point stays as it is.
    std::string text = Format(format, rate);
    if (const auto point = text.find('.'); point != std::string::npos)
        text.replace(point, 1, Device::DecimalSeparator());
    return text;
}

void SummonCategoryHeader::Initialize(const std::string& title, float dropRate) {
    _titleText->SetText(Format("{0} ({1})", title, DropRatesPopup::Percent(dropRate)));
    // Hidden by default, as a category of GXP has no chance per gear. The overload for a rarity
    // calls this one first and then SetGearDropChance, because the other order would hide the line
    // again.
    _gearDropChanceText->Owner()->SetActive(false);
}

void SummonCategoryHeader::Initialize(const RaritySO& rarity, float dropRate, float perGear) {
    Initialize(rarity.ColoredLocalizedName(), dropRate);
    SetGearDropChance(perGear);
}

void SummonCategoryHeader::SetGearDropChance(float perGear) {
    const bool isShown = GetRemoteConfiguration<ABTestingGearDropRateDisplay>()->Enable;
    _gearDropChanceText->Owner()->SetActive(isShown);
    if (isShown)
        _gearDropChanceText->SetText(Format(Localization::GetTranslation("l_gear_drop_chance"),
                                            DropRatesPopup::Percent(perGear, "{0:F4}%")));
}

void DropRatesPopup::Show(const Ref<BannerSO>& banner) {
    // The lambda keeps its own Ref to the banner, since it may run after Show has returned.
    Popup::New<DropRatesPopup>()
        .OnOpen([banner](DropRatesPopup& popup) { popup.Initialize(*banner); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void DropRatesPopup::Initialize(const BannerSO& banner) {
    for (const SummonCategory& category : banner.GetDropCategories()) {
        if (category.Percentage > 0) Add(category);
    }
    // Scrolls to the top shortly after the content has been added. The delay is tied to the popup
    // because the lambda uses its scroll view.
    Tween::DelayedCall(0.1f, [this] { _scrollRect->SetVerticalNormalizedPosition(1); })
        .SetRealTime()
        .BindTo(this);
}

void DropRatesPopup::Add(const SummonCategory& category) {
    // Header and grid go under the same root, so they must be created in this order for the title
    // to come before its drops.
    const auto header = Instantiate(_categoryHeaderPrefab, _dropViewRoot);
    if (category.IsGXP)
        header->Initialize(GetWallet()->Get(ItemNames::Gxp)->Name() + " " + category.Rarity->LocalizedName(),
                           category.Percentage);
    else
        header->Initialize(*category.Rarity, category.Percentage, category.GetPercentagePerGear());
    const auto grid = Instantiate(_gridDropViewPrefab, _dropViewRoot);
    for (const auto& drop : category.Drops) {
        const std::string chance = Percent(category.GetPercentageForDrop(*drop), "{0:F5}%");
        if (const auto gear = drop->Item.As<ScriptableGear>()) {
            const auto view = Instantiate(_itemViewPrefab, grid);
            // The rarity comes from the options of the drop together with the gear's own, so the
            // view can differ from the plain gear.
            view->Initialize(gear, RarityWith(drop->Options, gear->Rarity), gear->DisplayedIcon(),
                             [gear](ItemView&) {
                                 // Made at the tap and not in advance, so each opened card gets
                                 // fresh data.
                                 const auto data = std::make_shared<CardPopUpViewData>();
                                 data->ScriptableGear = gear;
                                 data->AssociatedGear = gear->AsGear(1, 1);
                                 GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
                             });
            view->SetName(chance);
        } else if (ItemNamesHelper::IsGXP(drop->Item->Id)) {
            const auto view = Instantiate(_gxpViewPrefab, grid);
            // The look comes from the reward of the category and not from the drop, so a category
            // with GXP needs its Reward set. The lambda copies that reference, because the
            // category itself is only borrowed for this call.
            view->Initialize(category.Reward, category.Reward->Rarity, category.Reward->Icon,
                             [card = category.Reward](ItemView&) { GxpPopup::Show(card); });
            view->SetName(chance);
        }
    }
}

}  // namespace ombrik

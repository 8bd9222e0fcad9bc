/*
 * Shows a gear after its upgrade and what has changed since the report's Before record. The base
 * Initialize fills the view, marks the differences and plays the fanfare. The level popup then
 * adds the levels gained and the state of the experience bar; the rank popup adds the slots and
 * abilities that were opened and drops the new star into place. Both call the base first, because
 * they overwrite parts of the view that it has filled.
 */
#include "collection/upgrade/popups/UpgradeResultPopups.h"

#include "actions/perks/gear/GearPerkService.h"
#include "collection/gears/GearChange.h"
#include "collection/gears/GearView.h"
#include "collection/gears/XpBar.h"
#include "collection/upgrade/GearPreview.h"
#include "common/components/FormattedText.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "items/NumberExtension.h"
#include "items/config/Economy.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/motion/Particles.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(UpgradedGearPopup, _view, _fanfare)
DESCRIBE(GearLevelupPopup, _maxLevelNotif)
DESCRIBE(MaxLevelView, _currentLevelFormat, _currentLevel, _maxLevel)
DESCRIBE(GearRankupPopup, _currentLevel, _opened, _starImpactVFX, _starImpact)

namespace {

// Builds one text out of the slots and perks whose rank lies above the old rank and not above the
// present one: going from rank 2 to 4 takes in those of ranks 3 and 4. The text is empty when
// perks are disabled in the configuration or nothing new was opened.
std::string OpenedBy(const Gear& gear, int rankBefore) {
    const auto service = GetGearPerkService();
    if (!service->Config()->Enable) return "";
    const auto isNew = [&](int rank) { return rank > rankBefore && rank <= gear.Rank(); };
    std::string text;
    const auto add = [&](const std::string& line) { AddToList(text, line, "\n"); };
    for (int slot = 0; slot < service->GetMaxSlots(gear); ++slot) {
        if (isNew(service->RankOfSlot(slot))) add(Localization::GetTranslation("l_slot_opened"));
    }
    for (const auto& perk : service->GetAllPerks()) {
        // Perks come from the full list, so they must also be meant for this gear.
        if (isNew(service->RankThatUnlocks(perk)) && service->IsFor(*perk, gear))
            add(Format(Localization::GetTranslation("l_ability_opened"), perk->Title()));
    }
    return text;
}

}  // namespace

void UpgradedGearPopup::Initialize(const UpgradeReport& report) {
    _view->Initialize(report.Gear);
    // The experience bar is hidden while the GearGxpUpgradeSystem configuration is active.
    _view->XpBar->Owner()->SetActive(!GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate);
    ShowGearChange(*_view, *report.Gear, *report.Before, *report.Gear->Data);
    _fanfare->Play();
}

void GearLevelupPopup::Initialize(const UpgradeReport& report) {
    UpgradedGearPopup::Initialize(report);
    // Going from level 12 to 15 gives 3. The flag below is false if the upgrade brought experience
    // but no new level.
    const int levels = report.Gear->Level() - report.Before->Level;
    _view->Level->SetModifierValue(levels, levels > 0, OperatorSign::Plus);
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const bool isMaxLevel = upgrades.IsMaxLevel(*report.Gear);
    // The notice needs both: the last level of the rank is reached, and the gear can still rank
    // up.
    _maxLevelNotif->SetActive(isMaxLevel && upgrades.CanRankUp(*report.Gear));
    XpBar& bar = *_view->XpBar;
    bar.PendingXP->Owner()->SetActive(report.TotalExp > 0);
    bar.PendingXP->SetText("(+" + NumberExtension::Format(Round(report.TotalExp)) + ")");
    bar.SetFillingUpState(!isMaxLevel);
    // Below the last level the bar keeps the text and fill that the view gave it. At the last
    // level there is nothing left to fill, so a fixed text and a full bar replace them.
    if (!isMaxLevel) return;
    bar.Xp->SetText(Localization::GetTranslation("l_max_level"));
    bar.SetFillamount(1);
}

void MaxLevelView::Initialize(int currentLevel, int maxLevel) {
    _currentLevel->SetText(Format(_currentLevelFormat, currentLevel));
    _maxLevel->SetText(std::to_string(maxLevel));
}

void GearRankupPopup::Initialize(const UpgradeReport& report) {
    UpgradedGearPopup::Initialize(report);
    const auto& upgrades = GetGearService()->UpgradeSystem();
    _currentLevel->Initialize(report.Gear->Level(), upgrades.GetMaxLevel(*report.Gear));
    _opened->SetText(OpenedBy(*report.Gear, report.Before->Rank));
    // Goes back to the stars of the old rank, so that the place of the new one is still empty when
    // DropStar fills it a second later.
    _view->SetStars(report.Before->Rank, upgrades.GetMaxRank(*report.Gear));
    // The rank is copied now, so a later change to the gear doesn't move the star.
    Tween::DelayedCall(1, [this, rank = report.Gear->Rank()] { DropStar(rank); }).SetRealTime().BindTo(this);
}

void GearRankupPopup::DropStar(int rank) {
    // Ranks count from 1 and the star places from 0, so rank 3 lands on Stars[2]. A rank without a
    // place drops no star.
    if (rank < 1 || rank > std::ssize(_view->Stars)) return;
    const Ref<SceneObject> star =
        Instantiate(GetGearService()->Settings->Star, _view->Stars[static_cast<std::size_t>(rank - 1)]);
    star->SetLocalPosition({0, 0, 0});
    star->SetLocalScale({15, 15, 15});
    // The star shrinks from 15 times its size within a quarter of a second. Particles and sound
    // wait for the callback, so that they come at the moment of impact; after the punch the star
    // pulses between 1 and 1.15 without end.
    TweenSequence()
        .Append(Tween::Scale(star, 1, 0.25f).SetEase(Ease::InExpo))
        .AppendCallback([this, star] {
            _starImpactVFX->Owner()->SetPosition(star->Position());
            _starImpactVFX->Play();
            _starImpact->Play();
        })
        .Append(Tween::Scale(star, 0.6f, 1).AsPunch(1))
        .BindTo(this)
        .OnComplete(
            [star] { Tween::Scale(star, 1.15f, 1).SetEase(Ease::InOutQuart).SetLoops(-1, LoopType::Yoyo); });
}

}  // namespace ombrik

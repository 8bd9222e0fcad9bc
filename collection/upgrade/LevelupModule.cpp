/*
 * Runs the feeding side of an upgrade screen: it hands the gear and the preview to the feed panel,
 * then turns the state of the panel's selection into hints on the screen. Each change of the
 * selection decides anew whether to point at the cards and whether to say why feeding is
 * impossible. Taps that achieve nothing, on the auto button or on a locked card, are answered by
 * an info popup where the player tapped. Initialize has to come before Activate, which restarts
 * the panel and reads the gear that the base class stored.
 */
#include "collection/upgrade/LevelupModule.h"

#include <cmath>

#include "collection/gears/GearView.h"
#include "collection/upgrade/FeedPanel.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/GearQuestions.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/InfoPopupController.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

namespace {

std::string TooFewCoins(const FeedSelection& food) {
    const double missing = food.MissingCoins();
    if (missing <= 0) return Localization::GetTranslation("l_nothing_to_feed");  // the deck needs the others
    // Rounded up, so that 12.3 missing coins read as 13 and a shortfall of 0.4 doesn't read as 0.
    return Format(Localization::GetTranslation("l_need_more"),
                  Format("{0} <sprite={1}>", ToInt64(std::ceil(missing)),
                         GetWallet()->Get(ItemNames::BlueCoins)->SpriteIndex));
}

}  // namespace

DESCRIBE(LevelupModule, _preview, _feed, _rootSelectAmount, _autoSelect, _activateOnMaxLevel,
         _deactivateOnMaxLevel, _cantLevelup, _whyNot)

void LevelupModule::OnCreated() {
    _autoSelect->Clicked.Add([this] {
        // Only a false result goes on to an explanation, which is worked out from the selection as
        // it stands after the attempt.
        if (_feed->AutoSelect()) return;
        InfoPopupController::Say(WhyNothingIsSelected(), _autoSelect->Owner()->Position());
    });
    _feed->LockedGearTapped.Add([this](const Ref<GearView>& card) { ExplainLock(*card); });
    _feed->SelectionChanged.Add([this] {
        const FeedSelection& food = _feed->Selection();
        const auto lessons = TutorialSystem::Instance();
        const bool isTaught = lessons && lessons->IsTutorialRunning();  // then the lesson points at things
        constexpr int firstCard = 0;                                    // at which the hand points
        // All four conditions must hold. One selected gear or a lock on the selection is enough to
        // hide the hint, and so is a first card that is no good food.
        _rootSelectAmount->SetActive(!isTaught && food.Lock() == LockReason::None &&
                                     food.Selected().empty() && food.IsGoodFood(firstCard));
        ShowWhyNot();
    });
}

void LevelupModule::Initialize(const std::shared_ptr<Gear>& gear) {
    UpgradeModule::Initialize(gear);
    _feed->Initialize(gear, FeedSelection::DeckRule::LeavesKinds, _preview, [self = Ref(this)] {
        if (self) self->CloseScreen();
    });
}

std::string LevelupModule::WhyNothingIsSelected() const {
    const FeedSelection& food = _feed->Selection();
    // Comes first, because at the highest level neither coins nor other gears matter. An empty
    // selection means that the gear itself is at the top; otherwise the gears already selected
    // take it there.
    if (food.IsPreviewMaxLevel())
        return Localization::GetTranslation(food.Selected().empty() ? "l_max_level_reach"
                                                                    : "l_gear_has_enough_xp");
    if (food.HasPlainCandidate()) return TooFewCoins(food);
    return Localization::GetTranslation(food.HasSpareCandidate() ? "l_nothing_plain" : "l_nothing_spare");
}

// Only while nothing is selected: from then on the price says what is missing.
void LevelupModule::ShowWhyNot() const {
    const FeedSelection& food = _feed->Selection();
    // Both parts are needed: an empty selection that could still be levelled up is no reason for a
    // message.
    const bool isStuck = food.Selected().empty() && !food.CanLevelup();
    SetShown(_cantLevelup, isStuck);
    if (isStuck)
        _whyNot->SetText(food.HasFreeCandidate() ? TooFewCoins(food)
                                                 : Localization::GetTranslation("l_nothing_to_feed"));
}

void LevelupModule::Activate() {
    // The panel restarts before its cards are fetched below, so the chained appearance runs over
    // the cards of this opening.
    _feed->Restart();
    UpgradeModule::Activate();
    const auto cards = _feed->GetViews();
    IViewRootExtension::DoChain({cards.begin(), cards.end()}, 0.015f);
    const bool isMaxLevel = !GetGearService()->UpgradeSystem().CanLevelUp(*_upgradingGear);
    SetShown(_activateOnMaxLevel, isMaxLevel);
    SetShown(_deactivateOnMaxLevel, !isMaxLevel);
    // A gear at its highest level needs no food, so the popup stays away then.
    if (!isMaxLevel && !_feed->Selection().HasFreeCandidate()) CannotSacrificePopup::Show();
}

// Closes the hint that there are no gears to feed, since a rank-up needs none.
void LevelupModule::Deactivate() {
    UpgradeModule::Deactivate();
    CannotSacrificePopup::TakeBack();
}

void LevelupModule::OnClose() { _feed->Clear(); }

void LevelupModule::ExplainLock(const GearView& card) const {
    // The order sets the priority: an equipped card says that it is in use, even when the preview
    // has reached the highest level too.
    const char* reason = card.AssociatedGear()->IsEquipped ? "l_gear_used"
                         : _feed->IsPreviewMaxLevel()      ? "l_gear_has_enough_xp"
                                                           : "l_not_enough_gear";
    InfoPopupController::Say(Localization::GetTranslation(reason), card.Owner()->Position());
}

}  // namespace ombrik

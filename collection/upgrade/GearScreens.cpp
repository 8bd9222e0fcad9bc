/*
 * Runs the two full screens that improve a gear, one by feeding it other gears and one by raising
 * its rank. Both hide the tabs of the main menu, keep the caller's close callback and hand it on
 * to the panel that does the work. The rank-up screen compares the gear with its evolved record
 * and lists the stats that differ, or shows a plain card if there is no rank left.
 */
#include "collection/upgrade/GearScreens.h"

#include <algorithm>

#include "battlefield/stats/StatCalculator.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/FeedPanel.h"
#include "collection/upgrade/GearPreview.h"
#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/RankupOffer.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "common/FormatSO.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/NumberExtension.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(GearLevelupScreen, _close, _gearPreview, _feed)
DESCRIBE(StatRankupView, _root, _icon, _useAcronym, _name, _value, _upgradeValue)
DESCRIBE(GearRankupScreen, _close, _offer, _maxRank, _maxRankGearView, _upgradeLevel, _statRankupViews,
         _statXStartPos, _statSpawnDelay, _delayInBetweenStatSpawn, _statAnimDuration, _statAnimEase)

namespace {

void HideTray() {
    // The main menu may not exist, in which case there are no tabs to hide.
    if (const auto menu = GetMainMenuScreen()) menu->TabsController()->FadeOut(true);
}

}  // namespace

void GearLevelupScreen::OnCreated() {
    // Reads _onClose at the click, so the handler is added once and still uses the callback of the
    // latest Initialize.
    _close->Clicked.Add([this] { _onClose(); });
}

void GearLevelupScreen::Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose) {
    _onClose = std::move(onClose);
    HideTray();
    _gearPreview->Initialize(gear);
    // Passes the member, since the parameter has been moved from. The preview is initialized first
    // because the feed panel works with it.
    _feed->Initialize(gear, FeedSelection::DeckRule::LeavesGears, _gearPreview, _onClose);
    // The panel has its cards only after its Initialize.
    const auto cards = _feed->GetViews();
    IViewRootExtension::DoChain({cards.begin(), cards.end()}, 0.015f);
    // At the maximum level no more food is needed, so a lack of free candidates isn't worth a
    // message then.
    if (!_feed->IsPreviewMaxLevel() && !_feed->Selection().HasFreeCandidate()) CannotSacrificePopup::Show();
}

void GearLevelupScreen::OnClose() { _feed->Clear(); }

void StatRankupView::Initialize(const FormatSettings& format, double value, double upgradeValue,
                                Color upgradeColor) {
    _icon->SetSprite(format.Icon);
    _name->SetText(format.GetName(_useAcronym));
    _value->SetText(ToText(format, value));
    _upgradeValue->SetText(ToText(format, upgradeValue));
    _upgradeValue->SetColor(upgradeColor);
}

std::string StatRankupView::ToText(const FormatSettings& format, double value) {
    // Scaling must come before rounding: 0.123 becomes 12.3 and then 12, whereas rounding first
    // would give 0.
    if (format.IsPercentage) value *= 100;
    return NumberExtension::Format(format.RoundValue ? Round(value) : value);
}

void GearRankupScreen::OnCreated() {
    _close->Clicked.Add([this] { _onClose(); });
}

void GearRankupScreen::Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose) {
    _onClose = std::move(onClose);
    HideTray();
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const bool isMaxRank = upgrades.IsMaxRank(*gear);
    _offer->Owner()->SetActive(!isMaxRank);
    _maxRank->SetActive(isMaxRank);
    // Leaves before anything asks for the next rank, which this gear doesn't have.
    if (isMaxRank) return _maxRankGearView->Initialize(gear);
    _offer->Initialize(gear, _onClose);
    const int level = upgrades.GetMaxLevel(*gear),
              nextLevel = upgrades.GetMaxLevel(*RankupOffer::Evolved(*gear), gear->Rarity());
    // Hidden when the next rank ends at the same level, as there would be no gain to show.
    _upgradeLevel->Owner()->SetActive(level != nextLevel);
    _upgradeLevel->Initialize(level, nextLevel);
    ShowStats(*gear);
}

// Shows only stats that change.
void GearRankupScreen::ShowStats(const Gear& gear) {
    const auto evolved = RankupOffer::Evolved(gear);
    const auto now = StatCalculator::GetStats(*gear.Data, gear.Power),
               next = StatCalculator::GetStats(
                   *evolved, GetGearService()->UpgradeSystem().GetPower(*evolved, gear.Rarity()));
    // The views are reused, so rows of an earlier gear must go first.
    for (const auto& view : _statRankupViews) view->Owner()->SetActive(false);
    const auto formats = FormatSO::Get();
    const auto& names = gear.GearSettings->StatsToShow;
    // Counts the rows in use apart from the names, so that skipped stats leave no gap. It never
    // passes i, which keeps it inside the list of views.
    std::size_t shown = 0;
    for (std::size_t i = 0; i < std::min(names.size(), _statRankupViews.size()); ++i) {
        if (!now.HasStat(names[i]) || now[names[i]].Value() == next[names[i]].Value()) continue;
        // If the second of three stats stays the same, the third takes row 1 and, with the default
        // delays, slides in after 0.2 + 0.1 * 1 = 0.3 seconds.
        const auto& view = _statRankupViews[shown];
        view->Owner()->SetActive(true);
        view->Initialize((*formats)[NameOf(names[i])], now[names[i]].Value(), next[names[i]].Value(),
                         formats->UpgradeColor);
        // Ends a slide still running from an earlier call, which would move the row against the
        // new one.
        Tween::KillAll(view->Root());
        view->Root()->SetLocalPosition({0, 0, 0});
        Tween::LocalMove(view->Root(), Axis::X, 0, _statAnimDuration)
            .From(_statXStartPos)
            .SetEase(_statAnimEase)
            .SetDelay(_statSpawnDelay + _delayInBetweenStatSpawn * static_cast<float>(shown));
        ++shown;
    }
}

}  // namespace ombrik

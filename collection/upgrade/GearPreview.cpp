/*
 * Draws on a gear card what the gear would become after gaining experience, levels or a rank. Each
 * preview makes a changed record beside the gear's own and shows the difference between the two.
 * Only PreviewLevelup animates the bar, in a routine that walks from the last requested total to
 * the new one. Initialize must come first, since it sets the gear and its maximum level. _totalExp
 * holds the target of the last animation, _currentPendingExp the part that the bar has counted so
 * far.
 */
#include "collection/upgrade/GearPreview.h"

#include <cmath>

#include "collection/gears/GearChange.h"
#include "collection/gears/GearView.h"
#include "collection/gears/XpBar.h"
#include "common/FormatSO.h"
#include "common/components/FormattedText.h"
#include "common/localization/Localization.h"
#include "items/NumberExtension.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(GearPreview, _gearView, _fillDuration, _punchMotionCurveLevelUp, _punchMotionCurveLevelDown,
         onLevelup, onLeveldown)

namespace {

constexpr const char* ExpPreview = "EXP_PREVIEW";

const GearUpgradeSystem& Upgrades() { return GetGearService()->UpgradeSystem(); }

}  // namespace

void PulseStar(const GearView& card, int rank) {
    // Ranks count from 1, the stars from 0. A rank without a star is skipped.
    if (rank < 1 || rank > std::ssize(card.Stars)) return;
    const auto& star = card.Stars[static_cast<std::size_t>(rank - 1)];
    // Ends an earlier pulse, which would otherwise loop on beside the new one.
    Tween::KillAll(star);
    star->SetLocalScale({1.1f, 1.1f, 1.1f});
    Tween::Scale(star, 1.25f, 1).SetEase(Ease::InOutQuart).SetLoops(-1, LoopType::Yoyo);
}

void GearPreview::Initialize(const std::shared_ptr<Gear>& gear) {
    _gear = gear;
    _maxLevel = Upgrades().GetMaxLevel(*gear);
    ResetPreview();
}

void GearPreview::ResetPreview() {
    if (!_gear) return;
    // Both stops are needed: the first ends the sequence of steps, the second the tween that a
    // step was waiting for.
    StopAllRoutines();
    Tween::KillAll(ExpPreview);
    _totalExp = _currentPendingExp = 0;
    _gearView->Initialize(_gear);
    _gearView->HideNotif();
    _gearView->HideNewNotif();
    Show(*_gear->Data);
    // A card may have no bar; its level and stats are shown by now. PreviewLevelup makes no such
    // check and needs one.
    if (!_gearView->XpBar) return;
    // A pulse cut short leaves the bar scaled, because Pulse restores the scale only after its
    // tween.
    _gearView->XpBar->Root()->SetLocalScale({1, 1, 1});
    _gearView->XpBar->SetBarChangingAnimationState(false);
    _gearView->XpBar->SetFillingUpState(true);
    ShowPending(0);
    if (_gear->Level() >= _maxLevel) ShowMaxLevel();
}

void GearPreview::Show(const GearSerializer& record) {
    ShowGearChange(*_gearView, *_gear, *_gear->Data, record);
    _gearView->SetLevel(record.Level);
    const int levels = record.Level - _gear->Level();
    _gearView->Level->TextFormatter().SetColor(FormatSO::Get()->UpgradeColor);
    _gearView->Level->SetModifierValue(levels, levels > 0, OperatorSign::Plus);
}

void GearPreview::ShowPending(double experience) {
    const auto& text = _gearView->XpBar->PendingXP;
    text->Owner()->SetActive(experience > 0);
    text->SetText("(+" + NumberExtension::Format(Round(experience)) + ")");
}

void GearPreview::ShowMaxLevel() {
    _gearView->XpBar->SetFillamount(1);
    _gearView->XpBar->Xp->SetText(Localization::GetTranslation("l_max_level"));
    _gearView->XpBar->SetFillingUpState(false);
}

void GearPreview::PreviewLevels(int levels) {
    const Record record = _gear->Data->Copy();
    record->Level = static_cast<std::int16_t>(record->Level + levels);
    record->Exp = 0;
    Show(*record);
}

void GearPreview::PreviewRankup(bool isMaxRank) {
    if (isMaxRank) return;
    const Record record = _gear->Data->Copy();
    record->Level = 1;
    record->Exp = 0;
    ++record->Rank;
    ShowGearChange(*_gearView, *_gear, *_gear->Data, *record);
    _gearView->SetLevel(record->Level);
    _gearView->Level->TextFormatter().SetColor(FormatSO::Get()->DowngradeColor);
    // _maxLevel belongs to the present rank: if that ends at level 20, the card shows "20>1".
    _gearView->Level->SetModifierValue(Format("{0}>1", _maxLevel), true);
    if (_gearView->XpBar) {
        _gearView->XpBar->SetFillingUpState(true);
        _gearView->XpBar->Initialize(0, Upgrades().GetExpToLevelUp(*record, _gear->Rarity()));
    }
    _gearView->SetStars(record->Rank, Upgrades().GetMaxRank(*_gear));
    PulseStar(*_gearView, record->Rank);
}

void GearPreview::PreviewLevelup(double totalExp) {
    StopAllRoutines();
    Tween::KillAll(ExpPreview);
    // Both records must be made before the exchange below overwrites the old total.
    const Record from = Upgrades().CreateGearSerializerWithExp(*_gear, _totalExp),
                 to = Upgrades().CreateGearSerializerWithExp(*_gear, totalExp);
    _currentPendingExp = std::exchange(_totalExp, totalExp);
    Show(*to);
    StartRoutine(AnimateFromTo(from, to));
}

Routine GearPreview::AnimateFromTo(Record from, Record to) {
    const Ref<XpBar> bar = _gearView->XpBar;
    // Reads the level from the record at each call, so the amount follows the changes that the
    // steps below make to it.
    const auto need = [this, from] { return Upgrades().GetExpToLevelUp(*from, _gear->Rarity()); };
    bar->Root()->SetLocalScale({1, 1, 1});
    bar->SetFillingUpState(true);
    bar->SetBarChangingAnimationState(true);
    const bool rises = from->Level < to->Level;
    if (from->Level != to->Level) co_await DOFillXP(from->Exp, rises ? need() : 0, need());
    // The step adds the whole cost of a level that gets no fill of its own. If levels 3 and 4 need
    // 100 and 150, going from level 3 with 40 to level 5 with 20 counts 60 in the fill above, 150
    // here and 20 in the last fill: 230 in all.
    for (; from->Level < to->Level; _currentPendingExp += from->Level < to->Level ? need() : 0) {
        co_await Pulse(0.3f, 0.2f, _punchMotionCurveLevelUp);
        ++from->Level;
        from->Exp = 0;
        onLevelup.Raise();
    }
    // A drop goes straight to the target level, with one pulse and one event however many levels
    // are lost. The bar starts full there and drains: for a target of 40 out of 100 and a total of
    // 0, the pending amount goes from 60 to 0.
    if (from->Level > to->Level) {
        co_await Pulse(-0.15f, 0.15f, _punchMotionCurveLevelDown);
        *from = *to;
        from->Exp = need();
        _currentPendingExp = _totalExp + need() - to->Exp;
        onLeveldown.Raise();
    }
    // At the maximum level there is no last fill; ShowMaxLevel fills the bar instead.
    if (to->Level < _maxLevel) co_await DOFillXP(from->Exp, to->Exp, need());
    bar->SetBarChangingAnimationState(false);
    ShowPending(_currentPendingExp = _totalExp);
    if (to->Level >= _maxLevel) ShowMaxLevel();
}

Routine GearPreview::Pulse(float growth, float seconds, Easing ease) {
    const Ref<SceneObject> root = _gearView->XpBar->Root();
    co_await Tween::Scale(root, 1 + growth, seconds).SetEase(ease).SetId(ExpPreview);
    root->SetLocalScale({1, 1, 1});
}

Routine GearPreview::DOFillXP(float from, float to, float need) {
    // Taken once, so that each step counts from the start of the fill and not from the step
    // before.
    const double pending = _currentPendingExp;
    const auto show = [=, this](float experience) {
        _gearView->XpBar->Initialize(Round(experience), need);
        ShowPending(_currentPendingExp = pending + experience - from);
    };
    show(from);
    // A whole bar takes _fillDuration and a part takes its share: 40 to 100 out of 100 takes 0.6
    // of it.
    co_await Tween::Value(from, to, _fillDuration * std::abs(to - from) / need, show)
        .SetId(ExpPreview)
        .BindTo(this);
}

}  // namespace ombrik

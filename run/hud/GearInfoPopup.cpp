/*
 * Shows a card about one gear with its stats and skills, or a text if it has none, and can fade it
 * upwards before closing. The Initialize for a Gear fills the whole card; the one for a gear on
 * the board calls it and then overwrites parts with what holds only there, such as the power of
 * the run, a merge or a lock. These changes must follow the plain fill, which would otherwise wipe
 * them out. OnOpen notes the card's resting height, from which FadeAndClose moves it and to which
 * ResetState returns it.
 */
#include "run/hud/GearInfoPopup.h"

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stats/SkillView.h"
#include "battlefield/stats/StatCalculator.h"
#include "battlefield/stats/StatView.h"
#include "board/gear/GearController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/pieces/PieceText.h"
#include "collection/gears/GearView.h"
#include "common/FormatSO.h"
#include "items/NumberExtension.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

DESCRIBE(GearInfoPopup, _gearView, _statsContainer, _skillsContainer, _statsAndSkillsParent, _number,
         _purpose, _lore, _statInfoPrefab, _skillViewPrefab, _content, _contentAnimation)

namespace {

void Clear(const SceneObject& container) {
    for (const auto& child : container.Children()) {
        // Switched off first, so the old views are out of sight without waiting for their
        // destruction.
        child->SetActive(false);
        Destroy(Ref<SceneObject>(child.get()));
    }
}

bool ShowsAsZero(StatNames stat, double value) {
    const FormatSettings& format = (*FormatSO::Get())[NameOf(stat)];
    if (format.IsPercentage) value *= 100;
    return NumberExtension::Format(format.RoundValue ? Round(value) : value, 1) == "0";
}

// In one text what its skills do, or else what it is for.
std::string DeedsOf(const ScriptableGear& gear) {
    std::string deeds;
    for (const SkillDescription& skill : gear.SkillDescriptions) {
        // ShowSkills skips the same entries, so this text and the skill views tell of the same
        // skills.
        if (skill.DescriptionType == DescriptionType::Description) continue;
        AddToList(deeds, skill.Description(), " ");
    }
    return deeds.empty() ? gear.Lore() : deeds;
}

}  // namespace

void GearInfoPopup::OnOpen() {
    _contentOriginalY = _content->Owner()->LocalPosition().Y;
    GameStateManager::Instance()->OnStateChanged.Add(this, &GearInfoPopup::StateChanged);
}

void GearInfoPopup::OnClose() {
    _fadeSequence.Kill();
    _thaw = {};
    // The manager can be gone by the time the popup closes, hence the test.
    if (const auto states = GameStateManager::Instance())
        states->OnStateChanged.Remove(this, &GearInfoPopup::StateChanged);
}

// Undoes what FadeAndClose did: animator off, alpha lowered, card moved. Only Y is restored, as
// the fade moves no other axis.
void GearInfoPopup::ResetState() {
    _fadeSequence.Kill();
    _contentAnimation->SetEnabled(true);
    _content->SetAlpha(1);
    const Vec3 place = _content->Owner()->LocalPosition();
    _content->Owner()->SetLocalPosition({place.X, _contentOriginalY, place.Z});
}

void GearInfoPopup::StateChanged(GameState state) {
    if (GameStateManager::IsLevelEnd(state)) Close();
}

// A gear that came with the board has no level of its own, but the power of the run.
void GearInfoPopup::Initialize(const GearController& held) {
    // The tap that opens a cage asks about its gear, too.
    _thaw = held.LockModule().OnFrozenStatusChanged.Add(this, [this, gear = Ref(&held)](bool) {
        // A changed lock changes the text about what holds the gear, so the whole card is filled
        // again. This also renews the connection.
        if (gear) Initialize(*gear);
    });
    const auto& definition = held.Data->GearSettings;
    // Power that differs from the stored one was given by the run. The card then describes a Gear
    // of the same level and rank with the held power, and held.Data is left alone.
    const bool isOfTheRun = held.Power() != held.Data->Power;
    auto gear = held.Data;
    if (isOfTheRun) {
        gear = definition->AsGear(gear->Level(), gear->Rank());
        gear->Power = held.Power();
    }
    Initialize(gear);
    // Comes after Initialize, which has just set up the view by IsCollected().
    if (isOfTheRun)
        _gearView->ConfigureForGearType(false, definition->ThisSpawningType != SpawningType::None);
    ShowMerged(held);
    if (const std::string peculiarity = held.Peculiarity(); !peculiarity.empty())
        _purpose->SetText(peculiarity);
    // Last of the texts, because ShowHold puts its reason in front of whatever _purpose says by
    // then, a peculiarity included.
    if (!held.LockModule().Static()) ShowHold(PieceText::WhyHeld(held), *definition);
    // Initialize has laid the card out already, but the texts set since then can change its size.
    Layout::Rebuild(RectTransform::Of(*_content->Owner()));
}

void GearInfoPopup::ShowHold(const std::string& why, const ScriptableGear& definition) {
    if (why.empty()) return;
    // The skill views make room for one text with the reason first; DeedsOf repeats the skills
    // there, so they aren't lost.
    _skillsContainer->SetActive(false);
    _lore->Owner()->SetActive(true);
    _lore->SetText(why + "\n" + DeedsOf(definition));
    _purpose->SetText(why + "\n" + _purpose->GetText());
}

// A merged gear is as many in one as its pictures show, and costs as much.
void GearInfoPopup::ShowMerged(const GearController& held) {
    const int count = held.MergeModule().OutputMultiplier();
    if (count < 2) return;
    _gearView->SetName(Format("{0} x{1}", held.ScriptableGear->Name(), count));
    const int price = held.PurchaseModule().CurrentCost();
    // The module's current cost wins if it is above zero; otherwise a gear of cost 5 merged three
    // times shows 15.
    _gearView->SetCost(std::to_string(price > 0 ? price : held.PurchaseModule().Cost() * count));
}

void GearInfoPopup::Initialize(const std::shared_ptr<Gear>& gear) {
    const auto& definition = gear->GearSettings;
    _gearView->Initialize(gear);
    _gearView->SetIcon(definition->DisplayedIcon());
    _gearView->HideNotif();
    _gearView->HideNewNotif();
    _gearView->ConfigureForGearType(definition->IsCollected(),
                                    definition->ThisSpawningType != SpawningType::None);
    const int number = definition->productionDisplayValue;
    _number->SetText(number > 0 ? std::to_string(number) : "");
    // Two separate calls on purpose: joined by || the second would be skipped once there are
    // stats, and skill views of the previous gear would remain.
    const bool hasStats = ShowStats(*gear), hasSkills = ShowSkills(*gear);
    _statsAndSkillsParent->SetActive(hasStats || hasSkills);
    // Gears without stats and skills show what they are for.
    _purpose->Owner()->SetActive(!hasStats && !hasSkills);
    // Stats without skills leave the lore visible; with skills both texts are hidden.
    _lore->Owner()->SetActive(hasStats && !hasSkills);
    // Both are filled even while hidden, since ShowHold may show _lore and builds on the text of
    // _purpose.
    for (const auto& text : {_purpose, _lore}) text->SetText(definition->Lore());
    Layout::Rebuild(RectTransform::Of(*_content->Owner()));
}

bool GearInfoPopup::ShowStats(const Gear& gear) {
    Clear(*_statsContainer);
    const auto& definition = *gear.GearSettings;
    // Power gets a row of its own only for collected gears, but the stats below are worked out
    // from it in any case.
    bool hasAny = gear.Power > 0 && definition.IsCollected();
    if (hasAny) AddStat(StatNames::POWER, gear.Power);
    const auto stats = StatCalculator::GetStats(*gear.Data, gear.Power);
    for (const StatNames name : definition.StatsToShow) {
        // A stat that would read as zero doesn't count, so a gear with nothing else falls back to
        // its purpose text.
        if (!stats.HasStat(name) || ShowsAsZero(name, stats[name].Value())) continue;
        AddStat(name, stats[name].Value(), StatCalculator::IsPerSecond(*gear.Data, name));
        hasAny = true;
    }
    return hasAny;
}

void GearInfoPopup::AddStat(StatNames stat, double value, bool isPerSecond) {
    const auto view = Instantiate(_statInfoPrefab, _statsContainer);
    view->Initialize(stat, isPerSecond);
    view->SetValue(value);
}

bool GearInfoPopup::ShowSkills(const Gear& gear) {
    Clear(*_skillsContainer);
    bool hasAny = false;
    for (const SkillDescription& skill : gear.GearSettings->SkillDescriptions) {
        if (skill.DescriptionType == DescriptionType::Description) continue;
        Instantiate(_skillViewPrefab, _skillsContainer)->Initialize(skill);
        hasAny = true;
    }
    // Also brings the container back after ShowHold hid it for an earlier gear.
    _skillsContainer->SetActive(hasAny);
    return hasAny;
}

Rect GearInfoPopup::Area() const { return RectTransform::Of(*_content->Owner())->WorldRect(); }
float GearInfoPopup::Opacity() const { return _content->Alpha(); }

void GearInfoPopup::FadeAndClose(float seconds) {
    constexpr float rise = 150;
    // A fade can be asked for again while one is running; the old one is stopped so that its
    // callback doesn't close the popup early.
    _fadeSequence.Kill();
    // Leaves the card to the sequence alone; ResetState switches the animator on again.
    _contentAnimation->SetEnabled(false);
    TweenSequence sequence;
    // Fading and rising run side by side, and Close follows when both are done. The goal is
    // measured from the resting height, so a card resting at 40 ends at 190 even if an earlier
    // fade had already moved it.
    sequence.Append(Tween::Fade(_content, 0, seconds).SetEase(Ease::InBack))
        .Join(Tween::LocalMove(_content->Owner(), Axis::Y, _contentOriginalY + rise, seconds)
                  .SetEase(Ease::InBack))
        .AppendCallback([this] { Close(); });
    // Bound to the popup because the callback holds a plain this.
    sequence.BindTo(this);
    // Kept so that OnClose, ResetState or a new fade can stop it.
    _fadeSequence = sequence;
}

}  // namespace ombrik

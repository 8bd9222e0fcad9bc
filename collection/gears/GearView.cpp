/*
 * Fills a gear's card from its definition, its rarity and a record of its level and rank. The
 * Initialize overloads let ItemView set up the common parts, settle which power and record apply,
 * and hand over to Display, which runs the Setup methods and setters. A card can be filled again
 * for another gear, so these methods hide what the new gear lacks. _defaultBackgroundColor and
 * _iconPlace keep the template's own values, from which later fillings start again. The remaining
 * methods change single aspects of a filled card, such as its badges, its greyed look or its
 * shaking.
 */
#include "collection/gears/GearView.h"

#include <algorithm>

#include "battlefield/stats/SkillView.h"
#include "battlefield/stats/StatCalculator.h"
#include "battlefield/stats/StatView.h"
#include "battlefield/units/UnitFigure.h"
#include "collection/gears/GearTargetingDisplay.h"
#include "collection/gears/XpBar.h"
#include "framework/RemoteConfigService.h"
#include "items/config/Economy.h"
#include "items/gears/GearService.h"
#include "items/views/FactionBonusUIElement.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Material.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(GearView, (Level, Optional), (Power, Optional), (LevelParent, Optional), (CostParent, Optional),
         (XpBar, Optional), (PowerStat, Optional), StatViews, _useOffsetOnIcon, _useScaleOnIcon,
         _animateStats, (_specialIcon, Optional), (_figure, Optional), (_emblem, Optional),
         (_miniIcon, Optional), (_headIcon, Optional), (_factionName, Optional), (_rarityTxt, Optional),
         (_lore, Optional), (_cost, Optional), _factionObjs, _factionIcons, _factionColors, _vfxToColors,
         (_factionBonusUI, Optional), (_bgRarity, Optional), (_rarityRoot, Optional), (_classRoot, Optional),
         (_classIconRoot, Optional), (_abClassRoot, Optional), (_classBG, Optional), (_classIcon, Optional),
         (_abClassBG, Optional), (_abClassIcon, Optional), (_class, Optional), (_abClass, Optional),
         (_preferredTarget, Optional), _skillDescriptions, _skillButtons, _toHideIfDummy, _selected,
         _replaceable, _sameFaction, (_isUnselectable, Optional), (_unselectableTextBg, Optional),
         (_unselectableText, Optional), (_deactivatedMaterial, Optional), (_notif, Optional),
         (_notifTooDear, Optional), (_notifNew, Optional))

namespace {

// A null picture hides the image, so a card that is filled again doesn't keep the picture of the
// gear before.
void SetPicture(const Ref<Image>& image, const Ref<Sprite>& picture) {
    if (!image) return;
    image->SetSprite(picture);
    image->Owner()->SetActive(bool(picture));
}
void SetTag(const Ref<SceneObject>& root, const Ref<Image>& background, const Ref<Text>& name, bool isShown,
            const ClassSO* what) {
    SetShown(root, isShown);
    // Without a class the root is already hidden, so the old name and colour may stay.
    if (!what) return;
    if (name) name->SetText(what->Name());
    if (background) background->SetColor(what->Color);
}

}  // namespace

void GearView::OnFirstFrame() {
    // Copies the size once; a later change of the owner's size isn't followed here.
    if (_root) RectTransform::Of(*_root)->SetSize(RectTransform::Of(*Owner())->Size());
}

void GearView::Initialize(const Ref<ombrik::ItemSO>& item, const Ref<RaritySO>& rarity,
                          const Ref<Sprite>& icon, OnSelect onSelect) {
    ItemView::Initialize(item, rarity, icon, std::move(onSelect));
    // An item that isn't a gear gets only what ItemView shows, with the emblem in place of a
    // figure.
    const auto gear = item.As<ScriptableGear>();
    if (!gear) {
        if (_figure) SetShown(_emblem, !_figure->Show(nullptr));
        return;
    }
    // Nobody owns this gear, so a record at level 1 and rank 1 stands in for one, and the power is
    // worked out from it.
    GearSerializer record;
    record.Id = static_cast<int>(gear->Id);
    record.Level = record.Rank = 1;
    Display(*gear, _cost ? gear->InGameCost() : 0, GetGearService()->UpgradeSystem().GetPower(record, rarity),
            record, rarity);
}

void GearView::Initialize(const Item& item, OnSelect) {
    const auto& gears = GetGearService()->Inventory();
    for (int i = 0; i < gears.Count(); ++i) {
        // The item is found by its address, not its id, so a copy of an owned gear doesn't match.
        // Without a match the card stays as it was.
        if (gears[i].get() == &item) return Initialize(gears[i], *gears[i]->Data);
    }
}

void GearView::Initialize(const std::shared_ptr<Gear>& gear) {
    ItemView::Initialize(*gear, SelectCallback());
    _associatedGear = gear;
    Display(*gear->GearSettings, gear->Cost(), gear->Power, *gear->Data, gear->Rarity());
    UpdateNotif();
}

// The record may differ from the gear's own, and then the level and the stars come from it while
// the cost and the rarity still come from the gear. The badges are left alone; only the overload
// without a record updates them.
void GearView::Initialize(const std::shared_ptr<Gear>& gear, const GearSerializer& record) {
    ItemView::Initialize(*gear, SelectCallback());
    _associatedGear = gear;
    const auto& upgrades = GetGearService()->UpgradeSystem();
    // Comparing addresses tells whether this is the gear's current record, whose power is already
    // stored. For another record the power is calculated from that record's effective level, but
    // with the gear's own rank.
    const double power =
        &record == gear->Data.get()
            ? gear->Power
            : upgrades.GetPower(gear->Rarity(), upgrades.GetELevel(record, gear->Rarity()), gear->Rank());
    Display(*gear->GearSettings, gear->Cost(), power, record, gear->Rarity());
}

// The common end of the Initialize overloads. The rarity is dereferenced and must not be null. The
// power is passed in, not derived here, so that the power texts and the stats agree on one value.
void GearView::Display(const ScriptableGear& gear, int cost, double power, const GearSerializer& record,
                       const Ref<RaritySO>& rarity) {
    _gearName = gear.Id;
    // A selection made for the previous gear must not carry over to this one.
    SetSelected(false);
    SetCost(std::to_string(cost));
    SetupSkill(gear);
    SetupLore(gear);
    SetupClass(gear);
    if (_preferredTarget) _preferredTarget->Setup(gear);
    SetupRarity(gear, *rarity);
    const auto& upgrades = GetGearService()->UpgradeSystem();
    SetStars(record.Rank, upgrades.GetMaxRank(rarity));
    if (Power) Power->SetMainValue(power);
    if (PowerStat) {
        PowerStat->Initialize(StatNames::POWER);
        PowerStat->SetValue(power);
    }
    SetupStats(gear, power, record);
    SetupFaction(gear);
    if (_factionBonusUI && !gear.IsDummy()) _factionBonusUI->Refresh(gear.Faction);
    SetupIcon(gear, *rarity);
    SetShown(_toHideIfDummy, !gear.IsDummy());
    SetLevel(record.Level);
    if (XpBar) XpBar->Initialize(record.Exp, upgrades.GetExpToLevelUp(record, rarity));
}

// The skill at index i goes to view i and button i; views beyond the last skill are hidden, and
// skills beyond the last view are dropped. A button may be null, a description view may not.
void GearView::SetupSkill(const ScriptableGear& gear) {
    const auto& skills = gear.SkillDescriptions;
    for (std::size_t i = 0; i < _skillDescriptions.size(); ++i) {
        _skillDescriptions[i]->Owner()->SetActive(i < skills.size());
        if (i < skills.size()) _skillDescriptions[i]->Initialize(skills[i]);
    }
    for (std::size_t i = 0; i < _skillButtons.size(); ++i) {
        if (!_skillButtons[i]) continue;
        _skillButtons[i]->Owner()->SetActive(i < skills.size());
        if (i < skills.size()) _skillButtons[i]->Initialize(skills[i]);
    }
}

void GearView::SetupLore(const ScriptableGear& gear) {
    if (!_lore) return;
    // The text of a description skill takes precedence over the lore.
    const auto* description = gear.GetDescriptionSkill();
    _lore->SetText(description ? description->Description() : gear.Lore());
}

void GearView::SetupClass(const ScriptableGear& gear) {
    const ClassSO* what = gear.Class ? &*gear.Class : nullptr;
    // The usual class tag gives way only if the template has the other root and targeting is shown
    // for this gear. Otherwise it stays visible for a gear with a class.
    const bool isReplaced = _abClassRoot && GearTargetingDisplay::IsShownFor(gear);
    SetTag(_classRoot, _classBG, _class, what && !isReplaced, what);
    SetTag(_abClassRoot, _abClassBG, _abClass, what, what);
    if (_classIcon) GearTargetingDisplay::SetupClassIcon(*_classIcon, _classIconRoot, gear);
    if (_abClassIcon) GearTargetingDisplay::SetupClassIcon(*_abClassIcon, nullptr, gear);
}

void GearView::SetupRarity(const ScriptableGear& gear, const RaritySO& rarity) {
    if (_bgRarity) _bgRarity->SetSprite(rarity.CardBg);
    if (_background) {
        // Read once, before the first tint. Read again later, it would yield the colour of an
        // earlier rarity instead of the template's.
        if (!_defaultBackgroundColor) _defaultBackgroundColor = _background->Color();
        SetBackground(gear.UsesProductionGearsVisualsAB() ? *_defaultBackgroundColor
                                                          : rarity.Colors.CardColor);
    }
    if (_rarityTxt) _rarityTxt->SetText(rarity.LocalizedName());
    for (const auto& image : _vfxToColors) image->SetColor(rarity.Colors.VFXColor);
}

void GearView::SetupStats(const ScriptableGear& gear, double power, const GearSerializer& record) {
    if (StatViews.empty()) return;
    const StatsContainer stats = StatCalculator::GetStats(record, power);
    // Hiding the views first means that the loop only has to switch on those it fills.
    for (const auto& view : StatViews) view->Owner()->SetActive(false);
    std::size_t shown = 0;
    for (std::size_t i = 0; i < std::min(gear.StatsToShow.size(), StatViews.size()); ++i) {
        const StatNames name = gear.StatsToShow[i];
        // A stat that the gear lacks takes no view. With three stats to show and the second
        // missing, the first goes to view 0 and the third to view 1. shown never exceeds i, so it
        // stays within StatViews.
        if (!stats.HasStat(name)) continue;
        StatView& view = *StatViews[shown];
        view.Owner()->SetActive(true);
        view.Initialize(name, StatCalculator::IsPerSecond(record, name));
        view.SetValue(stats[name].Value());
        if (_animateStats) {
            const Ref<SceneObject> root = view.Owner();
            // Ends a pop-in that is still running from an earlier filling, so that two tweens
            // don't scale the same view.
            Tween::CompleteAll(root);
            // Views grow from nothing one after another: view 0 starts at once, view 1 after 0.1
            // seconds, view 2 after 0.2.
            Tween::Scale(root, 1, 0.5f)
                .From(Vec3(0, 0, 0))
                .SetEase(Ease::OutBack)
                .SetDelay(0.1f * static_cast<float>(shown));
        }
        ++shown;
    }
}

void GearView::SetupFaction(const ScriptableGear& gear) {
    const auto cards = GetRemoteConfiguration<GearGxpUpgradeSystem>();
    // While the configuration is inactive, a faction is enough; once active, it must also allow
    // faction icons. The names, icons and colours below are set even if the objects are hidden.
    SetShown(_factionObjs, gear.Faction && (!cards->Activate || cards->FactionIcons));
    if (!gear.Faction) return;
    if (_factionName) _factionName->SetText(gear.Faction->Name());
    for (const auto& icon : _factionIcons) icon->SetSprite(gear.Faction->Icon);
    for (const auto& image : _factionColors) image->SetColor(gear.Faction->Color);
}

void GearView::SetupIcon(const ScriptableGear& gear, const RaritySO& rarity) {
    if (_icon) {
        const auto shape = RectTransform::Of(*_icon->Owner());
        // Kept from the first filling so that offsets don't add up. From a place of (0, 10),
        // offsets of (5, 0) and then (-5, 0) give (5, 10) and (-5, 10), not a return to (0, 10).
        if (!_iconPlace) _iconPlace = shape->AnchoredPosition();
        if (_useOffsetOnIcon) shape->SetAnchoredPosition(*_iconPlace + gear.AnchorIconCardOffset);
        if (_useScaleOnIcon) _icon->Owner()->SetLocalScale(gear.IconCardScale);
        _icon->OwnMaterial()->Properties.SetColor("_OutlineColor",
                                                  rarity.CardPopUpColors.IconGearViewOutlineColor);
    }
    // The emblem is the fallback for when the figure has nothing to show.
    if (_figure) SetShown(_emblem, !_figure->Show(gear.AssociatedCharacter()));
    SetPicture(_specialIcon, gear.SpecialIcon);
    SetPicture(_miniIcon, gear.MiniIcon);
    if (_miniIcon) _miniIcon->Owner()->SetLocalScale(gear.MiniIconScale);
    SetPicture(_headIcon, gear.GearIcon);
}

void GearView::SetStars(int currentRank, int maxRank) {
    // Rebuilds the row only when the rank or the number of stars has changed. _filledStars starts
    // at -1, so a first rank of 0 or more gets through. Rank 2 of 5 makes two filled stars, then
    // three empty ones.
    if (!_rarityRoot || (currentRank == _filledStars && maxRank == std::ssize(Stars))) return;
    _filledStars = currentRank;
    Discard(Stars);
    const auto& settings = GetGearService()->Settings;
    for (int i = 0; i < maxRank; ++i)
        Stars.push_back(Instantiate(i < currentRank ? settings->Star : settings->EmptyStar, _rarityRoot));
}

void GearView::SetLevel(int level) {
    if (Level) Level->SetMainValue(level);
}
void GearView::SetCost(const std::string& cost) {
    if (_cost) _cost->SetText(cost);
}
void GearView::SetSelected(bool on) { SetShown(_selected, on); }
void GearView::SetSameFaction(bool on) { SetShown(_sameFaction, on); }

void GearView::SetReplaceable(bool on) {
    // The id includes this card's InstanceId, so switching the shake off finds this card's tween
    // by name without keeping a handle to it.
    const TweenId id = std::to_string(InstanceId()) + "_replaceable";
    if (on) {
        DOShakeRoot(0, 0.2f).SetId(id);
    } else {
        Tween::CompleteAll(id);
        // Brings the root upright, whatever angle the shake had reached.
        Root()->SetLocalRotation({});
    }
    SetShown(_replaceable, on);
}

// Swings to one side and then the other, each for half the time, starting on a random side. A
// force of 5 over 0.2 seconds turns towards 5 degrees for 0.1 seconds and -5 for the next 0.1, or
// the reverse. The loop count of -1 repeats this without end, so the caller has to stop it.
Tween GearView::DOShakeRoot(float force, float seconds) {
    const float side = Random::Looks().Below(2) == 0 ? -force : force;
    TweenSequence shake;
    for (const float angle : {side, -side})
        shake.Append(Tween::LocalRotate(Root(), {0, 0, angle}, seconds / 2).AsPunch(1, 0));
    shake.SetLoops(-1);
    return shake;
}

void GearView::SetUnSelectable(bool on) {
    // A template without this object can't look unselectable, so its materials and text colours
    // stay untouched too.
    if (!_isUnselectable) return;
    _isUnselectable->SetActive(on);
    SetDeactivatedMaterial(on);
    for (const auto& text : Owner()->GetComponentsInChildren<Text>(true)) {
        // The text that gives the reason is left out, so it keeps its colour while the others turn
        // grey.
        if (text != _unselectableText) text->SetColor(on ? Color(0.8f, 0.8f, 0.8f) : Color());
    }
}

void GearView::SetDeactivatedMaterial(bool on) {
    for (const auto& image : Owner()->GetComponentsInChildren<Image>(true)) {
        if (image != _icon) {
            image->SetMaterial(on ? _deactivatedMaterial : nullptr);
        } else {  // keeps its own outline
            // The icon is greyed through a property of its own material, because swapping the
            // material would lose the outline colour from SetupIcon.
            image->OwnMaterial()->Properties.SetFloat("_GreyscaleBlend", on ? 1 : 0);
        }
    }
}

void GearView::SetLockReason(const std::string& reason) {
    SetShown(_unselectableTextBg, !reason.empty());
    if (_unselectableText) _unselectableText->SetText(reason);
}

// The stars follow the level: a card without a level hides both.
void GearView::ConfigureForGearType(bool hasLevel, bool hasCost) {
    SetShown(LevelParent, hasLevel);
    SetShown(_rarityRoot, hasLevel);
    SetShown(CostParent, hasCost);
}

// Fades to transparent black. The images are coloured again when SetupRarity next runs.
void GearView::FadeVFXColors(float seconds) {
    for (const auto& image : _vfxToColors)
        Tween::To(image, &Image::Color, &Image::SetColor, Color(0, 0, 0, 0), seconds);
}

void GearView::UpdateNotif(const std::shared_ptr<Gear>& overrideGear) {
    // The override serves for this call only and isn't stored. With neither gear, the badges keep
    // their state.
    const auto& gear = overrideGear ? overrideGear : _associatedGear;
    if (!gear) return;
    SetShown(_notif,
             Has(gear->NotifTag, GearNotifTag::CanLevelup) || Has(gear->NotifTag, GearNotifTag::CanRankup));
    // Appears together with _notif, since a possible rank-up switches that on whether or not the
    // player can pay.
    SetShown(_notifTooDear, Has(gear->NotifTag, GearNotifTag::CanRankup) &&
                                !GetGearService()->UpgradeSystem().CanPayRankup(*gear));
    SetShown(_notifNew, Has(gear->NotifTag, GearNotifTag::New));
}
void GearView::HideNotif() { SetShown(_notif, false); }
void GearView::HideNewNotif() { SetShown(_notifNew, false); }

void GearView::ResetRootTransform() {
    const Ref<SceneObject> root = Root();
    // Must come before the resets, or a running tween would go on to overwrite them.
    Tween::CompleteAll(root);
    // The root can be the owner itself, which can't become its own child.
    if (root != Owner()) root->SetParent(Owner(), false);
    root->SetLocalPosition({});
    root->SetLocalRotation({});
    root->SetLocalScale({1, 1, 1});
}

}  // namespace ombrik

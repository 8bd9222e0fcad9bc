#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "common/names/ItemId.h"
#include "items/views/ItemView.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class FactionBonusUIElement;
class FormattedText;
class Gear;
class GearSerializer;
class Material;
class PreferredTargetView;
class ScriptableGear;
class SkillView;
class SkillViewToggle;
class StatView;
class UnitFigure;
class XpBar;

// The card of a gear. A template leaves out whatever it doesn't show.
class GearView : public ItemView {
    DESCRIBED_CLASS(GearView, ItemView)

public:
    using ItemView::Initialize;
    // For a gear that nobody owns, or anything else with a picture and a name.
    void Initialize(const Ref<ombrik::ItemSO>& item, const Ref<RaritySO>& rarity, const Ref<Sprite>& icon,
                    OnSelect onSelect = nullptr) override;
    // For an owned gear. `onSelect` is ignored: the card keeps what a tap does.
    void Initialize(const Item& item, OnSelect onSelect = nullptr) override;
    virtual void Initialize(const std::shared_ptr<Gear>& gear);
    // Shows the gear in that state, such as before or after an upgrade.
    virtual void Initialize(const std::shared_ptr<Gear>& gear, const GearSerializer& record);

    void SetStars(int currentRank, int maxRank);
    void SetLevel(int level);
    void SetCost(const std::string& cost);
    void SetSelected(bool on);
    void SetReplaceable(bool on);
    void SetUnSelectable(bool on);
    void SetLockReason(const std::string& reason);
    void SetSameFaction(bool on);
    void SetDeactivatedMaterial(bool on);
    void ConfigureForGearType(bool hasLevel, bool hasCost);
    void FadeVFXColors(float seconds);
    void UpdateNotif(const std::shared_ptr<Gear>& overrideGear = nullptr);
    void HideNotif();
    void HideNewNotif();
    void ResetRootTransform();
    Tween DOShakeRoot(float force, float seconds);  // runs until it is killed

    ItemNames GearName() const { return _gearName; }
    const std::shared_ptr<Gear>& AssociatedGear() const { return _associatedGear; }  // null if nobody owns it

    void OnFirstFrame() override;

    // All may be null or empty.
    std::vector<Ref<SceneObject>> Stars;  // of the last rank shown
    Ref<FormattedText> Level, Power;
    Ref<SceneObject> LevelParent, CostParent;
    Ref<ombrik::XpBar> XpBar;
    Ref<StatView> PowerStat;
    std::vector<Ref<StatView>> StatViews;

private:
    void Display(const ScriptableGear& gear, int cost, double power, const GearSerializer& record,
                 const Ref<RaritySO>& rarity);
    void SetupSkill(const ScriptableGear& gear);
    void SetupLore(const ScriptableGear& gear);
    void SetupClass(const ScriptableGear& gear);
    void SetupRarity(const ScriptableGear& gear, const RaritySO& rarity);
    void SetupStats(const ScriptableGear& gear, double power, const GearSerializer& record);
    void SetupFaction(const ScriptableGear& gear);
    void SetupIcon(const ScriptableGear& gear, const RaritySO& rarity);

    bool _useOffsetOnIcon = true, _useScaleOnIcon = true, _animateStats = false;
    Ref<Image> _specialIcon, _miniIcon, _headIcon;
    Ref<UnitFigure> _figure;   // of the gear's unit
    Ref<SceneObject> _emblem;  // shown when the gear has no unit
    Ref<Text> _factionName, _rarityTxt, _lore, _cost;
    std::vector<Ref<SceneObject>> _factionObjs;
    std::vector<Ref<Image>> _factionIcons, _factionColors, _vfxToColors;
    Ref<FactionBonusUIElement> _factionBonusUI;
    Ref<Image> _bgRarity;
    Ref<SceneObject> _rarityRoot;  // of the stars
    Ref<SceneObject> _classRoot, _classIconRoot, _abClassRoot;
    Ref<Image> _classBG, _classIcon, _abClassBG, _abClassIcon;
    Ref<Text> _class, _abClass;
    Ref<PreferredTargetView> _preferredTarget;
    std::vector<Ref<SkillView>> _skillDescriptions;
    std::vector<Ref<SkillViewToggle>> _skillButtons;
    std::vector<Ref<SceneObject>> _toHideIfDummy, _selected, _replaceable, _sameFaction;
    Ref<SceneObject> _isUnselectable, _unselectableTextBg;
    Ref<Text> _unselectableText;
    Ref<Material> _deactivatedMaterial;
    Ref<SceneObject> _notif, _notifNew;
    Ref<SceneObject> _notifTooDear;  // over _notif, while the player can't pay for the rank

    ItemNames _gearName = NoItem;
    std::shared_ptr<Gear> _associatedGear;
    int _filledStars = -1;
    std::optional<Color> _defaultBackgroundColor;  // both are the template's
    std::optional<Vec2> _iconPlace;
};

}  // namespace ombrik

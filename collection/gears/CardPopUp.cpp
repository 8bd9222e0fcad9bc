/*
 * Fills a large card for one gear and connects its buttons to the deck screen. Show takes the view
 * data, updates the gear's power and sets both upgrade badges, then does the portrait, the colors
 * and the buttons before the base class shows the popup. The badges' states are shared:
 * ShowButtons reads them to leave out upgrades that are finished. A click on an offered button
 * first closes the card and then calls the deck screen.
 */
#include "collection/gears/CardPopUp.h"

#include "actions/perks/gear/GearPerkService.h"
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/FeedSelection.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/config/Economy.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Describe.h"
#include "platform/data/Enumeration.h"
#include "platform/draw/Material.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

// None means that the upgrade isn't finished but can't be done at the moment. The card still
// offers its button then; only Maximized removes it.
DESCRIBED_ENUM(UpgradeNotificationState, None, Upgradable, Maximized)

// The badge of a button that upgrades something.
class UpgradeButtonNotification : public Component {
    DESCRIBED_CLASS(UpgradeButtonNotification, Component)

public:
    UpgradeNotificationState State() const { return _state; }

    void SetState(UpgradeNotificationState state) {
        // Kept because ShowButtons later asks for it through State.
        _state = state;
        _maximizedNotification->SetActive(state == UpgradeNotificationState::Maximized);
        _upgradableNotification->SetActive(state == UpgradeNotificationState::Upgradable);
    }

    void UpdateNotificationState(bool isMaximized, bool canUpgrade) {
        // Maximized wins over canUpgrade, so a finished gear never gets the upgradable mark.
        SetState(isMaximized  ? UpgradeNotificationState::Maximized
                 : canUpgrade ? UpgradeNotificationState::Upgradable
                              : UpgradeNotificationState::None);
    }

private:
    Ref<SceneObject> _maximizedNotification, _upgradableNotification;
    UpgradeNotificationState _state{};
};

DESCRIBE(UpgradeButtonNotification, _maximizedNotification, _upgradableNotification)
DESCRIBE(CardPopUp, _view, _icon, _iconOutline, _iconShadow, (_rarityTextBG, Optional), _gradient,
         _infoAreaLightColor, _infoAreaDarkColor, _glowColor, _bar1Color, _bar2Color, _halftoneColor,
         _enableOnLegendaryRarity, _removeCardButton, _addCardButton, _levelUpButton, _rankUpButton,
         _abilitiesButton, _levelUpButtonNotification, _rankUpButtonNotification, Leave)

namespace {

void Paint(const std::vector<Ref<Image>>& images, Color color) {
    for (const auto& image : images) image->SetColor(color);
}

}  // namespace

void CardPopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                     const Action& onShowCompleted) {
    // The cast yields null for missing data as well as for data of another type, and the card then
    // closes without showing anything.
    _data = std::dynamic_pointer_cast<CardPopUpViewData>(data);
    if (!_data) return Leave();
    const auto& gear = _data->AssociatedGear;
    const auto& upgrades = GetGearService()->UpgradeSystem();
    // The gear stores its power, so it is worked out anew before the view is set up with the gear.
    gear->Power = upgrades.GetPower(*gear);
    _view->Initialize(gear);
    // Both badges must be set before ShowButtons runs, or it would decide by the states of an
    // earlier gear or the default.
    _levelUpButtonNotification->UpdateNotificationState(upgrades.IsMaxLevel(*gear),
                                                        FeedSelection::CanLevelUpNow(gear));
    _rankUpButtonNotification->UpdateNotificationState(upgrades.IsMaxRank(*gear),
                                                       upgrades.HasRankUpConditions(*gear));
    ShowPortrait();
    ShowColors();
    ShowButtons();
    // Comes last because data is moved away here; _data keeps its own share of the object for
    // later use.
    BasePopUp::Show(std::move(data), onShowStarted, onShowCompleted);
}

void CardPopUp::ShowPortrait() const {
    const ScriptableGear& gear = *_data->ScriptableGear;
    const CardPopUpPortraitSettings& portrait = gear.CardPortraitSettings;
    // The offset is added to the place where each image already stands. The shadow gets a second
    // one below: with OffsetPx (10, 0) and ShadowOffsetPx (0, -5) it moves by (10, -5) in all.
    for (const auto& image : {_icon, _iconOutline, _iconShadow}) {
        image->SetSprite(gear.SpecialIcon ? gear.SpecialIcon : gear.Icon);
        const auto shape = RectTransform::Of(*image->Owner());
        shape->SetAnchoredPosition(shape->AnchoredPosition() + portrait.OffsetPx);
        // A target size left at its default keeps the size that the image has.
        if (portrait.TargetSizePx != Vec2()) shape->SetSize(portrait.TargetSizePx);
    }
    const auto shadow = RectTransform::Of(*_iconShadow->Owner());
    shadow->SetAnchoredPosition(shadow->AnchoredPosition() + portrait.ShadowOffsetPx);
}

void CardPopUp::ShowColors() const {
    const RaritySO& rarity = *_data->AssociatedGear->Rarity();
    const auto& colors = rarity.CardPopUpColors;
    if (_rarityTextBG) _rarityTextBG->SetColor(rarity.Colors.RarityTextColor);
    Paint(_infoAreaLightColor, colors.InfoAreaLightColor);
    Paint(_infoAreaDarkColor, colors.InfoAreaDarkColor);
    Paint(_glowColor, colors.GlowColor);
    Paint(_bar1Color, colors.Bar1Color);
    Paint(_bar2Color, colors.Bar2Color);
    Paint(_halftoneColor, colors.HalftoneColor);
    _gradient->SetTopColor(colors.LightGradient);
    _gradient->SetColor(colors.DarkGradient);
    // Outline and shadow get their colors through properties of their materials, not through the
    // image color. The names must match those in the shaders.
    _iconOutline->OwnMaterial()->Properties.SetColor("_OutlineColor", colors.IconGearViewOutlineColor);
    _iconShadow->OwnMaterial()->Properties.SetColor("_HitEffectColor", colors.IconOutlineColor);
    // For the other rarities these objects stay as they are.
    if (rarity.Order != RaritySO::Legendary) return;
    for (const auto& object : _enableOnLegendaryRarity) object->SetActive(true);
}

void CardPopUp::ShowButtons() {
    const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
    const auto deck = page ? page->ScreenSystem()->TryGetScreen<DeckScreen>() : nullptr;
    // Each button's work is done by the deck screen, so without it none is offered.
    if (!deck) return;
    if (_data->RemoveCard) Offer(_removeCardButton, [deck] { deck->UnequipGear(); });
    if (_data->AddCard) Offer(_addCardButton, [deck] { deck->EquipGear(true); });
    // A gear at its highest level but not its highest rank gets only the rank button. The
    // abilities button needs both to be finished, LevelUp to be allowed and the gear perks to be
    // enabled.
    const bool canGrow = _levelUpButtonNotification->State() != UpgradeNotificationState::Maximized;
    const bool canRankUp = _rankUpButtonNotification->State() != UpgradeNotificationState::Maximized;
    // The argument tells the two upgrades apart: false for the level, true for the rank.
    if (_data->LevelUp && canGrow) Offer(_levelUpButton, [deck] { deck->OpenUpgradePopupByModule(false); });
    if (_data->RankUp && canRankUp) Offer(_rankUpButton, [deck] { deck->OpenUpgradePopupByModule(true); });
    // The other ways lead to the abilities too.
    if (_data->LevelUp && !canGrow && !canRankUp && GetGearPerkService()->Config()->Enable)
        Offer(_abilitiesButton, [deck] { deck->OpenUpgradePopupByModule(false); });
}

// Only switches a button on. One that isn't offered keeps the state it had before.
void CardPopUp::Offer(const Ref<Button>& button, std::function<void()> action) {
    button->Owner()->SetActive(true);
    button->Clicked.Add(this, [this, action = std::move(action)] {
        // The card is told to close before the action runs, since the action may open a popup of
        // the deck screen.
        Leave();
        action();
    });
}

void CardPopUp::Leave() { GetUIService()->HidePopUp(Id()); }

}  // namespace ombrik

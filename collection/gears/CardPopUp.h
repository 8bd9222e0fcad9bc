#pragma once

#include <vector>

#include "framework/views/BaseView.h"

namespace ombrik {

class Gear;
class GearView;
class Image;
class ScriptableGear;
class UpgradeButtonNotification;

// Which gear to show, and what the player may do with it. For a gear that he doesn't own, use ScriptableGear::AsGear.
struct CardPopUpViewData : IViewData {
    std::shared_ptr<Gear> AssociatedGear;
    Ref<ombrik::ScriptableGear> ScriptableGear;
    bool RemoveCard = false, AddCard = false, LevelUp = false, RankUp = false;
};

// A gear as a large card, with all that is known of it. Its buttons hand their work to the deck screen.
//
//     GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
class CardPopUp : public BasePopUp {
    DESCRIBED_CLASS(CardPopUp, BasePopUp)

public:
    std::string Name() const override { return "CardPopUp"; }
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void OnBackButtonClicked() override { Leave(); }

private:
    void ShowPortrait() const;
    void ShowColors() const;
    void ShowButtons();
    void Offer(const Ref<Button>& button, std::function<void()> action);
    void Leave();

    Ref<GearView> _view;
    Ref<Image> _icon, _iconOutline, _iconShadow;
    Ref<Image> _rarityTextBG;  // may be null
    Ref<Image> _gradient;
    std::vector<Ref<Image>> _infoAreaLightColor, _infoAreaDarkColor, _glowColor, _bar1Color, _bar2Color,
        _halftoneColor;
    std::vector<Ref<SceneObject>> _enableOnLegendaryRarity;
    Ref<Button> _removeCardButton, _addCardButton, _levelUpButton, _rankUpButton, _abilitiesButton;
    Ref<UpgradeButtonNotification> _levelUpButtonNotification, _rankUpButtonNotification;
    std::shared_ptr<CardPopUpViewData> _data;
};

}  // namespace ombrik

/*
 * Declares popups that show a gear, an experience card or a skill node, and a card view that adds
 * a rarity background. For the gear popup, the opener passes flags for the buttons and sets
 * listeners for the upgrades.
 */
#pragma once

#include "framework/popups/Popup.h"
#include "items/views/ItemView.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class AccessControlButton;
class Gear;
class GearView;
class PurchaseButton;
class RewardSO;
class ScriptableGear;
class SkillButtonController;

// A gear and what can be done with it.
class GearPopup : public Popup {
    DESCRIBED_CLASS(GearPopup, Popup)

public:
    // Each value has its own bit, so they can be combined with |: CloseButton | Levelup is 5.
    enum Buttons { None = 0, CloseButton = 1, Rankup = 2, Levelup = 4 };  // flags

    // Shows the upgrade buttons without access if the gear can't use them; a tap then gives the
    // reason.
    void Initialize(const std::shared_ptr<Gear>& gear, int buttons);
    void Initialize(const ScriptableGear& gear);  // for a gear that nobody owns
    void OnLevelup(std::function<void()> listener) { _onLevelup = std::move(listener); }
    void OnRankup(std::function<void()> listener) { _onRankup = std::move(listener); }
    // Neither Initialize touches this header, so it stays on once set.
    void SetNewGear() { _newGearHeader->SetActive(true); }
    void SetCloseButtonText(const std::string& text);

    void OnCreated() override;

private:
    // Common path of both upgrade buttons; `refusal` is used only without access.
    void Upgrade(bool hasAccess, const std::function<void()>& listener, const std::string& refusal);

    Ref<AccessControlButton> _rankup, _levelup;
    Ref<SceneObject> _notifRankup, _notifLevelup;
    Ref<Button> _close;
    Ref<Text> _closeButtonText;
    Ref<GearView> _gearView;
    Ref<Image> _header;
    Ref<SceneObject> _newGearHeader;
    // Either may be empty. They are read at the tap, so they can be set after Initialize.
    std::function<void()> _onLevelup, _onRankup;
};

// Shows the least that a card of gear experience gives.
class GxpPopup : public Popup {
    DESCRIBED_CLASS(GxpPopup, Popup)

public:
    static void Show(const Ref<RewardSO>& card);
    void Initialize(const RewardSO& card);

private:
    Ref<Text> _info;
    Ref<Image> _bgRarity;
};

// An item view that also puts the rarity's experience background behind the card, if the view has
// an image for it.
class GxpCardView : public ItemView {
    DESCRIBED_CLASS(GxpCardView, ItemView)

public:
    using ItemView::Initialize;
    void Initialize(const Ref<ombrik::ItemSO>& item, const Ref<RaritySO>& rarity, const Ref<Sprite>& icon,
                    OnSelect onSelect = nullptr) override;

private:
    Ref<Image> _bgRarity;
};

// A node of the skill tree, which can be bought here.
class SkillPopup : public Popup {
    DESCRIBED_CLASS(SkillPopup, Popup)

public:
    // The listener runs only after a successful purchase, which is offered only for a node whose
    // status is Current.
    void Initialize(const SkillButtonController& skill, std::function<void()> onTransactionCompleted);

private:
    Ref<PurchaseButton> _buyButton;
    Ref<Image> _skillIcon;
    Ref<Text> _title, _description;
};

}  // namespace ombrik

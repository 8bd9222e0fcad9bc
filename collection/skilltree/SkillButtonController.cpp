/*
 * Shows one node of the skill tree and carries out its purchase. Setup stores the delegate that
 * tells a node's status, Initialize fills the view from the node, and Refresh turns _status into
 * visible parts and a usable or blocked button. A finished payment comes back through OnPressed,
 * which lets SkillTreeManager record the purchase, then unlocks the button and raises
 * onSkillBought. RefreshStatus asks the delegate again later, without filling in the contents
 * anew.
 */
#include "collection/skilltree/SkillButtonController.h"

#include <algorithm>
#include <set>

#include "collection/skilltree/SkillRewardContainer.h"
#include "collection/skilltree/SkillStatDisplayController.h"
#include "collection/skilltree/SkillTreeRow.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/EconomyVariants.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "items/definitions/ScriptableGear.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(SkillTreeButtonConfig::SkillBackgroundPerRarity, AssociatedSkill, Background, (Outline, Optional),
         PriceBackgroundColor, GlowBackgroundColor, OutlineColor)
DESCRIBE(SkillTreeButtonConfig, BackgroundPerRarities, StepBackground, StepPriceBackgroundColor,
         StepGlowBackgroundColor)
DESCRIBE(SkillButtonController, _icons, _iconsBG, _incrementTexts, _buttonConfig, _button, _purchaseButton,
         _currency, _notBoughtParent, _boughtParent, _lockedParent, _ownedSkillRewardContainers,
         _notOwnedSkillRewardContainers, _lockedSkillRewardContainers, (_addedValue, Optional),
         _oldUIToDisable, _newUIToEnable, _priceBackground, _glowBackground, _newBackgrounds, _strokes,
         _colorUpdatables, _unlockedCallback)

namespace {

std::set<std::string> unseen;  // skills without a look, each of which is logged only once
const ResetHook reset([] { unseen.clear(); });

void SetColors(const std::vector<Ref<Image>>& images, Color color) {
    for (const auto& image : images) image->SetColor(color);
}
void SetSprites(const std::vector<Ref<Image>>& images, const Ref<Sprite>& sprite) {
    for (const auto& image : images) image->SetSprite(sprite);
}

}  // namespace

void SkillButtonController::Setup(GetStatus getStatus, const Ref<SkillTreeRow>& row) {
    _getStatusDelegate = std::move(getStatus);
    _skillTreeRowOwner = row;
}

void SkillButtonController::Initialize(const SkillTreeManager::SkillTreeEntry& node,
                                       SkillButtonCoords coords) {
    // Without the delegate there is no status to show, so the button is left as it was and the
    // caller gets a logged error, not an exception.
    if (!_getStatusDelegate)
        return Log::Error("SkillButtonController is not setup. Call Setup() before Initialize().", this);
    // Entry, coordinates and status are stored first, because the affordability callback and
    // Refresh below read the cost and the status.
    _skillEntry = node;
    _coords = coords;
    _status = _getStatusDelegate(coords);
    const auto price = std::make_shared<CurrencyTransaction>(_currency, node.Cost);
    // The callback may come after this button is gone, so it holds a Ref and tests it before use.
    _purchaseButton->Initialize(price, [self = Ref(this)](bool succeeded) {
        if (self) self->OnPressed(succeeded);
    });
    // A plain this is enough here: the connection is held by the member _affordable and ends
    // together with the button.
    _affordable = price->PurchasableChecker()->Register([this](bool canAfford) { ValueChanged(canAfford); });
    if (node.Bundle)
        ShowBundle(*node.Bundle);
    else
        ShowStat();
    if (GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableUiImprovement) ApplyImprovedLook();
    Refresh();
}

// Fills the containers of all three states at once, so that a later change of status only has to
// switch the parents in Refresh. Everything is hidden first, which leaves containers without
// content invisible.
void SkillButtonController::ShowBundle(const SkillTreeBundle& bundle) {
    const std::array all{&_ownedSkillRewardContainers, &_notOwnedSkillRewardContainers,
                         &_lockedSkillRewardContainers};
    for (const Containers* containers : all) {
        for (const auto& container : *containers) container->Hide();
    }
    int gears = 0;
    for (std::size_t i = 0; i < bundle.Contents.size(); ++i) {
        const SkillTreeContent& content = bundle.Contents[i];
        // The index isn't closed up after a skipped item: if content 0 is restricted, content 1
        // still goes to container 1. GetRewardIconPositionForStep relies on the same numbering.
        if (BaseGameContext::Get<MinorRestrictionService>()->IsItemRestricted(content.ItemName)) continue;
        const auto item = GetItemService()->Get(content.ItemName);
        const auto gear = item.As<ScriptableGear>();
        // Dummies are left out of the sum. Two pieces of real gear and one dummy give 2, and the
        // text starts with "+2".
        if (gear && !gear->IsDummy()) gears += content.Amount;
        for (const Containers* containers : all) {
            // A state may have fewer containers than the bundle has contents. The surplus isn't
            // drawn, but its gear is still in the sum.
            if (i < containers->size()) (*containers)[i]->Initialize(item, content.Amount, content.Rarity);
        }
    }
    if (!_addedValue) return;
    _addedValue->Owner()->SetActive(gears > 0);
    _addedValue->SetText(Format("+{0} {1}", gears, Localization::GetTranslation("l_gears")));
}

void SkillButtonController::ShowStat() {
    for (const auto& text : _incrementTexts) text->SetText(Format("+{0}", _skillEntry.Amount));
    // A node whose name matched no skill has null here; it shows its amount and keeps the icons it
    // already had.
    if (!_skillEntry.Skill) return;
    SetSprites(_icons, _skillEntry.Skill->Sprite);
    if (_skillEntry.Skill->IconBackground) SetSprites(_iconsBG, _skillEntry.Skill->IconBackground);
}

// Runs after the contents are filled in and changes backgrounds and colors, not icons or texts.
// Bundles share one step look from the config, while a stat's look is searched by its skill.
void SkillButtonController::ApplyImprovedLook() const {
    SetShown(_oldUIToDisable, false);
    SetShown(_newUIToEnable, true);
    if (_skillEntry.Bundle) {
        SetSprites(_newBackgrounds, _buttonConfig->StepBackground);
        SetColors(_glowBackground, _buttonConfig->StepGlowBackgroundColor);
        SetColors(_priceBackground, _buttonConfig->StepPriceBackgroundColor);
        return;
    }
    const auto& looks = _buttonConfig->BackgroundPerRarities;
    const auto look = std::ranges::find(looks, _skillEntry.Skill,
                                        &SkillTreeButtonConfig::SkillBackgroundPerRarity::AssociatedSkill);
    if (look == looks.end()) {
        // insert reports true only for a skill that wasn't in the set, so many nodes of the same
        // skill cause one message. The new UI is already switched on by then and keeps its present
        // sprites and colors.
        if (unseen.insert(_skillEntry.Skill->Path()).second)
            Log::Error(Format("assets/{0}.json: backgroundPerRarities has no line for {1}",
                              _buttonConfig->Path(), _skillEntry.Skill->Path()));
        return;
    }
    SetSprites(_newBackgrounds, look->Background);
    SetColors(_glowBackground, look->GlowBackgroundColor);
    SetColors(_priceBackground, look->PriceBackgroundColor);
    SetSprites(_strokes, look->Outline);
    SetColors(_strokes, look->OutlineColor);
    SetColors(_colorUpdatables, look->OutlineColor);
}

// Exactly one of the three parents is active afterwards, since each stands for one value of
// Status. Call it after any change of _status.
void SkillButtonController::Refresh() {
    const bool isCurrent = _status == Status::Current;
    _notBoughtParent->SetActive(isCurrent);
    _lockedParent->SetActive(_status == Status::Locked);
    _boughtParent->SetActive(IsObtained());
    // Both controls are blocked for a node that isn't next, so neither the purchase button nor the
    // plain button can start a purchase out of order.
    _purchaseButton->ForceBlockPurchase(!isCurrent);
    _button->SetInteractable(isCurrent);
    // ValueChanged ignores nodes that aren't current, so a node that has just become current needs
    // its animation and alpha set here.
    ValueChanged(CanAfford());
}

// Needs Setup and Initialize before it: the delegate is called without a test, and _coords must be
// those of this node.
void SkillButtonController::RefreshStatus() {
    _status = _getStatusDelegate(_coords);
    Refresh();
}

bool SkillButtonController::CanAfford() const { return _currency->Amount() >= _skillEntry.Cost; }

// A node that can be bought is animated; one that is too expensive for now is faint.
void SkillButtonController::ValueChanged(bool canAfford) const {
    // The wallet can report changes at any time, but the parts below belong to the parent that is
    // shown for the current node only.
    if (_status != Status::Current) return;
    for (const auto& animator : _notBoughtParent->GetComponentsInChildren<Animator>(true))
        animator->SetEnabled(canAfford);
    if (const auto group = _notBoughtParent->GetComponent<CanvasGroup>())
        group->SetAlpha(canAfford ? 1 : 0.6f);
}

void SkillButtonController::OnPressed(bool succeeded) {
    // Unlock sets the status to Obtained, so a second report for the same node ends here and
    // doesn't buy the next one in the column.
    if (_status != Status::Current || !succeeded) return;
    // Must be stored before the purchase: that raises the skill's value, and
    // SkillStatDisplayController then reads this position to place its sparks.
    if (_skillEntry.Skill)
        SkillStatDisplayController::activationPosition[_skillEntry.Skill->ID] = Owner()->Position();
    // The manager picks the next node of the column by its saved count. For a current button that
    // is the node shown here, and the returned copy is used from here on.
    const auto node = SkillTreeManager::Instance()->PurchaseLastSkillInColumn(_coords.Column,
                                                                              _skillTreeRowOwner->RowType());
    Unlock(node);
    // A bundle has no skill to report, so steps send no event from here.
    if (node.Skill)
        GetGameplayAnalyticsService()->OnSkillNodeUpgraded(node.Skill->ThisSkillID, _coords.Column,
                                                           _coords.Index, node.Amount, node.Cost);
    // Raised last, so listeners find the purchase saved, the levels updated and this button
    // already obtained.
    onSkillBought.Raise(this, _coords);
}

// Sets the status directly instead of asking the delegate, as the purchase is already recorded.
void SkillButtonController::Unlock(const SkillTreeManager::SkillTreeEntry& node) {
    _status = Status::Obtained;
    Refresh();
    // The purchase raised the skill's value but not its level count; this call adds the amount and
    // makes the progress bars move. A null skill is ignored there.
    SkillTreeManager::Instance()->UpdateStatsBonus(node.Skill, node.Amount);
    _unlockedCallback.Raise();
    // The contents were already claimed during the purchase, so this routine isn't what gives them
    // to the player.
    if (node.Bundle) _skillTreeRowOwner->StartRoutine(_skillTreeRowOwner->BurstCurrency(*node.Bundle));
}

// content is the index within the bundle, and at throws if the step has no container for it.
Vec2 SkillButtonController::GetRewardIconPositionForStep(int content) const {
    return _ownedSkillRewardContainers.at(content)->GetIconPosition();
}

}  // namespace ombrik

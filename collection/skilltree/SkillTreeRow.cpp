/*
 * Fills one row of the tree with up to three node buttons or the single step button, depending on
 * the type that the manager gives for the row. Initialize has to run first: it decides which
 * buttons are active, and refreshing and the check for obtained nodes then work on the active ones
 * alone. Purchases go from the buttons through the row's own event to whoever listens, and
 * BurstCurrency lets the rewards of a step fly from its button.
 */
#include "collection/skilltree/SkillTreeRow.h"

#include <algorithm>

#include "collection/skilltree/SkillTreeViewController.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearSystemSO.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(SkillTreeRow, _skillButtons, _skillStepButton, (_topSkillRowButton, Optional), _canvasGroup)

void SkillTreeRow::OnCreated() {
    const auto bought = [this](const Ref<SkillButtonController>&, Coords coords) {
        onSkillBought.Raise(coords);
    };
    // Added here and not in Initialize, where a second call would add the listeners twice.
    for (const auto& button : _skillButtons) button->onSkillBought.Add(bought);
    _skillStepButton->onSkillBought.Add(bought);
}

void SkillTreeRow::Initialize(int row, const Ref<SkillTreeViewController>& view,
                              const SkillButtonController::GetStatus& getStatus) {
    const auto tree = SkillTreeManager::Instance();
    _rowIndex = row;
    _skillTreeViewController = view;
    _rowType = tree->TypeOfRow(row);
    const auto nodes = tree->GetIdsOnRow(row);
    const bool isStep = _rowType == RowType::Step;
    const auto show = [&](SkillButtonController& button, int column, bool isShown) {
        button.Owner()->SetActive(isShown);
        // Leaves before EntryOf, which would throw for the -1 of an empty cell.
        if (!isShown) return;
        button.Setup(getStatus, this);
        button.Initialize(tree->EntryOf(nodes[column]), {column, row});
    };
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column)
        show(*_skillButtons[column], column, !isStep && nodes[column] != -1);
    // A step takes its node from the middle column, so the layout has to name the node there; its
    // coordinates carry column 1.
    show(*_skillStepButton, 1, isStep);
}

std::vector<Ref<SkillButtonController>> SkillTreeRow::Shown() const {
    std::vector<Ref<SkillButtonController>> shown{_skillStepButton};
    shown.insert(shown.end(), _skillButtons.begin(), _skillButtons.end());
    std::erase_if(shown, [](const auto& button) { return !button->Owner()->IsActive(); });
    return shown;
}

void SkillTreeRow::Refresh() {
    for (const auto& button : Shown()) button->RefreshStatus();
    _skillTreeViewController->RefreshSkillTreeLineFill(true);
}

// True as well for a row with no active button, since all_of holds for an empty list.
bool SkillTreeRow::IsObtained() const {
    return std::ranges::all_of(Shown(), [](const auto& button) { return button->IsObtained(); });
}

void SkillTreeRow::SetVisibility(bool isVisible) {
    _canvasGroup->SetAlpha(isVisible ? 1 : 0);
    _canvasGroup->SetBlocksRaycasts(isVisible);
    _canvasGroup->SetInteractable(isVisible);
}

void SkillTreeRow::RegisterTopSkillRowButton(std::function<void()> clicked) {
    _topSkillRowButton->Owner()->SetActive(true);
    _topSkillRowButton->Clicked.Add(std::move(clicked));
}

// The bundle is taken by value because the routine still reads it after its waits.
Routine SkillTreeRow::BurstCurrency(SkillTreeBundle bundle) {
    // The player owns all of it already, but the counters wait for the icons.
    for (const SkillTreeContent& content : bundle.Contents)
        FlyingCurrencyService::Instance()->PrepareBurst(content.ItemName);
    const float delay = FlyingCurrencyService::Instance()->DelayBetweenBursts();
    co_await wait::Seconds(delay / 2);
    for (int i = 0; i < static_cast<int>(bundle.Contents.size()); ++i) {
        const SkillTreeContent& content = bundle.Contents[i];
        // A skipped item costs no delay, and i still counts it, so the icons after it keep their
        // positions in the step.
        if (BaseGameContext::Get<MinorRestrictionService>()->IsItemRestricted(content.ItemName)) continue;
        RewardOptionList options;
        if (content.ItemName == ItemNames::GearDummy)
            options = RewardOptions::Icon(GearSystemSO::GetDummyDropByRarity(content.Rarity)->OfferIcon());
        FlyingCurrencyService::Instance()->BurstCurrency(
            content.Amount, _skillStepButton->GetRewardIconPositionForStep(i), content.ItemName, options);
        co_await wait::Seconds(delay);
    }
}

}  // namespace ombrik

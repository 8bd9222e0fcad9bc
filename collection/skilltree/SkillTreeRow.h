#pragma once

#include <functional>
#include <vector>

#include "collection/skilltree/SkillButtonController.h"

namespace ombrik {

class CanvasGroup;
class SkillTreeViewController;

// A row of the tree on the screen: up to three nodes, or a step.
class SkillTreeRow : public Component {
    DESCRIBED_CLASS(SkillTreeRow, Component)

public:
    using Coords = SkillButtonController::SkillButtonCoords;

    void Initialize(int row, const Ref<SkillTreeViewController>& view,
                    const SkillButtonController::GetStatus& getStatus);
    void Refresh();
    void SetVisibility(bool isVisible);
    void RegisterTopSkillRowButton(std::function<void()> clicked);  // for the row that previews the next
    // Lets the rewards fly from where they are shown, one after the other.
    Routine BurstCurrency(SkillTreeBundle bundle);

    const std::vector<Ref<SkillButtonController>>& SkillButtons() const { return _skillButtons; }
    ombrik::RowType RowType() const { return _rowType; }
    int RowIndex() const { return _rowIndex; }
    bool IsObtained() const;

    Event<Coords> onSkillBought;

    void OnCreated() override;

private:
    std::vector<Ref<SkillButtonController>> Shown() const;

    std::vector<Ref<SkillButtonController>> _skillButtons;  // from left to right
    Ref<SkillButtonController> _skillStepButton;
    Ref<Button> _topSkillRowButton;  // may be null
    Ref<CanvasGroup> _canvasGroup;
    Ref<SkillTreeViewController> _skillTreeViewController;
    ombrik::RowType _rowType{};
    int _rowIndex = -1;
};

}  // namespace ombrik

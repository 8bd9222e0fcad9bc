#pragma once

#include <vector>

#include "collection/skilltree/SkillTreeRow.h"
#include "framework/screens/Screen.h"
#include "platform/motion/Ease.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class RectTransform;
class ScrollRect;
class ScrollVerticalLayout;

// The lobby's page of skills: a tree that grows upwards.
class SkillTreeViewController : public Screen {
    DESCRIBED_CLASS(SkillTreeViewController, Screen)

public:
    using Coords = SkillButtonController::SkillButtonCoords;
    using Status = SkillButtonController::Status;

    const Ref<ombrik::ScrollRect>& ScrollRect() const { return _scrollRect; }
    Ref<SkillTreeRow> RowAt(int row) const;  // null when it is out of sight

    Status GetStatusForNormalSkill(Coords coords) const;
    Status GetStatusForStepSkill(int row) const;
    void JumpToFirstUpgradeableButton(bool animated);
    void JumpToRowIndex(int row);
    void RefreshSkillTreeLineFill(bool animated);  // the lines that show how far each column has come

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override;
    void LateUpdate() override;

protected:
    void OnClose() override;

private:
    void SetRowCell(SkillTreeRow& cell, int row);
    void OnSkillBought(Coords coords);
    int FindNextNode(int column, int row) const;
    void RefreshRowAtIndex(int row);
    float PositionOf(int row) const;
    Tween JumpToRowIndexAnimated(int row);
    void SetLine(const Ref<RectTransform>& line, float height, bool animated) const;

    // Shows the steps that the migration gave.
    void CheckMissingClaimedBundle();
    Routine PlayMissingClaimedBundleSequence(std::vector<SkillTreeBundle> bundles);

    // A preview of the next step, at the top of the view.
    int GetNextStepIdToUnlock() const;  // its row, or -1
    void InstantiateTopStepRow();
    void OnScrollRectUpdated();
    void SetTopStepRowVisibilityInViewport(bool instant);

    Ref<SkillTreeRow> _rowPrefab;
    Ref<ScrollVerticalLayout> _scrollVerticalLayout;
    Ref<ombrik::ScrollRect> _scrollRect;
    std::vector<Ref<RectTransform>> _lineNextFills, _lineCurrentFills;  // by column
    float _lineStart = 151;  // where the lines begin, above the bottom
    float _nodeHeight = 210;
    Ref<SkillTreeRow> _topStepRowPrefab;
    Ref<SceneObject> _topStepRowParent, _topStepRowSocket;
    Ref<RectTransform> _topSkillRowOverlapRect;
    Easing _jumpToButtonCurve = Ease::InOutSine;
    float _jumpToButtonDuration = 0.5f;
    float _delayBeforeJumpToButonInMissingClaimedBundleSequence = 0.5f;
    Ref<SceneObject> _defaultTabPanel, _altTabPanel;

    Ref<SkillTreeManager> _skillTreeManager;
    int _previousNextStepIndexToUnlock = -1;
    float _viewHeight = 0;
    Ref<SkillTreeRow> _topStepRowInstance;
    Tween _topStepRowTween;
    RoutineHandle _migrationCoroutine;
};

}  // namespace ombrik

/*
 * Shows the skill tree as a scrolling list of rows and keeps it in step with what the player has
 * bought. Everything rests on the row of each column's next node: the status of a node, the
 * position to scroll to and the height of the lines are worked out from it on demand, not stored.
 * A purchase comes back through OnSkillBought, which refreshes the rows whose nodes are next. The
 * page also keeps a preview of the next step while the improved look is on, and plays the rewards
 * of the steps that the migration gave.
 */
#include "collection/skilltree/SkillTreeViewController.h"

#include <algorithm>

#include "collection/skilltree/SkillTreePopups.h"
#include "common/config/EconomyVariants.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/PopupBuilder.h"
#include "framework/widgets/ScrollVerticalLayout.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(SkillTreeViewController, _rowPrefab, _scrollVerticalLayout, _scrollRect, _lineNextFills,
         _lineCurrentFills, _lineStart, _nodeHeight, _topStepRowPrefab, _topStepRowParent, _topStepRowSocket,
         _topSkillRowOverlapRect, _jumpToButtonCurve, _jumpToButtonDuration,
         _delayBeforeJumpToButonInMissingClaimedBundleSequence, _defaultTabPanel, _altTabPanel)

namespace {

bool UiImprovementIsEnable() {
    return GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableUiImprovement;
}

// The row of the node to buy next; `Done`, which is above all rows, if everything is bought.
int NextRow(int column) {
    return SkillTreeManager::Instance()
        ->TryGetRowIndex(column, SkillTreeManager::NodesBought(column))
        .value_or(SkillTreeManager::Done);
}

// With next at 7, row 6 is Obtained, row 7 Current and row 8 Locked; with Done each row is
// Obtained.
SkillButtonController::Status StatusOf(int row, int next) {
    using enum SkillButtonController::Status;
    return row == next ? Current : row < next ? Obtained : Locked;
}

}  // namespace

void SkillTreeViewController::OnCreated() {
    _skillTreeManager = SkillTreeManager::Instance();
    _scrollVerticalLayout->Initialize<SkillTreeRow>(
        _skillTreeManager->RowCount(),
        [this](Ref<SceneObject> parent) {
            const auto row = Instantiate(_rowPrefab, parent);
            row->onSkillBought.Add(this, &SkillTreeViewController::OnSkillBought);
            return row;
        },
        [this](SkillTreeRow& cell, int row) { SetRowCell(cell, row); });
    _scrollRect->ValueChanged.Add([this](Vec2) { OnScrollRectUpdated(); });
}

void SkillTreeViewController::OnFirstFrame() {
    _altTabPanel->SetActive(UiImprovementIsEnable());
    _defaultTabPanel->SetActive(!UiImprovementIsEnable());
}

void SkillTreeViewController::OnEnabled() {
    JumpToFirstUpgradeableButton(false);
    _scrollVerticalLayout->Rebuild();
    InstantiateTopStepRow();
    CheckMissingClaimedBundle();
    // Comes after InstantiateTopStepRow, as it does nothing without a preview; instant, so that
    // the preview doesn't grow or shrink on opening.
    SetTopStepRowVisibilityInViewport(true);
}

// Keeps the position when the screen changes its shape.
void SkillTreeViewController::LateUpdate() {
    if (NakamaManager::ReloadingGame()) return;
    const float height = _scrollRect->Viewport()->Height();
    // Stores the new height and compares the old one. _viewHeight starts at 0, so the first frame
    // with a real height jumps as well.
    if (std::exchange(_viewHeight, height) != height) JumpToFirstUpgradeableButton(false);
}

void SkillTreeViewController::OnClose() {
    _migrationCoroutine.Stop();
    // The stopped routine can't reach its own last line, which would have turned scrolling back
    // on.
    _scrollRect->SetEnabled(true);
}

// Rows

void SkillTreeViewController::SetRowCell(SkillTreeRow& cell, int row) {
    cell.Initialize(row, this, [this](Coords coords) {
        return _skillTreeManager->TypeOfRow(coords.Index) == RowType::Step
                   ? GetStatusForStepSkill(coords.Index)
                   : GetStatusForNormalSkill(coords);
    });
}

Ref<SkillTreeRow> SkillTreeViewController::RowAt(int row) const {
    const auto cell = _scrollVerticalLayout->TryGet(row);
    return cell ? cell->Owner()->GetComponent<SkillTreeRow>() : nullptr;
}

SkillTreeViewController::Status SkillTreeViewController::GetStatusForNormalSkill(Coords coords) const {
    return StatusOf(coords.Index, NextRow(coords.Column));
}

// A step can only be bought when all columns have reached it.
SkillTreeViewController::Status SkillTreeViewController::GetStatusForStepSkill(int row) const {
    // The first column that isn't at the step decides. For a step on row 4 and next rows 4, 4 and
    // 3, the third column makes it Locked; once it is bought, the first column is past it and
    // makes it Obtained.
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column) {
        if (const Status status = StatusOf(row, NextRow(column)); status != Status::Current) return status;
    }
    return Status::Current;
}

void SkillTreeViewController::OnSkillBought(Coords coords) {
    if (_skillTreeManager->TypeOfRow(coords.Index) == RowType::Normal)
        return RefreshRowAtIndex(FindNextNode(coords.Column, coords.Index));
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column)
        RefreshRowAtIndex(FindNextNode(column, coords.Index));
    InstantiateTopStepRow();
}

int SkillTreeViewController::FindNextNode(int column, int row) const {
    for (int above = row + 1; above < _skillTreeManager->RowCount(); ++above) {
        if (_skillTreeManager->GetIdsOnRow(above)[column] != -1) return above;
    }
    // Row 0 stands for no node above; refreshing it still brings the lines up to date.
    return 0;
}

// The lines have to move even when the row is out of sight; a visible row updates them in its own
// Refresh.
void SkillTreeViewController::RefreshRowAtIndex(int row) {
    if (const auto cell = RowAt(row))
        cell->Refresh();
    else
        RefreshSkillTreeLineFill(true);
}

// Where the player stands

float SkillTreeViewController::PositionOf(int row) const {
    // With 21 rows, row 5 gives 0.25. The clamp turns Done into the top, and the -1 of a bundle
    // without a row into the bottom.
    return Clamp01(static_cast<float>(row) / static_cast<float>(_skillTreeManager->RowCount() - 1));
}

void SkillTreeViewController::JumpToRowIndex(int row) {
    _scrollRect->SetVerticalNormalizedPosition(PositionOf(row));
}

Tween SkillTreeViewController::JumpToRowIndexAnimated(int row) {
    return Tween::To(_scrollRect, &ombrik::ScrollRect::VerticalNormalizedPosition,
                     &ombrik::ScrollRect::SetVerticalNormalizedPosition, PositionOf(row),
                     _jumpToButtonDuration)
        .SetEase(_jumpToButtonCurve);
}

void SkillTreeViewController::JumpToFirstUpgradeableButton(bool animated) {
    // The column that lags most decides: next rows 7, 5 and Done give 5.
    const int row = std::min({NextRow(0), NextRow(1), NextRow(2)});
    if (animated)
        JumpToRowIndexAnimated(row);
    else
        JumpToRowIndex(row);
    RefreshSkillTreeLineFill(false);
}

void SkillTreeViewController::RefreshSkillTreeLineFill(bool animated) {
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column) {
        // TryGetRowIndex gives the node after `last` bought ones, so one less than the count leads
        // to the last bought node: with 4 bought, 3 finds the fourth. With none bought it is the
        // first node.
        const int last = std::max(SkillTreeManager::NodesBought(column) - 1, 0);
        const auto heightTo = [&](int row) {
            // The limit keeps Done within the rows, so a finished column is measured to the top
            // one.
            return _scrollVerticalLayout->GetFillHeightFromBottom(
                       std::min(row, _skillTreeManager->RowCount() - 1)) -
                   _lineStart;
        };
        SetLine(_lineNextFills[column], heightTo(NextRow(column)) - _nodeHeight, animated);
        SetLine(_lineCurrentFills[column],
                heightTo(_skillTreeManager->TryGetRowIndex(column, last).value_or(0)), animated);
    }
}

void SkillTreeViewController::SetLine(const Ref<RectTransform>& line, float height, bool animated) const {
    const Vec2 size{line->Size().X, std::max(height, 0.0f)};
    // A tween from an earlier refresh would go on pulling the line to its old height.
    Tween::KillAll(line->Owner());
    if (animated)
        Tween::To(line, &RectTransform::Size, &RectTransform::SetSize, size, 0.2f).SetEase(Ease::InOutSine);
    else
        line->SetSize(size);
}

// Steps that the migration gave

void SkillTreeViewController::CheckMissingClaimedBundle() {
    if (_skillTreeManager->MissingClaimedBundles.empty()) return;
    Popup::New<SkillTreeUpdatePopup>()
        .OnOpen([self = Ref(this)](SkillTreeUpdatePopup& popup) {
            popup.ButtonOkClicked.Add([self] {
                if (!self) return;
                // The list is emptied only on OK, so if the popup goes away without it, the next
                // OnEnabled asks again.
                auto bundles = std::exchange(self->_skillTreeManager->MissingClaimedBundles, {});
                self->_migrationCoroutine =
                    self->StartRoutine(self->PlayMissingClaimedBundleSequence(std::move(bundles)));
            });
        })
        .SetBackdrop(BackdropUsage::BlockRaycast);
}

Routine SkillTreeViewController::PlayMissingClaimedBundleSequence(std::vector<SkillTreeBundle> bundles) {
    constexpr float DURATION_BEFORE_START_RETRIEVE_BUNDLES = 0.5f;
    _scrollRect->SetEnabled(false);
    co_await wait::Seconds(DURATION_BEFORE_START_RETRIEVE_BUNDLES);
    for (const SkillTreeBundle& bundle : bundles) {
        const int row = _skillTreeManager->GetBundleRow(bundle);
        co_await JumpToRowIndexAnimated(row);
        // The rewards fly from the row's own button, so they are skipped if the jump hasn't
        // brought the row into sight.
        if (const auto cell = RowAt(row)) co_await cell->BurstCurrency(bundle);
        co_await wait::Seconds(_delayBeforeJumpToButonInMissingClaimedBundleSequence);
    }
    JumpToFirstUpgradeableButton(true);
    _scrollRect->SetEnabled(true);
}

// The preview of the next step

int SkillTreeViewController::GetNextStepIdToUnlock() const {
    for (int row = 0; row < _skillTreeManager->RowCount(); ++row) {
        if (_skillTreeManager->TypeOfRow(row) == RowType::Step &&
            GetStatusForStepSkill(row) != Status::Obtained)
            return row;
    }
    return -1;
}

void SkillTreeViewController::InstantiateTopStepRow() {
    if (!UiImprovementIsEnable()) return;
    const int row = GetNextStepIdToUnlock();
    // Stores the row and compares the old one, so the preview is rebuilt only when the next step
    // changes.
    if (row == std::exchange(_previousNextStepIndexToUnlock, row)) return;
    if (_topStepRowInstance) Destroy(std::exchange(_topStepRowInstance, nullptr)->Owner());
    // The old preview is gone by now, so none is left once all steps are bought.
    if (row < 0) return;
    _topStepRowInstance = Instantiate(_topStepRowPrefab, _topStepRowParent);
    _topStepRowInstance->Initialize(row, this, [](Coords) { return Status::Locked; });
    _topStepRowInstance->RegisterTopSkillRowButton([this, row] { JumpToRowIndexAnimated(row - 1); });
}

void SkillTreeViewController::OnScrollRectUpdated() {
    _topStepRowParent->SetPosition(_topStepRowSocket->Position());
    SetTopStepRowVisibilityInViewport(false);
}

// The preview is hidden when the real row becomes visible.
void SkillTreeViewController::SetTopStepRowVisibilityInViewport(bool instant) {
    if (!_topStepRowInstance) return;
    // With the real row out of sight there is nothing to overlap, and the preview goes to full
    // size.
    const auto real = RowAt(_topStepRowInstance->RowIndex());
    const bool isCovered =
        real && RectTransform::Of(*real->Owner())->WorldRect().Overlaps(_topSkillRowOverlapRect->WorldRect());
    const float scale = isCovered ? 0 : 1;
    _topStepRowTween.Kill();
    if (instant)
        _topStepRowInstance->Owner()->SetLocalScale({scale, scale, scale});
    else
        _topStepRowTween = Tween::Scale(_topStepRowInstance->Owner(), scale, 0.2f);
}

}  // namespace ombrik

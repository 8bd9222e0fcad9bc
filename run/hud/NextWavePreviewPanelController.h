#pragma once

#include <string>
#include <utility>
#include <vector>

#include "common/names/TutorialId.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CanvasGroup;
class ClassSO;
class FightDetail;
class GridLayoutGroup;
class Image;
class ScriptableTroop;
class Text;
class UnitFigure;

// One kind of enemy: its portrait and how many come.
class PreviewIconView : public Component {
    DESCRIBED_CLASS(PreviewIconView, Component)

public:
    void Setup(const Ref<Sprite>& portrait);
    void Setup(const Ref<Sprite>& portrait, int count);
    // In place of its portrait, which lacks wings and weapons.
    void ShowWhole(const Ref<ScriptableTroop>& troop);

private:
    Ref<Image> _icon;
    Ref<UnitFigure> _figure;
    Ref<Text> _amountText;
};

// The enemies of one class.
class SubCategoryView : public Component {
    DESCRIBED_CLASS(SubCategoryView, Component)

public:
    using Entry = std::pair<Ref<ScriptableTroop>, int>;  // 0: nobody knows how many

    void Setup(const ClassSO& category, const std::vector<Entry>& entries);
    void SetUseFlexibleColumns(bool isFlexible);

private:
    Ref<Image> _headerBackground, _classIcon;
    Ref<Text> _titleText;
    Ref<PreviewIconView> _previewIconPrefab;
    Ref<GridLayoutGroup> _grid;
    int _fixedColumns = 2;
};

// Shows the enemies of the next fight in the shop.
class NextWavePreviewPanelController : public Component {
    DESCRIBED_CLASS(NextWavePreviewPanelController, Component)

public:
    // What many of one kind do, such as "Wolves leap over your front".
    struct Pack {
        DESCRIBED_RECORD(Pack)
        Ref<ScriptableTroop> Troop;
        std::string TextKey;
    };

    void ToggleOpen();

    void OnCreated() override;
    void LateUpdate() override;

private:
    void ShopOpened(NotificationEventData);
    void LessonEnded(TutorialId);
    void ShopClosed(NotificationEventData);
    int ListEnemies(const FightDetail& fight);  // returns the number of enemies
    void ListGroups(const FightDetail& fight);
    std::string HeadlineOf(const FightDetail& fight, int enemies) const;
    void FitGroups();
    void AddGroup(const Ref<ClassSO>& category, const std::vector<Ref<ScriptableTroop>>& troops,
                  bool hasNumbers = true);
    void SetOpen(bool isOpen);
    void Move(bool comes);

    Ref<SceneObject> _panelRoot;
    Ref<CanvasGroup> _panelCanvasGroup;
    Ref<SceneObject> _openArrow, _closeArrow;
    Ref<SceneObject> _openRoot;
    Ref<CanvasGroup> _groups;
    Ref<SceneObject> _rpsInfoButton;
    Ref<Text> _enemyTotalText;
    Ref<SubCategoryView> _subCategoryPrefab;
    Ref<ClassSO> _miniBossCategory;
    std::vector<Ref<ClassSO>> _categoryOrder;
    std::vector<Pack> _packs;
    float _panelShowDuration = 0.3f, _panelHideDuration = 0.2f, _panelSlideOffset = 50;

    std::vector<Ref<SubCategoryView>> _spawnedSubCategories;
    float _panelRestingY = 0;
    float _fittedWidth = 0;  // the room for which the groups have their size
    Tween _panelAnimation;
};

}  // namespace ombrik

/*
 * Previews the next fight in the shop: enemy icons in groups by class, under a headline that may
 * give their number. ShopOpened decides whether the panel is shown, fills it through ListEnemies,
 * picks the headline with HeadlineOf, fits the groups into their room and slides the panel in;
 * ShopClosed slides it out. During a tutorial the preview is put off until LessonEnded, which
 * calls ShopOpened again. _spawnedSubCategories holds the groups on display and must be discarded
 * before new ones are listed.
 */
#include "run/hud/NextWavePreviewPanelController.h"

#include <algorithm>
#include <utility>

#include "battlefield/structures/EnemyMiniBossController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/UnitFigure.h"
#include "common/IRemoteConfig.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/definitions/ClassSO.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/OrderedMap.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutGroup.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/generation/TroopSetSO.h"
#include "run/hud/GearInfoPopup.h"
#include "run/shop/PurchaseShopController.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

// Decides only whether the info button is shown. It is read once, when the panel is created, so a
// later change of the value has no effect on that panel.
class RPSConfig : public IRemoteConfig {
    DESCRIBED_CLASS(RPSConfig, IRemoteConfig)

public:
    bool Enabled = false;
};
DESCRIBE(RPSConfig, Enabled)

class ABTestingNextWavePreview : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingNextWavePreview, IRemoteConfig)

public:
    // The minimum is inclusive: with IsEnabled set and the default of 2, level 1 gets no preview
    // and level 2 does.
    bool CanShow(int level) const { return IsEnabled && level >= MinLevelToShow; }

    bool IsEnabled = false;
    int MinLevelToShow = 2;
};
DESCRIBE(ABTestingNextWavePreview, IsEnabled, MinLevelToShow)

DESCRIBE(PreviewIconView, _icon, (_figure, Optional), (_amountText, Optional))
DESCRIBE(SubCategoryView, _headerBackground, _classIcon, _titleText, _previewIconPrefab, _grid, _fixedColumns)
DESCRIBE(NextWavePreviewPanelController::Pack, Troop, TextKey)
DESCRIBE(NextWavePreviewPanelController, _panelRoot, _panelCanvasGroup, _openArrow, _closeArrow, _openRoot,
         _groups, _rpsInfoButton, _enemyTotalText, _subCategoryPrefab, _miniBossCategory, _categoryOrder,
         _packs, _panelShowDuration, _panelHideDuration, _panelSlideOffset, ToggleOpen)

namespace {

// Returns the group with that key, and adds it at the end if there is none yet.
template <class Key, class Value>
std::vector<Value>& GroupOf(std::vector<std::pair<Key, std::vector<Value>>>& groups, const Key& key) {
    // A linear search over a vector keeps the groups in the order of their first appearance. The
    // returned reference holds only until another group is added, since that may move the vector's
    // contents, so callers use it at once.
    const auto found = std::ranges::find(groups, key, [](const auto& group) { return group.first; });
    return found == groups.end() ? groups.emplace_back(key, std::vector<Value>()).second : found->second;
}

// Who may come in a fight that only ends with its gate; null for all others.
const TroopSetSO* EndlessTroops(const FightDetail& fight) {
    // Both conditions are needed: an endless fight without this rule has no troop set to list and
    // is treated like an ordinary one.
    const auto* waves = fight.TryGetExtraFightRule<EnemiesWaveSpawnComponent>();
    return fight.IsEndless && waves ? waves->GetTroopSet().Get() : nullptr;
}

bool IsMiniBoss(const ScriptableTroop& troop) {
    return troop.troopController && troop.troopController->Owner()->GetComponent<EnemyMiniBossController>();
}

}  // namespace

void PreviewIconView::Setup(const Ref<Sprite>& portrait) {
    _icon->Owner()->SetActive(bool(portrait));
    _icon->SetSprite(portrait);
}

void PreviewIconView::Setup(const Ref<Sprite>& portrait, int count) {
    Setup(portrait);
    if (_amountText) _amountText->SetText(Format("x{0}", count));
}

void PreviewIconView::ShowWhole(const Ref<ScriptableTroop>& troop) {
    if (!_figure || !Display::IsOpen()) return;
    // The portrait gives way only if the figure could really be shown; otherwise it stays as the
    // fallback.
    _icon->Owner()->SetActive(!_figure->Show(troop));
}

void SubCategoryView::Setup(const ClassSO& category, const std::vector<Entry>& entries) {
    _headerBackground->SetColor(category.Color);
    _titleText->SetText(category.Name());
    _classIcon->Owner()->SetActive(bool(category.Icon));
    _classIcon->SetSprite(category.Icon);
    for (const auto& [troop, count] : entries) {
        const auto view = Instantiate(_previewIconPrefab, _grid->Owner());
        // A count of 0 must not appear as "x0", so the version without a number is used and the
        // amount text stays as the prefab has it.
        if (count > 0)
            view->Setup(troop->EnemyPortraitIcon(), count);
        else
            view->Setup(troop->EnemyPortraitIcon());
        // Has to follow Setup, which switches the portrait on again and would put it beside the
        // figure.
        view->ShowWhole(troop);
    }
}

void SubCategoryView::SetUseFlexibleColumns(bool isFlexible) {
    // One column for each child puts all icons into a single row. The number is taken at this
    // moment, so the icons must have been added by Setup before. An empty grid still gets one
    // column.
    _grid->SetColumns(isFlexible ? std::max(1, _grid->Owner()->ChildCount()) : _fixedColumns);
}

void NextWavePreviewPanelController::OnCreated() {
    _rpsInfoButton->SetActive(GetRemoteConfiguration<RPSConfig>()->Enabled);
    // Read before the first Move, which shifts the panel. Every later slide is measured from this
    // height, so the panel doesn't drift however often the shop opens.
    _panelRestingY = _panelRoot->LocalPosition().Y;
    _panelCanvasGroup->SetAlpha(0);
    _panelRoot->SetActive(false);
    SetOpen(true);
    const auto bus = GetNotificationService();
    bus->Subscribe(NotificationGameplay::ShopOpened, this, &NextWavePreviewPanelController::ShopOpened);
    bus->Subscribe(NotificationGameplay::ShopClosed, this, &NextWavePreviewPanelController::ShopClosed);
}

// On high screens the card of a held gear covers the enemies but for their lower edge, so they are hidden meanwhile.
void NextWavePreviewPanelController::LateUpdate() {
    // FitGroups stores the width it worked with, so the costly layout runs here only after the
    // width has changed.
    if (RectTransform::Of(*_openRoot)->Size().X != _fittedWidth) FitGroups();  // the window has another shape
    const auto card = Popup::TryGetActive<GearInfoPopup>();
    const bool isCovered = card && card->Area().Contains(RectTransform::Of(*_openRoot)->WorldRect().Center());
    // The groups fade against the card: at a card opacity of 0.8 they keep 0.2, and they are back
    // in full once it is gone.
    _groups->SetAlpha(isCovered ? 1 - card->Opacity() : 1);
}

void NextWavePreviewPanelController::ToggleOpen() { SetOpen(!_openRoot->IsActive()); }

void NextWavePreviewPanelController::SetOpen(bool isOpen) {
    _openRoot->SetActive(isOpen);
    _openArrow->SetActive(!isOpen);
    _closeArrow->SetActive(isOpen);
}

void NextWavePreviewPanelController::ShopOpened(NotificationEventData) {
    const auto lessons = TutorialSystem::Instance();
    if (lessons && lessons->IsTutorialRunning()) {  // the lesson's words stand in the panel's place
        // Removing first keeps a single registration even if the shop is opened several times
        // during the same lesson.
        lessons->TutorialCompleted.Remove(this, &NextWavePreviewPanelController::LessonEnded);
        lessons->TutorialCompleted.Add(this, &NextWavePreviewPanelController::LessonEnded);
        return;
    }
    if (!GetRemoteConfiguration<ABTestingNextWavePreview>()->CanShow(PlayerLevel())) return;
    const auto fight = GameProgressManager::Instance()->CurrentFight();
    if (!fight) return _panelRoot->SetActive(false);
    _panelRoot->SetActive(true);
    Discard(_spawnedSubCategories);
    // Also creates the groups, so it must come after the discarding and before the columns and the
    // fitting, which work on them.
    const int enemies = ListEnemies(*fight);
    _enemyTotalText->SetText(Format(Localization::GetTranslation(HeadlineOf(*fight, enemies)), enemies));
    constexpr std::size_t many = 5;
    // Up to four groups show their icons in one row each; from five on, all use their fixed number
    // of columns. This changes their size and therefore comes before FitGroups.
    for (const auto& group : _spawnedSubCategories)
        group->SetUseFlexibleColumns(_spawnedSubCategories.size() < many);
    FitGroups();
    Move(true);
}

// A fight without words of its own warns of a pack in it that can cost several hearts.
std::string NextWavePreviewPanelController::HeadlineOf(const FightDetail& fight, int enemies) const {
    if (!fight.NameKey.empty()) return fight.NameKey;
    if (EndlessTroops(fight)) return "l_wave_endless";
    if (enemies == 1) return "l_next_wave_one_enemy";  // also a mini-boss, who comes in place of the others
    // A pack has more than two, and a third of all enemies.
    constexpr int few = 2, share = 3;
    for (const Pack& pack : _packs) {
        const auto size = std::ranges::count(fight.Enemies, pack.Troop, &EnemyDetail::Character);
        // Three of a kind among nine enemies make a pack, as 3 * 3 reaches 9. Among ten they
        // don't, and two are too few in any fight.
        if (size > few && size * share >= enemies) return pack.TextKey;
    }
    return "l_next_wave_enemy_count";
}

void NextWavePreviewPanelController::LessonEnded(TutorialId) {
    TutorialSystem::Instance()->TutorialCompleted.Remove(this, &NextWavePreviewPanelController::LessonEnded);
    // The shop may have been closed during the lesson, and then the panel must not come up.
    // ShopOpened makes all its other checks anew.
    if (PurchaseShopController::IsStoreFullyOpen()) ShopOpened({});
}

// If the groups need more room than there is, all are made smaller.
void NextWavePreviewPanelController::FitGroups() {
    const auto room = RectTransform::Of(*_openRoot);
    // New groups and columns only count in the preferred sizes after a rebuild, so it must come
    // before they are read.
    Layout::Rebuild(room);
    // The tighter direction decides, and the 1 keeps small groups from being enlarged. A room of
    // 300 by 200 for a preferred 400 by 220 gives 0.75 and 0.91, so the scale is 0.75.
    const float scale =
        std::min({1.0f, room->Size().X / Layout::SizeOf(*_openRoot, LayoutAxis::Horizontal).Preferred,
                  room->Size().Y / Layout::SizeOf(*_openRoot, LayoutAxis::Vertical).Preferred});
    _openRoot->SetLocalScale({scale, scale, 1});
    _fittedWidth = room->Size().X;
}

int NextWavePreviewPanelController::ListEnemies(const FightDetail& fight) {
    // A mini-boss is listed alone, and the returned 1 leads HeadlineOf to the words for one enemy
    // unless an earlier case applies.
    if (fight.HasStructure() && IsMiniBoss(*fight.Structure)) {
        AddGroup(_miniBossCategory, {fight.Structure});
        return 1;
    }
    ListGroups(fight);
    // Counts the fight's list and not the icons, so enemies without a class are included. Twelve
    // enemies and a boss give 13.
    return static_cast<int>(fight.Enemies.size()) + (fight.HasBoss() ? 1 : 0);
}

// Lists the enemies by their class. Those without a class are only counted.
void NextWavePreviewPanelController::ListGroups(const FightDetail& fight) {
    std::vector<std::pair<Ref<ClassSO>, std::vector<Ref<ScriptableTroop>>>> groups;
    const auto add = [&](const Ref<ScriptableTroop>& troop) {
        if (const auto category = troop->EffectiveClass()) GroupOf(groups, category).push_back(troop);
    };
    const auto* endless = EndlessTroops(fight);
    if (endless) {
        // Takes the troops that may spawn instead of a fixed list, which is why no numbers are
        // shown for them below.
        for (const auto& spawn : endless->EnemySpawns) add(spawn.Enemy);
    } else {
        for (const EnemyDetail& enemy : fight.Enemies) add(enemy.Character);
    }
    // The boss goes straight into the mini-boss group, whatever its own class is and even if it
    // has none.
    if (fight.HasBoss()) GroupOf(groups, _miniBossCategory).push_back(fight.Structure);
    // Groups are ranked by their place in _categoryOrder. A class that is not in it gets the rank
    // after the last and so goes to the end; the stable sort keeps several of these in the order
    // in which they were met.
    std::ranges::stable_sort(groups, {}, [this](const auto& group) {
        return std::ranges::find(_categoryOrder, group.first) - _categoryOrder.begin();
    });
    for (const auto& [category, troops] : groups) AddGroup(category, troops, !endless);
}

void NextWavePreviewPanelController::AddGroup(const Ref<ClassSO>& category,
                                              const std::vector<Ref<ScriptableTroop>>& troops,
                                              bool hasNumbers) {
    std::vector<std::pair<Ref<ScriptableTroop>, std::vector<Ref<ScriptableTroop>>>> kinds;
    // Equal troops collapse into one icon: wolf, archer, wolf becomes wolf with 2 and archer with
    // 1. Without numbers the same step still keeps a troop with several spawn entries from
    // appearing twice.
    for (const auto& troop : troops) GroupOf(kinds, troop).push_back(troop);
    std::vector<SubCategoryView::Entry> entries;
    for (const auto& [troop, same] : kinds)
        entries.emplace_back(troop, hasNumbers ? static_cast<int>(same.size()) : 0);
    _spawnedSubCategories.push_back(Instantiate(_subCategoryPrefab, _openRoot));
    _spawnedSubCategories.back()->Setup(*category, entries);
}

void NextWavePreviewPanelController::ShopClosed(NotificationEventData) {
    if (!_panelRoot->IsActive()) return;
    // Undoes a collapse by the player, so the panel is unfolded again at the next visit.
    SetOpen(true);
    Move(false);
}

void NextWavePreviewPanelController::Move(bool comes) {
    const float away = _panelRestingY - _panelSlideOffset;
    const float duration = comes ? _panelShowDuration : _panelHideDuration;
    // An older slide must stop first: the callback at the end of a hiding would otherwise switch
    // off a panel that has just been shown again.
    _panelAnimation.Kill();
    // Only the arrival resets opacity and height. A departure starts from the present values, so a
    // panel that is still arriving turns round without a jump.
    if (comes) {
        _panelCanvasGroup->SetAlpha(0);
        const Vec3 place = _panelRoot->LocalPosition();
        _panelRoot->SetLocalPosition({place.X, away, place.Z});
    }
    TweenSequence sequence;
    sequence.Append(Tween::Fade(_panelCanvasGroup, comes ? 1 : 0, duration))
        .Join(Tween::LocalMove(_panelRoot, Axis::Y, comes ? _panelRestingY : away, duration))
        .AppendCallback([root = _panelRoot, comes] { root->SetActive(comes); });
    sequence.BindTo(this);
    _panelAnimation = sequence;
}

}  // namespace ombrik

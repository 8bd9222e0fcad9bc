/*
 * Shows the state of a battle while it runs. Each frame Refresh goes through the living units of
 * one side, updates that side's rows and returns its total health; Update calls it for both sides
 * and sets the lead bar from the two sums. FitCamera divides the screen between the battlefield
 * above and the table of rows below, and runs again when the screen's proportions change.
 */
#include "debug/scenes/ArmiesView.h"

#include <algorithm>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(ArmyRow, _icon, _count, _health)
DESCRIBE(ArmiesView, _battleCamera, _canvas, _table, _lead, _allyCount, _enemyCount, _allies, _enemies,
         _allyRow, _enemyRow)

namespace {

// The visible part of the battlefield: its whole width, and little more sky than necessary.
constexpr float FieldWidth = 10, LeastHeight = 6.2f, EnoughHeight = 10, FieldBottom = -4.4f;
constexpr float LeastShare = 0.55f;  // of the screen

constexpr float RowHeight = 180;  // with the gap below it

}  // namespace

void ArmyRow::Begin(const ScriptableTroop& troop, bool isAlly) {
    // An enemy without a sprite of its own gets the one for allies.
    _icon->SetSprite(isAlly || !troop.DisplaySpriteEnemy ? troop.DisplaySpriteAlly
                                                         : troop.DisplaySpriteEnemy);
}

// Both maxima only grow, so losses stay visible. If two of five units with 100 health each die and
// the others are unhurt, this shows "3 / 5" and a bar at 300 / 500 = 0.6.
void ArmyRow::Show(int number, double health, double maxHealth) {
    _greatestNumber = std::max(_greatestNumber, number);
    _greatestHealth = std::max(_greatestHealth, maxHealth);
    _count->SetText(Format("{0} / {1}", number, _greatestNumber));
    _health->SetProgress(static_cast<float>(health / _greatestHealth));
}

void ArmiesView::OnFirstFrame() {
    FitCamera();
    _canvas->SetActive(Display::IsOpen());
    // Without an open display, Update has nothing to draw for and is turned off with the canvas.
    SetEnabled(Display::IsOpen());
}

void ArmiesView::Update() {
    // The exact comparison works because FitCamera stores the result of the same calculation. A
    // new size with the same proportions needs no new fit, as the viewport is given in shares of
    // the screen.
    if (static_cast<float>(Display::Width()) / static_cast<float>(Display::Height()) != _aspect) FitCamera();
    const double allies = Refresh(true, _allies, _allyCount), enemies = Refresh(false, _enemies, _enemyCount);
    // When neither side has health left, the bar keeps its last value instead of dividing by zero.
    if (allies + enemies > 0) _lead->SetProgress(static_cast<float>(allies / (allies + enemies)));
}

void ArmiesView::FitCamera() {
    _aspect = static_cast<float>(Display::Width()) / static_cast<float>(Display::Height());
    // The share of the screen's height that the battlefield gets. At 1080 x 1920 the aspect is
    // 0.5625, and so is the share; at 1920 x 1080 it is limited to 1, which leaves no room for the
    // table.
    const float share = std::clamp(EnoughHeight * _aspect / FieldWidth, LeastShare, 1.0f);
    // The height at which the whole width fits the viewport: 10 * 0.5625 / 0.5625 = 10 on the
    // upright screen. On the wide one 5.6 would be enough, so LeastHeight applies and more than
    // the width is seen.
    const float height = std::max(FieldWidth * share / _aspect, LeastHeight);
    _battleCamera->SetViewport({0, 1 - share, 1, share});
    _battleCamera->SetOrthographicSize(height / 2);
    const Vec3 position = _battleCamera->Owner()->Position();
    // The camera looks at the middle of its view, so half the height is added to keep the lower
    // edge at FieldBottom.
    _battleCamera->Owner()->SetPosition({position.X, FieldBottom + height / 2, position.Z});
    CameraManager2D::Instance()->SpreadLanes(1);
    _table->SetAnchors({0, 0}, {1, 1 - share});
    _table->Owner()->SetActive(share < 1);
}

// Returns the sum of the units' health.
double ArmiesView::Refresh(bool isAlly, const Ref<SceneObject>& column, const Ref<Text>& count) {
    struct Left {
        int Number = 0;
        double Health = 0, MaxHealth = 0;
    };
    std::map<std::string, Left> left;
    Left all;
    for (const auto& troop : TroopHelper::GetAllyTroops(isAlly)) {
        if (!troop || !troop->IsAlive()) continue;
        const std::string name = troop->Troop->Asset::Name();
        // Creates an empty entry for a kind seen for the first time; the row itself follows below.
        // Entries are never removed, so a kind that has died out keeps its row.
        Ref<ArmyRow>& row = _rows[{name, isAlly}];
        if (!row) {
            row = Instantiate(isAlly ? _allyRow : _enemyRow, column);
            row->Begin(*troop->Troop, isAlly);
            row->Owner()->SetActive(true);
        }
        for (Left* sum : {&left[name], &all}) {
            ++sum->Number;
            sum->Health += troop->HealthController->Health();
            sum->MaxHealth += troop->HealthController->MaxHealth();
        }
    }
    float height = 0;
    for (const auto& [kind, row] : _rows) {
        // The rows of both sides share one map, but only this side's rows count for the height of
        // its column.
        if (kind.second != isAlly) continue;
        height += RowHeight;
        // Adds a zero entry for a kind without living units, so its row shows 0.
        const Left& kept = left[kind.first];
        row->Show(kept.Number, kept.Health, kept.MaxHealth);
    }
    // Shrinks a column that is too high but never enlarges one: 8 rows need 1440, so a table of
    // 1080 gives 0.75. The lower limit of 1 avoids dividing by zero before there are rows.
    const float scale = std::min(1.0f, _table->Size().Y / std::max(height, 1.0f));
    column->SetLocalScale({scale, scale, 1});
    count->SetText(Format("{0}", all.Number));
    return all.Health;
}

}  // namespace ombrik

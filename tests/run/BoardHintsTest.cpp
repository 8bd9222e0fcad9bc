#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/draw/WorldText.h"
#include "run/hud/BoardHints.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

class BoardHintsTest : public VariantTest {
protected:
    // Places a caveman, and returns the hint about him.
    std::string HintAfter(Cell cell) {
        auto& board = *GearGridController::Instance();
        const auto hint = board.Owner()->GetComponentInParent<BoardHints>()->Owner()->Find("Advice");
        hint->SetActive(false);
        const auto gear =
            GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman)->InstantiateGear(nullptr);
        gear->Owner()->MoveToScene(board.Owner()->GetScene());
        const auto peg = board.TryGetPegFromIndex(cell);
        GearGridController::Place(*gear, peg);
        board.GearChanged(gear);
        Play(1);
        const std::string text =
            hint->IsActive() ? hint->GetComponentInChildren<WorldText>()->GetText() : std::string();
        Destroy(gear->Owner());
        Play(1);
        return text;
    }
};

TEST_F(BoardHintsTest, AGearThatGetsNothingSaysWhyButNotForEver) {
    Start();
    GearGridController::Instance()->Build(*Assets::Load<ScriptableGridData>("board/grids/Default"));
    Play(3);  // the question of the level comes first
    const Cell besideNumber{3, 2}, onlyBesideSpinner{5, 2}, alone{0, 0};
    EXPECT_EQ(HintAfter(besideNumber), "");
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(HintAfter(onlyBesideSpinner), "Too weak: its chain needs a larger number.");
    EXPECT_EQ(HintAfter(onlyBesideSpinner), "");
    EXPECT_EQ(HintAfter(alone), "It stands still: no spinner turns its chain.");
}

}  // namespace
}  // namespace ombrik

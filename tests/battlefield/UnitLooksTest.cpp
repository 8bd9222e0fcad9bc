#include "battlefield/statuses/StatusDisplayerContainer.h"

#include "platform/draw/Display.h"
#include "platform/draw/WorldText.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

struct OpenDisplay {
    OpenDisplay() { Display::Open({.Width = 90, .Height = 160, .IsHeadless = true}); }
    ~OpenDisplay() { Display::Close(); }
};

// Parts of units that only exist with a display.
class UnitLooksTest : public OpenDisplay, public BattlefieldTest {
protected:
    // "1" for each icon that is shown and "0" for each that isn't, in the order of their statuses.
    std::string Shown() const {
        std::string shown;
        for (const auto& icon : unit->Owner()->Find("Statuses")->Children())
            shown += icon->Children().front()->IsActive() ? "1" : "0";
        return shown;
    }

    const Ref<TroopController> unit = ReleaseDummy(true, {});
};

TEST_F(UnitLooksTest, StatusesOfAKindTakeTurnsBesideThoseOfAnother) {
    const auto slow = std::make_shared<Status>(StatusType::SLOW, -1.0f);
    unit->AddStatus(std::make_shared<Status>(StatusType::SLOW, 2.0f));
    unit->AddStatus(slow);
    Wait(0.1);
    EXPECT_EQ(Shown(), "01");
    Wait(0.5);
    EXPECT_EQ(Shown(), "10");
    unit->AddStatus(std::make_shared<PossessionStatus>(false, 1));
    Wait(0.1);
    EXPECT_EQ(Shown(), "101");
    Wait(2);
    EXPECT_EQ(Shown(), "1");
    unit->RemoveStatus(slow);
    Wait(0.1);
    EXPECT_EQ(Shown(), "");
}

TEST_F(UnitLooksTest, CountsDownUntilTheUnitCanBeHurt) {
    Wait(0.1);  // until the unit has its health bar, which holds the icon
    unit->AddStatus(std::make_shared<InvulnerableStatus>(2.5f));
    const auto icon = unit->Owner()->GetComponentInChildren<InvulnerableStatusDisplayer>(true);
    const auto text = icon->Owner()->GetComponentInChildren<WorldText>(true);
    EXPECT_EQ(text->GetText(), "3");
    Wait(2);
    EXPECT_EQ(text->GetText(), "1");
    Wait(0.6);
    EXPECT_FALSE(icon);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(UnitLooksTest, AShadowLiesOnTheGroundAfterAnyNumberOfHops) {
    const auto bunny = Release(true, {-4, 0.5f, 0}, "SnowBunny");
    Wait(3);
    bunny->MovementController->AddMovementBlocker(this);
    Wait(1);
    EXPECT_GT(bunny->Owner()->Position().X, -3);
    EXPECT_NEAR(bunny->Owner()->Find("Shadow")->Position().Y, bunny->Owner()->Position().Y, 0.01f);
}

}  // namespace
}  // namespace ombrik

#include "collection/reveal/SummonScreen.h"

#include "collection/reveal/BannerNavigationBar.h"
#include "collection/reveal/GachaScreen.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/UIManager.h"
#include "items/gears/GearService.h"
#include "items/views/PurchaseButton.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/EventSystem.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class SummonScreenTest : public GameTest {
protected:
    SummonScreenTest() {
        StepUntil([&] { return gears.Count() > 0; });
        page = Instantiate(Assets::Load<SceneObject>("collection/SummonPage"), UIManager::Instance()->Owner())
                   ->GetComponent<GachaScreen>();
        page->Open();
    }
    void Press(const char* name) const {
        EventSystem::Click(page->CurrentScreen()->Owner()->FindBelow(name));
    }
    static Ref<SummonAnimationPopup> Reveal() { return Popup::TryGetActive<SummonAnimationPopup>(); }
    static bool AreRevealed(const SummonAnimationPopup& popup) {
        return popup.Owner()->FindBelow("PurchaseButton")->IsActive();
    }

    const Inventory<Gear>& gears = GetGearService()->Inventory();
    Ref<GachaScreen> page;
};

TEST_F(SummonScreenTest, TheSummonIsOwnedBeforeThePortalOpensAndMayBeRepeatedFromTheReveal) {
    const int before = gears.Count();
    int finished = 0;
    page->CurrentScreen()->OnAnimFinished.Add([&] { ++finished; });
    Press("SummonX1Button");  // free
    EXPECT_EQ(gears.Count(), before + 1);
    ASSERT_TRUE(StepUntil([] { return Reveal() && AreRevealed(*Reveal()); }));

    // Nobody can pay the next one: the reveal closes, and that was all.
    Reveal()->Owner()->FindBelow("PurchaseButton")->GetComponent<PurchaseButton>()->Purchase();
    EXPECT_EQ(gears.Count(), before + 1);
    EXPECT_TRUE(StepUntil([&] { return finished == 1; }));
}

TEST_F(SummonScreenTest, CardsLieFaceDownUntilATapTurnsAllOver) {
    SummonResult ten;
    for (int i = 0; i < 10; ++i) ten.Rewards.push_back({gears[i % gears.Count()], 1, {}});
    ten.Broken.push_back(gears[0]);
    page->CurrentScreen()->PlayVisuals(ten);
    ASSERT_TRUE(StepUntil([] { return Reveal() && Reveal()->SummonViews().size() == 10; }));
    const auto tap = [] { EventSystem::Click(PopupSystem::Current()->Owner()->FindBelow("Backdrop")); };
    tap();  // too early
    EXPECT_FALSE(Reveal()->RevealClickTriggered);
    ASSERT_TRUE(StepUntil([&] {
        tap();
        return Reveal()->RevealClickTriggered;
    }));
    ASSERT_TRUE(StepUntil([] { return AreRevealed(*Reveal()); }));
    tap();
    EXPECT_TRUE(StepUntil([] { return !Reveal(); }));
}

TEST_F(SummonScreenTest, TheBannersGoRound) {
    Ref<BannerSO> chosen;
    page->BannerNavigationBar()->OnBannerSelected.Add([&](const Ref<BannerSO>& banner) { chosen = banner; });
    const auto press = [&](const Ref<Button>& button) {
        EventSystem::Click(button->Owner());
        for (int frame = 0; frame < 40; ++frame) Engine::Step(1.0 / 60);
        return chosen->ID;
    };
    EXPECT_EQ(press(page->BannerNavigationBar()->RightButton()), "epic_summon");
    EXPECT_EQ(press(page->BannerNavigationBar()->RightButton()), "basic_summon");
    EXPECT_EQ(press(page->BannerNavigationBar()->LeftButton()), "epic_summon");
}

}  // namespace
}  // namespace ombrik

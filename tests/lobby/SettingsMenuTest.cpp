#include "lobby/settings/UISettingsMenuController.h"

#include "common/WorldSettingsManager.h"
#include "lobby/settings/Freshdesk.h"
#include "lobby/settings/LanguagePopUp.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Slider.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class SettingsMenuTest : public GameTest {
protected:
    static Ref<UISettingsMenuController> Open() {
        Popup::New<UISettingsMenuController>().OnOpen(
            [](UISettingsMenuController& menu) { menu.Activate(false); });
        StepUntil([] { return bool(Popup::TryGetActive<UISettingsMenuController>()); });
        return Popup::TryGetActive<UISettingsMenuController>();
    }
};

TEST_F(SettingsMenuTest, TheWorldStandsStillWhileItIsOpenAndVolumesLast) {
    const auto menu = Open();
    EXPECT_TRUE(WorldSettingsManager::IsPaused());
    menu->Owner()->FindBelow("Music")->GetComponent<Slider>()->SetValue(0.25f);
    EXPECT_FLOAT_EQ(WorldSettingsManager::MusicLevel(), 0.25f);
    menu->OnExitButtonPressed();
    EXPECT_FALSE(WorldSettingsManager::IsPaused());
}

TEST_F(SettingsMenuTest, EachLanguageHasAButton) {
    Open()->OnLanguageButtonPressed();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<LanguagePopUp>()); }));
    EXPECT_EQ(Popup::TryGetActive<LanguagePopUp>()
                  ->Owner()
                  ->GetComponentsInChildren<LanguageSelectionButton>()
                  .size(),
              6u);
}

TEST_F(SettingsMenuTest, TheHelpDeskIsToldWhoAsks) {
    EXPECT_THAT(Freshdesk::GetLink("Not & yet"), testing::EndsWith("&paidStatus=Not%20%26%20yet"));
}

}  // namespace
}  // namespace ombrik

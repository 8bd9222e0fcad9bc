/*
 * Gives the update checker lists of versions and checks whether its task ends at once, waits for
 * the popup or stays open. Check registers a new configuration and starts the checker; the tests
 * then step the engine and tap the popup's buttons inside the shared container.
 */
#include "start/update/UpdateChecker.h"

#include "framework/RemoteConfigService.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/ui/EventSystem.h"
#include "start/update/AppUpdatePopup.h"
#include "tests/Game.h"

namespace ombrik {

namespace {

class UpdateCheckerTest : public GameTest {
protected:
    using Versions = std::vector<std::string>;

    // The device's state is shared between tests, so the one that cuts the connection must not
    // pass this on.
    ~UpdateCheckerTest() override { Device::SetInternetReachable(true); }
    Task<> Check(const Versions& forced, const Versions& flexible, const Versions& skipped = {}) const {
        auto config = std::make_unique<GameVersionConfig>();
        config->Android_ForceUpdateVersions = forced;
        config->Android_FlexibleUpdateVersions = flexible;
        config->Android_SkipUpdateVersions = skipped;
        GetRemoteConfigService()->Register(std::move(config));
        return UpdateChecker::CheckForUpdate(Assets::Load<AppUpdatePopup>("popups/AppUpdatePopup"),
                                             _container);
    }
    void Tap(std::string_view button) const { EventSystem::Click(_container->FindBelow(button)); }

    Ref<SceneObject> _container = SceneObject::Create("Container");
    std::string _version = build::Version();
};

TEST_F(UpdateCheckerTest, VersionsThatNeedNoUpdateGoOnAtOnce) {
    EXPECT_TRUE(Check({}, {}).IsDone());
    EXPECT_TRUE(Check({"99.0"}, {"99.1"}).IsDone());
    // A skipped version goes on even if it is in both other lists.
    EXPECT_TRUE(Check({_version}, {_version}, {_version}).IsDone());
    EXPECT_EQ(_container->ChildCount(), 0);
}

TEST_F(UpdateCheckerTest, AForcedUpdateLeavesNoOtherWay) {
    // A version in both lists counts as forced: the close button is inactive, and the task stays
    // open even after the tap, so that nothing goes on behind the popup.
    const auto check = Check({_version}, {_version});
    EXPECT_FALSE(_container->FindBelow("CloseButton")->IsActive());
    Engine::Step(0.3);
    Tap("OkButton");
    EXPECT_TRUE(Engine::IsQuitting());
    EXPECT_FALSE(check.IsDone());
}

TEST_F(UpdateCheckerTest, AFlexibleUpdateIsOfferedOnce) {
    const auto check = Check({}, {_version});
    Engine::Step(0.3);
    Tap("CloseButton");
    EXPECT_FALSE(check.IsDone());
    // The popup takes time to close: the task is still open right after the tap and done within
    // another 0.4 seconds.
    Engine::Step(0.3);
    Engine::Step(0.1);
    EXPECT_TRUE(check.IsDone());
    EXPECT_EQ(_container->ChildCount(), 0);
    // The same version isn't offered again, so this task needs no step.
    EXPECT_TRUE(Check({}, {_version}).IsDone());
}

TEST_F(UpdateCheckerTest, WithoutInternetTheLastKnownConfigurationCounts) {
    Device::SetInternetReachable(false);
    const auto check = Check({}, {});
    EXPECT_FALSE(check.IsDone());
    Engine::Step(0.1);
    EXPECT_TRUE(check.IsDone());
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "The player is not connected to the internet."));
}

}  // namespace
}  // namespace ombrik

/*
 * Runs UpdateChecker against version lists made up by each test and watches both the returned task
 * and the popup. The fixture creates a context offering the configuration and localization
 * services, and a container in which the popup appears. Check registers a configuration and starts
 * the checker; the tests then step the engine, tap buttons and look whether the task is done.
 */
#include "common/update/UpdateChecker.h"

#include <gmock/gmock.h>

#include "common/RemoteConfigService.h"
#include "common/localization/LocalizationService.h"
#include "common/update/AppUpdatePopup.h"
#include "framework/BaseGameContext.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

class UpdateContext : public BaseGameContext {
    DESCRIBED_CLASS(UpdateContext, BaseGameContext)
public:
    void OnCreated() override {
        BaseGameContext::OnCreated();
        // The locator gets the addresses of members, so the services live exactly as long as this
        // context.
        _serviceLocator.Add(&_remoteConfig).Add(&_localization);
    }
    void Configure(std::unique_ptr<GameVersionConfig> config) { _remoteConfig.Register(std::move(config)); }

private:
    RemoteConfigService _remoteConfig;
    LocalizationService _localization;
};
DESCRIBE(UpdateContext)

namespace {

class UpdateCheckerTest : public testing::Test {
protected:
    using Versions = std::vector<std::string>;

    UpdateCheckerTest() {
        Engine::Reset();
        _context = SceneObject::Create("Context")->AddComponent<UpdateContext>();
        _container = SceneObject::Create("Container");
    }
    ~UpdateCheckerTest() override {
        // One test takes the connection away, so it is restored for those that follow.
        Device::SetInternetReachable(true);
        Engine::Reset();
    }
    // The configuration has to be registered before the checker starts. The task is returned
    // without waiting, so that a test can use the popup while the check is pending.
    Task<> Check(const Versions& forced, const Versions& flexible, const Versions& skipped = {}) const {
        auto config = std::make_unique<GameVersionConfig>();
        config->Android_ForceUpdateVersions = forced;
        config->Android_FlexibleUpdateVersions = flexible;
        config->Android_SkipUpdateVersions = skipped;
        _context->Configure(std::move(config));
        return UpdateChecker::CheckForUpdate(Assets::Load<AppUpdatePopup>("popups/AppUpdatePopup"),
                                             _container);
    }
    void Tap(std::string_view button) const { EventSystem::Click(_container->FindBelow(button)); }

    Ref<UpdateContext> _context;
    Ref<SceneObject> _container;
    // The version of the running build: a list containing it applies to this build, and a list
    // without it does not.
    std::string _version = build::Version();
};

TEST_F(UpdateCheckerTest, VersionsThatNeedNoUpdateGoOnAtOnce) {
    EXPECT_TRUE(Check({}, {}).IsDone());
    EXPECT_TRUE(Check({"99.0"}, {"99.1"}).IsDone());
    // The skip list outweighs both other lists.
    EXPECT_TRUE(Check({_version}, {_version}, {_version}).IsDone());
    EXPECT_EQ(_container->ChildCount(), 0);
}

TEST_F(UpdateCheckerTest, AForcedUpdateLeavesNoOtherWay) {
    // With the version in both lists the forced update wins, which shows in the hidden close
    // button.
    const auto check = Check({_version}, {_version});
    EXPECT_FALSE(_container->FindBelow("CloseButton")->IsActive());
    Engine::Step(0.3);
    Tap("OkButton");
    EXPECT_TRUE(Engine::IsQuitting());
    // The task stays pending after the tap, so code awaiting it does not go on while the
    // application quits.
    EXPECT_FALSE(check.IsDone());
}

TEST_F(UpdateCheckerTest, AFlexibleUpdateIsOfferedOnce) {
    const auto check = Check({}, {_version});
    Engine::Step(0.3);
    Tap("CloseButton");
    // Closing does not end the check at once; it ends, with the popup gone from the container,
    // within the next 0.4 seconds.
    EXPECT_FALSE(check.IsDone());
    Engine::Step(0.3);
    Engine::Step(0.1);
    EXPECT_TRUE(check.IsDone());
    EXPECT_EQ(_container->ChildCount(), 0);
    // The offer made above is remembered, so the same version passes without a second popup.
    EXPECT_TRUE(Check({}, {_version}).IsDone());
}

TEST_F(UpdateCheckerTest, WithoutInternetTheLastKnownConfigurationCounts) {
    LogCapture log;
    Device::SetInternetReachable(false);
    const auto check = Check({}, {});
    // With the same empty lists the check would be done at once online; offline it takes until the
    // next step.
    EXPECT_FALSE(check.IsDone());
    Engine::Step(0.1);
    EXPECT_TRUE(check.IsDone());
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "The player is not connected to the internet."));
}

}  // namespace
}  // namespace ombrik

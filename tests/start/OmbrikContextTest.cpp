/*
 * Boots the game from its Boot scene and steps the engine until the state under test is reached:
 * the main scene, a failed start, a purchase, a scene change or a restart. The tests start a load,
 * keep its result in a local, and let StepUntil run the frames; they ask the context for nothing
 * before it exists. For the restart, a SceneWatcher joins the services and writes the steps it
 * sees to a shared list, which the test compares at the end.
 */
#include "start/OmbrikContext.h"

#include <gmock/gmock.h>

#include "commerce/ads/FullScreenInterstitialService.h"
#include "framework/GameModeService.h"
#include "framework/SceneLoaderService.h"
#include "framework/screens/UIManager.h"
#include "framework/views/DefaultSceneTransition.h"
#include "framework/views/TransitionPopUp.h"
#include "framework/widgets/StartFailure.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Build.h"
#include "platform/system/Files.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "tests/Game.h"
#include "tests/OwnAssets.h"

namespace ombrik {

namespace {
// Outlives the single test, so the fixture's constructor has to empty it.
std::vector<std::string> told;
}

// Notes the steps of a reload of the main scene, and fails before it and in the middle.
class SceneWatcher : public Service, public ISceneAwareService, public ISceneAwareServiceAsync {
    DESCRIBED_CLASS(SceneWatcher, Service)
public:
    void OnBeforeSceneUnloaded(const std::string&) override {
        Note("before unload");
        throw Error("not yet");
    }
    Task<> OnSceneUnloadedAsync(std::string) override {
        Note("unloaded");
        throw Error("not now");
        // Never reached, yet needed: without co_return this would be a plain function, and the
        // error would leave the call itself instead of passing through the coroutine's promise.
        co_return;
    }
    Task<> OnBeforeSceneLoadAsync(std::string) override {
        Note("never");
        co_return;
    }

private:
    static void Note(const std::string& what) {
        told.push_back(what + (Scenes::Find("MainScene") ? ", scene there" : ", scene gone"));
    }
};
DESCRIBE(SceneWatcher)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class OmbrikContextTest : public testing::Test {
protected:
    OmbrikContextTest() {
        Engine::Reset();
        told.clear();
    }
    // This body runs before the members are destroyed, so the engine is reset while the watcher,
    // whose address the restart test gives to the services, still exists.
    ~OmbrikContextTest() override { Engine::Reset(); }

    // The loading screen, which is the first child of the context's owner. It needs a context, so
    // conditions such as "Find("MainScene") && !Cover()->IsActive()" ask for the scene first.
    static Ref<SceneObject> Cover() { return GetOmbrikContext()->Owner()->Child(0); }

    LogCapture log;
    SceneWatcher watcher;
};

TEST_F(OmbrikContextTest, BootsToTheMainSceneWithoutAnError) {
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && !Cover()->IsActive(); }));
    EXPECT_EQ(Scenes::Active()->Name(), "MainScene");
    EXPECT_EQ(BaseGameContext::Get<GameModeService>()->ActiveGameMode()->Name(), "MainMenuGameMode");
    EXPECT_EQ(Cover()->Find("ProgressText")->GetComponent<Text>()->GetText(), "100%");
    EXPECT_THAT(log.Messages(LogLevel::Error), IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), IsEmpty());
    EXPECT_EQ(GetData<GameVariables>()->FirstBuild, build::Version());
    EXPECT_FALSE(Engine::IsQuitting());
}

TEST_F(OmbrikContextTest, TheLoadingScreenSaysWhyTheGameDoesNotStart) {
    // Set before the boot, which then looks for "scenes/Nowhere" and fails; the reason on the
    // loading screen must name that path.
    OmbrikContext::SetMainScene("Nowhere");
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return StartFailure::HasHappened(); }));
    const auto text = Cover()->FindBelow("ReasonText");
    EXPECT_TRUE(text->IsActiveInHierarchy());
    EXPECT_THAT(text->GetComponent<Text>()->GetText(), testing::HasSubstr("\"scenes/Nowhere\""));
}

TEST(GameStartTest, EndsTheGameIfTheBootSceneCannotBeRead) {
    const OwnAssets assets("GameStartTest");
    // Start names "Hall", for which the test writes no scene. The game is expected to quit here,
    // while the failures in the fixture's tests are explained on the loading screen.
    assets.Write("scenes/Start.json", R"({"scene": [{"name": "Start", "GameStart": "Hall"}]})");
    const auto start = Scenes::Load("Start");
    EXPECT_TRUE(StepUntil([] { return Engine::IsQuitting(); }));
    EXPECT_TRUE(StartFailure::HasHappened());
}

TEST_F(OmbrikContextTest, DoesNotStartWithoutTheAccountThatItCannotRead) {
    // A folder takes the place of the file, so the name exists but can't be read as a file, which
    // is not the same as a missing account.
    Files::MakeFolder("protected.json");
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return StartFailure::HasHappened(); }));
    EXPECT_THAT(Cover()->FindBelow("ReasonText")->GetComponent<Text>()->GetText(),
                testing::HasSubstr("protected.json"));
    EXPECT_FALSE(Scenes::Find("MainScene"));
}

TEST_F(OmbrikContextTest, AfterTheBootAPurchaseAndAVideoGoThrough) {
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::Find("MainScene")); }));
    EXPECT_TRUE(IAPPurchaseHandler::IsInitialized());
    EXPECT_TRUE(Grindle::IsRewardedVideoAvailable());
    // Empty means that there is no answer yet. A failed purchase writes "failed", which ends the
    // wait too, so the comparison below shows it.
    std::string outcome;
    IAPPurchaseHandler::OnPurchaseConcluded().Add([&](const ProductReceivedInfo& product, bool isBought) {
        outcome = isBought ? product.ProductId : "failed";
    });
    Grindle::Purchase(Bundle("com.ombrik.noads"));
    bool isRewarded = false;
    Grindle::ShowRewardedVideo([&](bool result) { isRewarded = result; });
    EXPECT_TRUE(StepUntil([&] { return isRewarded && !outcome.empty(); }));
    EXPECT_EQ(outcome, "com.ombrik.noads");
}

TEST_F(OmbrikContextTest, ASingleSceneTakesThePlaceOfTheOthers) {
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && !Cover()->IsActive(); }));
    const Task<> loaded = GetSceneLoaderService()->LoadSceneAsync("Controls", LoadSceneMode::Single, nullptr,
                                                                  nullptr, nullptr, false);
    ASSERT_TRUE(StepUntil([&] { return loaded.IsDone(); }));
    EXPECT_EQ(Scenes::Active()->Name(), "Controls");
    EXPECT_FALSE(Scenes::Find("MainScene"));
    EXPECT_FALSE(Scenes::Find("Boot"));
    // The context must outlive the Boot scene whose load brought it.
    EXPECT_TRUE(GetOmbrikContext());
}

TEST_F(OmbrikContextTest, ARestartReloadsTheSceneAndTellsTheServices) {
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") && !Cover()->IsActive(); }));
    const auto context = GetOmbrikContext();
    context->Services().Add(&watcher);
    const auto oldScene = Scenes::Find("MainScene");
    const auto oldUi = UIManager::Instance();
    GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased = true;  // the present account's purchase
    GetData<FullScreenInterstitialSaveData>()->Save();
    bool isAdFree = false;
    // The listener is added after the flag is set and saved, so only something that happens during
    // the restart can make this true.
    GetFullScreenInterstitialService()->OnNoAdsPurchased.Add([&] { isAdFree = true; });

    const Task<> restart = context->RestartAsync(std::make_shared<DefaultSceneTransition>());
    // Refused while the first restart runs: the task is done at once, a warning is logged, and the
    // first goes on.
    const Task<> second = context->RestartAsync(nullptr);
    EXPECT_TRUE(second.IsDone());
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "it is refused"));
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<TransitionPopUp>()); }));
    // The front hit is what a tap in the middle of the screen would reach. During the transition
    // this must be the shield.
    const auto touched = EventSystem::RaycastAll(Display::Size() * 0.5f);
    EXPECT_TRUE(!touched.empty() && touched.front()->Name() == "Shield")
        << "What opens now would lie over the next scene.";
    ASSERT_TRUE(StepUntil([&] { return restart.IsDone(); }));
    EXPECT_FALSE(oldScene);
    EXPECT_FALSE(oldUi);
    EXPECT_TRUE(UIManager::Instance());
    EXPECT_EQ(Scenes::Active()->Name(), "MainScene");
    // The error in the first step must not prevent the second. Both errors are logged, and the
    // restart still finishes.
    EXPECT_THAT(told, ElementsAre("before unload, scene there", "unloaded, scene gone"));
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "not yet"));
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "not now"));
    EXPECT_TRUE(isAdFree);
}

// Services that start would find no records, and stay broken until the next start.
TEST_F(OmbrikContextTest, NewerRecordsOfTheServerWaitWhileTheGameStartsOrRestarts) {
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    // Waits for the context alone: once the main scene is there, the services have started, and
    // the listener below would come too late.
    ASSERT_TRUE(StepUntil([] { return bool(GetOmbrikContext()); }));
    const auto mayComeNow = [] {
        NakamaManager::Instance()->CanReload = nullptr;  // a new player is in his first run at once
        return NakamaManager::Instance()->Data()->CanReplace();
    };
    std::vector<bool> whileStarting;
    // The name picks one moment in the middle of the start. The list must then hold exactly one
    // false: none would mean that this report never came, two that it was repeated.
    GetOmbrikContext()->Services().InitializationProgress.Add([&](const std::string& service, float) {
        if (service == "DailyChestService") whileStarting.push_back(mayComeNow());
    });
    ASSERT_TRUE(StepUntil([&] { return Scenes::Find("MainScene") && mayComeNow(); }));
    EXPECT_THAT(whileStarting, ElementsAre(false));

    const Task<> restart = GetOmbrikContext()->RestartAsync(nullptr);
    // The gap between the scenes: the old one is gone, the new one isn't there yet, and the
    // records must still wait.
    ASSERT_TRUE(StepUntil([] { return !Scenes::Find("MainScene"); }));
    EXPECT_FALSE(mayComeNow());
    ASSERT_TRUE(StepUntil([&] { return restart.IsDone(); }));
    EXPECT_TRUE(mayComeNow());
}

TEST_F(OmbrikContextTest, InputIsBlockedByNamedTokens) {
    CheatSettings::PlayWithoutLessons();
    const auto boot = Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return bool(GetOmbrikContext()); }));
    const auto context = GetOmbrikContext();
    EXPECT_TRUE(context->BlockAllInputs("ad"));
    // A token that is already held is refused and not counted, so the single unblock below frees
    // the input again.
    EXPECT_FALSE(context->BlockAllInputs("ad"));
    EXPECT_FALSE(context->IsInputFree());
    EXPECT_TRUE(context->UnblockAllInputs("ad"));
    EXPECT_TRUE(context->IsInputFree());
}

}  // namespace
}  // namespace ombrik

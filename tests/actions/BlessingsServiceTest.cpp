/*
 * Checks how blessings grow, end and begin again, in a started game with its real service and
 * records. Most tests change the record, start blessings through the service and complete their
 * timers by hand instead of waiting. The last one starts the game twice more to see what a
 * blessing becomes when the device's clock has moved.
 */
#include "actions/blessings/BlessingsService.h"

#include "framework/Realtime.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/TimerSave.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Clock.h"
#include "platform/system/LoopbackServer.h"
#include "platform/system/Preferences.h"
#include "start/OmbrikDataConfigurator.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class BlessingsServiceTest : public GameTest {
protected:
    float Speed() const { return service->GetBlessingIncreaseMultiplier(BlessingType::Speed); }

    const Ref<BlessingsService> service = BaseGameContext::Get<BlessingsService>();
    const Ref<BlessingsData> save = GetData<BlessingsData>();
    // Refers to the object in the record and not to a copy, so it shows what the service changes.
    // The tests rely on the first entry being the one for speed.
    BlessingData& speed = *save->Blessings[0];
};

TEST_F(BlessingsServiceTest, GrowWithEachStartAndEndWithTheirTimer) {
    EXPECT_EQ(Speed(), 1);
    service->ActivateBlessing(speed);
    EXPECT_FLOAT_EQ(Speed(), 1.3f);
    for (int start = 2; start <= 5; ++start) service->ActivateBlessing(speed);
    // A single start gives 1.3 and five give 1.32, so repeated starts raise the multiplier in
    // small steps.
    EXPECT_FLOAT_EQ(Speed(), 1.32f);
    for (int start = 0; start < 60; ++start) service->ActivateBlessing(speed);
    EXPECT_FLOAT_EQ(Speed(), 1.48f);
    EXPECT_EQ(speed.SubLevel(), 0);
    // Ends the blessing at once, and the multiplier falls back to 1.
    speed.Timer->Complete();
    EXPECT_EQ(Speed(), 1);
}

TEST_F(BlessingsServiceTest, UnlimitedOnesBeginAgainAtOnce) {
    save->UnlimitedBlessings = true;
    save->Blessings[1] = nullptr;  // as a damaged record may have it
    for (int start = 0; start < 3; ++start)
        service->InitializeAsync().Forget();  // none of which counts as a level
    // This includes the entry that was set to null, so the initialization has to put a blessing in
    // its place.
    for (const auto& blessing : save->Blessings) EXPECT_TRUE(blessing->IsActive());
    speed.Timer->Complete();
    EXPECT_TRUE(speed.IsActive());
    EXPECT_EQ(speed.SubLevel(), 2);
}

TEST_F(BlessingsServiceTest, WhoRestoresHisPurchaseHasAllOfThemAtOnce) {
    save->UnlimitedBlessings = true;
    // Raised by hand, without a shop. No frame is stepped before the check, so the handler has to
    // act at once.
    IAPPurchaseHandler::RestorePurchasesFinished().Raise();
    for (const auto& blessing : save->Blessings) EXPECT_TRUE(blessing->IsActive());
}

TEST_F(BlessingsServiceTest, AnotherAccountHasItsOwnTimers) {
    service->ActivateBlessing(speed);
    const auto timers = GetData<TimerSave>();
    // The other account's record knows a single timer, whose key ends with the index of the
    // blessing it belongs to, 2.
    timers->NewTimers = {{"BlessingsData_2_", {Timer::ToBinary(Clock::UtcNow() + TimeSpan::FromMinutes(5))}}};
    save->Blessings.pop_back();  // its record is older than the last blessing
    OmbrikDataConfigurator().OnDataLoaded(true);
    // Its timer is not among those of the new record, so the blessing of the account before must
    // not go on.
    EXPECT_FALSE(speed.IsActive());
    BlessingData& health = *save->Blessings[2];
    ASSERT_TRUE(health.IsActive());
    EXPECT_EQ(health.Timer, Timer::TryGet("BlessingsData_2_"));
    save->UnlimitedBlessings = true;
    health.Timer->Complete();
    EXPECT_TRUE(health.IsActive()) << "it begins again, though another session has begun it";
}

TEST_F(BlessingsServiceTest, AClockThatIsAheadEndsNone) {
    const LoopbackServer network([](const auto&) {
        return LoopbackServer::Answer("200 OK", "", "Date: Fri, 09 Jan 2026 12:00:00 GMT\r\n");
    });
    Preferences::SetText("TimeServers", network.Url());
    for (const int hour : {12, 14}) {
        // Ends the fixture's own game, so its members no longer fit; the service is fetched again
        // after each start.
        Engine::Reset();
        Clock::ReplaceUtc([hour] { return DateTime(2026, 1, 9, hour, 0, 0); });
        Scenes::Load("Boot");
        // The main scene alone is not enough: the time has to have come from the server, too,
        // which answers 12:00 in both passes while the device says 14:00 in the second.
        ASSERT_TRUE(
            StepUntil([] { return Scenes::Find("MainScene") && Realtime::Source().IsInitialized(); }));
        const auto blessings = GetBlessingsService();
        if (hour == 12) blessings->ActivateSpeedBlessing();
        EXPECT_GT(blessings->GetBlessingIncreaseMultiplier(BlessingType::Speed), 1) << hour;
        // Puts the blessing on the disk, where the second start has to find it.
        StepUntil([] { return NakamaManager::Instance()->SavePendingDataNow(); });
    }
    // Preferences outlast a reset of the engine, so the address would otherwise stay for later
    // tests.
    Preferences::Delete("TimeServers");
}

}  // namespace
}  // namespace ombrik

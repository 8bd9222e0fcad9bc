/*
 * Checks how the targeting service chooses whom a unit walks to and whom it attacks, and how
 * damage is booked in advance so that blows are not wasted. The fixture places one allied searcher
 * at the origin and lets tests add enemies by place and category. Overkill avoidance and the
 * targeting mode are switched through the configuration object that the fixture holds. Tests step
 * a frame between a change and the next choice.
 */
#include "battlefield/targeting/TargetingService.h"

#include "battlefield/units/TroopStatsModule.h"
#include "framework/RemoteConfigService.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class TargetingServiceTest : public BattlefieldTest {
protected:
    Ref<TroopController> Enemy(float x, TargetCategory category) {
        const auto unit = ReleaseDummy(false, {x, 0, 0});
        unit->TargetCategory = category;
        return unit;
    }
    // The frame step comes first so that units added or changed since the last call are taken into
    // account.
    Ref<TroopController> Choose() {
        Engine::Step(Frame);
        return service->SelectMovementTarget(*unit);
    }

    const Ref<TargetingService> service = GetTargetingService();
    const Ref<TargetingConfig> config = GetRemoteConfiguration<TargetingConfig>();
    const Ref<TroopController> unit = ReleaseDummy(true, {});
};

TEST_F(TargetingServiceTest, LikesItsIdealTargetsBeforeNearerOnesAndTowersLast) {
    unit->IdealTargetMask = TargetCategory::SUPPORT;
    EXPECT_FALSE(Choose());
    const auto tower = Enemy(1, TargetCategory::TOWER);
    // A tower is the last choice but still a choice when nothing else is there. Later near at 2 is
    // preferred to it, though the tower at 1 is closer.
    EXPECT_EQ(Choose(), tower);
    const auto far = Enemy(3, TargetCategory::MELEE), near = Enemy(2, TargetCategory::MELEE);
    Enemy(-1, TargetCategory::SUPPORT);  // behind the searcher
    EXPECT_EQ(Choose(), near);

    // The same lock serves the calls below, so each result also depends on the target held from
    // the call before.
    TargetLock lock;
    const auto resolve = [&](float range) {
        Engine::Step(Frame);
        return lock.Resolve(service->GetSnapshot(false), service->CreateUnitAttackQuery(*unit, range, false));
    };
    EXPECT_EQ(resolve(2), near);
    const auto healer = Enemy(4, TargetCategory::SUPPORT);
    EXPECT_EQ(resolve(2), near);  // the other one is out of reach
    // With a reach of 4 the healer counts, and the lock gives up a target that is still valid for
    // a better one.
    EXPECT_EQ(resolve(4), healer);
    // Once the healer changes sides he is no longer an enemy, so the lock must let go of him.
    healer->ChangeSide(true);
    EXPECT_EQ(resolve(4), near);
    EXPECT_TRUE(far);
}

TEST_F(TargetingServiceTest, BooksDamageSoThatOthersPassOverTheDoomed) {
    const auto near = Enemy(1, TargetCategory::MELEE), far = Enemy(2, TargetCategory::MELEE);
    // While the avoidance is off, Book gives back nothing.
    EXPECT_FALSE(service->Book(near, 100));
    config->IsOverkillAvoidanceEnabled = true;
    // A negative amount counts as damage just as the positive one below does. The booking lasts as
    // long as the returned handle, so it must be kept in a variable.
    auto booking = service->Book(near, -100);
    EXPECT_EQ(Choose(), far);
    const auto other = service->Book(far, 100);
    EXPECT_EQ(Choose(), near);  // all are doomed, so the nearest is chosen
    // Dropping the handle takes its damage off the target again.
    booking = nullptr;
    EXPECT_EQ(near->HealthController->BookedDamage(), 0);
}

TEST_F(TargetingServiceTest, BooksWhatAUnitIsSwingingFor) {
    config->IsOverkillAvoidanceEnabled = true;
    const auto target = Enemy(0.5f, TargetCategory::MELEE);
    // With so much health the target outlives the blow, and the exact comparisons below can tell
    // when it lands.
    target->HealthController->Initialize(1e6);
    Release(true, {0, 0, 0});
    const auto health = [&] { return target->HealthController->Health(); };
    const auto booked = [&] { return target->HealthController->BookedDamage(); };
    // Waits frame by frame, at most 60, for the swing to begin. The damage must be booked by then,
    // with the health still untouched.
    for (int frame = 0; frame < 60 && booked() == 0; ++frame) Wait(Frame);
    const double expected = booked();
    EXPECT_GT(expected, 0);
    EXPECT_EQ(health(), 1e6);
    for (int frame = 0; frame < 60 && health() == 1e6; ++frame) Wait(Frame);
    // The blow takes at least what was booked, and the booking is gone once it has landed.
    EXPECT_LE(health(), 1e6 - expected);
    EXPECT_EQ(booked(), 0);
}

TEST_F(TargetingServiceTest, LeadsUnitsWhenItIsToldTo) {
    config->UnitTargetingMode = UnitTargetingMode::IDEAL;
    const auto fighter = Release(true, {-1, 0, 0});
    fighter->IdealTargetMask = TargetCategory::SUPPORT;
    Enemy(0.5f, TargetCategory::MELEE);
    const auto healer = Enemy(3, TargetCategory::SUPPORT);
    Wait(0.1);
    // The melee enemy stands 1.5 away and the healer 4, so going by distance alone would give the
    // other one.
    EXPECT_EQ(fighter->TargetEnemy, healer);
}

}  // namespace
}  // namespace ombrik

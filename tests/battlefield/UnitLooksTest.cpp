/*
 * Runs small battles on a headless display and checks how units look: status icons, shadows,
 * contours, health bars, flying numbers, remains and the order in which sprites are drawn. A test
 * releases units or effects, mostly lets time pass with Wait, and then reads the scene objects
 * that the battle has changed. Several tests compare two places of a unit: its Position, which the
 * rules use, and the Aside of its SortingGroup, which shifts just the picture. Where the result
 * depends on how a crowd is drawn apart, Random::Looks is seeded before the units are released.
 */
#include "battlefield/statuses/StatusDisplayerContainer.h"

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/effects/Remains.h"
#include "battlefield/effects/SparseParticles.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/stage/FieldCover.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/units/FallingTroopController.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopContour.h"
#include "battlefield/units/TroopHealthController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "battlefield/units/TroopView.h"
#include "common/pooling/ResourceManager.h"
#include "framework/sequences/SequenceService.h"
#include "platform/data/Random.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Painter.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Particles.h"
#include "platform/sound/AudioOutput.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/RectTransform.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

// As the first base of the fixture it is constructed before BattlefieldTest and destroyed after
// it, so the display is open for as long as the battlefield exists. The size matters to the tests
// that count pixels.
struct OpenDisplay {
    OpenDisplay() { Display::Open({.Width = 90, .Height = 160, .IsHeadless = true}); }
    ~OpenDisplay() { Display::Close(); }
};

// Parts of units that only exist with a display.
class UnitLooksTest : public OpenDisplay, public BattlefieldTest {
protected:
    // "1" for each icon that is shown and "0" for each that isn't, in the order of their statuses.
    std::string Shown() const {
        // An icon that waits for its turn remains a child of "Statuses" and has just its own first
        // child switched off, so the length of the text is the number of icons, seen or not.
        std::string shown;
        for (const auto& icon : unit->Owner()->Find("Statuses")->Children())
            shown += icon->Children().front()->IsActive() ? "1" : "0";
        return shown;
    }

    static bool IsHidden(const Ref<TroopController>& unit) {
        return unit->Owner()->GetComponent<SortingGroup>()->IsHidden;
    }

    // Members are initialised after the bases, so display and battlefield are ready when this unit
    // is released. The test framework builds a new fixture for each test, which therefore gets a
    // fresh unit.
    const Ref<TroopController> unit = ReleaseDummy(true, {});
};

TEST_F(UnitLooksTest, StatusesOfAKindTakeTurnsBesideThoseOfAnother) {
    // With a duration of -1 it doesn't run out: it is still there after the 2 seconds of the other
    // one and goes when it is removed below.
    const auto slow = std::make_shared<Status>(StatusType::SLOW, -1.0f);
    unit->AddStatus(std::make_shared<Status>(StatusType::SLOW, 2.0f));
    unit->AddStatus(slow);
    Wait(0.1);
    // Two statuses of one kind share one place. The newer one is seen first, and half a second
    // later it is the turn of the older.
    EXPECT_EQ(Shown(), "01");
    Wait(0.5);
    EXPECT_EQ(Shown(), "10");
    const auto bar = unit->HealthController->HealthBar()->Owner()->FindBelow("HealthImage");
    const auto color = [&] { return bar->GetComponent<SpriteRenderer>()->Color(); };
    const Color own = color();
    unit->AddStatus(std::make_shared<PossessionStatus>(false, 1));
    Wait(0.1);
    // The third icon is of another kind, so it is seen together with whichever SLOW has its turn.
    EXPECT_EQ(Shown(), "101");
    EXPECT_NE(color(), own);
    // By now 2.7 seconds have passed since the first SLOW, which had 2, and 2.1 since the
    // possession, which had 1. Just the endless SLOW is left, and the bar has its own colour
    // again.
    Wait(2);
    EXPECT_EQ(Shown(), "1");
    EXPECT_EQ(color(), own);
    const auto other = std::make_shared<Status>(StatusType::SLOW, -1.0f);
    unit->AddStatus(other);
    Wait(0.1);
    EXPECT_EQ(Shown(), "01");
    // The icon that remains has to be shown at once and not when its next turn would come, or
    // there would be a gap with nothing to see.
    unit->RemoveStatus(other);  // which was the one that is seen
    Wait(0.1);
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
    // No time has passed since the status was added, so the text must be set along with it.
    // Seconds are rounded up: 2.5 gives 3, and the 0.5 left after two more seconds gives 1.
    EXPECT_EQ(text->GetText(), "3");
    Wait(2);
    EXPECT_EQ(text->GetText(), "1");
    Wait(0.6);
    // After 2.6 seconds the status is over and its icon destroyed, which turns this reference
    // false. The text was below it, so it mustn't be read from here on.
    EXPECT_FALSE(icon);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// As when the player leaves a fight in the middle of a blow.
TEST_F(UnitLooksTest, ABlowMayEndAfterTheUnitHasLostItsAnimator) {
    unit->AnimationController->StopHand();
    Destroy(unit->AnimationController->Animator());
    // Gives whatever StopHand has left pending the time to run without an animator. An exception
    // there would end up in the log, which is why the log is examined.
    Wait(0.3);
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(UnitLooksTest, AShadowLiesOnTheGroundAfterAnyNumberOfHops) {
    const auto bunny = Release(true, {-4, 0.5f, 0}, "SnowBunny");
    Wait(3);
    // Ends the hopping, and the second that follows lets a hop that has begun come down. In the
    // air the shadow would rightly be apart from the bunny.
    bunny->MovementController->AddMovementBlocker(this);
    Wait(1);
    // Makes sure that the bunny has come more than 1 forward from -4. One that had stayed where it
    // was would pass the check of the shadow without a hop.
    EXPECT_GT(bunny->Owner()->Position().X, -3);
    EXPECT_NEAR(bunny->Owner()->Find("Shadow")->Position().Y, bunny->Owner()->Position().Y, 0.01f);
}

// In the tower it comes down with its floor.
TEST_F(UnitLooksTest, AKeepTakesItsShadowAlong) {
    const auto keep = Release(false, {2, 14, 0}, "Structure");
    // Lets the shadow find its place at the height of 14 first. If it then kept that height
    // instead of following its owner, the last check would fail.
    Wait(0.1);
    keep->Owner()->SetPosition({2, 0, 0});
    Wait(0.1);
    EXPECT_NEAR(keep->Owner()->Find("Shadow")->Position().Y, 0, 0.01f);
}

TEST_F(UnitLooksTest, UnitsOnOneSpotAreSeenBesideEachOther) {
    std::vector<Ref<TroopController>> crowd;
    for (int i = 0; i < 8; ++i) {
        crowd.push_back(Release(true, {-2, 0, 0}, "Caveman"));
        crowd.back()->MovementController->AddMovementBlocker(this);
    }
    Wait(2);
    std::vector<float> seen;
    for (const auto& caveman : crowd) {
        const Vec2 aside = caveman->Owner()->GetComponent<SortingGroup>()->Aside;
        EXPECT_EQ(caveman->Owner()->Position().X, -2);  // for the rules nobody has moved
        seen.push_back(aside.X);
    }
    // Nobody's Position has changed, so this spread comes from the drawing alone: the outermost
    // two of the eight are seen more than 0.8 apart.
    EXPECT_GT(std::ranges::max(seen) - std::ranges::min(seen), 0.8f);
    // Fetched before the kill, since the smoke has to be followed after its unit has died. It must
    // rise at -2 plus the shift of the picture, not at -2 where the rules have the unit.
    const auto smoke = crowd.front()->Owner()->Find("Death");
    crowd.front()->HealthController->KillThis();
    Wait(0.15);
    EXPECT_NEAR(smoke->Position().X, -2 + seen.front(), 0.1f);  // where it was seen
}

TEST_F(UnitLooksTest, InAGreatCrowdSomeStandForThoseWhomTheyWouldCover) {
    std::vector<Ref<TroopController>> crowd;
    // Fills the crowd up to a total, so hidden(40) after hidden(8) adds 32. Then it lets the crowd
    // settle for two seconds and counts those who aren't drawn.
    const auto hidden = [&](int size) {
        while (std::ssize(crowd) < size) {
            crowd.push_back(Release(true, {-2, 0, 0}, "Caveman"));
            crowd.back()->MovementController->AddMovementBlocker(this);
        }
        Wait(2);
        return std::ranges::count_if(crowd, IsHidden);
    };
    EXPECT_EQ(hidden(8), 0);
    EXPECT_GT(hidden(40), 10);
    EXPECT_FALSE(IsHidden(crowd.back()));  // whoever lands is seen
    const auto enemy = Release(false, {-2, 0, 0}, "Caveman");
    enemy->MovementController->AddMovementBlocker(this);
    // Called for the 20 further units and the two seconds; the count doesn't matter here. A single
    // enemy must stay visible although 60 of the other side stand on his spot.
    hidden(60);
    EXPECT_FALSE(IsHidden(enemy));
}

TEST_F(UnitLooksTest, NobodyInAFightingCrowdFlickers) {
    Random::Looks().Seed(1);  // which draws the crowd apart
    const auto boss = Release(false, {3, 0, 0}, "WolfBoss");
    // Keeps the boss alive, so that the fight and the pushing go on through all the frames that
    // are watched.
    boss->HealthController->Damageable = false;
    std::vector<Ref<TroopController>> crowd;
    // They stand from -4 to -2.05 across, in two runs of 20 that go from -1 to 0.9 in height:
    // number 20 starts again at -1, but at -3 across.
    for (int i = 0; i < 40; ++i)
        crowd.push_back(
            Release(true, {-4 + 0.05f * static_cast<float>(i), 0.1f * static_cast<float>(i % 20) - 1, 0}));
    Wait(2);
    constexpr int blink = 12;  // frames
    // Starting at -12 keeps the first change from counting as a blink, even in frame 0: 0 - (-12)
    // is 12, which isn't below 12. That matters because isHidden starts as false for all, also for
    // those hidden already.
    std::vector<int> changedAt(crowd.size(), -blink);
    std::vector<bool> isHidden(crowd.size());
    int blinks = 0;
    for (int frame = 0; frame < 120; ++frame) {
        for (std::size_t i = 0; i < crowd.size(); ++i) {
            if (isHidden[i] == IsHidden(crowd[i])) continue;
            isHidden[i] = !isHidden[i];
            // The exchange stores this frame and returns that of the previous change. Someone who
            // is hidden in frame 30 and seen again in frame 35 adds one blink, as 5 is below 12.
            blinks += frame - std::exchange(changedAt[i], frame) < blink;
        }
        Wait(Frame);
    }
    // Without this a crowd in which nobody is hidden would pass, since it can't blink either.
    EXPECT_GT(std::ranges::count(isHidden, true), 10);
    EXPECT_LT(blinks, 12);
}

TEST_F(UnitLooksTest, HealingNumbersOfACrowdDontGrowIntoATower) {
    Random::Looks().Seed(1);  // which draws the crowd apart
    std::vector<Ref<TroopController>> crowd;
    for (int i = 0; i < 12; ++i) crowd.push_back(ReleaseDummy(true, {-2, 0, 0}));
    Wait(0.1);
    for (const auto& one : crowd) {
        // Healing needs a wound: 50 leaves room for the 20 here and the 7 further down.
        one->HealthController->DamageThis(50);
        one->HealthController->HealThis(20, false, true);
    }
    const auto numbers = std::ssize(Scenes::FindAll<FlyingNumber>());
    // Twelve healings in one moment share numbers, so there must be fewer numbers than units, but
    // not a single one for all.
    EXPECT_GT(numbers, 1);
    EXPECT_LT(numbers, 9);  // in which lanes they stand is chance

    Wait(0.6);
    for (const auto& one : crowd) one->HealthController->HealThis(7, false, true);
    const auto shown = Scenes::FindAll<FlyingNumber>();
    const auto isNew = [](const auto& number) {
        return number->Owner()->template GetComponentInChildren<WorldText>()->GetText() == "7";
    };
    // If 5 numbers were there and 3 have joined them, 8 are found and 8 - 5 = 3 must read "7". The
    // older ones must still exist for this to work out, and a new one that had added up two
    // healings would read "14" and be missing.
    EXPECT_EQ(std::ranges::count_if(shown, isNew), std::ssize(shown) - numbers) << "older ones have changed";
}

TEST_F(UnitLooksTest, OfACrowdThatIsHealedAtOnceOnlySomeHaveLeaves) {
    for (int i = 0; i < 12; ++i)
        Instantiate(Assets::Load<SceneObject>("battle/effects/Leaves"), {0.3f * static_cast<float>(i), 0, 0},
                    {});
    const auto leaves = Scenes::FindAll<SparseParticles>();
    // All twelve effects are found, with or without particles. They are counted in the moment of
    // their creation, so it must be settled by then which three have leaves.
    EXPECT_EQ(std::ranges::count_if(
                  leaves,
                  [](const auto& one) {
                      return one->Owner()->template GetComponent<ParticleSystem>()->ParticleCount() > 0;
                  }),
              3);
}

TEST_F(UnitLooksTest, HealingIsAddedUpOnlyWhileItGoesOn) {
    // Heals and reads the number that is last in the list, which has to be the latest. The list
    // mustn't be empty, as back() of an empty one is undefined.
    const auto shown = [this](double healing) {
        unit->HealthController->HealThis(healing, false, true);
        return Scenes::FindAll<FlyingNumber>()
            .back()
            ->Owner()
            ->GetComponentInChildren<WorldText>()
            ->GetText();
    };
    // The wound is large enough for three healings of 10, and the two seconds keep the number of
    // the damage out of the way.
    unit->HealthController->DamageThis(90);
    Wait(2);
    EXPECT_EQ(shown(10), "10");
    EXPECT_EQ(shown(10), "20");
    // A pause of this length ends the sum: the next healing starts at 10 again, where 30 would
    // mean that it was still being added up.
    Wait(2);
    EXPECT_EQ(shown(10), "10");
}

TEST_F(UnitLooksTest, HeavyFeetAreHeardOnceAStride) {
    const auto feet = Instantiate(Assets::Load<SceneObject>("battle/effects/Footsteps"));
    int steps = 0;
    // Receives the clips in place of the real output. It refers to a local variable, so it has to
    // be taken back before the test ends.
    AudioOutput::TakeOver([&](const AudioClip&) { ++steps; });
    for (float place = 0; place < 2; place += 0.05f) {
        feet->SetPosition({place, 0, 0});
        Wait(0.1);
    }
    AudioOutput::TakeOver(nullptr);
    // The feet have gone almost 2 in small moves of 0.05, which makes a stride about 0.5 long.
    // Sounds that went by time or by moves would give another count.
    EXPECT_EQ(steps, 4);
}

TEST_F(UnitLooksTest, ABossWhomBlowsDriveBackIsSeenAllTheSame) {
    const auto boss = Release(false, {0, 0, 0}, "WolfBoss");
    // Otherwise he would walk on from the places where he is put below, and the comparison of his
    // Position with the edge would fail.
    boss->MovementController->AddMovementBlocker(this);
    Wait(0.5);
    const float edge = CameraManager2D::Instance()->Field().Max().X;
    boss->Owner()->SetPosition({edge, 0, 0});
    Wait(1);
    // At the right edge of the field his picture is drawn more than 1 further left.
    EXPECT_LT(CrowdView::AsideOf(*boss->Owner()).X, -1);
    EXPECT_EQ(boss->Owner()->Position().X, edge);  // for the rules he is where they threw him

    const Rect picture = CameraManager2D::Instance()->Cam()->Bounds();
    boss->Owner()->SetPosition({picture.X, 0, 0});  // and at the castle
    Wait(1);
    for (const auto& part : boss->Owner()->Find("Tilt")->GetComponentsInChildren<SpriteRenderer>()) {
        // A renderer without a sprite shows nothing, so its bounds say nothing about what is cut
        // off. The others may reach over the left edge of the picture by less than 0.3.
        if (part->Sprite())
            EXPECT_GT(part->Bounds().X + CrowdView::AsideOf(*boss->Owner()).X, picture.X - 0.3f);
    }
    const auto body = boss->Owner()->Find("Tilt");
    // Until he dies the shift is applied in drawing and has to be added by hand. With his death it
    // must become part of the real position at once, or the body would jump; so there is no Wait
    // after the kill.
    const float seen = body->Position().X + CrowdView::AsideOf(*boss->Owner()).X;
    boss->HealthController->InstantKillThis();
    EXPECT_NEAR(body->Position().X, seen, 0.01f) << "he falls where he was seen";
}

TEST_F(UnitLooksTest, AContourLiesBelowItsArmyAndAboveTheEnemiesBehindIt) {
    Random::Looks().Seed(1);  // which draws them apart
    const auto caveman = ReleaseDummy(true, {0, -1, 0});
    ReleaseDummy(true, {0, -0.5f, 0});
    // The wait is part of the reading, because the layers are given anew after a unit has been
    // released.
    const auto layerOf = [&](const auto& one) {
        Wait(0.1);
        return one->Owner()->Find("Contour")->template GetComponent<SortingGroup>()->SortingOrder();
    };
    EXPECT_LT(layerOf(caveman), -2500);
    // A smaller height is nearer to the viewer, so this enemy stands in front of the two. His
    // contour has to come above them, while that of the caveman lay far below.
    const auto enemy = ReleaseDummy(false, {0, -1.25f, 0});
    EXPECT_EQ(layerOf(enemy), 1001);

    const auto isGreen = [](const auto& one) {
        const auto contour = one->Owner()->Find("Contour")->template GetComponent<TroopContour>();
        // Draws the contour alone, at 40 pixels per unit, with the height turned over and the
        // origin in the middle of the 90 by 160 pixels. The caveman at (0, -1) lands on (45, 120).
        contour->Draw(Display::BeginFrame({}), Affine{{40, 0}, {0, -40}, {45, 80}});
        Display::EndFrame();
        const Bitmap picture = Display::LastFrame();
        // One index runs through all pixels, row by row: at a width of 90, index 91 is column 1 of
        // row 1. One pixel of exactly the colour of allies is enough.
        for (int i = 0; i < picture.Width() * picture.Height(); ++i) {
            if (picture.At(i % picture.Width(), i / picture.Width()) == TroopContour::AllyColor) return true;
        }
        return false;
    };
    EXPECT_TRUE(isGreen(caveman));
    EXPECT_FALSE(isGreen(enemy));
}

TEST_F(UnitLooksTest, WhoeverIsThrownFadesOnlyWhereHeWouldHideABoss) {
    Release(false, {2, 0, 0}, "WolfBoss")->MovementController->AddMovementBlocker(this);
    ReleaseDummy(false, {-4, 0, 0});
    // At 2 the boss stands behind the thrown unit, which fades to a quarter. At -4 there is just
    // an ordinary enemy, and it stays opaque.
    for (const auto& [x, alpha] : {std::pair{2.0f, 0.25f}, {-4.0f, 1.0f}}) {
        const auto thrown = Assets::Load<ScriptableTroop>("battle/troops/Caveman")
                                ->InstantiateAndInitializeFallingTroop(true, 100, 1, 1, SuperHyperTier::None);
        // Longer than the half second of waiting, so that the unit is still over the place where
        // it was put when its alpha is read.
        thrown->OverrideVelocityProfile({.DelayTimer = 2});
        thrown->Owner()->SetPosition({x, 1, 0});
        EXPECT_GT(thrown->Owner()->GetComponentsInChildren<SpriteRenderer>().size(), 1u)
            << "he has lost his weapon";
        Wait(0.5);
        EXPECT_EQ(thrown->Owner()->Find("Body")->GetComponent<SpriteRenderer>()->Alpha(), alpha) << x;
    }
}

TEST_F(UnitLooksTest, WhoeverIsFoughtIsSeenBeforeTheGreatOnesWhoWouldHideHim) {
    const auto orderOf = [](const auto& one) {
        return one->Owner()->template GetComponent<SortingGroup>()->SortingOrder();
    };
    const auto golem = Release(true, {0, -1, 0}, "ForestGolem");
    const auto behind = ReleaseDummy(false, {0, 0, 0}), aside = ReleaseDummy(false, {3, 0, 0});
    Wait(0.1);
    // The golem stands nearer, at -1 against 0, and by depth alone would be drawn over the enemy.
    // The one at 3 is out of his reach and keeps the order 0.
    EXPECT_GT(orderOf(behind), orderOf(golem));
    const auto contour = behind->Owner()->Find("Contour")->GetComponent<SortingGroup>();
    EXPECT_LT(contour->SortingOrder(), orderOf(behind));
    EXPECT_EQ(orderOf(aside), 0);
    const auto boss = Release(false, {-3, 1, 0}, "WolfBoss"), before = ReleaseDummy(true, {-3, -1, 0});
    Wait(0.1);
    // The same with the sides exchanged: the boss stands further back, at 1 against -1, and is
    // still drawn over the small unit before him.
    EXPECT_GT(orderOf(boss), orderOf(before));
}

TEST_F(UnitLooksTest, WhatIsLeftOfAKeepOrABossLiesThereUntilTheFightIsOver) {
    for (const auto& [giant, liesBeforeAll] : {std::pair("Structure", false), {"WolfBoss", true}}) {
        Release(false, {2, 0, 0}, giant)->HealthController->KillThis();
        Wait(3);
        // Finds the right remains in the second round only because those of the first are gone by
        // then, which the end of the loop checks.
        const auto remains = Scenes::FindFirst<Remains>();
        ASSERT_TRUE(remains) << giant;
        GameStateManager::Instance()->SetGameState(GameState::Transition);  // a floor of the tower further
        Wait(1.1);
        ASSERT_TRUE(remains) << giant;
        // The tallest part stands for the whole picture. Its bounds are compared before and after
        // the move, as parts that were drawn at a fixed place would stay behind.
        const auto picture = std::ranges::max(remains->Owner()->GetComponentsInChildren<Renderer>(), {},
                                              [](const auto& part) { return part->Bounds().Height; });
        EXPECT_EQ(remains->Owner()->GetComponent<SortingGroup>()->SortingOrder() > 2000, liesBeforeAll)
            << giant;
        const float height = picture->Bounds().Y;
        remains->Owner()->SetPosition(remains->Owner()->Position() + Vec3{0, -5, 0});  // with that floor
        EXPECT_NEAR(picture->Bounds().Y, height - 5, 0.01f) << giant;
        // Unlike the transition before, this state ends the fight, and now the remains must go.
        GameStateManager::Instance()->SetGameState(GameState::Store);
        Wait(1.1);
        EXPECT_FALSE(remains) << giant;
        // The next giant has to fall in a fight again, or its remains would not be kept.
        GameStateManager::Instance()->SetGameState(GameState::Combat);
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(UnitLooksTest, ABeastIsLargerThanItsLikeUntilItCalmsDown) {
    // Two of a kind, so that the size is measured against a unit that has landed in the same way
    // and not against a fixed number.
    const auto like = ReleaseDummy(true, {3, 0, 0}), beast = ReleaseDummy(true, {-3, 0, 0});
    const auto sizeOf = [](const auto& unit) { return unit->Owner()->Find("Tilt")->LocalScale().X; };
    beast->ActivateBeastMode();  // as soon as it lands
    Wait(1);
    EXPECT_FLOAT_EQ(sizeOf(beast), TroopContour::BeastSize * sizeOf(like));
    // One second has passed already, so this ends about a second after the beast has calmed down.
    Wait(TroopController::BEAST_MODE_DURATION);
    EXPECT_FLOAT_EQ(sizeOf(beast), sizeOf(like));
}

TEST_F(UnitLooksTest, ACriticalBlowHasOneStarHoweverManyItHits) {
    const auto other = ReleaseDummy(true, {1, 0, 0});
    const auto stars = [] {
        return ResourceManager::Instance()->GetObjectReferenceList("DamageNumberCrit").size();
    };
    for (const std::size_t expected : {1, 2}) {
        // Both are struck without any time between, and together they may add one star. The second
        // round is a blow of its own and adds the second, while the first is still in the list.
        for (const auto& struck : {unit, other}) struck->HealthController->DamageThis(1, 2);
        EXPECT_EQ(stars(), expected);
        Wait(0.1);
    }
}

TEST_F(UnitLooksTest, WhoeverIsHitFlashesAtOnceAlsoInTheMiddleOfHisOwnBlow) {
    const auto caveman = Release(true, {-2, 0, 0}, "Caveman");
    const auto flash = [&] { return caveman->View->DisplaySprite->Properties().GetFloat("_FlashAmount"); };
    Wait(0.5);
    caveman->AnimationController->SetTrigger("Attack");
    // Puts the hit into the middle of the attack, whose animation mustn't keep the flash from
    // showing.
    Wait(0.1);
    caveman->HealthController->DamageThis(1);
    Wait(0.03);
    EXPECT_GT(flash(), 0.5f);
    Wait(0.2);
    // Exactly 0, so the flash has to be over and not merely faint 0.23 seconds after the hit.
    EXPECT_EQ(flash(), 0);
}

TEST_F(UnitLooksTest, WhoeverIsHitMayBeThrownAwayInTheSameMoment) {
    const auto thrower = Release(true, {-2, 0, 0}, "ZombieBrute"),
               victim = Release(false, {-1, 0, 0}, "Caveman");
    Wait(0.1);
    const auto& blackboard = thrower->AIModule->Parameters;
    // The action names its target as "victim" and looks it up on this blackboard, so it has to be
    // set before the sequence runs.
    blackboard->SetParameter(TroopParameter("victim"), victim);
    const auto skill = ReadJson<SkillData>(R"({"Actions": [{"$type": "YeetActionData", "YeetObjectId": "Grip",
        "TargetInput": "victim", "DirectionInput": [1, 0, 0], "ForceInput": 5, "YeetDuration": 1}]})");
    const LiveContext context{{thrower->AIModule.get(), thrower, thrower->StatsModule.get()}, blackboard};
    // Hides the log of the fixture and begins after the setup, so that just the hit and the throw
    // are judged.
    const LogCapture log;
    victim->HealthController->DamageThis(1);
    // Follows the hit without a Wait, so the throw begins while the victim has had no frame to
    // react to the damage.
    ombrik::Run(std::make_shared<ActionSequenceRunner>(skill.Actions, context, "test"));
    Wait(0.1);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(UnitLooksTest, AHealthBarFadesASecondAfterTheLastHit) {
    Wait(0.1);
    const auto bar = unit->HealthController->HealthBar()->Owner()->FindBelow("HealthImage");
    unit->EatMeat(2, 0);
    unit->HealthController->DamageThis(100);
    Wait(0.1);
    // Half is left after a loss of 100, so the bar has to measure against the 200 that the unit
    // has after eating.
    EXPECT_FLOAT_EQ(bar->LocalScale().X, 0.5f) << "of the health that it has since its meal";
    const auto alpha = [&] { return bar->GetComponent<SpriteRenderer>()->Alpha(); };
    // After 0.9 seconds the bar is still opaque and after 1.5 it is gone. The second round shows
    // that a hit brings it back and starts the time anew.
    for (int hits = 0; hits < 2; ++hits) {
        unit->HealthController->DamageThis(1);
        Wait(0.9);
        EXPECT_EQ(alpha(), 1);
        Wait(0.6);
        EXPECT_EQ(alpha(), 0);
    }
}

TEST_F(UnitLooksTest, ATowerThatStandsAgainIsSeenLikeTheFirstTime) {
    const auto tower =
        Assets::Load<ScriptableTroop>("run/towers/Player")
            ->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None, Vec3{-3, 0, 0})
            .As<SiegeTowerPlayer>();
    const auto ruin = tower->Owner()->FindBelow("Ruin");
    // The first round revives a tower that hasn't fallen yet, the second one that has. With 50 of
    // 100 health the bar must start at half and not be full.
    for (const float share : {1.0f, 0.5f}) {
        tower->ReviveStructure(100, 100 * share);
        Wait(0.1);
        EXPECT_FALSE(ruin->IsActive());
        // Asked for again in each round, as the tower may have another bar after it has fallen.
        const auto bar = tower->HealthController->HealthBar();
        ASSERT_TRUE(bar);
        EXPECT_FLOAT_EQ(bar->Owner()->FindBelow("HealthImage")->LocalScale().X, share);
        tower->HealthController->KillThis();
        Wait(0.2);
        EXPECT_TRUE(ruin->IsActive());
    }
}

TEST_F(UnitLooksTest, TheBarOfABossHangsBelowTheCountersOverTheField) {
    const auto boss = Release(false, {0, 0, 0}, "WolfBoss");
    boss->MovementController->AddMovementBlocker(this);
    Wait(0.1);
    boss->HealthController->DamageThis(1);
    // Waits until the bar has moved to its place and returns the upper edge of its frame in
    // pixels. The shift for the height at which the boss stands is added first, because the bounds
    // don't contain it.
    const auto bar = [&] {
        Wait(0.5);
        const auto frame = boss->HealthController->HealthBar()->Owner()->FindBelow("Frame");
        const Rect area = frame->GetComponent<SpriteRenderer>()->Bounds();
        const auto& camera = *CameraManager2D::Instance()->Cam();
        const float shift = camera.GroundShift(boss->Owner()->Position().Y);
        return camera.WorldToScreen({area.X, area.Max().Y + shift, 0});
    };
    const float height = bar().Y;
    const auto canvas = SceneObject::Create("Screen")->AddComponent<Canvas>();
    const auto counter = SceneObject::Create("Counter", canvas->Owner());
    const float edge = height - 5;  // in pixels, above the lower end of the screen
    // Covers the screen from that edge to the top. If the bar ended at 120 of 160 pixels, the edge
    // would be 115 and the lower anchor 115 / 160, about 0.72, so the bar has to give way by 5
    // pixels.
    counter->AddComponent<RectTransform>()->SetAnchors({0, edge / Display::Size().Y}, {1, 1});
    counter->AddComponent<FieldCover>();
    EXPECT_LE(bar().Y, edge + 0.5f);
    counter->SetActive(false);
    // A cover that is switched off no longer counts, and the bar must return to where it was.
    EXPECT_NEAR(bar().Y, height, 0.5f);
}

// In a run the main camera shows the board, far below the field.
TEST_F(UnitLooksTest, TheBarOfABossHangsOverHimWhateverTheMainCameraShows) {
    const auto table = SceneObject::Create("Table");
    table->AddComponent<Camera>();
    table->SetTag("MainCamera");
    table->SetPosition({0, -40, -10});
    // The field's camera loses the tag before the boss is released, so a bar that looked for the
    // main camera would find the one at -40 from the start and hang far from him.
    CameraManager2D::Instance()->Cam()->Owner()->SetTag("");
    const auto boss = Release(false, {2, 0, 0}, "WolfBoss");
    Wait(0.1);
    const float height =
        boss->HealthController->HealthBar()->Owner()->Position().Y - boss->Owner()->Position().Y;
    EXPECT_NEAR(height, boss->HealthController->TopObjectsOffset().Y, 0.01f);
    boss->HealthController->DamageThis(1);
    // Twice as long as it takes the bar of an ordinary unit to fade after a hit.
    Wait(3);
    const auto bar = boss->HealthController->HealthBar()->Owner()->FindBelow("HealthImage");
    EXPECT_EQ(bar->GetComponent<SpriteRenderer>()->Alpha(), 1) << "it has faded like those of others";
}

}  // namespace
}  // namespace ombrik

// Checks all gears and pieces: they have templates, are on a board of the showcase, and work.

#include <deque>
#include <set>

#include "battlefield/units/TroopHelper.h"
#include "board/gear/BoardGear.h"
#include "board/grid/Angles.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/IWorn.h"
#include "board/grid/ScriptableGridData.h"
#include "board/input/GearDeadzone.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/IceGearController.h"
#include "board/pieces/PieceText.h"
#include "board/pieces/SpecialSpellGears.h"
#include "board/production/GearSpawnerController.h"
#include "board/production/GearSpawnerReferenceContainer.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "debug/scenes/ReleaseCount.h"
#include "debug/scenes/Workshop.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/InfoPopup.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/records/LocalSaves.h"
#include "platform/content/Assets.h"
#include "platform/draw/Camera.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/input/Input.h"
#include "platform/motion/Particles.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "tests/Board.h"
#include "tests/LeftOnField.h"

namespace ombrik {

class ShowcaseTest : public BoardTest {
protected:
    // Counts up from Showcase1 until a number has no asset. With Showcase1, Showcase2 and
    // Showcase4 only the first two would be loaded, so the numbers must have no gap.
    static std::vector<Ref<ScriptableGridData>> Boards() {
        std::vector<Ref<ScriptableGridData>> boards;
        for (int i = 1; Assets::Exists("board/grids/Showcase" + std::to_string(i), "ScriptableGridData"); ++i)
            boards.push_back(Assets::Load<ScriptableGridData>("board/grids/Showcase" + std::to_string(i)));
        return boards;
    }
};

TEST_F(ShowcaseTest, ShowsAllGearsAndPieces) {
    std::set<std::string> shown;
    for (const auto& board : Boards()) {
        // One cell counts for its gear, its peg and its piece at once, and the set drops what is
        // repeated on other boards.
        for (const PegGears& cell : board->AllPegGears)
            shown.insert({NameOf(cell.Gear), cell.PegWord, cell.PieceWord});
    }
    std::set<std::string> missing;
    // Two lists are held against what the boards show: the words of BoardCells here, and the gear
    // assets below. Both put their gaps into one set, so that a single failure names everything
    // that is missing.
    for (const auto& [word, cell] : BoardCells::Shared()) {
        if (!shown.contains(word)) missing.insert(word);
    }
    for (const auto& gear : Assets::LoadAll<ScriptableGear>("items")) {
        // Siege towers are units, and dummies only stand for random gears.
        const bool isGear =
            !gear->ID.starts_with("SiegeTower") && gear->ID.find("Dummy") == std::string::npos;
        // A gear needs a controller as well as a place. If it is shown but has no controller it is
        // reported too, by its ID and not by the name that the boards use.
        if (isGear && !(gear->HasGearController() && shown.contains(NameOf(gear->Id))))
            missing.insert(gear->ID);
    }
    EXPECT_THAT(missing, testing::IsEmpty())
        << "each needs its line in board/Gears.json, and a place on one of board/grids/Showcase1 and so on";
}

TEST_F(ShowcaseTest, WorksInAFight) {
    for (const auto& board : Boards()) {
        Board().SpawnGrid(*board);
        Wait(0.3);
        // Each counter is built in place, and a deque doesn't move the elements it has when it
        // grows at its end, so ReleaseCount needn't be movable.
        std::deque<ReleaseCount> counts;
        for (const auto& gear : Board().GetAllGearsOnBoard()) {
            const auto spawner = gear.As<GearSpawnerController>();
            // A spawner without a requirement would release at each tick.
            if (spawner) EXPECT_GT(spawner->RequiredNumber(), 0.1f) << NameOf(gear->gearName);
            // Slow spawners aren't counted. At 0.2 releases a second the 40 seconds below have
            // room for about 8, which is enough to compare with a range.
            if (spawner && spawner->LastDisplayValue() > 0.2f) counts.emplace_back(*spawner);
        }
        // Keeps the loops below from passing merely because there was hardly anything to count.
        EXPECT_GT(counts.size(), 5u);
        const auto workshop = Scenes::FindAll<Workshop>().front();
        // What is on the field is noted before the fight and compared after it, so anything that
        // the fight leaves behind in the shop fails the test.
        const auto before = LeftOnField();
        workshop->Fight();
        // 1200 steps of a thirtieth of a second make 40 seconds. The counters have to look after
        // each step, so one long Wait wouldn't do.
        for (int frame = 0; frame < 40 * 30; ++frame) {
            Engine::Step(1.0 / 30);
            for (ReleaseCount& count : counts) count.Watch();
        }
        for (const ReleaseCount& count : counts) {
            const auto& spawner = count.Spawner();
            // A spawner may be gone or frozen by the end of the fight, and then nothing is asked
            // of it.
            if (!spawner || spawner->LockModule().IsFrozen()) continue;
            const std::string name = NameOf(spawner->gearName);
            // A spawner that is full and waits for its launch also counts as working, even if it
            // has released nothing.
            EXPECT_TRUE(count.Counted() > 0 || spawner->PendingLaunch()) << name;
            const auto [least, most] = count.Possible();
            // HasChanged only waives the range of possible counts. The check above still holds for
            // such a spawner.
            EXPECT_TRUE(count.HasChanged() || (least <= count.Counted() && count.Counted() <= most))
                << name << " releases " << count.Counted() << " times, not " << least << " to " << most;
        }
        workshop->Shop();
        Wait(4);
        EXPECT_EQ(LeftOnField(), before);
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
        EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    }
}

TEST_F(ShowcaseTest, AThawedIncomePaysAtEachVisitToTheShop) {
    Place("SpecialIncomeControlller");
    // The board only serves as the key of this freeze. The same pointer has to be given to
    // RemoveFreezeEnforcer below to lift it.
    GearAt(0, 0)->LockModule().AddFreezeEnforcer(&Board());
    const auto purse = GameWorldStatsManager::Instance();
    // Returns the coins gained while the event runs and in the 0.2 seconds after it, so that
    // visits and the thaw are measured alike.
    const auto income = [&](const auto& event) {
        const int before = purse->Coins();
        event();
        Wait(0.2);
        return purse->Coins() - before;
    };
    // A visit is a fight followed by the shop, so the game is in the Store state whenever one has
    // ended.
    const auto visit = [] {
        for (const GameState state : {GameState::Combat, GameState::Store}) {
            GameStateManager::Instance()->SetGameState(state);
            Wait(0.2);
        }
    };
    EXPECT_EQ(income(visit), 0);
    // Thawing must pay by itself: the state stays at Store, where the frozen visit before has left
    // it.
    EXPECT_GT(income([] { GearAt(0, 0)->LockModule().RemoveFreezeEnforcer(&Board()); }), 0);
    EXPECT_EQ(SaidOnBoard(), Localization::GetTranslation("l_specialIncomeHint"));
    EXPECT_EQ(income(visit), 3) << "not for the fight, too";
}

TEST_F(ShowcaseTest, AShieldTurnsAtEachVisitToTheShop) {
    Place("BlockedOne");
    const auto picture = GearAt(0, 0)->CurrentPeg()->Owner()->FindBelow("Shield");
    // Each pass checks one side and then plays a fight and a return to the shop, which turns the
    // shield by a quarter. Angles grow against the clock, so a turn from up to right goes from 0
    // to 270 degrees and the next one to 180.
    for (const auto& [side, angle] : {std::pair(MotionBlockDirection::Up, 0.0f),
                                      {MotionBlockDirection::Right, 270.0f},
                                      {MotionBlockDirection::Down, 180.0f}}) {
        EXPECT_EQ(GearAt(0, 0)->baseReferenceContainer->AllMotionBlockDirections, side);
        // Writing back the wear that it already has must not turn the shield a second time.
        Board().SetWear(Board().GetWear());  // as in a run that goes on
        EXPECT_NEAR(WrapAngle(picture->Rotation().ToEuler().Z), angle, 0.01f);
        for (const GameState state : {GameState::Combat, GameState::Store})
            GameStateManager::Instance()->SetGameState(state);
    }
}

TEST_F(ShowcaseTest, ACoinGearPaysNoMoreOftenInAFightWhenSpinnersHurry) {
    Place("Spinner ProductionSeven Coin");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto coins = GearAt(2, 0).As<GearSpawnerController>();
    // Eight rounds of 9 seconds make 72 seconds of fight with a burst after each, and still
    // exactly 3 payments are expected.
    for (int i = 0; i < 8; ++i) {
        Wait(9);
        Board().ActivateSpeedBurst(1, 1.5f);
    }
    EXPECT_EQ(coins->NumberOfReleases(), 3);
    // The two pictures take turns: Spent is seen once the payments of the fight are used up, and
    // the number comes back in the shop.
    const auto spent = coins->Owner()->FindBelow("Spent"), number = coins->Owner()->FindBelow("Production");
    EXPECT_TRUE(spent->IsActive() && !number->IsActive());
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.1);
    EXPECT_TRUE(!spent->IsActive() && number->IsActive());
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // Releases are counted on across fights, so the 6 below stands for 3 more. These 40 seconds
    // pass without any bursts.
    Wait(40);
    EXPECT_EQ(coins->NumberOfReleases(), 6) << "as much in each fight";
}

TEST_F(ShowcaseTest, APickaxeMinesItsStoneAlsoWhenThereIsNoEnemy) {
    Place("Spinner ProductionSeven Stone Spinner");
    const auto stone = GearAt(2, 0).As<GearStoneController>();
    stone->SetWear(1);
    EXPECT_TRUE(
        stone->Owner()->GetComponent<GearSpawnerReferenceContainer>()->FillSprite->Owner()->IsActive())
        << "its energy is seen on the picture that is shown";
    const int before = stone->NumMineRemaining();
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(12);
    EXPECT_LT(stone->NumMineRemaining(), before);
    stone->SetWear(0);
    // This pickaxe is made by hand and not released by the stone. It must outlast a moment while
    // the stone exists, and be gone a tenth of a second after the stone is destroyed.
    const auto late = Instantiate(Assets::Load<SceneObject>("battle/spells/PickAxe"));
    Wait(0.1);
    EXPECT_TRUE(late);
    Destroy(stone->Owner());
    Wait(0.1);
    // A reference turns false when its object has been destroyed, so this asks for the pickaxe
    // itself and not for its picture.
    EXPECT_FALSE(late) << "its stone has gone";
}

TEST_F(ShowcaseTest, ATapReleasesWhatIsFull) {
    Place("Spinner ProductionSeven TapAsteroid");
    const auto spawner = GearAt(2, 0).As<GearSpawnerController>();
    Scenes::FindAll<Workshop>().front()->Fight();
    // The test ends here if the spawner never fills up, because the refusals below would then
    // prove nothing.
    ASSERT_TRUE(StepUntil([&] { return spawner->PendingLaunch(); }));
    EXPECT_TRUE(spawner->Owner()->FindBelow("Prompt")->IsActive());
    EXPECT_EQ(spawner->NumberOfReleases(), 0);
    spawner->MergeModule().InitializeMergeTier(2);  // an equal gear of the player's was merged into it
    int thrown = 0;
    // The handler writes to the counter above. The connection is declared after it and is
    // therefore destroyed first.
    const ScopedConnection throws = GetNotificationService()->Subscribe(
        NotificationGameplay::EntitySpawned, [&](const NotificationEventData&) { ++thrown; });
    // The position is read at each tap, so the tap follows the gear to whatever holds it at the
    // time. The result is the total number of releases, not what this tap has added.
    const auto tap = [&] {
        const Vec3 place = Camera::Main()->WorldToScreen(spawner->Position());
        Input::Tap({place.X, place.Y});
        Wait(0.1);
        return spawner->NumberOfReleases();
    };
    // Kept because the gear goes back to this peg after its time on the table.
    const auto peg = spawner->CurrentPeg();
    // The launch is still pending when the gear leaves the peg, so it is the table alone that has
    // to hold it back.
    spawner->SetCurrentGearHolder(Scenes::FindFirst<GearDeadzone>());
    Wait(1);
    EXPECT_EQ(tap(), 0) << "thrown from the table";
    // The prompt is read right after the state is set, with no step in between, so the change
    // itself must leave it hidden.
    const auto prompts = [&](GameState state) {
        GameStateManager::Instance()->SetGameState(state);
        return spawner->Owner()->FindBelow("Prompt")->IsActive();
    };
    // Store has to come first. The second call then leaves the game in Combat, which the taps
    // below need.
    EXPECT_FALSE(prompts(GameState::Store) || prompts(GameState::Combat));
    spawner->SetCurrentGearHolder(peg);
    // The gear is on its peg again and in a fight, so only the popup stands between the tap and
    // the release. The same tap works once it is closed.
    Popup::New<InfoPopup>("over the board");
    Wait(1);
    EXPECT_EQ(tap(), 0) << "thrown through a popup";
    Popup::Close("over the board");
    Wait(1);
    EXPECT_EQ(tap(), 1);
    // One release of the merged gear throws two spells, so this count is 2 while the number of
    // releases is 1.
    EXPECT_EQ(thrown, 2);
    EXPECT_FALSE(spawner->PendingLaunch());
}

TEST_F(ShowcaseTest, ASpellThatFoundNobodyIsNotThrownFromTheTableInTheNextFight) {
    Place("Spinner ProductionSeven Missile");
    const auto spawner = GearAt(2, 0).As<GearSpawnerController>();
    GameStateManager::Instance()->SetGameState(GameState::Combat);  // without any enemies
    Wait(10);
    EXPECT_TRUE(spawner->PendingLaunch());
    GameStateManager::Instance()->SetGameState(GameState::Store);
    // The launch that still waits has to be part of the saved gear, although the fight is already
    // over.
    EXPECT_EQ(Board().Serialize(*spawner).Energy, 1000) << "an interrupted run would lose it";
    // Takes the gear off its peg without giving it another holder. The launch from the last fight
    // must not go off from there.
    spawner->SetCurrentGearHolder(nullptr);
    Scenes::FindAll<Workshop>().front()->Fight();
    Wait(3);
    EXPECT_EQ(spawner->NumberOfReleases(), 0);
}

TEST_F(ShowcaseTest, ASpellThatHasWaitedLongForEnemiesIsThrownOnce) {
    Place("Spinner ProductionSeven Missile");
    const auto spawner = GearAt(2, 0).As<GearSpawnerController>();
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // Ten seconds were enough to fill this spawner in the test before, so thirty leave time to
    // fill it more than once. Still only one spell may be thrown when an enemy comes.
    Wait(30);
    Assets::Load<ScriptableTroop>("battle/troops/Caveman")
        ->InstantiateAndInitializeTroop(false, 100, 1, 1, SuperHyperTier::None, {});
    Wait(0.5);
    EXPECT_EQ(spawner->NumberOfReleases(), 1);
}

TEST_F(ShowcaseTest, AMergedSpellIsTwoButNoneFollowsWhenTheFightIsOver) {
    for (const bool isOver : {false, true}) {
        Place("Spinner ProductionSeven Missile*2");
        int spells = 0;
        GearAt(2, 0).As<GearSpawnerController>()->OnObjectSpawned.Add(&Board(),
                                                                      [&](auto&, auto) { ++spells; });
        Scenes::FindAll<Workshop>().front()->Fight();
        // Stops at the first spell. The second one comes a little later, so a change to Store here
        // falls between the two and must cancel it.
        ASSERT_TRUE(StepUntil([&] { return spells > 0; }));
        if (isOver) GameStateManager::Instance()->SetGameState(GameState::Store);
        Wait(0.5);
        EXPECT_EQ(spells, isOver ? 1 : 2);
        // Ends the fight in the pass where it still goes on, so that each board is laid out from
        // the shop.
        Scenes::FindAll<Workshop>().front()->Shop();
        Wait(0.1);
    }
}

TEST_F(ShowcaseTest, ASpawnerSparklesUntilItReleases) {
    Place("Spinner ProductionFour Caveman");
    const auto spawner = GearAt(2, 0).As<GearSpawnerController>();
    Scenes::FindAll<Workshop>().front()->Fight();
    Wait(0.1);
    const auto sparks = spawner->Owner()->GetComponentsInChildren<ParticleSystem>();
    // The first particle system is what gathers before a release and the second what flies off at
    // it. They are told apart only by the order in which they are found below the spawner, so
    // changing that order in the template breaks this test.
    const auto shown = [&] { return std::pair(sparks.at(0)->IsAlive(), sparks.at(1)->IsAlive()); };
    EXPECT_EQ(shown(), std::pair(false, false));
    bool hasReleased = false;
    const ScopedConnection watch =
        spawner->OnObjectSpawned.Add(&Board(), [&](auto&, const auto&) { hasReleased = true; });
    auto before = shown();
    // The state is read before each wait, so when the loop ends it is the last one seen before the
    // release. The limit of 4000 waits, about 67 seconds, ends the loop if nothing is ever
    // released.
    for (int frame = 0; frame < 4000 && !hasReleased; ++frame) {
        before = shown();
        Wait(1.0 / 60);
    }
    EXPECT_EQ(before, std::pair(true, false));
    EXPECT_EQ(shown(), std::pair(false, true)) << "what flies off it";
}

TEST_F(ShowcaseTest, EffectorsChangeTheirRowInAFight) {
    const auto bonus = [](int y) {
        return GearAt(0, y).As<GearSpawnerController>()->ExternalProductionMultiplier();
    };
    const auto setState = [](GameState state) {
        GameStateManager::Instance()->SetGameState(state);
        Wait(0.1);
    };
    // The effector sits in row 0 only. Row 1 has the same gear and shows that the bonus doesn't
    // spread.
    Place("RowBoost+Caveman Spinner\nCaveman .");
    setState(GameState::Combat);
    EXPECT_EQ(bonus(0), 1.5f);
    EXPECT_EQ(bonus(1), 1);
    setState(GameState::Store);
    EXPECT_EQ(bonus(0), 1);

    Place("RowFreeze+Caveman Spinner\nCaveman .");
    for (const int frozen : {0, 1, 0}) {  // the frozen row moves on, and starts again after the last one
        setState(GameState::Combat);
        for (const int y : {0, 1}) EXPECT_EQ(GearAt(0, y)->LockModule().IsFrozen(), y == frozen);
        // The gray look must follow the freeze: the gear of row 0 is gray in the first and third
        // fight, and not in the second.
        EXPECT_EQ(GearAt(0, 0)->targetGrayscale, frozen == 0 ? 1 : 0);
        setState(GameState::Store);
        // The shop thaws both rows, but the effector must still remember which row comes next.
        for (const int y : {0, 1}) EXPECT_FALSE(GearAt(0, y)->LockModule().IsFrozen());
    }
}

TEST_F(ShowcaseTest, IceOfAnInterruptedRunHasItsCracks) {
    Place("IceCaveman .");
    const auto ice = Scenes::FindFirst<IceGearController>();
    // A picture is told by the names of its sprite objects, joined to one string. Three different
    // strings mean that none of the three wears looks like another.
    std::set<std::string> pictures;
    // 59 is the last wear that ice can have, as it breaks at 60.
    for (const int wear : {0, 30, 59}) {
        ice->SetWear(wear);
        std::string shown;
        for (const auto& part : ice->Owner()->GetComponentsInChildren<SpriteRenderer>())
            shown += part->Owner()->Name() + " ";
        pictures.insert(shown);
    }
    EXPECT_EQ(pictures.size(), 3u);
}

TEST_F(ShowcaseTest, IceBreaksAfterSixtyTurnsInFights) {
    Place("IceCaveman ProductionTwo Spinner");
    const auto ice = Scenes::FindFirst<IceGearController>();
    // The event of a rotation is raised by hand instead of waiting for the spinner, so the test
    // decides exactly how many turns the ice sees.
    const auto turn = [gear = GearAt(0, 0)](int times) {
        for (int i = 0; i < times; ++i) gear->RotationModule().OnGearRotated.Raise(*gear);
        Wait(0.1);
    };
    turn(60);
    EXPECT_EQ(ice->Wear(), 0) << "there is no fight";
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    turn(59);
    // The next line goes through this reference, so the test must stop if the ice has broken a
    // turn too early.
    ASSERT_TRUE(ice);
    EXPECT_TRUE(ice->Owner()->FindBelow("Nearly")->IsActive()) << "its last picture before it breaks";
    // The gear in the ice displays nothing so far, although a spinner is on the board. The last
    // check shows that only the ice kept it from working.
    EXPECT_EQ(GearAt(0, 0).As<GearSpawnerController>()->LastDisplayValue(), 0);
    // This is turn 60 of the fight. The 60 turns before the fight must not have counted, or the
    // ice would have broken earlier.
    turn(1);
    EXPECT_FALSE(ice);
    EXPECT_GT(GearAt(0, 0).As<GearSpawnerController>()->LastDisplayValue(), 0) << "it works at once";
}

TEST_F(ShowcaseTest, SpecialPegsDoWhatTheyWarnOf) {
    const auto data =
        BoardText::Read("Falling+Caveman Frosty+Caveman Power+Caveman Frosty+Caveman Power+Caveman");
    // The number counts from zero: 0 is the first fight, and 1 is what the text below announces as
    // wave 2.
    for (int x = 0; x < 3; ++x) data->AllPegGears[{x, 0}].PegInformation = "0";  // from the first fight on
    for (int x = 3; x < 5; ++x) data->AllPegGears[{x, 0}].PegInformation = "1";
    Board().SpawnGrid(*data);
    Wait(0.1);
    const auto falling = GearAt(0, 0), frosty = GearAt(1, 0), power = GearAt(2, 0);
    // The power peg works already in the shop before its fight, while the one for the second fight
    // still gives a factor of 1.
    EXPECT_EQ(power.As<GearSpawnerController>()->ExternalProductionMultiplier(), 2.5f);
    const auto later = GearAt(4, 0).As<GearSpawnerController>();
    EXPECT_EQ(later->ExternalProductionMultiplier(), 1);
    later->CurrentPeg().As<IWorn>()->SetWear(1);  // as when its fight comes
    EXPECT_EQ(later->ExternalProductionMultiplier(), 2.5f);
    EXPECT_FALSE(frosty->LockModule().IsFrozen());
    EXPECT_THAT(PieceText::About(*GearAt(3, 0)->CurrentPeg()), testing::HasSubstr("From wave 2 on"));
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(0.1);
    EXPECT_TRUE(frosty->LockModule().IsFrozen());
    EXPECT_FALSE(GearAt(3, 0)->LockModule().IsFrozen()) << "its time hasn't come";
    // The end of the wave alone changes neither peg: the frosty one stays frozen and the falling
    // one keeps its gear. It falls only on the return to the shop.
    GetNotificationService()->Notify(NotificationGameplay::WaveFinished, {});
    Wait(0.1);
    EXPECT_TRUE(frosty->LockModule().IsFrozen()) << "until somebody breaks its ice";
    EXPECT_TRUE(falling->CurrentPeg());
    GameStateManager::Instance()->SetGameState(GameState::FailGame);
    EXPECT_TRUE(falling->CurrentPeg()->Locked()) << "gears of a revive would fall at once";
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.1);
    // The peg itself must be gone from the board, not merely be empty.
    EXPECT_FALSE(Board().TryGetPegFromIndex({0, 0}));
    EXPECT_FALSE(falling->CurrentPeg());
    // The gear loses its peg at once, but its object may take up to six seconds to disappear.
    Wait(6);
    EXPECT_FALSE(falling);
    EXPECT_EQ(PieceText::About(*frosty->CurrentPeg()), "") << "it explains itself now";
    // A peg that is already at work hides its warning until it is tapped.
    const auto warning = frosty->CurrentPeg()->Owner()->FindBelow("WarningObject");
    EXPECT_FALSE(warning->IsActive());
    Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(frosty->Position())));
    Wait(0.1);
    EXPECT_TRUE(warning->IsActive());
    const auto picture = frosty->CurrentPeg()->Owner()->FindBelow("ActiveObject");
    // The frosty peg was tapped a tenth of a second before the loop and is tapped again about 0.4
    // seconds after that. If a nod took the scale of a moving picture as its resting scale, the
    // picture would not come back to exactly 1 below.
    for (const auto& gear : {power, frosty}) {  // it nods again before it has come to rest
        Input::Tap(Vec2::Of(Camera::Main()->WorldToScreen(gear->Position())));
        Wait(0.3);
    }
    EXPECT_TRUE(warning->IsActive());
    Wait(3);
    EXPECT_EQ(picture->LocalScale(), (Vec3{1, 1, 1}));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(ShowcaseTest, OnlyATapOnThePriceOfACageCostsDiamondsAndFreesItsGearAtOnce) {
    Place("Caveman CagedViking Spinner");
    GetWallet()->Add(ItemNames::Diamonds, 10);
    const double before = GetWallet()->GetAmount(ItemNames::Diamonds);
    const GearController& caged = *GearAt(1, 0);
    // The cage is the parent of its price tag. It is looked up now, while the gear is surely still
    // behind it.
    const auto tag = caged.CurrentPeg()->Owner()->FindBelow("Price"), cage = tag->Parent();
    const Vec3 price = tag->Position();
    // The costs are totals since the start: tapping the other gear and the caged one costs 0, and
    // tapping the price costs 10. The price has to come last, because each pass begins by asking
    // that the gear is still frozen.
    for (const auto& [place, cost] :
         {std::pair(GearAt(0, 0)->Position(), 0), std::pair(caged.Position(), 0), std::pair(price, 10)}) {
        EXPECT_TRUE(caged.LockModule().IsFrozen());
        const Vec3 point = Camera::Main()->WorldToScreen(place);
        Input::Tap({point.X, point.Y});
        Wait(0.3);
        EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), before - cost);
    }
    EXPECT_FALSE(caged.LockModule().IsFrozen());
    EXPECT_EQ(caged.targetGrayscale, 0) << "it turns";
    Wait(0.3);
    EXPECT_GT(GearAt(1, 0).As<GearSpawnerController>()->LastDisplayValue(), 0);
    // The check reads the width, as a cage that has opened is shrunk to nothing.
    EXPECT_EQ(cage->LocalScale().X, 0) << "the cage is still seen";
}

TEST_F(ShowcaseTest, AKeptBoardComesBackWithItsCages) {
    Place("Caveman# . CagedViking ProductionTwo");
    const auto kept = Board().GetSerializedGridState();
    // Four cells give three entries, because the empty one is not kept. The caged gear in the
    // third cell is therefore entry 1.
    ASSERT_EQ(kept.size(), 3u);
    EXPECT_TRUE(kept[1].IsGemGear);
    EXPECT_EQ(kept[1].GemGearId, "Viking");
    Board().RestoreGearsFromSnapshot(kept);
    Wait(0.1);
    const auto restored = Board().GetSerializedGridState();
    // The loop reads both lists by the same index, so their lengths must agree first. This also
    // means that restoring has to keep the order of the entries.
    ASSERT_EQ(restored.size(), kept.size());
    for (std::size_t i = 0; i < kept.size(); ++i) {
        EXPECT_EQ(restored[i].PegX, kept[i].PegX);
        EXPECT_EQ(restored[i].GearName, kept[i].GearName);
        EXPECT_EQ(restored[i].LockType, kept[i].LockType);
        EXPECT_EQ(restored[i].IsGemGear, kept[i].IsGemGear);
    }
}

}  // namespace ombrik

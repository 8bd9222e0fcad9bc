/*
 * Plays the lessons of the tutorial in a running game and writes down what they put before the
 * player. Listener collects the text: it hooks into the sounds and the frames of the game, and
 * gives the playing function a callback that adds a line whenever the lesson shows something. Its
 * frame hook notices when the lesson or the look of the stage changes, and its bookkeeping
 * compares the belongings at the beginning and the end of a lesson. The describing functions read
 * everything from the objects of the running game, so a PlayedGame has to exist before they are
 * called. The three public functions differ in the account, the settings and the lessons that they
 * play.
 */
#include "playtest/seen/SeenLessons.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <set>
#include <unordered_set>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearPlacementModule.h"
#include "board/input/GearSellingController.h"
#include "board/modules/GearLockModule.h"
#include "framework/BaseGameContext.h"
#include "framework/widgets/Dialog.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioOutput.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "playtest/PlayedGame.h"
#include "playtest/Processes.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/lessons/Newcomer.h"
#include "playtest/players/Accounts.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/BoardWords.h"
#include "playtest/seen/Sight.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/PurchaseShopController.h"
#include "trials/TemporaryFolder.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialInstructionText.h"
#include "tutorial/pointing/TutorialLetterboxView.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

namespace {

// What a touch there reaches.
std::string NameAt(Vec2 place) {
    const auto lessons = TutorialSystem::Instance();
    Ref<SceneObject> reached;
    // While a lesson holds a target, that target takes the touch and whatever lies at the place
    // isn't asked for. Otherwise it is the first hit of the ray; with no hit either, the result
    // stays empty and becomes "nothing".
    if (const auto target = lessons->InputInterceptor()->GetCurrentTarget())
        reached = target->Owner();
    else if (const auto hits = EventSystem::RaycastAll(place); !hits.empty())
        reached = hits.front();
    if (!reached) return "nothing";
    // The hit may be a label or a picture inside a button, so the control around it is described
    // instead, if there is one.
    const auto control = reached->GetComponentInParent<Selectable>();
    const auto looks = WhatIsSeen(control ? *control->Owner() : *reached);
    // Only the first thing seen is told. An object without any visible words or pictures goes by
    // its own name.
    return looks.empty() ? reached->Name() : looks.front();
}

std::string ToText(Vec2 place) {
    // Cells of 40 pixels keep small shifts out of the text: 410, 290 is 10.25 and 7.25 cells and
    // becomes "10,7".
    constexpr float step = 40;
    return fmt::format("{:.0f},{:.0f}", place.X / step, place.Y / step);
}

// What the player may do with the gears that he can take: most lessons allow only what they ask for.
std::string DescribeMoves() {
    std::string text;
    // This may be null, in which case nothing can be sold.
    const auto sale = GearSellingController::Instance();
    for (const auto& gear : Scenes::FindAll<GearController>()) {
        if (!gear->LockModule().Moveable() || gear->LockModule().IsFrozen()) continue;
        std::map<std::string, int> ways;
        // Asks for the result of a drop on each peg without dropping anything, and counts the pegs
        // by result. Three pegs that give the same result appear as its name and a 3. The map
        // sorts the names, so the text doesn't depend on the order of the pegs.
        for (const auto& peg : GearGridController::Instance()->GetAllPegs()) {
            const auto drop = gear->PlacementModule().GetPlacementResult(Vec2::Of(peg->Owner()->Position()));
            if (peg->GearDisplay() != gear && drop.Result != PlacementResult::Error)
                ++ways[NameOf(drop.Result)];
        }
        // Only a gear that sits on a peg counts as one that can be sold.
        if (gear->CurrentPeg() && sale && !sale->Locked()) ++ways["Sell"];
        for (const auto& shelf : Scenes::FindAll<GearDeadzone>())
            if (!shelf->Locked()) ++ways["Put aside"];
        // A gear that can go nowhere is left out, so the text stays empty when no move is open.
        if (ways.empty()) continue;
        text += fmt::format("; {} can", WordFor(gear->gearName));
        for (const auto& [way, places] : ways) text += fmt::format(" {} {}", way, places);
    }
    return text;
}

// Builds one line from the words, the answers, the finger and the glowing gears, and from the shop
// if one is open. Listener compares the whole line with the one before, so a detail that changes
// by itself would give a new line each time.
std::string Describe(const LessonSight& sight) {
    const auto layer = TutorialUISystem::Instance();
    std::string text;
    if (!sight.Text.empty()) {
        text += Plain(sight.Text);
        for (const char* part : {"Box", "CharacterImage"})
            text += " @" + ToText(ElementFrame::MiddleOnScreen(*layer->Dialog()->Owner()->FindBelow(part)));
    }
    if (sight.Answer) text += fmt::format(" {}", fmt::join(WhatIsSeen(*sight.Answer), " "));
    if (sight.Fingertip)
        text += fmt::format(" -> {} @{}", NameAt(*sight.Fingertip), ToText(*sight.Fingertip));
    for (const FingerType type : {FingerType::Show, FingerType::Click, FingerType::Idle}) {
        const auto finger = layer->GetFinger(type);
        if (!sight.Fingertip || !finger || !finger->IsActiveInHierarchy()) continue;
        // The finger points from its own middle to the fingertip. With the middle at 500, 260 and
        // the tip at 480, 300 the way is 20, -40, which reads "from below right", since Y grows
        // upwards.
        const Vec2 way = ElementFrame::MiddleOnScreen(*finger) - *sight.Fingertip;
        text += fmt::format(" from {} {}", way.Y > 0 ? "above" : "below", way.X > 0 ? "right" : "left");
    }
    for (const auto& image : Scenes::FindAll<Image>())  // hints of pages, which would point at something else
        if (image->Sprite() && image->Sprite()->Path() == "ui/Hand") text += " and another hand";
    if (sight.BoardFingertip)
        text += fmt::format(" drag {} {}", ToText(layer->WorldFinger()->Start()),
                            ToText(layer->WorldFinger()->End()));
    for (const auto& gear : Scenes::FindAll<GearController>()) {
        const auto glow = gear->baseReferenceContainer->MergeHighlightVFX;  // lessons add copies of it
        // A copy has the same name and the same parent as the glow of the gear, so one active
        // child of that name is enough.
        if (glow && std::ranges::any_of(glow->Parent()->Children(), [&](const auto& part) {
                return part->IsActive() && part->Name() == glow->Name();
            }))
            text += fmt::format(", {} glows", WordFor(gear->gearName));
    }
    // Coins, wares and moves matter only when the lesson waits for a deed; while it merely talks
    // they are left out.
    const bool asks = sight.Answer || sight.Fingertip || sight.BoardFingertip;
    if (const auto shop = PurchaseShopController::OpenShop(); shop && asks) {
        auto wares = WhatIsSeen(*shop->Owner());
        for (const auto& gear : shop->GetCurrentGearsInSlots())
            if (gear && gear->Owner()->IsActiveInHierarchy()) wares.push_back(WordFor(gear->gearName));
        text += fmt::format(", has {} coins for {}", GameWorldStatsManager::Instance()->Coins(),
                            wares.empty() ? "nothing" : fmt::format("{}", fmt::join(wares, ", ")));
        text += DescribeMoves();
    }
    return text;
}

// Who and what stands on the stage of a film, but for those who fight.
std::string DescribeActors() {
    if (GamePhase::Current() == GameState::Combat) return {};
    // Roots that belong to the game itself and say nothing about the film.
    static const std::set<std::string> usual{"Backdrop", "FlyingCurrencyService", "Run", "Tutorial", "UI",
                                             "Views"};
    std::unordered_set<Ref<SceneObject>> actors;
    for (const auto& look : Scenes::FindAll<Renderer>()) {
        // Climbs to the topmost object, so a figure that is drawn in many parts enters the set
        // once.
        Ref<SceneObject> root = look->Owner();
        while (root->Parent()) root = root->Parent();
        actors.insert(root);
    }
    // The set has no fixed order, so the names are sorted here before they become text. Two roots
    // of the same name are told as a 2 and the name.
    std::map<std::string, int> names;
    for (const auto& actor : actors)
        if (!usual.contains(actor->Name()) && !actor->GetComponent<TroopController>()) ++names[actor->Name()];
    std::string text;
    for (const auto& [name, count] : names) text += fmt::format(", {} {}", count, name);
    return text;
}

// What a lesson does to the screen beside words and fingers.
std::string DescribeStage() {
    const auto layer = TutorialUISystem::Instance();
    if (!layer) return {};
    std::vector<std::string> seen;
    // The colour of the cover and the fading of its element both thin it out: 0.8 of the one and
    // 0.5 of the other give 0.4, told as "40 % darker". An inactive cover counts as 0.
    const auto opacityOf = [&](const char* name) {
        const auto cover = layer->Owner()->FindBelow(name);
        return cover->IsActiveInHierarchy()
                   ? cover->GetComponent<Image>()->Color().A * ElementFrame::Of(*cover).Alpha
                   : 0;
    };
    if (const float dark = opacityOf("Overlay"); dark > 0) {
        seen.push_back(fmt::format("{:.0f} % darker", dark * 100));
        // What lies inside the overlay is drawn over the darkness, so it is told as an exception
        // to it.
        for (const auto& bright : layer->Owner()->FindBelow("Overlay")->Children())
            seen.push_back(fmt::format("but {}", fmt::join(WhatIsSeen(*bright), " ")));
    }
    // Only a fully opaque blocker hides the screen; one that is partly transparent isn't
    // mentioned.
    if (opacityOf("InteractionBlocker") == 1) seen.push_back("covered");
    if (layer->Owner()->FindBelow("ScreenBackground")->IsActiveInHierarchy())
        seen.push_back("darker behind the words");
    if (layer->Letterbox()->IsVisible()) seen.push_back("a film" + DescribeActors());
    if (layer->Instruction()->IsShown())
        seen.push_back(Plain(layer->Instruction()->Owner()->GetComponentInChildren<Text>()->GetText()));
    for (const auto& canvas : Scenes::FindAll<Canvas>())
        if (const auto& panels = *canvas->Owner(); panels.Name() == "Panels") {
            // The panels stand in the world, so their corners go through the camera before they
            // are rounded to the same cells as the other places. Each line from the panels gets
            // the place of the whole canvas.
            const Rect place = RectTransform::Of(panels)->WorldRect();
            const auto camera = CameraManager2D::Instance()->Cam();
            const auto onScreen = [&](Vec2 corner) {
                return ToText(Vec2::Of(camera->WorldToScreen(corner)));
            };
            for (const auto& line : WhatIsSeen(panels))
                seen.push_back(fmt::format("{} @{}-{}", line, onScreen(place.Min()), onScreen(place.Max())));
        }
    return fmt::format("{}", fmt::join(seen, ", "));
}

// Gathers the text of one play. Both hooks capture this object, so it has to live as long as the
// play that Hear starts.
class Listener {
public:
    explicit Listener(PlayedGame& game) : _game(game) {
        // Taken over here and not in Hear, so that a sound at the very start of the play is heard
        // too. Clips whose names don't begin with "Lesson" are dropped.
        AudioOutput::TakeOver([this](const AudioClip& clip) {
            if (clip.Name().starts_with("Lesson")) _text += "    sounds " + clip.Name() + "\n";
        });
    }

    std::string Hear(const std::function<void(std::function<void()>)>& play) {
        _game.AfterFrame = [this] { NoteLesson(); };
        play([this] { Look(); });
        // Beginning no lesson ends the last one. Without it the gains of that lesson would be
        // missing.
        Begin({});
        return _text;
    }

private:
    void NoteLesson() {
        const auto phase = GameStateManager::Instance();
        constexpr int interval = 6;  // in frames
        // Nothing can be read while the game has no state manager or reloads itself, so such
        // frames are passed over.
        if (!phase || NakamaManager::ReloadingGame() || Clock::FrameCount() % interval != 0) return;
        const auto lesson = LessonSight::Now().Lesson;
        // This comes before the stage, so that a change of the stage is written below the heading
        // of the lesson that made it.
        if (lesson != _lesson) Begin(lesson);
        const auto stage = DescribeStage();
        // A stage is told once two looks in a row agree and it differs from the one told last. A
        // cover that fades through 10, 40, 70 and 70 % gives one line, at the second 70. At the
        // beginning both memories are empty, so an ordinary stage is told only after something
        // else has been.
        if (std::exchange(_stage, stage) != stage || _toldStage == stage) return;  // it still changes
        _toldStage = stage;
        _text += fmt::format("    ({})\n", stage.empty() ? "as always" : stage);
    }
    void Look() {
        _game.Hand.Wait(0.5);  // until it rests
        const std::string now = Describe(LessonSight::Now());
        // The same line isn't repeated within a lesson; Begin clears the memory, so the next
        // lesson may start with an equal one.
        if (std::exchange(_told, now) == now) return;
        _text += "    " + now + "\n";
    }
    void Begin(std::optional<TutorialId> lesson) {
        // Ends the lesson that was going on, if any, by telling what has changed since _belongings
        // was read at its beginning.
        if (_lesson) {
            auto changes = Differences(_belongings, ReadBelongings());
            std::erase_if(changes, [](const std::string& change) {  // some lessons last for a run
                return change.starts_with("daily_") || change.starts_with("weekly_");
            });
            if (!changes.empty()) _text += fmt::format("    {}\n", fmt::join(changes, ", "));
        }
        _lesson = lesson;
        _told.clear();
        // Without a lesson there is nothing to compare later, so the belongings are left as they
        // are.
        if (!lesson) return;
        _text += NameOf(*lesson) + "\n";
        _belongings = ReadBelongings();
    }
    PlayedGame& _game;
    // _told is the last line of Look, _stage the stage at the last look, and _toldStage the last
    // one that was written down.
    std::string _text, _told, _stage, _toldStage;
    std::optional<TutorialId> _lesson;
    Belongings _belongings;
};

}  // namespace

// The game is also closed at some of the things that a lesson shows. The rest of it is told behind all others.
std::string TellLessons() {
    // Declared before the game, so that the folder is removed only after the game has been closed.
    const TemporaryFolder home;
    PlayedGame game(home / "player", 1, {.Language = "EN"});
    std::string rest;
    std::map<TutorialId, int> things;
    const auto closeAndTell = [&](TutorialId lesson) {
        game.Hand.Wait(2.5);  // until all is saved
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        // A new Listener starts with an empty text, so the result holds only what the lesson shows
        // after the restart.
        return Listener(game).Hear([&](auto shows) {
            game.Hand.Wait(5);
            Learn(game, 1, {lesson}, shows);
        });
    };
    const auto told = Listener(game).Hear([&](auto shows) {
        LearnEverything(game, 1, [&] {
            shows();
            const auto lesson = LessonSight::Now().Lesson;
            const int thing = lesson ? ++things[*lesson] : 0;
            // Things are counted for each lesson by itself, after they have been shown. A lesson
            // that shows six things, all before a game, is closed in two trials, at the third and
            // at the fifth.
            if (GamePhase::Current() == GameState::Pregame && (thing == 3 || thing == 5))
                rest += fmt::format("\n{}, closed at its thing {}\n{}", NameOf(*lesson), thing,
                                    PlayOn([&] { return closeAndTell(*lesson); }));
        });
    });
    return told + rest;
}

std::string TellLateLessons() {
    const TemporaryFolder home;
    constexpr int level = 12;
    std::vector<TutorialId> every;
    // Goes through the enumeration itself, so a new lesson joins without a change here.
    for (const auto& lesson : EnumerationOf(TutorialId{}).Members())
        every.push_back(static_cast<TutorialId>(lesson.Value));
    // The account is made in a process of its own, so that the game below starts with nothing left
    // over from the making.
    if (!RunInProcess([&] { LeaveAccount(home / "player", level, every, PlaytestOptions()); }))
        throw Error("There is no account.");
    PlayedGame game(home / "player", 1,
                    {.Width = 1280,
                     .Height = 720,
                     .Language = "EN",
                     .RemoteItems = R"({"ABTestingFTUE": {"Activate": true, "BlessingsActive": true,
                                        "FreeBlessings": ["Speed", "Currency", "Health"]}})"});
    return Listener(game).Hear([&](auto shows) { Learn(game, 1, LessonPlan::OfUntaught(level), shows); });
}

std::string TellFirstLesson(const std::string& variant) {
    const TemporaryFolder home;
    // The doubled braces stand for single ones in the format: variant "B" gives an object with
    // "Enable": true and "Variant": "B". The name goes in as it is, so it must not contain quotes
    // or backslashes.
    PlayedGame game(
        home / "player", 1,
        {.Language = "EN",
         .RemoteItems = fmt::format(
             R"({{"ABTestingFTUELevel1Redesign": {{"Enable": true, "Variant": "{}"}}}})", variant)});
    return Listener(game).Hear(
        [&](auto shows) { Learn(game, 1, {LessonPlan::OfNewPlayer().front()}, shows); });
}

}  // namespace ombrik

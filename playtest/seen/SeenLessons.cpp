#include "playtest/seen/SeenLessons.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "battlefield/stage/GameStateManager.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "playtest/PlayedGame.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/lessons/Newcomer.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/Sight.h"
#include "playtest/seen/Sketch.h"
#include "playtest/walks/Photographer.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "trials/TemporaryFolder.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

namespace {

// What a touch there reaches.
std::string NameAt(Vec2 place) {
    const auto lessons = TutorialSystem::Instance();
    Ref<SceneObject> reached;
    if (const auto target = lessons->InputInterceptor()->GetCurrentTarget())
        reached = target->Owner();
    else if (const auto hits = EventSystem::RaycastAll(place); !hits.empty())
        reached = hits.front();
    if (!reached) return "nothing";
    const auto control = reached->GetComponentInParent<Selectable>();
    const auto looks = WhatIsSeen(control ? *control->Owner() : *reached);
    return looks.empty() ? reached->Name() : looks.front();
}

std::string Describe(const LessonSight& sight) {
    std::string text;
    if (!sight.Text.empty()) text += Plain(sight.Text);
    if (sight.Answer) text += fmt::format(" {}", fmt::join(WhatIsSeen(*sight.Answer), " "));
    if (sight.Fingertip) text += " -> " + NameAt(*sight.Fingertip);
    if (sight.BoardFingertip) {
        const auto finger = TutorialUISystem::Instance()->WorldFinger();
        constexpr float step = 40;
        const auto add = [&](Vec2 place) {
            text += fmt::format(" {:.0f},{:.0f}", place.X / step, place.Y / step);
        };
        text += " drag";
        add(finger->Start());
        add(finger->End());
    }
    if (GamePhase::Current() == GameState::Store)
        text += fmt::format(", has {} coins", GameWorldStatsManager::Instance()->Coins());
    return text;
}

class Listener {
public:
    explicit Listener(PlayedGame& game) : _game(game) {}

    std::string Hear(const std::function<void(std::function<void()>)>& play) {
        Random::Looks().Seed(1);
        _game.AfterFrame = [this] { NoteLesson(); };
        play([this] { Look(); });
        Begin({});
        return _text;
    }

private:
    void NoteLesson() {
        const auto phase = GameStateManager::Instance();
        constexpr int interval = 6;  // in frames
        if (!phase || NakamaManager::ReloadingGame() || Clock::FrameCount() % interval != 0) return;
        const auto lesson = LessonSight::Now().Lesson;
        if (lesson != _lesson) Begin(lesson);
    }
    void Look() {
        _game.Hand.Wait(0.5);  // until it rests
        const std::string now = Describe(LessonSight::Now());
        if (std::exchange(_told, now) == now) return;
        _words += "    " + now + "\n";
        constexpr int width = 24, inStrip = 4;
        const Vec2 size = Display::Size() / width;
        _strip.Add(
            Sketch::OfScreen({}, static_cast<int>(size.X), static_cast<int>(size.Y / 2), width, {0, 0, 0}));
        if (++_inStrip == inStrip) Close();
    }
    void Begin(std::optional<TutorialId> lesson) {
        Close();
        if (_lesson) {
            const auto changes = Differences(_belongings, ReadBelongings());
            if (!changes.empty()) _text += fmt::format("    {}\n", fmt::join(changes, ", "));
        }
        _lesson = lesson;
        _told.clear();
        if (!lesson) return;
        _text += NameOf(*lesson) + "\n";
        _belongings = ReadBelongings();
    }
    void Close() {
        _text += std::exchange(_words, {}) + std::exchange(_strip, {}).ToText();
        _inStrip = 0;
    }

    PlayedGame& _game;
    std::string _text, _words, _told;
    Sketch _strip;
    int _inStrip = 0;
    std::optional<TutorialId> _lesson;
    Belongings _belongings;
};

}  // namespace

std::string TellLessons() {
    const TemporaryFolder home;
    Photographer::OpenDisplay();
    PlayedGame game(home / "player", 1, {.Language = "EN"});
    return Listener(game).Hear([&](auto shows) { LearnEverything(game, 1, shows); });
}

std::string TellFirstLesson(const std::string& variant) {
    const TemporaryFolder home;
    Photographer::OpenDisplay();
    PlayedGame game(
        home / "player", 1,
        {.Language = "EN",
         .RemoteItems = fmt::format(
             R"({{"ABTestingFTUELevel1Redesign": {{"Enable": true, "Variant": "{}"}}}})", variant)});
    return Listener(game).Hear(
        [&](auto shows) { Learn(game, 1, {LessonPlan::OfNewPlayer().front()}, shows); });
}

}  // namespace ombrik

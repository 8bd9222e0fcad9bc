#include "playtest/seen/SeenLessons.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "battlefield/stage/GameStateManager.h"
#include "framework/widgets/Dialog.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"
#include "playtest/PlayedGame.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/lessons/Newcomer.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/Sight.h"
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

std::string ToText(Vec2 place) {
    constexpr float step = 40;
    return fmt::format("{:.0f},{:.0f}", place.X / step, place.Y / step);
}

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
        const Vec2 way = ElementFrame::MiddleOnScreen(*finger) - *sight.Fingertip;
        text += fmt::format(" from {} {}", way.Y > 0 ? "above" : "below", way.X > 0 ? "right" : "left");
    }
    for (const auto& image : Scenes::FindAll<Image>())  // hints of pages, which would point at something else
        if (image->Sprite() && image->Sprite()->Path() == "ui/Hand") text += " and another hand";
    if (sight.BoardFingertip)
        text += fmt::format(" drag {} {}", ToText(layer->WorldFinger()->Start()),
                            ToText(layer->WorldFinger()->End()));
    if (GamePhase::Current() == GameState::Store)
        text += fmt::format(", has {} coins", GameWorldStatsManager::Instance()->Coins());
    return text;
}

class Listener {
public:
    explicit Listener(PlayedGame& game) : _game(game) {}

    std::string Hear(const std::function<void(std::function<void()>)>& play) {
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
        _text += "    " + now + "\n";
    }
    void Begin(std::optional<TutorialId> lesson) {
        if (_lesson) {
            auto changes = Differences(_belongings, ReadBelongings());
            std::erase_if(changes, [](const std::string& change) {  // some lessons last for a run
                return change.starts_with("daily_") || change.starts_with("weekly_");
            });
            if (!changes.empty()) _text += fmt::format("    {}\n", fmt::join(changes, ", "));
        }
        _lesson = lesson;
        _told.clear();
        if (!lesson) return;
        _text += NameOf(*lesson) + "\n";
        _belongings = ReadBelongings();
    }
    PlayedGame& _game;
    std::string _text, _told;
    std::optional<TutorialId> _lesson;
    Belongings _belongings;
};

}  // namespace

std::string TellLessons() {
    const TemporaryFolder home;
    PlayedGame game(home / "player", 1, {.Language = "EN"});
    return Listener(game).Hear([&](auto shows) { LearnEverything(game, 1, shows); });
}

std::string TellFirstLesson(const std::string& variant) {
    const TemporaryFolder home;
    PlayedGame game(
        home / "player", 1,
        {.Language = "EN",
         .RemoteItems = fmt::format(
             R"({{"ABTestingFTUELevel1Redesign": {{"Enable": true, "Variant": "{}"}}}})", variant)});
    return Listener(game).Hear(
        [&](auto shows) { Learn(game, 1, {LessonPlan::OfNewPlayer().front()}, shows); });
}

}  // namespace ombrik

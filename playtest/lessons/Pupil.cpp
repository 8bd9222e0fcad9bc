/*
 * Turns what a lesson shows into touches, one small step for each call of `Follow`. That reads a
 * new text first and then takes the first that applies: the button of the speech box, the
 * fingertip, the finger on the board, or a tap in the middle of a blocked screen. It returns false
 * if the lesson asks for nothing, and the player may go his own way. The time of the last word,
 * the idle time and the last place touched are kept between calls.
 */
#include "playtest/lessons/Pupil.h"

#include <algorithm>
#include <vector>

#include "framework/popups/PopupSystem.h"
#include "platform/core/Clock.h"
#include "platform/core/Error.h"
#include "platform/data/Format.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"

namespace ombrik {

namespace {

constexpr double Glance = 0.25;

Vec2 OnTable(Vec2 screenPoint) {
    const Vec3 place = Camera::Main()->ScreenToWorld(screenPoint);
    return {place.X, place.Y};
}

}  // namespace

bool Pupil::Follow() {
    const LessonSight sight = LessonSight::Now();
    // The exchange stands first so that the new lesson is remembered in any case. A lesson that
    // begins or ends counts as a word, too.
    if (std::exchange(_lesson, sight.Lesson) != sight.Lesson || sight.TellsSomething())
        _lastWord = Clock::UnscaledTime();
    if (!sight.Lesson) return false;
    if (!sight.Text.empty()) Read(sight.Text);
    if (sight.Answer) {
        const Ref<SceneObject> button = sight.Answer;
        _hand.Wait(Glance);
        LookAround();
        // Frames have passed since `sight` was taken, so the button is only tapped if the lesson
        // still shows the same one.
        if (button && LessonSight::Now().Answer == button) _hand.Tap(*button);
    } else if (sight.Fingertip) {
        _hand.Wait(2 * Glance);  // until the finger has come to rest
        LookAround();
        if (const auto tip = LessonSight::Now().Fingertip) Tap(*tip);
    } else if (sight.BoardFingertip) {
        FollowOnBoard();
    } else if (sight.IsBlocked && PopupSystem::Current()->IsEmpty()) {
        _hand.Wait(Glance);
        _idle += Glance;
        constexpr double patience = 1.5;
        // Six calls of 0.25 seconds reach the patience of 1.5; the first five return here. True
        // keeps the player from doing something else meanwhile.
        if (_idle < patience) return true;
        _idle = 0;
        if (!sight.IsFilm) Tap(Display::Size() * 0.5f);  // a tap anywhere continues the lesson
    } else {
        return false;
    }
    return true;
}

bool Pupil::IsFree() const {
    constexpr double moment = 1.5;
    const LessonSight sight = LessonSight::Now();
    // A lesson that falls silent between two steps doesn't free the player at once, only after 1.5
    // seconds.
    return !sight.Lesson || (!sight.TellsSomething() && Clock::UnscaledTime() - _lastWord > moment);
}

void Pupil::LookAround() const {
    if (LessonShows && LessonSight::Now().TellsSomething()) LessonShows();
}

void Pupil::Read(const std::string& text) {
    // The same text is only read once, though `Follow` comes by again and again.
    if (std::exchange(_text, text) == text) return;
    if (LessonShows) LessonShows();
    constexpr double lettersInASecond = 30;
    // Counts letters, not bytes: the further bytes of a letter in UTF-8 start with the bits 10 and
    // are left out. 60 letters take 0.5 + 2 = 2.5 seconds.
    const auto letters = std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
    _hand.Wait(0.5 + static_cast<double>(letters) / lettersInASecond);
}

void Pupil::Tap(Vec2 place) {
    Repeat(place);
    _hand.TapAt(place);
    _hand.Wait(2 * Glance);
}

// Watches the finger on the board until it jumps back to its start, and then drags the same way.
void Pupil::FollowOnBoard() {
    LookAround();
    std::vector<Vec2> way;
    for (double time = 0; time < 2.2; time += Hand::Frame) {
        const auto tip = LessonSight::Now().BoardFingertip;
        if (!tip) return;
        way.push_back(*tip);
        _hand.Wait(Hand::Frame);
    }
    std::size_t start = 1;
    for (std::size_t i = 2; i < way.size(); ++i) {
        // The widest step between two frames is the jump back. For the places 10, 20, 30, 10 that
        // is the last one, so the drag goes from 10, where the finger landed, to 30, where it was
        // just before.
        if (Distance(way[i], way[i - 1]) > Distance(way[start], way[start - 1])) start = i;
    }
    Repeat(way[start]);
    _hand.Carry(OnTable(way[start]), OnTable(way[start - 1]));
}

// Counts touches of the same place. Too many mean that the lesson doesn't go on: that raises an Error.
void Pupil::Repeat(Vec2 place) {
    constexpr int patience = 8;
    constexpr float same = 3;
    // Places less than 3 pixels apart are the same. The first touch counts as 0, so the ninth in a
    // row raises the Error. Buttons of the speech box are tapped without coming through here.
    _repetitions = Distance(place, std::exchange(_lastPlace, place)) < same ? _repetitions + 1 : 0;
    if (_repetitions == patience)
        throw Error(Format("The lesson {0} points at {1:0}, {2:0} again and again, and nothing comes of it.",
                           NameOf(*LessonSight::Now().Lesson), place.X, place.Y));
}

}  // namespace ombrik

/*
 * Takes still pictures and strips of film while a game runs. Watch drives it all: it follows the
 * fight, notices when the sight changes, feeds the film and takes a picture once the sight has
 * settled. Drawing stays off except for the frames that are needed, so the film and the still
 * pictures both switch it. There is one film at a time, and it is saved when it ends or another
 * begins.
 */
#include "playtest/walks/Photographer.h"

#include <utility>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "framework/popups/Popup.h"
#include "platform/core/Clock.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Type.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "playtest/players/Hand.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/hud/GearInfoPopup.h"
#include "run/hud/InGamePausePopUp.h"

namespace ombrik {

namespace {

struct Sight {
    std::string Name;  // empty while a scene is being loaded
    double SettlesAfter = 1;
};

Sight Now() {
    const auto phase = GameStateManager::Instance();
    const auto popups = PopupSystem::Current();
    if (!phase || !popups) return {};
    // The first match names the sight: the pause goes before other popups, and these before the
    // phase of the run.
    if (Scenes::FindFirst<InGamePausePopUp>()) return {"Pause"};
    if (!popups->ActivePopups().empty()) {
        const auto popup = popups->ActivePopups().back();
        if (popup.As<GearInfoPopup>()) return {"HeldGear", 0.3};
        return {std::string(popup->GetType().Name()), 2};
    }
    const GameState state = phase->CurrentGameState();
    return {state == GameState::Pregame ? "Lobby" : NameOf(state), state == GameState::Combat ? 4.0 : 1.0};
}

}  // namespace

Photographer::Photographer(std::filesystem::path folder, std::string beginning)
    : _folder(std::move(folder)), _beginning(std::move(beginning)) {
    if (!Display::IsOpen()) OpenDisplay();
}

void Photographer::OpenDisplay() {
    Display::Open({.Width = Display::Width(), .Height = Display::Height(), .IsHeadless = true});
    Display::SetDrawing(false);  // it takes long
}

void Photographer::Watch() {
    FollowFight();
    const Sight sight = Now();
    // A new name restarts the wait, so a sight that vanishes before it has settled gets no
    // picture.
    if (const std::string before = std::exchange(_sight, sight.Name); before != sight.Name) {
        _since = Clock::UnscaledTime();
        _isTaken = false;
        // Only a fight that gives way directly to another sight gets this film, and only if there
        // are remains to watch.
        if (before == NameOf(GameState::Combat) && Remains::SecondsToWatch() > 0) {
            constexpr int between = 6, length = 210;
            EndFilm();
            _film.emplace("Fall", FilmStrip({0, 0, Display::Size().X, Display::Size().Y}), between, length);
        }
    }
    if (_film) Shoot();
    // Unscaled time goes on even if the game's time is stopped, so a pause can settle too.
    if (_isTaken || sight.Name.empty() || Clock::UnscaledTime() - _since < sight.SettlesAfter) return;
    _isTaken = true;
    TakePicture(sight.Name);
}

// Against a building or a boss, once the battlefield has its size.
void Photographer::FollowFight() {
    constexpr double settled = 1;
    constexpr int between = 60, longest = 300 * 60;
    const auto stage = GameStateManager::Instance();
    const bool isFighting = stage && stage->CurrentGameState() == GameState::Combat;
    // Keeps the value of the previous frame, to notice the one frame in which a limit is crossed
    // or the fight ends.
    const double before = std::exchange(_fought, isFighting ? _fought + Clock::DeltaTime() : 0);
    if (before > 0 && !isFighting) EndFilm();
    // Goes on once in a fight: from 0.99 to 1.01 it passes, from 1.01 to 1.03 it returns.
    if (before >= settled || _fought < settled) return;
    const auto progress = GameProgressManager::Instance();
    if (!progress->CurrentFight()->HasStructure()) return;
    EndFilm();
    _film.emplace("Fight" + std::to_string(progress->FightIndex() + 1),
                  FilmStrip(CameraManager2D::Instance()->Cam()->ScreenArea()), between, longest);
}

void Photographer::Shoot() {
    if (Display::IsDrawing()) _film->Strip.Add(Display::LastFrame());
    // Drawing is switched on one call ahead: with 6 between pictures, the sixth call turns it on,
    // and the seventh adds the frame and turns it off.
    Display::SetDrawing(++_film->Passed % _film->Between == 0);
    if (_film->Passed >= _film->Length) EndFilm();
}

void Photographer::EndFilm() {
    if (!_film) return;
    // The film may end just after Shoot has switched drawing on.
    Display::SetDrawing(false);
    std::filesystem::create_directories(_folder);
    if (!_film->Strip.IsEmpty()) _film->Strip.Picture().SavePng(FileOf(_film->Name));
    _film.reset();
}

void Photographer::TakePicture(const std::string& name) const {
    std::filesystem::create_directories(_folder);
    // Without drawing the last frame has no picture, so the game is moved on by one drawn frame.
    if (!Display::IsDrawing()) {
        Display::SetDrawing(true);
        Engine::Step(Hand::Frame);
        Display::SetDrawing(false);
    }
    Display::SaveScreenshot(FileOf(name));
}

std::filesystem::path Photographer::FileOf(const std::string& name) const {
    return _folder / (_beginning + "-" + name + ".png");
}

}  // namespace ombrik

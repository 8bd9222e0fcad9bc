#include "playtest/walks/Photographer.h"

#include <utility>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/GameStateManager.h"
#include "framework/popups/Popup.h"
#include "platform/core/Clock.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Type.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "playtest/players/Hand.h"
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
    const Sight sight = Now();
    if (const std::string before = std::exchange(_sight, sight.Name); before != sight.Name) {
        _since = Clock::UnscaledTime();
        _isTaken = false;
        if (before == NameOf(GameState::Combat) && Remains::SecondsToWatch() > 0) {
            _film.emplace(Rect{0, 0, Display::Size().X, Display::Size().Y});
            _filmed = 0;
        }
    }
    if (_film) Film();
    if (_isTaken || sight.Name.empty() || Clock::UnscaledTime() - _since < sight.SettlesAfter) return;
    _isTaken = true;
    TakePicture(sight.Name);
}

void Photographer::Film() {
    constexpr int between = 6, length = 210;
    if (Display::IsDrawing()) _film->Add(Display::LastFrame());
    Display::SetDrawing(++_filmed % between == 0);
    if (_filmed < length) return;
    Display::SetDrawing(false);
    std::filesystem::create_directories(_folder);
    _film->Picture().SavePng(FileOf("Fall"));
    _film.reset();
}

void Photographer::TakePicture(const std::string& name) const {
    std::filesystem::create_directories(_folder);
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

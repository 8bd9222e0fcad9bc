#include "playtest/month/Errands.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <thread>

#include "battlefield/stage/GameStateManager.h"
#include "common/names/ItemNames.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/JsonWriter.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"
#include "playtest/lessons/LessonSight.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "trials/Possessions.h"

namespace ombrik {

namespace {

using Control = Ref<SceneObject>;

// Everything that errands may change, as a text: also blessings, slots of abilities, name and picture. Time spans are
// left out, because they change with a wrong clock.
std::string WhatHeHas() {
    static const std::regex span("\\[[^\\]]*\\]");
    std::string text = std::regex_replace(PossessionsNow(), span, "");
    for (const auto& blessing : GetData<BlessingsData>()->Blessings)
        text += fmt::format("{}/{} ", blessing->Level, blessing->SubLevel());
    for (const GearPerkSerializer& ability : GetData<GearData>()->Perks)
        text += fmt::format("{}:{}@{} ", NameOf(ability.Id), ability.Slot, ability.GearIndex);
    text += NakamaManager::Instance()->IsLoggedIn() ? "account " : "";
    if (const auto& profile = NakamaManager::Instance()->PlayerProfileManager()->PlayerProfile())
        text += JsonWriter().Write(*profile).ToText();
    return text;
}

// Whether the player has got something. Waiting times don't count, since they end by themselves.
bool IsMore(const std::string& now, const std::string& before) {
    static const std::regex wait("taken:\\S+ ");
    return std::regex_replace(now, wait, "") != std::regex_replace(before, wait, "");
}

}  // namespace

void Errands::Run(const std::function<bool(const Errand&)>& isWanted,
                  const std::function<void(const Errand&)>& isDone) {
    constexpr int most = 12;  // times in one visit
    _player.Settle();
    for (const Errand& errand : All()) {
        const int times = errand.Rules.Play ? 1 : most;
        for (int i = 0; i < times && Player::IsInLobby() && isWanted(errand) && Try(errand); ++i)
            isDone(errand);
    }
    if (Player::IsInLobby()) _player.GoHome();
}

bool Errands::Do(const std::string& name) {
    return Player::IsInLobby() && Try(*std::ranges::find(All(), name, &Errand::Name));
}

bool Errands::Try(const Errand& errand) {
    if (errand.Way.empty()) return false;
    _player.GoHome();
    if (!Player::IsAtHome()) return false;  // a lesson has begun a run
    const std::string before = WhatHeHas();
    auto& store = Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store;
    store.Next.clear();
    if (*errand.Rules.Store) store.Next = {errand.Rules.Store};
    const bool hasArrived = Go(errand);
    WatchVideo();
    const auto isThere = [] { return !NakamaManager::ReloadingGame() && Player::IsInLobby(); };
    if (errand.Rules.AsksServer) WaitFor(isThere);  // a change of the account reloads the game
    if (hasArrived && errand.Rules.Play) {
        _game.Witness.ExpectRun();
        errand.Rules.Play(_player);
    }
    LeaveWindows();
    if (!hasArrived) return false;
    _player.Settle();
    if (LessonSight::Now().Lesson || !Player::IsInLobby()) return true;
    std::string now = WhatHeHas();
    if (errand.Rules.AsksServer) WaitFor([&] { return isThere() && (now = WhatHeHas()) != before; });
    if (errand.Rules.IsInVain && IsMore(now, before))
        throw Error(fmt::format("{}: that made {} of {}.", errand.Name, now, before));
    // A lost run may bring nothing, and its tickets may be back by now.
    if (!errand.Rules.IsInVain && !errand.Rules.Play && now == before)
        throw Error(fmt::format("{}: a press brings nothing.", errand.Name));
    return true;
}

// Presses the controls of all steps in turn. Returns false if one isn't there.
bool Errands::Go(const Errand& errand) {
    for (const Step& step : errand.Way) {
        if (!errand.Rules.IsInVain) WatchVideo();
        Control control = step.Find();
        if (errand.Rules.AsksServer) WaitFor([&] { return bool(control = step.Find()); });
        if (const Control window = Player::TopPopup();
            window && (_windows.empty() || _windows.back() != window))
            _windows.push_back(window);
        if (!control && step.IsOptional) continue;
        if (!control || !Press(control)) return false;
        Type(step.Text);
    }
    return true;
}

void Errands::WatchVideo() const {
    if (!Scenes::FindFirst<LocalAdvert>()) return;
    while (Scenes::FindFirst<LocalAdvert>()) _hand.Wait(0.5);
    _hand.Wait(0.5);  // until its reward is presented
}

// The server answers in real time, which passes more slowly than that of the game.
void Errands::WaitFor(const std::function<bool()>& isSo) const {
    for (int patience = 600; !isSo() && patience > 0; --patience) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        _hand.Wait(0.1);
    }
}

void Errands::Type(const std::string& text) const {
    if (text.empty()) return;
    constexpr int longest = 40;
    for (int i = 0; i < longest; ++i) {  // deletes the old text
        Input::PressKey(KeyCode::Backspace);
        Input::ReleaseKey(KeyCode::Backspace);
    }
    Input::Type(text);
    _hand.Wait(longest * 2 * Hand::Frame);
    _hand.Wait(0.5);
}

// Closes the popups in which the errand has pressed something, as soon as each is on top.
void Errands::LeaveWindows() {
    for (; !_windows.empty(); _windows.pop_back()) {
        const Control window = _windows.back();
        for (int patience = 5; window && Player::TopPopup() != window && patience > 0; --patience)
            _hand.Wait(0.5);
        const auto wayOut = window ? window->GetComponentInChildren<BackKey>() : nullptr;
        if (!wayOut || Player::TopPopup() != window || LessonSight::Now().Lesson) continue;
        _hand.Tap(*wayOut->Owner());
        _hand.Wait(1);
    }
}

// Returns false if a lesson or another popup has to be answered first.
bool Errands::Press(const Control& control) {
    _game.Witness.HavePatience();
    const Control top = Player::TopPopup();
    if (LessonSight::Now().Lesson || (top && !control->IsBelow(*top))) return false;
    if (!BringIntoSight(control)) {
        if (LessonSight::Now().Lesson) return false;
        Hand::CheckReach(*control);
    }
    _hand.Tap(*control);
    _hand.Wait(1.5);
    return true;
}

// Scrolls the list until the control can be tapped.
bool Errands::BringIntoSight(const Control& control) {
    constexpr int patience = 25;
    for (int i = 0; i < patience; ++i) {
        const Vec2 middle = ElementFrame::MiddleOnScreen(*control);
        const auto hits = EventSystem::RaycastAll(middle);
        if (!hits.empty() && hits.front()->IsBelow(*control)) return true;
        const auto list = control->GetComponentInParent<ScrollRect>();
        if (!list) {
            _hand.Wait(0.5);  // it may still be moving
            continue;
        }
        const SceneObject& window = *list->Viewport()->Owner();
        const Vec2 size = ElementFrame::Of(window).Area.Size();
        const auto place = [&](float part) {
            return ElementFrame::ToScreen(window).Apply({size.X * 0.5f, size.Y * part});
        };
        const Vec2 centre = place(0.5f);
        const bool isBelow = middle.Y < centre.Y;
        const float step = std::min(std::abs(middle.Y - centre.Y), place(0.8f).Y - place(0.2f).Y);
        const Vec2 from = place(isBelow ? 0.2f : 0.8f);
        _hand.Swipe(from, from + Vec2{0, isBelow ? step : -step});
        while (std::abs(list->Velocity().Y) > 1) _hand.Wait(0.1);
    }
    return false;
}

}  // namespace ombrik

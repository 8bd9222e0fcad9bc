/*
 * Explores the game by touching its controls, and writes what each touch changes. Look reads the
 * visible surfaces, Settle waits until they stay the same, and Touch compares the views before and
 * after a tap; what is new is touched in turn, one level deeper, up to a limit. _told holds what
 * has been told and keeps equal things from being told in full twice, _path holds the views that
 * led here, and _openers the controls that opened the present popups. Each touch runs inside
 * PlayOn and hands its result back as text.
 */
#include "playtest/seen/Explorer.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <regex>

#include "board/pieces/PassingHint.h"
#include "framework/popups/Popup.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "framework/views/UIService.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioOutput.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/ScrollRect.h"
#include "platform/ui/controls/Selectable.h"
#include "playtest/Processes.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/BoardWords.h"
#include "playtest/seen/Sight.h"
#include "playtest/walks/LobbyStops.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"

namespace ombrik {

namespace {

constexpr const char* AsBefore = "as before\n";

bool IsInReach(const SceneObject& control) {
    // What lies on top at its middle has to belong to the control; if a popup covers it, the popup
    // would take the tap, so the control is not in reach.
    const auto hits = EventSystem::RaycastAll(ElementFrame::MiddleOnScreen(control));
    return !hits.empty() && hits.front()->IsBelow(control);
}

std::string Indented(const std::string& text) {
    // Indents at the start and after each line break, but only where a character follows, so empty
    // lines and the end of the text stay as they are.
    static const std::regex line("(^|\n)(?=.)");
    return std::regex_replace(text, line, "$1    ");
}

bool Contains(const std::string& text, const std::string& part) {
    return text.find(part) != std::string::npos;
}

// How far its list is scrolled; empty at its beginning.
std::string PlaceIn(const SceneObject& page) {
    const auto list = page.GetComponentInChildren<ScrollRect>();
    // A position of 0.75 gives 25 % down. At the very end the number is 100, which is left out
    // like 0.
    const int down = list ? RoundToInt((1 - list->VerticalNormalizedPosition()) * 100) : 0;
    return down > 0 && down < 100 ? fmt::format(", {} % down", down) : "";
}

std::string HintOnBoard() {
    std::string text;
    for (const auto& hint : Scenes::FindAll<PassingHint>()) text += TextsInWorld(*hint->Owner());
    return text;
}

}  // namespace

// What is unsaved at the start is kept, so that TellUnsaved tells just what has been added since.
Explorer::Explorer(PlayedGame& game) : _game(game), _unsaved(ReadUnsaved()) {
    AudioOutput::TakeOver([this](const AudioClip& clip) {
        if (clip.Name() != "Click") _heard.insert(clip.Name());
    });
}

std::vector<std::string> Explorer::TellUnsaved() const {
    std::vector<std::string> told;
    for (const std::string& value : ReadUnsaved())
        if (!_unsaved.contains(value)) told.push_back("doesn't save " + value);
    return told;
}

const Explorer::Surface* Explorer::Find(const View& view, const Surface& surface) {
    // Surfaces are the same if they have the same root object, whatever they show. The pointer
    // leads into the view that was given, so that view has to stay alive.
    const auto found = std::ranges::find(view, surface.Root, &Surface::Root);
    return found == view.end() ? nullptr : &*found;
}

std::vector<Explorer::Control> Explorer::FindControls(const SceneObject& root) {
    std::vector<Control> all;
    for (const auto& handler : root.GetComponentsInChildren<IPointerClickHandler>()) {
        const auto object = dynamic_cast<Component&>(*handler).Owner();
        const auto selectable = object->GetComponent<Selectable>();
        if (selectable && !selectable->IsInteractable()) continue;
        const auto looks = WhatIsSeen(*object);
        all.push_back({object, looks.empty() ? object->Name() : looks.front()});
    }
    return all;
}

// Of many equal things in a list only the first, the middle and the last one.
std::vector<Explorer::Control> Explorer::WithoutMany(const std::vector<Control>& controls) {
    constexpr std::size_t few = 4;
    const auto listOf = [](const Control& control) {
        const auto parent = control.Object->Parent();
        // Equal things have the same name and the same grandparent, as each may sit in a cell of
        // its own.
        return std::pair(control.Object->Name(), parent ? parent->Parent() : nullptr);
    };
    std::vector<Control> chosen;
    for (const Control& control : controls) {
        auto list = controls;
        std::erase_if(list, [&](const Control& other) { return listOf(other) != listOf(control); });
        // Of 9 equal things those at 0, 4 and 8 remain, of 4 or fewer all.
        if (list.size() <= few || control == list.front() || control == list[list.size() / 2] ||
            control == list.back())
            chosen.push_back(control);
    }
    return chosen;
}

Explorer::View Explorer::Look() {
    View view;
    const auto add = [&](Kind kind, const Ref<SceneObject>& root, const std::string& name) {
        // Controls stay empty here; Settle fills them once the view has come to rest.
        if (root->IsActive()) view.push_back({kind, root, name, WhatIsSeen(*root), {}});
    };
    if (const auto menu = GetOpenMainMenu()) {
        for (const auto& part : menu->Owner()->Children()) {
            if (part->GetComponent<ScreenSystem>())
                for (const auto& page :
                     part->Children())  // that of a boss has no tab, and is told where it opens
                    add(page->Name() == "BossBattle" ? Popup : Page, page.get(), page->Name());
            else
                add(Frame, part.get(), part->Name());
        }
    } else if (GameplayScreen::Current()) {
        for (const auto& part : UIManager::Instance()->Owner()->Children())
            if (!part->GetComponent<PopupSystem>()) add(Page, part.get(), part->Name());
        if (const auto shop = PurchaseShopController::OpenShop()) add(Page, shop->Owner(), "Shop");
    }
    for (const auto& popup : PopupSystem::Current()->ActivePopups())
        add(Popup, popup->Owner(), popup->GetType().Name());
    for (const auto& card : Scenes::FindAll<BasePopUp>()) add(Popup, card->Owner(), card->GetType().Name());
    for (const auto& video : Scenes::FindAll<LocalAdvert>()) add(Popup, video->Owner(), "a video");
    return view;
}

Explorer::View Explorer::Settle() const {
    constexpr int patience = 20;
    View view = Look();
    // Ends when two looks a second apart show the same lines, or after 20 rounds even if something
    // still moves.
    for (int i = 0; i < patience; ++i) {
        _game.Witness.HavePatience();
        _game.Hand.Wait(1);
        View now = Look();
        const bool isSame = std::ranges::equal(now, view, {}, &Surface::Lines, &Surface::Lines);
        view = std::move(now);
        if (isSame) break;
    }
    // Done last, so that the controls belong to the surfaces as they finally stand.
    for (Surface& surface : view) surface.Controls = FindControls(*surface.Root);
    return view;
}

std::string Explorer::ComeHome() {
    std::string presented;
    // Closing one popup may let the next one come, so it goes round until the system has none. The
    // names are noted before the popups are closed.
    do {
        for (const Surface& surface : Settle())
            if (surface.Kind == Popup) presented += " " + surface.Name;
        _game.Hand.Wait(4);  // some close by themselves
        CloseAllPopups(_game);
    } while (!PopupSystem::Current()->IsEmpty());
    Settle();
    return presented;
}

void Explorer::TapAll(const std::string& label) {
    for (const Surface& surface : Settle()) {
        for (const Control& control : surface.Controls) {
            if (control.Label != label) continue;
            _game.Hand.BringIntoView(*control.Object);
            _game.Hand.Tap(*control.Object);
        }
    }
    ComeHome();
}

std::string Explorer::TellPage(TabId page, bool touches) {
    GetOpenMainMenu()->SimulateClickOnTab(page, true);
    std::string text, results;
    const View first = Settle();
    // Popups that come with the page are told first and then closed, so that the page can be read
    // and touched without them.
    for (const Surface& surface : first)
        if (surface.Kind == Popup) text += TellPopup(surface, first, 0);
    CloseAllPopups(_game);
    const View view = Settle();
    for (const Surface& surface : view) {
        if (surface.Kind == Frame && page != TabId::Root) continue;  // told with the first page
        for (const std::string& line : surface.Lines) text += line + "\n";
        // Kept apart, so that the page's own lines come first and the touches after them.
        if (touches) results += Touch(surface.Controls, view, 0);
    }
    for (const std::string& line : TellUnsaved()) text += line + "\n";
    return text + results;
}

std::string Explorer::TellRun() {
    std::string text;
    const View view = Settle();
    for (const Surface& surface : view)
        text += surface.Kind == Popup ? TellPopup(surface, view, 0) : Touch(surface.Controls, view, 0);
    return text;
}

std::string Explorer::TellTap(Vec2 place) {
    const std::string text = PlayOn([&] {
        const View before = Look();
        const std::string said = HintOnBoard();
        _game.Hand.TapAt(place);
        _game.Hand.Wait(1);
        std::string news;
        for (const Surface& surface : Look())
            if (!Find(before, surface)) news += fmt::format("{}\n", fmt::join(surface.Lines, "\n"));
        if (HintOnBoard() != said) news += "says: " + HintOnBoard() + "\n";
        return news;
    });
    // Also true for an empty text, so a tap without news gives nothing as well.
    if (Contains(_told, text)) return "";
    _told += text;
    return text;
}

std::string Explorer::TellWait(TabId page, double hours) {
    GetOpenMainMenu()->SimulateClickOnTab(page, true);
    Settle();
    CloseAllPopups(_game);
    const View view = Settle();
    // First the page itself is left alone for that time, then whatever popups its controls open;
    // each try runs inside PlayOn.
    std::string text = PlayOn([&] { return TellWait(NameOf(page), view, hours); });
    for (const Surface& surface : view) {
        if (surface.Kind != Page) continue;
        for (const Control& control : WithoutMany(surface.Controls)) {
            text += PlayOn([&] {
                _game.Hand.BringIntoView(*control.Object);
                _game.Hand.Tap(*control.Object);
                View opened = Settle();
                // Only popups are of interest here; if the tap opens none, TellWait gets an empty
                // view and returns without waiting.
                std::erase_if(opened, [](const Surface& each) { return each.Kind != Popup; });
                return TellWait(control.Label, opened, hours);
            });
        }
    }
    return text;
}

std::string Explorer::TellWait(const std::string& title, const View& before, double hours) {
    if (before.empty()) return "";
    _game.Sleep(hours * 3600);
    const View now = Settle();
    std::string text;
    for (const Surface& surface : before) {
        const Surface* const same = Find(now, surface);
        text += same ? TellChange(surface, *same) : "closes " + surface.Name + "\n";
    }
    for (const Surface& surface : now)
        if (surface.Kind == Popup && !Find(before, surface)) text += "opens " + surface.Name + "\n";
    return text.empty() ? "" : title + "\n" + Indented(text);
}

std::string Explorer::Touch(const std::vector<Control>& controls, const View& before, int depth) {
    constexpr int deepest = 6;
    std::string text;
    if (depth > deepest) return text;
    for (const Surface& surface : before) {
        // Asks once for each set of lines whether a surface looks the same after being opened
        // again. This comes before the controls are touched, since later changes are judged by it;
        // frames aren't opened again and count as false.
        const auto [known, isNew] = _isAsOpened.try_emplace(surface.Lines);
        if (isNew) known->second = surface.Kind != Frame && TellReopened(surface).empty();
    }
    for (const Control& control : WithoutMany(controls)) {
        const std::string told = PlayOn([&] { return Touch(control, before, depth); });
        // Contains looks for texts of several lines without indentation, so it is taken off before
        // they are added.
        static const std::regex indent("(^|\n) +");
        _told += std::regex_replace(told, indent, "$1");
        text += told;
    }
    return text;
}

std::string Explorer::Touch(const Control& control, View before, int depth) {
    // The same seeds for each touch, so that its chances don't depend on what was drawn before.
    Random::Shared().Seed(1);
    Random::Looks().Seed(1);
    if (!IsInReach(*control.Object)) {
        try {
            _game.Hand.BringIntoView(*control.Object);
        } catch (const std::exception&) {
            return "";  // a list that is only shown
        }
        // Scrolling changes what is seen, and without a new look that would pass for a result of
        // the tap.
        before = Settle();
    }
    if (!IsInReach(*control.Object)) return "";
    const bool isWayOut = control.Object->GetComponent<BackKey>() != nullptr;
    const std::string title = "* " + control.Label + ": ";
    // Noted before the tap, so that the touches below skip new controls with this label.
    _told += title;
    // TellChange looks here to say "as before" when a tap leads back to an earlier view.
    _path.push_back(before);

    const Belongings had = ReadBelongings();
    const bool wasInLobby = bool(GetOpenMainMenu());
    // Forgets the sounds of scrolling and waiting, so that those of the tap remain.
    _heard.clear();
    _game.Hand.Tap(*control.Object);
    const View now = Settle();
    std::vector<std::string> results = Differences(had, ReadBelongings());
    // Has to be read before the other results join: a sound or a closed popup alone is not another
    // state.
    const bool isAnotherState = !results.empty();  // then only what opens is of interest
    for (const std::string& line : TellUnsaved()) results.push_back(line);
    for (const Surface& surface : before)
        if (surface.Kind == Popup && !Find(now, surface)) results.push_back("closes " + surface.Name);
    const bool isLeaving = wasInLobby && !GetOpenMainMenu();
    if (isLeaving) results.emplace_back("leaves the lobby");
    const auto page = std::ranges::find_if(
        now, [&](const Surface& surface) { return surface.Kind == Page && !Find(before, surface); });
    if (page != now.end() && !isLeaving)
        results.push_back("goes to " + page->Name + PlaceIn(*page->Root));  // it is told by itself
    for (const std::string& sound : _heard) results.push_back("sounds " + sound);

    std::string news;
    for (const Surface& surface : now) {
        if (page != now.end()) break;
        const Surface* const old = Find(before, surface);
        if (!old) {
            // TellReopened taps the last opener to open the popup again, so it has to be on the
            // list while the popup is explored.
            _openers.push_back(control.Object);
            news += TellPopup(surface, now, depth);
            _openers.pop_back();
            continue;
        }
        const std::string change = TellChange(*old, surface);
        news += change;
        // With other belongings a page would be told anew, but a popup may go on, as the steps of an offer do.
        const bool goesOn = isAnotherState ? surface.Kind == Popup : surface.Kind != Frame;
        if (!goesOn || change.empty() || change == AsBefore) continue;
        // Controls that were there before the tap don't belong to its result, so just new ones
        // with an untold label remain.
        auto others = surface.Controls;
        std::erase_if(others, [&](const Control& other) {
            return std::ranges::find(old->Controls, other) != old->Controls.end() ||
                   Contains(_told, "* " + other.Label + ": ");
        });
        news += Touch(others, now, depth + 1);
    }
    // Whatever looked as it opens has to do so again, now that something has changed for good.
    const bool lasts = isAnotherState || std::ranges::any_of(now, [&](const Surface& surface) {
                           const Surface* const old = Find(before, surface);
                           return surface.Kind == Page && old && old->Lines != surface.Lines &&
                                  !(control.Object && control.Object->IsBelow(*surface.Root));
                       });
    for (const Surface& surface : now) {
        const Surface* const old = Find(before, surface);
        // Surfaces that already looked different when they were first opened again are left out,
        // as a difference now would say nothing about this tap. Lines that were not asked about
        // count as false.
        if (lasts && page == now.end() && old && _isAsOpened[old->Lines]) news += TellReopened(surface);
    }
    // What is left of it, once all that it has opened is closed again.
    const bool hasOpened = std::ranges::any_of(
        now, [&](const Surface& each) { return each.Kind == Popup && !Find(before, each); });
    // Popups may hide what the change has done at home, so they are closed first, and then the
    // surfaces are compared with those before the tap.
    if (isAnotherState && hasOpened && GetOpenMainMenu())
        news += PlayOn([&] {
            ComeHome();
            const View home = Settle();
            std::string rest;
            for (const Surface& surface : home)
                if (const Surface* const old = Find(before, surface)) rest += TellChange(*old, surface);
            return rest.empty() ? rest : "then\n" + Indented(rest);
        });
    // A way out with a single result, such as closing its popup, is not told.
    if (news.empty() && (results.empty() || (isWayOut && results.size() == 1))) return "";
    return title + fmt::format("{}\n", fmt::join(results, ", ")) + Indented(news);
}

// Empty if it looks the same again, but also if it couldn't be opened again.
std::string Explorer::TellReopened(const Surface& surface) {
    return PlayOn([&]() -> std::string {
        constexpr double answer = 10;  // of parents who were asked whether it may be bought
        _game.Hand.Wait(answer);
        if (!GetOpenMainMenu() || !surface.Root) return "";
        if (surface.Kind == Page) ComeHome();
        const View before = Settle();
        if (surface.Kind == Page) {
            const auto menu = GetOpenMainMenu();
            const TabId tab = menu->CurrentTab();
            // Another tab has to come between: Root, or Skill if Root is the present one.
            menu->SimulateClickOnTab(tab == TabId::Root ? TabId::Skill : TabId::Root, true);
            _game.Hand.Wait(1);
            menu->SimulateClickOnTab(tab, true);
        } else {
            const auto& popups = PopupSystem::Current()->ActivePopups();
            // Just the popup on top is closed and opened again, as its opener is the last one
            // listed.
            if (popups.empty() || popups.back()->Owner() != surface.Root) return "";
            popups.back()->Close();
            _game.Hand.Wait(1);
            if (_openers.empty() || !_openers.back() || !IsInReach(*_openers.back())) return "";
            _game.Hand.Tap(*_openers.back());
        }
        const View now = Settle();
        const Surface* const old = Find(before, surface);
        // Searched by name, since a popup may come back as another object.
        const auto reopened = std::ranges::find(now, surface.Name, &Surface::Name);
        if (!old || reopened == now.end()) return "";
        std::string text;
        for (const std::string& line : reopened->Lines)
            if (!std::ranges::count(old->Lines, line)) text += line + "\n";
        for (const std::string& line : old->Lines)
            if (!std::ranges::count(reopened->Lines, line)) text += "without " + line + "\n";
        return text.empty() ? "" : surface.Name + " once it is opened again\n" + Indented(text);
    });
}

std::string Explorer::TellPopup(const Surface& popup, const View& now, int depth) {
    const std::string title = "opens " + popup.Name + "\n";
    const std::string content = fmt::format("{}\n", fmt::join(popup.Lines, "\n"));
    // A popup told before with the same lines gets its title alone. Its text is noted before its
    // controls are touched, so one that leads back to itself ends there.
    if (Contains(_told, title + content)) return title;
    _told += title + content;
    return title + Indented(content + Touch(popup.Controls, now, depth + 1));
}

std::string Explorer::TellChange(const Surface& before, const Surface& now) const {
    if (before.Lines == now.Lines) return "";
    if (before.Lines.empty()) return "with " + now.Name + "\n";
    // Asked before lines are compared one by one, because a return to an earlier view needs no
    // details; a frame says nothing at all then.
    const bool isBack = std::ranges::any_of(_path, [&](const View& earlier) {
        const Surface* const same = Find(earlier, now);
        return same && same->Lines == now.Lines;
    });
    if (isBack) return now.Kind == Frame ? "" : AsBefore;
    if (now.Lines.empty()) return "without " + now.Name + "\n";
    const auto common = [](std::vector<std::string> lines, const std::vector<std::string>& others) {
        std::erase_if(lines, [&](const std::string& line) { return !std::ranges::count(others, line); });
        return lines;
    };
    std::string text;
    for (const std::string& line : now.Lines)
        if (!std::ranges::count(before.Lines, line)) text += line + "\n";
    // Lines that went away are told only if none has come, as a changed line is already told by
    // its new form.
    if (text.empty())
        for (const std::string& line : before.Lines)
            if (!std::ranges::count(now.Lines, line)) text += "without " + line + "\n";
    // If A, B, C became B, A, D, both lists hold A and B, but in another order. A line that is now
    // there twice makes the lists differ too, but then one is no permutation of the other.
    const auto kept = common(now.Lines, before.Lines), old = common(before.Lines, now.Lines);
    if (kept != old && std::ranges::is_permutation(kept, old)) text += "in another order\n";
    return text;
}

}  // namespace ombrik

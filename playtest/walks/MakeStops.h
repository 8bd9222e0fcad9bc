/*
 * Builds stops from a tab, a popup class or a view class, and supplies rewards to fill them with.
 * Window and Card take the stop's name from the type, so it can be matched with class names, while
 * Page is given its name.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/names/ItemNames.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "platform/core/TypeName.h"
#include "playtest/walks/LobbyStops.h"

// What the lists of stops share.
namespace ombrik {

inline std::vector<IReward> SomeChest() {
    return {{ItemNames::Diamonds, 30, {}, {}}, {ItemNames::BlueCoins, 1500, {}, {}}};
}
inline std::vector<RewardData> SomeRewards() {
    return GetItemService()->Reward().Claim(SomeChest(), TransactionLocation::Freebies);
}

inline LobbyStop Page(const char* name, TabId tab) {
    return {name, [tab] { GetOpenMainMenu()->SimulateClickOnTab(tab, true); }};
}
template <class T>
LobbyStop Window(
    std::function<void(T&)> fill = [](T&) {}, double settlesAfter = 2) {
    // The lambda keeps its own copy of fill, because it runs long after this function has
    // returned.
    return {std::string(ShortName<T>()), [fill] { Popup::New<T>().OnOpen(fill); }, settlesAfter};
}
// A view that is shown at once, with what it shows.
template <class T>
LobbyStop Card(std::function<std::shared_ptr<IViewData>()> makeData = [] { return nullptr; }) {
    // The data is made when the stop opens, not when the list is built, so it can come from the
    // running game.
    return {std::string(ShortName<T>()), [makeData] { GetUIService()->ShowPopUp<T>(makeData()).Forget(); }};
}

}  // namespace ombrik

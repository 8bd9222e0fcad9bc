/*
 * Joins the stops of the lobby's parts into one list, and reads the game's headers to learn which
 * classes such a list should cover. Both give class names as strings, so a walk can compare them.
 * Popups are closed in passes, with game time in between.
 */
#include "playtest/walks/LobbyStops.h"

#include <fstream>
#include <regex>

#include "framework/popups/Popup.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/Screen.h"
#include "framework/views/UIService.h"
#include "platform/data/Type.h"
#include "platform/scene/Scene.h"
#include "platform/system/Build.h"
#include "playtest/PlayedGame.h"

namespace ombrik {

std::vector<LobbyStop> LobbyStops() {
    std::vector<LobbyStop> all;
    for (const auto& part : {HomeStops(), CollectionStops(), ShopStops()})
        all.insert(all.end(), part.begin(), part.end());
    return all;
}

std::set<std::string> ClassesThatNeedAStop() {
    // Name and base must stand on one line: "class A final : public B" gives "A", while a base on
    // the following line isn't found.
    static const std::regex line(R"(class (\w+).* : public )");
    const auto isSeen = [](const Type* type) {  // base classes have no template
        return type && Type::DerivedFrom(*type).size() == 1 &&
               (type->Is(Popup::StaticType()) || type->Is(BasePopUp::StaticType()) ||
                type->Is(Screen::StaticType()));
    };
    std::set<std::string> names;
    const std::filesystem::path top = std::filesystem::path(build::AssetsFolder()).parent_path();
    for (const char* folder : {"lobby", "collection", "commerce"}) {
        // A missing folder is skipped, so the result is empty where only the assets are installed.
        if (!std::filesystem::exists(top / folder)) continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(top / folder)) {
            if (entry.path().extension() != ".h") continue;
            std::ifstream file(entry.path());
            for (std::string text; std::getline(file, text);) {
                std::smatch found;
                if (std::regex_search(text, found, line) && isSeen(Type::Find(found[1].str())))
                    names.insert(found[1]);
            }
        }
    }
    return names;
}

void CloseAllPopups(PlayedGame& game) {
    do {
        for (const auto& card : Scenes::FindAll<BasePopUp>()) GetUIService()->HidePopUp(card->Id());
        // Goes through a copy, since closing may change the list of active popups.
        for (const auto& popup : std::vector(PopupSystem::Current()->ActivePopups())) popup->Close();
        game.Hand.Wait(1);
    } while (!PopupSystem::Current()->IsEmpty());
}

}  // namespace ombrik

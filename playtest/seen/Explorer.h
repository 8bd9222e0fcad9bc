#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "framework/tabs/TabsController.h"
#include "playtest/PlayedGame.h"

namespace ombrik {

// Touches everything on a page of the lobby, each from the same moment, and tells what comes of it: what opens or closes, what
// the player has more or less of, and what reads differently then. What appears is touched too, unless that has been told.
class Explorer {
public:
    explicit Explorer(PlayedGame& game);

    std::string ComeHome();  // closes all that the lobby presents, and returns its names
    void TapAll(const std::string& label);
    std::string TellPage(TabId page, bool touches);
    std::string TellRun();            // all that can be touched now
    std::string TellTap(Vec2 place);  // what the board says then; empty if that has been told
    // What reads differently after so many hours, on the page and in whatever it opens.
    std::string TellWait(TabId page, double hours);

private:
    enum Kind { Frame, Page, Popup };  // a frame stands beside the pages, such as their tabs
    struct Control {
        Ref<SceneObject> Object;
        std::string Label;  // what it looks like
        bool operator==(const Control&) const = default;
    };
    struct Surface {
        Explorer::Kind Kind;
        Ref<SceneObject> Root;
        std::string Name;
        std::vector<std::string> Lines;
        std::vector<Control> Controls;  // that take a tap
    };
    using View = std::vector<Surface>;

    static View Look();
    View Settle() const;  // looks until nothing changes any more
    static const Surface* Find(const View& view, const Surface& surface);
    static std::vector<Control> FindControls(const SceneObject& root);
    static std::vector<Control> WithoutMany(const std::vector<Control>& controls);

    std::vector<std::string> TellUnsaved() const;
    std::string Touch(const std::vector<Control>& controls, const View& before, int depth);
    std::string Touch(const Control& control, View before, int depth);
    std::string TellWait(const std::string& title, const View& before, double hours);
    // What reads differently once a page or popup is closed and opened again.
    std::string TellReopened(const Surface& surface);
    std::string TellPopup(const Surface& popup, const View& now, int depth);
    std::string TellChange(const Surface& before, const Surface& now) const;

    PlayedGame& _game;
    std::set<std::string> _unsaved;          // from the start, which does it each time
    std::set<std::string> _heard;            // since the last touch
    std::string _told;                       // without its indentation
    std::vector<View> _path;                 // what was seen before each of the touches that have led here
    std::vector<Ref<SceneObject>> _openers;  // what was touched to open each of the popups that are open
    // Whether what reads so is as it opens, and not at another of its tabs or in another order.
    std::map<std::vector<std::string>, bool> _isAsOpened;
};

}  // namespace ombrik

#pragma once

#include <optional>
#include <string>

#include "framework/tabs/TabsController.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

// Says which pages the end screens of a mode lead to. Without it they lead to all.
class IEndRedirectorModeModules : public IModeModule {
public:
    virtual bool RedirectorActivated(TabId tab) const = 0;
};

// A button of the end screens that leaves them for a page of the lobby, where the player grows stronger.
class GameUpgradeRedirector : public Component {
    DESCRIBED_CLASS(GameUpgradeRedirector, Component)

public:
    // The page that was chosen on the last end screen, if one was. It outlives the restart.
    static std::optional<TabId> TryGetMainMenuRedirector();
    static void RedirectToTab(TabId tab);  // the next lobby begins there

    void OnButtonClick();

    void OnEnabled() override;
    void OnFirstFrame() override;

private:
    bool CheckTabAvailability() const;

    TabId _redirectToTab = TabId::Deck;
    std::string _lockId;
};

}  // namespace ombrik

#pragma once

#include <optional>
#include <string>

#include "framework/tabs/TabsController.h"
#include "run/rules/IModeModule.h"

namespace ombrik {

// Decides which pages of the lobby the end screens of a mode offer. Without this module they offer all.
class IEndRedirectorModeModules : public IModeModule {
public:
    virtual bool RedirectorActivated(TabId tab) const = 0;
};

// A button of the end screens that leads to a page of the lobby on which the player can become stronger.
class GameUpgradeRedirector : public Component {
    DESCRIBED_CLASS(GameUpgradeRedirector, Component)

public:
    // The page that was chosen on the last end screen, if any. It is kept over the restart of the scene.
    static std::optional<TabId> TryGetMainMenuRedirector();
    static void RedirectToTab(TabId tab);  // the next lobby begins on that page

    void OnButtonClick();

    void OnEnabled() override;
    void OnFirstFrame() override;

private:
    bool CheckTabAvailability() const;

    TabId _redirectToTab = TabId::Deck;
    std::string _lockId;
};

}  // namespace ombrik

#pragma once

#include "lobby/DeckPopupButton.h"

namespace ombrik {

class FactionPanel;

// Opens the deck from the tower's page, and beside it shows the bonuses that the tower gives to factions.
class TowerDeckButton : public DeckPopupButton {
    DESCRIBED_CLASS(TowerDeckButton, DeckPopupButton)

public:
    void SimulateClick() { OpenDeckView(); }

protected:
    void OpenDeckView() override;
    void CloseCallback() override;
    void ShowWayBack() override;
    void HideWayBack() override;

private:
    static Ref<FactionPanel> Factions();
};

}  // namespace ombrik

#pragma once

#include "framework/screens/ScreenSystem.h"

namespace ombrik {

class DeckScreen;
class GearLevelupScreen;
class GearRankupScreen;
class ILevelupScreen;
class UpgradeScreen;

// The lobby's page of gears. The deck is one of its screens, upgrades are others.
class DeckBuildingScreen : public Screen {
    DESCRIBED_CLASS(DeckBuildingScreen, Screen)

public:
    Ref<DeckScreen> OpenDeck();
    Ref<UpgradeScreen> OpenUpgradeScreen();
    Ref<GearLevelupScreen> OpenLevelup();
    Ref<GearRankupScreen> OpenRankup();
    Ref<ILevelupScreen> GetLevelupScreen() const;  // that of the upgrade screen
    void SetActiveCurrencies(bool isActive);
    const Ref<ombrik::ScreenSystem>& ScreenSystem() const { return _subScreens; }

    Event<> DeckOpened;  // until this screen closes

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    Ref<ombrik::ScreenSystem> _subScreens;
    Ref<SceneObject> _currenciesRoot;
};

}  // namespace ombrik

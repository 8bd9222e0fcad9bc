#pragma once

#include <vector>

#include "framework/screens/Screen.h"
#include "platform/data/Geometry.h"
#include "platform/scene/AuthoredEvent.h"

namespace ombrik {

class FactionSO;
class Image;
class Text;
struct FactionStatModifierData;

class FactionView : public Component {
    DESCRIBED_CLASS(FactionView, Component)

public:
    void Refresh(const FactionSO& faction);

private:
    Ref<Text> _factionName;
    Ref<Image> _factionIcon;
    Ref<Image> _background;  // may be null
};

// A faction, and the bonus that the mode gives it: "DMG +20%".
class FactionViewWithStats : public FactionView {
    DESCRIBED_CLASS(FactionViewWithStats, FactionView)

public:
    void Refresh(const FactionStatModifierData& modifier);
    void Highlight() { _onHighlight.Raise(); }
    const Ref<FactionSO>& FactionSo() const { return _factionSo; }

private:
    Ref<Text> _statsText;
    Ref<Text> _statsPercentText;
    Color _positiveStatColor{0, 1, 0, 1};
    Color _negativeStatColor{1, 0, 0, 1};
    AuthoredEvent<> _onHighlight;
    Ref<ombrik::FactionSO> _factionSo;
};

// Shows the factions that a mode makes stronger or weaker.
class FactionPanel : public Screen {
    DESCRIBED_CLASS(FactionPanel, Screen)

public:
    void Refresh(const std::vector<FactionStatModifierData>& modifiers);  // hidden if there are none
    void SetVisible(bool isVisible);
    void PlayHighlightAnimation(const Ref<FactionSO>& faction);

private:
    Ref<SceneObject> _container;
    Ref<FactionViewWithStats> _factionElementPrefab;
    std::vector<Ref<FactionViewWithStats>> _factionUIElements;
};

// Keeps the panel in the sky between the player's castle and the enemy's keep, wherever the picture's shape puts them.
class BetweenCastles : public Component {
    DESCRIBED_CLASS(BetweenCastles, Component)

public:
    void OnCreated() override;
    void LateUpdate() override;

private:
    float _middle = 0;  // between the two, seen from the middle of the field
    float _leastX = 0;  // as content has it: further left there are buttons
};

}  // namespace ombrik

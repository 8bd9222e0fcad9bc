/*
 * Declares the screens for feeding a gear and for ranking it up, and the row that shows one stat
 * before and after. Each screen is created once and then given its gear through Initialize, which
 * also supplies the callback that its close button needs. The rank-up screen fills its rows from
 * the top and hides the rest.
 */
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/screens/Screen.h"
#include "framework/widgets/ViewRoot.h"
#include "platform/motion/Ease.h"

namespace ombrik {

class Button;
class FeedPanel;
class Gear;
class GearPreview;
class GearView;
class Image;
class MaxLevelView;
class RankupOffer;
class Text;
struct FormatSettings;

// Feeds one gear, on a screen of its own.
class GearLevelupScreen : public Screen {
    DESCRIBED_CLASS(GearLevelupScreen, Screen)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose);
    const Ref<FeedPanel>& Feed() const { return _feed; }

    void OnCreated() override;

protected:
    void OnClose() override;

private:
    Ref<Button> _close;
    Ref<GearPreview> _gearPreview;
    Ref<FeedPanel> _feed;
    std::function<void()> _onClose;
};

// A stat before and after a rank-up.
class StatRankupView : public Component, public IViewRoot {
    DESCRIBED_CLASS(StatRankupView, Component)

public:
    void Initialize(const FormatSettings& format, double value, double upgradeValue, Color upgradeColor);
    // Multiplies percentages by 100, so stats are passed in as fractions.
    static std::string ToText(const FormatSettings& format, double value);
    Ref<SceneObject> Root() const override { return _root; }

private:
    Ref<SceneObject> _root;
    Ref<Image> _icon;
    bool _useAcronym = false;
    Ref<Text> _name, _value, _upgradeValue;
};

// Ranks up one gear, on a screen of its own that lists what gets better.
class GearRankupScreen : public Screen {
    DESCRIBED_CLASS(GearRankupScreen, Screen)

public:
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onClose);

    void OnCreated() override;

private:
    void ShowStats(const Gear& gear);

    Ref<Button> _close;
    Ref<RankupOffer> _offer;
    Ref<SceneObject> _maxRank;  // shown instead of the offer
    Ref<GearView> _maxRankGearView;
    // Hidden if the rank-up doesn't change the maximum level.
    Ref<MaxLevelView> _upgradeLevel;
    // Their number also limits how many entries of StatsToShow are looked at.
    std::vector<Ref<StatRankupView>> _statRankupViews;
    // Delays are in seconds: the first row waits for _statSpawnDelay, and each further one
    // _delayInBetweenStatSpawn longer.
    float _statXStartPos = -1100, _statSpawnDelay = 0.2f, _delayInBetweenStatSpawn = 0.1f;
    float _statAnimDuration = 0.35f;
    Easing _statAnimEase = Ease::OutBack;
    // Must not be empty when the close button is clicked, since it is called without a check.
    std::function<void()> _onClose;
};

}  // namespace ombrik

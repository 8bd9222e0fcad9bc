#pragma once

#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class BannerSO;
class Button;
class Image;
class Text;

// Chooses a banner. It has a mark while there is a summon for a token or a video.
class BannerButton : public Component, public IPointerClickHandler {
    DESCRIBED_CLASS(BannerButton, Component)

public:
    Event<> Clicked;

    void Initialize(const Ref<BannerSO>& banner);
    void Select();
    void Deselect(bool instant);

    void Update() override;
    void OnPointerClick(const PointerEvent& event) override {
        if (!event.IsDragging) Clicked.Raise();
    }

private:
    static constexpr int UpdateIntervalFrames = 60;
    void ScaleTo(float scale, bool instant) const;

    Ref<Image> _iconImage, _backgroundImage, _backgroundGlowImage;
    Ref<SceneObject> _scaleRoot, _selectedRoot, _warning;
    Ref<Text> _nameText;
    Ref<BannerSO> _banner;
    bool _isSelected = false;
};

// The banners side by side. Three or more of them form a ring, with the chosen one in the middle.
class BannerNavigationBar : public Component {
    DESCRIBED_CLASS(BannerNavigationBar, Component)

public:
    void Initialize(const std::vector<Ref<BannerSO>>& banners);
    void SetDesiredButtonAmount(int amount);
    void ResetDesiredButtonAmount() { SetDesiredButtonAmount(DEFAULT_BUTTON_COUNT); }
    Ref<BannerButton> GetBannerButtonAtIndex(int index) const;  // null before there is any
    void RefreshDisplay();
    void Navigate(int direction);  // -1 or 1: to a neighbour
    const Ref<Button>& LeftButton() const { return _leftButton; }
    const Ref<Button>& RightButton() const { return _rightButton; }

    Event<Ref<BannerSO>> OnBannerSelected;

    void OnCreated() override;

private:
    static constexpr int DEFAULT_BUTTON_COUNT = 3;

    int DesiredButtonCount() const;
    bool IsCarouselMode() const { return DesiredButtonCount() > 2; }
    bool IsTwoButtonMode() const { return DesiredButtonCount() == 2; }
    bool IsSingleButtonMode() const { return DesiredButtonCount() == 1; }
    void BuildButtons();
    void HideSpare() const;
    void Choose(const BannerButton& button);
    int SelectedButton() const { return IsCarouselMode() ? 1 : _currentIndex; }
    void Scroll(int direction, int newBanner);
    int Round(int index) const;  // wraps around at both ends

    Ref<BannerButton> _bannerButtonPrefab;
    Ref<SceneObject> _bannerButtonsRoot;
    Ref<Button> _leftButton, _rightButton;
    Ref<Text> _titleText;
    float _buttonSpacing = 361;

    std::vector<Ref<BannerSO>> _banners;
    // In a ring the last one is a spare, seen only while the others move.
    std::vector<Ref<BannerButton>> _bannerButtons;
    int _currentIndex = 0;
    int _requestedButtonCount = DEFAULT_BUTTON_COUNT;
};

}  // namespace ombrik

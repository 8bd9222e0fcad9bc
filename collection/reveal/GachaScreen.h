#pragma once

#include <vector>

#include "framework/screens/ScreenSystem.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class BannerNavigationBar;
class BannerSO;
class CanvasGroup;
class CurrencyView;
class Image;
class SummonScreen;
struct RewardData;

// The lobby's page of summons: a bar of banners, and the page of the chosen one. A swipe leads to the next one.
class GachaScreen : public Screen, public IDragHandler {
    DESCRIBED_CLASS(GachaScreen, Screen)

public:
    void OpenBanner(const Ref<BannerSO>& banner);  // as if it were chosen in the bar
    const Ref<ombrik::BannerNavigationBar>& BannerNavigationBar() const { return _navigationBar; }
    const Ref<SummonScreen>& CurrentScreen() const { return _currentScreen; }

    bool TakesDrag(const PointerEvent& event) const override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent&) override {}

protected:
    void OnOpen() override;

private:
    void Fade(bool isShown);
    void Summoned(const std::vector<RewardData>& rewards) { Fade(false); }
    void Finished() { Fade(true); }

    Ref<ombrik::BannerNavigationBar> _navigationBar;
    Ref<ScreenSystem> _screenSystem;
    Ref<CanvasGroup> _canvasGroup;
    Ref<CurrencyView> _specificCurrencyView;
    Ref<Image> _backdrop;
    Ref<SummonScreen> _currentScreen;
    bool _isInitialized = false;
};

}  // namespace ombrik

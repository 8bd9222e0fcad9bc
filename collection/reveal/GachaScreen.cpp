/*
 * Connects the banner bar with the summon pages and clears the view while a summon plays. The bar
 * raises OnBannerSelected, OpenBanner switches the page and listens to it, and the page's events
 * then fade the surroundings out and in again. The interactable flag of the canvas group is
 * shared: Fade sets it and TakesDrag reads it.
 */
#include "collection/reveal/GachaScreen.h"

#include <cmath>

#include "collection/reveal/BannerNavigationBar.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/summon/SummonManager.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/views/CurrencyViews.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(GachaScreen, _navigationBar, _screenSystem, _canvasGroup, _specificCurrencyView, _backdrop)

void GachaScreen::OnOpen() {
    const auto& banners = SummonManager::Instance()->GetCurrentBanners();
    if (!std::exchange(_isInitialized, true)) {
        std::vector<std::pair<std::string, Ref<Screen>>> screens;
        for (const auto& banner : banners) screens.emplace_back(banner->ID, banner->Screen);
        _screenSystem->AddScreens(screens);
        // Has to be added before the bar is initialized below, because that raises the event which
        // opens the first page.
        _navigationBar->OnBannerSelected.Add(this, &GachaScreen::OpenBanner);
    }
    // Runs at each opening, so the bar starts from its first banner again.
    _navigationBar->Initialize(banners);
}

// The player can't leave a banner while its portal opens.
bool GachaScreen::TakesDrag(const PointerEvent& event) const {
    const Vec2 way = event.Position - event.PressPosition;
    // Takes a drag that is more sideways than upright: 30 across and 10 down counts, 10 and 10
    // doesn't.
    return _canvasGroup->IsInteractable() && std::abs(way.X) > std::abs(way.Y);
}

void GachaScreen::OnBeginDrag(const PointerEvent& event) {
    _navigationBar->Navigate(event.Position.X < event.PressPosition.X ? 1 : -1);
}

void GachaScreen::OpenBanner(const Ref<BannerSO>& banner) {
    // The same page may be opened twice in a row. Without the removal its handlers would pile up,
    // and a page left behind could still fade this one.
    if (_currentScreen) {
        _currentScreen->OnSummoned.Remove(this, &GachaScreen::Summoned);
        _currentScreen->OnAnimFinished.Remove(this, &GachaScreen::Finished);
    }
    _currentScreen = _screenSystem->Open(banner->ID).As<SummonScreen>();
    // Null if the page is no SummonScreen. The next call then has no handlers to remove.
    if (!_currentScreen)
        return Log::Error("GachaScreen: Could not open summon screen for banner ID '" + banner->ID + "'",
                          this);
    _currentScreen->Initialize(banner);
    _currentScreen->OnSummoned.Add(this, &GachaScreen::Summoned);
    _currentScreen->OnAnimFinished.Add(this, &GachaScreen::Finished);
    _specificCurrencyView->Owner()->SetActive(banner->HasSpecificCurrency());
    if (banner->HasSpecificCurrency()) _specificCurrencyView->SetCurrency(banner->Token());
    constexpr Color shade{0.63f, 0.63f, 0.63f};
    const Color color = banner->PageColor.value_or(Color::FromText("panel"));
    _backdrop->SetTopColor(color);
    _backdrop->SetColor(color * shade);
}

// Everything else is hidden while the portal is open.
void GachaScreen::Fade(bool isShown) {
    constexpr float duration = 0.4f;
    // Input stops at once in both directions and returns only when a fade in has ended. The older
    // fade is stopped first, so that it can't work against the new one.
    _canvasGroup->SetInteractable(false);
    Tween::KillAll(_canvasGroup);
    const Tween fade = Tween::Fade(_canvasGroup, isShown ? 1 : 0, duration);
    if (isShown) fade.OnComplete([group = _canvasGroup] { group->SetInteractable(true); });
    const auto menu = GetMainMenuScreen();
    // The fade of the canvas group works without a menu, only the tabs need one.
    if (!menu) return;
    if (isShown)
        menu->TabsController()->FadeIn(true);
    else
        menu->TabsController()->FadeOut(true);
}

}  // namespace ombrik

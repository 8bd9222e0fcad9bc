/*
 * Keeps currency counters, shop shortcuts and ticket timers up to date. A CurrencyView follows its
 * currency's amount, but during a burst of flying icons it holds the previous number and moves to
 * the current one as they arrive. PrepareBurst or OnBurstStarted begins a burst and OnBurstEnded
 * closes it; GiveUpWaiting does so when no icons come. The members _attracting, _progress and
 * _wait carry this state between the calls.
 */
#include "items/views/CurrencyViews.h"

#include "commerce/IAPCanvasController.h"
#include "common/components/AudioSourceVariable.h"
#include "common/localization/Localization.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "items/currencies/TicketSubServiceBase.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(CurrencyViewFormatterBase)
DESCRIBE(CurrencyView, (_currency, Optional), _amount, (_icon, Optional), (_attractor, Optional),
         (_customFormatter, Optional), (_root, Optional), (_arrival, Optional))
DESCRIBE(CurrencyShopShortcut, _button, (_currency, Optional), _activateOnShopUnlocked)
DESCRIBE(CurrencyInUse, _item)
DESCRIBE(TicketTimerView, _timerText, (_currency, Optional), (_canvasGroup, Optional), _freeInLocalizationKey)

void CurrencyView::OnCreated() {
    // Without a currency the view does nothing until SetCurrency gives it one.
    if (_currency) Follow();
}

void CurrencyView::Follow() {
    _currency->onAmountChanged().Add(this, &CurrencyView::OnAmountChanged);
    if (_icon) _icon->SetSprite(_currency->Icon);
}

void CurrencyView::OnEnabled() {
    if (!_currency) return;
    UpdateRoot();
    // Going on would register a counter that UpdateRoot has just hidden.
    if (!IsActiveAndEnabled()) return;  // its object may be its own root
    if (_attractor) _attractor->ParticleArrived.Add(this, &CurrencyView::OnParticleArrived);
    // A currency that was not collected yet is registered later, by OnAmountChanged, when its root
    // appears.
    if (_currency->HasBeenCollected()) AwaitIcons();
    ShowNow();
}

void CurrencyView::AwaitIcons() {
    if (const auto flight = FlyingCurrencyService::Instance()) flight->RegisterAttractor(this, _currency->Id);
}

void CurrencyView::OnDisabled() {
    if (!_currency) return;
    if (const auto flight = FlyingCurrencyService::Instance())
        flight->UnregisterAttractor(this, _currency->Id);
    if (_attractor) _attractor->ParticleArrived.Remove(this, &CurrencyView::OnParticleArrived);
    // Left true, it would keep OnAmountChanged from showing anything after the view is enabled
    // again.
    _attracting = false;
    _progress = nullptr;
    _wait.Stop();
}

// A null currency leaves the old one in place.
void CurrencyView::SetCurrency(Ref<CurrencySO> currency) {
    if (!currency) {
        Log::Error("Currency cannot be null", this);
        return;
    }
    const bool isShown = IsActiveAndEnabled();
    // Has to run while _currency is still the old one, because it unregisters the attractor under
    // that currency's id.
    if (isShown) OnDisabled();
    if (_currency) _currency->onAmountChanged().Remove(this, &CurrencyView::OnAmountChanged);
    _currency = std::move(currency);
    Follow();
    if (isShown)
        OnEnabled();
    else
        UpdateRoot();
}

void CurrencyView::UpdateRoot() {
    if (_root) _root->SetActive(_currency->HasBeenCollected());
}

void CurrencyView::OnAmountChanged(double) {
    if (_root && !_root->IsActive()) {
        _root->SetActive(true);
        if (IsActiveAndEnabled()) AwaitIcons();
    }
    // During a burst the number is left to the arriving icons and to OnBurstEnded.
    if (!_attracting) ShowNow();
}

void CurrencyView::Show(double amount) {
    const std::string text = NumberExtension::Format(amount);
    _amount->SetText(_customFormatter ? _customFormatter->Format(text) : text);
}

void CurrencyView::PrepareBurst() {
    // A second call changes nothing, so OnBurstStarted after an earlier PrepareBurst keeps the
    // number from which the count began.
    if (std::exchange(_attracting, true)) return;
    _prevAmount = _currency->PreviousAmount();
    Show(_prevAmount);
    // Without _progress no icons are flying yet, so the wait makes sure that the counter doesn't
    // hold the old number forever.
    if (!_progress) _wait = StartRoutine(GiveUpWaiting());
}

// The popup that would send the icons may never open, or they fly elsewhere.
Routine CurrencyView::GiveUpWaiting() {
    constexpr double patience = 1;  // seconds
    const auto mayCome = [] {
        const auto popups = PopupSystem::Current();
        const auto flight = FlyingCurrencyService::Instance();
        return (popups && !popups->IsEmpty()) || (flight && flight->HasActiveAnimations());
    };
    // Only an unbroken second without popups and flights ends the wait: after 0.6 calm seconds, a
    // popup sets the count back to 0. Unscaled time lets it run on while the game's time is
    // stopped.
    for (double calm = 0; calm < patience; co_await wait::NextFrame())
        calm = mayCome() ? 0 : calm + Clock::UnscaledDeltaTime();
    OnBurstEnded();
}

void CurrencyView::OnBurstStarted(std::function<float()> progress) {
    // Otherwise the wait could end the burst while its icons fly. _progress is set before
    // PrepareBurst, which would start a new wait without it.
    _wait.Stop();
    _progress = std::move(progress);
    PrepareBurst();
}

void CurrencyView::OnParticleArrived() {
    if (!_progress || NakamaManager::ReloadingGame()) return;  // icons may fly while the records are replaced
    // From 100 to 300 at a progress of 0.25, this shows 100 + 200 * 0.25 = 150. The amount is read
    // at each arrival, so a change during the flight counts too.
    Show(Round(_prevAmount + (_currency->Amount() - _prevAmount) * _progress()));
    if (_arrival) _arrival->Play();
    if (!_icon) return;
    // Icons can arrive faster than the pulse ends. Without the stop and the reset, the next pulse
    // would start from a scale in between and return to that one.
    Tween::KillAll(_icon->Owner());
    _icon->Owner()->SetLocalScale({1, 1, 1});
    Tween::Scale(_icon->Owner(), 1.25f, 0.07f).SetLoops(2, LoopType::Yoyo);
}

void CurrencyView::OnBurstEnded() {
    _attracting = false;
    _progress = nullptr;
    if (!NakamaManager::ReloadingGame()) ShowNow();
}

void CurrencyShopShortcut::OnCreated() {
    // Open reads the currency's id, so a shortcut without a currency doesn't get the click.
    if (_currency) _button->Clicked.Add(this, &CurrencyShopShortcut::Open);
}

// Waits, because the lobby is created after its counters, and the shop may be unlocked later.
Routine CurrencyShopShortcut::FollowShop() {
    // Sets the locked state at once. If the shop isn't open yet, a second check follows when it
    // is, so ShopChecked can be raised twice.
    Check();
    if (IsShopOpen()) co_return;
    co_await wait::Until(&IsShopOpen);
    Check();
}

bool CurrencyShopShortcut::IsShopOpen() {
    const auto menu = GetOpenMainMenu();
    // No open main menu counts as a locked shop.
    return menu && menu->IsTabUnlocked(TabId::IAPShop);
}

void CurrencyShopShortcut::Check() {
    const bool isReachable = IsShopOpen();
    // Without a currency the objects stay as they are, but the button and the event are still
    // served.
    if (_currency) {
        for (const auto& object : _activateOnShopUnlocked) object->SetActive(isReachable);
    }
    _button->SetInteractable(isReachable);
    ShopChecked.Raise();
}

void CurrencyShopShortcut::Open() {
    const auto menu = GetOpenMainMenu();
    if (!menu) return;
    menu->SimulateClickOnTab(TabId::IAPShop, false);
    if (const auto shop = menu->ScreenSystem()->Open<IAPCanvasController>())
        shop->MoveToSection(_currency->Id);
    menu->TabsController()->FadeIn(true);
}

void CurrencyInUse::OnCreated() {
    // Outside a Screen nothing calls Decide, and the object keeps its state.
    if (const auto page = Owner()->GetComponentInParent<Screen>())
        page->Opened.Add(this, &CurrencyInUse::Decide);
}

void CurrencyInUse::Decide() {
    const bool isUseless = !GetWallet()->HasUse(_item->Id);
    // Acts only when the answer changes, so that opening the page again doesn't show an object
    // that something else has hidden.
    if (std::exchange(_isHidden, isUseless) != isUseless) Owner()->SetActive(!isUseless);
}

void TicketTimerView::Initialize(Ref<TicketSubServiceBase> ticketSubService) {
    _ticketSubService = std::move(ticketSubService);
    UpdateVisibility(0);
    _change = _currency->onAmountChanged().Add([this](double change) { UpdateVisibility(change); });
    _tick = _ticketSubService->TimerUpdated.Add([this](Timer& timer) { OnTick(timer); });
    // A timer that already runs is shown now, without waiting for its next update.
    if (const auto& timer = _ticketSubService->TicketRestoreTimer()) OnTick(*timer);
}

void TicketTimerView::OnDisabled() { _tick = {}, _change = {}; }

void TicketTimerView::UpdateVisibility(double) {
    // Alpha hides the timer without deactivating its object. The change itself is ignored: the
    // service is asked whether the tickets are full.
    if (_canvasGroup) _canvasGroup->SetAlpha(_ticketSubService->IsFullOfTickets() ? 0 : 1);
}

void TicketTimerView::OnTick(Timer& timer) {
    UpdateVisibility(0);
    _timerText->SetText(Localization::GetTranslation(_freeInLocalizationKey) + " " +
                        TimerExtension::Format(timer));
}

}  // namespace ombrik

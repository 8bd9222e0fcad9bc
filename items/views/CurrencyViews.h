#pragma once

#include <functional>
#include <string>
#include <vector>

#include "items/currencies/CurrencySO.h"
#include "items/flight/FlyingCurrencyService.h"
#include "platform/scene/AuthoredEvent.h"

namespace ombrik {

class AudioSourceVariable;
class Button;
class CanvasGroup;
class Image;
class Text;
class TicketSubServiceBase;
class Timer;

// Writes an amount in a special way before it is shown.
class CurrencyViewFormatterBase : public Component {
    DESCRIBED_CLASS(CurrencyViewFormatterBase, Component)

public:
    virtual std::string Format(const std::string& amount) const { return amount; }
};

// The counter of a currency. It stays hidden until the player has received some. While icons fly to it, it counts them.
class CurrencyView : public Component, public IAttractorHolder {
    DESCRIBED_CLASS(CurrencyView, Component)

public:
    void SetCurrency(Ref<CurrencySO> currency);
    const Ref<CurrencySO>& Currency() const { return _currency; }

    Ref<ParticleAttractor> GetAttractor() const override { return _attractor; }
    void PrepareBurst() override;
    void OnBurstStarted(std::function<float()> progress) override;
    void OnBurstEnded() override;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnAmountChanged(double change);
    void OnParticleArrived();
    void Follow();
    void AwaitIcons();
    Routine GiveUpWaiting();
    void Show(double amount);
    void ShowNow() { Show(_currency->DisplayAmount()); }
    void UpdateRoot();

    Ref<CurrencySO> _currency;
    Ref<Text> _amount;
    Ref<Image> _icon;
    Ref<ParticleAttractor> _attractor;  // this and the members below may be null
    Ref<CurrencyViewFormatterBase> _customFormatter;
    Ref<SceneObject> _root;
    Ref<AudioSourceVariable> _arrival;
    double _prevAmount = 0;  // when the burst began
    std::function<float()> _progress;
    bool _attracting = false;
    RoutineHandle _wait;
};

// A button that opens the section of the shop in which a currency is sold.
class CurrencyShopShortcut : public Component {
    DESCRIBED_CLASS(CurrencyShopShortcut, Component)

public:
    Event<> ShopChecked;

    void OnCreated() override;
    void OnEnabled() override { StartRoutine(FollowShop()); }

private:
    Routine FollowShop();
    static bool IsShopOpen();
    void Check();
    void Open();

    Ref<Button> _button;
    Ref<CurrencySO> _currency;
    std::vector<Ref<SceneObject>> _activateOnShopUnlocked;
};

// Whatever sells a currency or food, or counts it: hidden while the player has no use for it. Each opening of its page decides anew.
class CurrencyInUse : public Component {
    DESCRIBED_CLASS(CurrencyInUse, Component)

public:
    void OnCreated() override;
    void OnEnabled() override { Decide(); }

private:
    void Decide();

    Ref<ItemSO> _item;
    bool _isHidden = false;
};

// Shows how long it takes until the next ticket is refilled.
class TicketTimerView : public Component {
    DESCRIBED_CLASS(TicketTimerView, Component)

public:
    // Shows it until the view is disabled.
    void Initialize(Ref<TicketSubServiceBase> ticketSubService);

    void OnDisabled() override;

private:
    void OnTick(Timer& timer);
    void UpdateVisibility(double change);

    Ref<Text> _timerText;
    Ref<CurrencySO> _currency;
    Ref<CanvasGroup> _canvasGroup;  // may be null
    std::string _freeInLocalizationKey = "l_free_in";
    Ref<TicketSubServiceBase> _ticketSubService;
    ScopedConnection _tick, _change;
};

}  // namespace ombrik

#pragma once

#include <string>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class PurchaseButton;
class Text;
struct ProductReceivedInfo;

// Told when the bonus for the first purchase of a product has been paid.
class IFirstOpUpObservable {
public:
    virtual ~IFirstOpUpObservable() = default;
    virtual void OnFirstPurchaseCompleted(bool succeeded, const std::string& productId) = 0;
};

// Pays the bonuses, and tells all observers on the screen.
class FirstOpUpObserver {
public:
    // Call this when a purchase begins with a visible bonus. The bonus is paid with the goods, whenever the store answers.
    static void Promise(const std::string& productId);
    static void PayPromised(const ProductReceivedInfo& product);  // once

    static void AddObserver(const Ref<Component>& observer);
    static void RemoveObserver(const Ref<Component>& observer);
    static void Raise(const std::string& productId);
    static bool AllFirstOpClaimed();  // for the packs on the screen
};

// Stands beside the purchase button of a pack for real money: the first purchase gives the pack twice.
class FirstOpUpController : public Component, public IFirstOpUpObservable {
    DESCRIBED_CLASS(FirstOpUpController, Component)

public:
    bool IsAvailable() const { return _isAvailable; }
    std::string GetBonusText() const;
    bool IsOfferClaimed() const;
    const std::string& TryGetProductId() const { return _productId; }  // empty if the store doesn't sell it
    Vec2 ScreenPosition() const;

    void OnPurchaseStarted();
    void OnFirstPurchaseCompleted(bool succeeded, const std::string& productId) override;

    void OnEnabled() override;
    void OnFirstFrame() override { UpdatePurchaseButton(); }
    void OnDisabled() override;

private:
    void UpdatePurchaseButton();

    Ref<PurchaseButton> _purchaseButton;
    Ref<SceneObject> _firstOpUpCosmetics;
    Ref<Text> _bonusText;

    std::string _productId;
    bool _isAvailable = false;
    ScopedConnection _start;
};

// Advertises the bonus while a pack on the screen still has one.
class FirstOpUpBanner : public Component, public IFirstOpUpObservable {
    DESCRIBED_CLASS(FirstOpUpBanner, Component)

public:
    void OnFirstPurchaseCompleted(bool succeeded, const std::string& productId) override;
    void OnEnabled() override { FirstOpUpObserver::AddObserver(this); }
    void OnFirstFrame() override { SetBannerEnable(); }
    void OnDisabled() override { FirstOpUpObserver::RemoveObserver(this); }

private:
    void SetBannerEnable();
    Ref<SceneObject> _banner;
};

}  // namespace ombrik

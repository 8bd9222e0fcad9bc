#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/core/Task.h"
#include "platform/scene/Component.h"
#include "run/shop/ClaimAllButtonView.h"
#include "run/shop/PaidSlotController.h"
#include "run/shop/ShopFightButton.h"
#include "run/shop/ShopRerollController.h"
#include "run/shop/ShopSlotPresenter.h"
#include "run/shop/SmartRerollController.h"
#include "run/shop/offers/ShopOfferPlanner.h"
#include "run/shop/offers/ShopRollContext.h"

namespace ombrik {

class Animator;
class Button;
class CanvasGroup;
class GearController;
class GearStoreSlot;
class Sprite;
struct SerializedShopSlot;
struct ShopMemory;
enum class GameState;

// The shop between two fights: a row of offers, a reroll for coins, and the button that starts the fight.
//
// This class controls the visit. A ShopOfferPlanner draws the offers, ShopSlotPresenters show them, and the gears take
// their price. The player can leave at any moment, so code that continues after a wait first has to check IsSameVisit.
class PurchaseShopController : public Component {
    DESCRIBED_CLASS(PurchaseShopController, Component)

public:
    static constexpr double ENTRANCE_ANIMATION_TIMEOUT_SECONDS = 5;

    static Ref<PurchaseShopController> OpenShop() { return _openShop; }  // null when none is open
    static bool IsStoreFullyOpen();

    // Events for the reroll button.
    Announcement<> OnGearChangedEvent;         // the last offered gear was bought, not all at once
    Announcement<> OnClaimAllFinishedEvent;    // all gears were bought at once
    Announcement<bool> OnGearsGeneratedEvent;  // whether all can be bought at once for a video
    // Whether it is a premium shop, the number of free rerolls, whether the shop has rerolled by itself.
    Announcement<bool, int, bool> OnFreeRerollComputedEvent;
    Announcement<bool, float> OnCoinChangedEvent;  // premium shop, coins
    Announcement<> FightBegins;                    // while the offers are still there

    // Opens the shop. `startFightCallback` is called when the player starts the fight.
    void Open(std::function<void()> startFightCallback);
    void OpenWithSavedOfferings(std::function<void()> startFightCallback,
                                const std::vector<SerializedShopSlot>& savedOfferings);
    // For a run that goes on; call it before the shop opens.
    void Recall(const ShopMemory& memory);
    // Starts the fight. If the board produces nothing, or gears of the player's would be lost, he is asked first, unless
    // that is skipped.
    void Close(bool skipWarning);
    // Runs what discards all offers. If some are the player's already, and only wait for room, he is asked first; `goOn` is
    // the key of the button that does it all the same.
    void AskBeforeDiscarding(const char* goOn, std::function<void()> action);
    void StartFight();
    bool IsFullyOpen() const { return _isFullyOpen; }

    void ForceReroll(bool autoReroll);
    void AddFreeRerolls(int count);
    void CoinsChanged(float coins);
    void CollectNextLevelGears();
    bool MergeIncrement = false;  // the next reroll offers plain gears for the next fight

    // For tutorials. If the shop is just opening, it shows these gears at once, otherwise from the next reroll on.
    void SetForcedOffers(std::vector<Ref<ScriptableGear>> gears);
    void ClearForcedOffers() { _planner->Generator.ClearForcedOffers(); }
    void SetOffersVisible(bool isVisible);
    void SetFightButtonVisible(bool isVisible) { _fightButton.SetVisible(isVisible); }
    void SetButtonRootStatus(bool isVisible);  // shows or hides all buttons
    void LockFight(const Ref<Sprite>& lockedSprite) { _fightButton.Lock(lockedSprite); }
    void UnlockFight() { _fightButton.Unlock(); }

    // The gear in each slot; null for an empty one.
    std::vector<Ref<GearController>> GetCurrentGearsInSlots() const {
        return ActivePresenter().GetCurrentGears();
    }
    const std::vector<Ref<GearStoreSlot>>& Slots() const { return _allSlots; }
    Ref<SceneObject> GetOfferSlotTransform(int index) const {
        return ActivePresenter().GetSlotTransform(index);
    }
    bool IsSoldOut() const { return ActivePresenter().IsEmpty(); }
    std::vector<SerializedShopSlot> GetSerializedOfferings() const;
    PaidSlotMemory PaidSlot() const;
    // All gears at once, also when they were sold one by one: then the next reroll offers it again.
    bool OffersAll() const { return _claimAllButtons.IsShowing(false) || _claimAllButtons.IsShowing(true); }
    Ref<ombrik::RerollButton> RerollButton() const { return _reroll.ActiveButton(); }
    int RerollPrice() const { return _reroll.Price(); }
    int FreeRerolls() const { return _reroll.FreeRerolls(); }
    Ref<Button> ActiveFightButton() const { return _fightButton.Active(); }

    void OnCreated() override;
    void OnEnabled() override { _openShop = this; }
    void Update() override;
    void OnDisabled() override;

private:
    static inline Ref<PurchaseShopController> _openShop;

    void Begin(std::function<void()> startFightCallback,
               std::optional<std::vector<SerializedShopSlot>> saved);
    Task<> RunOpening(std::optional<ShopOfferPlan> restored);
    Task<> WaitForEntranceAnimationAsync() const;
    bool IsSameVisit(int visit) const { return _startFightCallback && _visitId == visit; }
    void Initialize();
    void TellRerolls(bool byItself);
    ShopRollContext BuildRollContext() const;
    void GetGears();
    void ApplyPlan(const ShopOfferPlan& plan);
    void DiscardOffers(bool noteUnsold);
    void CheckForSpecialCoinGear();
    void PressFight() { Close(false); }
    void Warn(const char* title, const char* description, const char* goOn, std::function<void()> action);

    bool IsFourSlot() const;
    const ShopSlotPresenter& ActivePresenter() const {
        return IsFourSlot() ? _fourSlotCoinPresenter : _slotPresenter;
    }
    void ShowSlots();
    void ApplyOffersVisibility();
    void RefreshRerollPrompts();
    void SetInteractable(bool isInteractable) const;

    void GearChanged(GearStoreSlot& slot);
    void OnClaimAllFinished(bool isPaid);
    void TryAutoReroll();
    Task<> RunFreeAutoReroll();

    bool _isPremiumShop = false;
    std::vector<Ref<GearStoreSlot>> _allSlots, _fourSlotCoinSlots;
    Ref<SceneObject> _originalSlotContainer, _fourSlotContainer;
    Ref<GearStoreSlot> _paidSlotView;
    Ref<CanvasGroup> _canvasGroup;
    float _uninteractableDuration = 0.5f;
    Ref<RewardedADButtonController> _claimAllRewardedADButton;
    Ref<CurrencyTransactionButton> _claimAllDiamondsButton;
    Ref<ombrik::RerollButton> _rerollButton, _rerollButtonAB;
    Ref<SceneObject> _freeRerollToast, _rerollTooltip;
    Ref<Button> _fight, _fightHard;
    Ref<SceneObject> _sellCan;
    Ref<Animator> _entranceAnimator;
    Ref<ScriptableGear> _premiumIncomeGear;

    ShopSlotPresenter _slotPresenter, _fourSlotCoinPresenter;
    ClaimAllButtonView _claimAllButtons;
    ShopFightButton _fightButton;
    PaidSlotController _paidSlot;
    ShopRerollController _reroll;
    SmartRerollController _smartReroll;
    std::unique_ptr<ShopOfferPlanner> _planner;

    std::function<void()> _startFightCallback;  // empty outside of a visit
    int _visitId = 0;
    int _levelOffset = 0;
    bool _isFullyOpen = false;
    bool _hasInitialized = false;
    struct Rerolls {
        int Free = 0, Price = 0;
    };
    std::optional<Rerolls> _keptRerolls;  // of a run that goes on
    bool _keptOffersAll = false;
    bool _isChangingOffers = false;  // the shop itself changes them, so it isn't a purchase
    bool _isFreeAutoRerollPending = false;
    bool _offersVisible = true;
};

}  // namespace ombrik

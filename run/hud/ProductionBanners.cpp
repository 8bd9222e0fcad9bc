// What the battle screen says about the production of the board.

#include <cmath>

#include "board/production/GearSpawnerController.h"
#include "board/production/ProductionVariants.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

// Tells in the shop whether a change of the board was for the better.
class ProductionBanner : public Component {
    DESCRIBED_CLASS(ProductionBanner, Component)

public:
    // Starts with both banners off, whatever their state in the scene, and then listens to the
    // production feedback of any source.
    void OnEnabled() override {
        Hide();
        _changes =
            GearSpawnerController::OnAnyProductionFeedback.Add(this, &ProductionBanner::ProductionChanged);
    }
    void OnDisabled() override {
        _changes.Disconnect();
        Hide();
    }
    // Takes all changes of a frame together.
    void LateUpdate() override {
        // Opposite changes cancel out: +2 and -0.5 in one frame leave 1.5 and show _up once, while
        // +0.3 and -0.3 show nothing. The threshold catches the tiny rest that such float sums can
        // leave.
        if (std::abs(_pendingChange) > 1e-6f) Show(_pendingChange > 0 ? _up : _down);
        _pendingChange = 0;
        // Unscaled time lets the banner go even while the game's time is slowed or stopped.
        if (_hideAt > 0 && Clock::UnscaledTime() >= _hideAt) Hide();
    }

private:
    void ProductionChanged(float change) {
        // The limit is compared with the level plus one: with a maximum of 5, changes still count
        // while PlayerLevel() is 4, but not at 5.
        const int level = PlayerLevel() + 1;
        if (level <= GetRemoteConfiguration<ABTestingProductionGearDisplay>()->ProductionBannerMaxLevel &&
            PurchaseShopController::IsStoreFullyOpen())
            _pendingChange += change;
    }
    void Show(const Ref<SceneObject>& banner) {
        // Takes the other banner away first, so up and down are never shown together; a new change
        // also starts the visible time afresh.
        Hide();
        banner->SetActive(true);
        _hideAt = Clock::UnscaledTime() + _visibleSeconds;
    }
    void Hide() {
        _up->SetActive(false);
        _down->SetActive(false);
        _hideAt = 0;
    }

    Ref<SceneObject> _up, _down;
    float _visibleSeconds = 2;
    float _pendingChange = 0;
    double _hideAt = 0;  // 0 while nothing is shown
    Connection _changes;
};
DESCRIBE(ProductionBanner, _up, _down, _visibleSeconds)

// Warns while no spawner of the board produces enough.
class LowProductionBannerUI : public Component {
    DESCRIBED_CLASS(LowProductionBannerUI, Component)

public:
    void OnEnabled() override {
        // Stays hidden until a notification reports that all spawners are low.
        _bannerRoot->SetActive(false);
        GetNotificationService()->Subscribe(NotificationGameplay::LowProductionStateChanged, this,
                                            &LowProductionBannerUI::StateChanged);
    }
    void OnDisabled() override {
        _bannerRoot->SetActive(false);
        // The service can already be gone when the scene is torn down, so it is tested here but
        // not when enabling.
        if (const auto bus = GetNotificationService())
            bus->UnSubscribe(NotificationGameplay::LowProductionStateChanged, this,
                             &LowProductionBannerUI::StateChanged);
    }

private:
    void StateChanged(NotificationEventData data) {
        // The sender must supply a bool under exactly this key; false hides the banner again.
        _bannerRoot->SetActive(data.GetValue<bool>("allSpawnersLow"));
    }

    Ref<SceneObject> _bannerRoot;
};
DESCRIBE(LowProductionBannerUI, _bannerRoot)

}  // namespace ombrik

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/tabs/TabNotifier.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/currencies/CurrencyService.h"
#include "liveops/FeatureInstancesManager.h"
#include "liveops/instances/FeatureInstanceUtility.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/locks/FeatureLocker.h"
#include "progression/locks/InfoPopupController.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

namespace {

constexpr char TOWER_MODE_REQUIREMENTS_TRACKED_KEY[] = "tower_mode_requirements_tracked";

}  // namespace

// Shows when the tower's event begins or ends.
class TowerTimer : public Component {
    DESCRIBED_CLASS(TowerTimer, Component)

public:
    void Update() override {
        const auto text =
            FeatureInstanceUtility::TryGetTimerString(GetTowerModeService()->TowerModeInstanceHandle());
        const bool isShown = !text.value_or("").empty();
        _timerVisualRoot->SetActive(isShown);
        if (isShown) _timerText->SetText(*text);
    }

private:
    Ref<Text> _timerText;
    Ref<SceneObject> _timerVisualRoot;  // hidden if there is no time to show
};
DESCRIBE(TowerTimer, _timerText, _timerVisualRoot)

// The button that opens the tower's page. It is closed between two events, and until the game server has told of one. Its
// access is separate from that of the feature's lock, which would otherwise take the button's change for a reason to
// unlock the feature once more.
class TowerModeButton : public Component {
    DESCRIBED_CLASS(TowerModeButton, Component)

public:
    void EnableButton() { SetActive(true); }
    void DisableButton() { SetActive(false); }

    void OnCreated() override {
        if (!GetRemoteConfiguration<ABTowerModeDifficulty>()->IsEnabled()) Owner()->SetActive(false);
        _accessButton->Clicked.Add([this](bool isOpen) {
            if (!isOpen && _featureLocker->HasAccess())  // otherwise its lock says when it opens
                InfoPopupController::Say(Localization::GetTranslation("l_tower_no_connection"),
                                         Owner()->Position());
        });
    }

    void Update() override {
        if (!_featureLocker->HasAccess()) return _closed->SetActive(false);
        OnTowerModeRequirementsAchieved();
        SetActive(GetTowerModeService()->IsActive());
    }

private:
    void SetActive(bool isActive) {
        if (_accessButton->HasAccess() != isActive) _accessButton->SetHasAccess(isActive);
        const auto features = NakamaManager::Instance()->FeatureInstancesManager();
        _button->SetInteractable(isActive ||
                                 features->GetLiveFeaturesDefinitions().empty());  // then it says why
        _closed->SetActive(!isActive);
    }

    // Runs once for each account.
    static void OnTowerModeRequirementsAchieved() {
        const auto meta = GetData<MetaSave>();
        if (!meta || meta->GetString(TOWER_MODE_REQUIREMENTS_TRACKED_KEY)) return;
        meta->SetString(TOWER_MODE_REQUIREMENTS_TRACKED_KEY, "true");
        Grindle::TrackCustomEventWithContext(
            "tower_mode_requirements_achieved",
            Json::Members{{"ab_test_entry_point_uuid", "541a20a9-7538-4963-8e98-d05848b3155a"}});
    }

    Ref<AccessControlButton> _accessButton;
    Ref<FeatureLocker> _featureLocker;
    Ref<Button> _button;
    Ref<SceneObject> _closed;  // shown between two events
};
DESCRIBE(TowerModeButton, _accessButton, _featureLocker, _button, _closed)

// Shows its badge if the tower has rewards to claim, or if the player can pay for a run.
class TowerTabController : public TabNotifier {
    DESCRIBED_CLASS(TowerTabController, TabNotifier)

public:
    void RefreshNotif() { TabNotifier::SetActive(GetTowerModeService()->RefreshNotifPill()); }

    void OnEnabled() override {
        const auto refresh = [this](auto) { RefreshNotif(); };
        _tickets = GetWallet()->Get(ItemNames::TowerModeTicket)->onAmountChanged().Add(refresh);
        _event = GetTowerModeService()->TowerModeInstanceHandle().Changed.Add(refresh);
        RefreshNotif();
    }
    void OnDisabled() override { _tickets = {}, _event = {}; }

private:
    ScopedConnection _tickets, _event;
};
DESCRIBE(TowerTabController)

}  // namespace ombrik

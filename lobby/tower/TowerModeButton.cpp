#include "lobby/tower/TowerModeButton.h"

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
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

DESCRIBE(TowerTimer, _timerText, _timerVisualRoot)
DESCRIBE(TowerModeButton, _accessButton, _featureLocker, _button, _closed)
DESCRIBE(TowerTabController)

namespace {

constexpr char TOWER_MODE_REQUIREMENTS_TRACKED_KEY[] = "tower_mode_requirements_tracked";

}  // namespace

void TowerTimer::Update() {
    const auto text =
        FeatureInstanceUtility::TryGetTimerString(GetTowerModeService()->TowerModeInstanceHandle());
    const bool isShown = !text.value_or("").empty();
    _timerVisualRoot->SetActive(isShown);
    if (isShown) _timerText->SetText(*text);
}

void TowerModeButton::OnCreated() {
    if (!GetRemoteConfiguration<ABTowerModeDifficulty>()->IsEnabled()) Owner()->SetActive(false);
    _accessButton->Clicked.Add([this](bool isOpen) {
        if (!isOpen && _featureLocker->HasAccess())  // otherwise its lock says when it opens
            InfoPopupController::Say(Localization::GetTranslation("l_tower_no_connection"),
                                     Owner()->Position());
    });
}

void TowerModeButton::Update() {
    if (!_featureLocker->HasAccess()) return _closed->SetActive(false);
    OnTowerModeRequirementsAchieved();
    SetActive(GetTowerModeService()->IsActive());
}

void TowerModeButton::SetActive(bool isActive) {
    if (_accessButton->HasAccess() != isActive) _accessButton->SetHasAccess(isActive);
    const auto features = NakamaManager::Instance()->FeatureInstancesManager();
    _button->SetInteractable(isActive || features->GetLiveFeaturesDefinitions().empty());  // then it says why
    _closed->SetActive(!isActive);
}

// Runs once for each account.
void TowerModeButton::OnTowerModeRequirementsAchieved() {
    const auto meta = GetData<MetaSave>();
    if (!meta || meta->GetString(TOWER_MODE_REQUIREMENTS_TRACKED_KEY)) return;
    meta->SetString(TOWER_MODE_REQUIREMENTS_TRACKED_KEY, "true");
    Grindle::TrackCustomEventWithContext(
        "tower_mode_requirements_achieved",
        Json::Members{{"ab_test_entry_point_uuid", "541a20a9-7538-4963-8e98-d05848b3155a"}});
}

void TowerTabController::OnEnabled() {
    GetWallet()
        ->Get(ItemNames::TowerModeTicket)
        ->onAmountChanged()
        .Add(this, &TowerTabController::OnAmountChanged);
    GetTowerModeService()->TowerModeInstanceHandle().Changed.Add(this, &TowerTabController::OnStatusChanged);
    RefreshNotif();
}

void TowerTabController::OnDisabled() {
    const auto tower = BaseGameContext::TryGet<TowerModeService>();
    if (!tower) return;
    GetWallet()
        ->Get(ItemNames::TowerModeTicket)
        ->onAmountChanged()
        .Remove(this, &TowerTabController::OnAmountChanged);
    tower->TowerModeInstanceHandle().Changed.Remove(this, &TowerTabController::OnStatusChanged);
}

void TowerTabController::RefreshNotif() { TabNotifier::SetActive(GetTowerModeService()->RefreshNotifPill()); }

}  // namespace ombrik

/*
 * Lets the player start blessings by video or buy them for good. The popup sets up one display per
 * blessing each time it is enabled, and each display then keeps itself current through the
 * sub-level event, the price event and its own Update. A purchase refreshes all displays and the
 * hint. Outside the lobby the popup also holds the pause and the grid's input lock, from OnEnabled
 * until OnDisabled.
 */
#include "run/blessings/BlessingsPopUp.h"

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/GameStateManager.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/prices/Transactions.h"
#include "persistence/records/BlessingData.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "run/WorldSettingsManager.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(BlessingsDisplay, (_name, Optional), _descriptionBonus, _level, _fillBarText, _timer, _icon,
         _backgroundActive, _backgroundDisabled, _fillBar, _rvButton, _watch, _priceText, _started)
DESCRIBE(BlessingIAPController)
DESCRIBE(BlessingsPopUp, _hint, _blessingsDisplays, _blessingIAPController, _noAdsTags)

namespace {

// The input lock and the pause are taken and released under this name, so OnEnabled and OnDisabled
// must use the same one.
constexpr const char* Token = "BlessingsPopUp";

}  // namespace

BlessingData& BlessingsDisplay::Data() const { return GetBlessingsService()->GetBlessingData(_blessingType); }

void BlessingsDisplay::Initialize(BlessingType type, bool isInGame) {
    _blessingType = type;
    const auto definition = GetBlessingsService()->GetBlessingDefinition(type);
    if (_name) _name->SetText(definition->GetLocalizedName());
    _icon->SetSprite(definition->Icon);
    // Displays are initialized again at each opening of the popup. Assigning replaces the
    // connection of the time before, so they don't pile up.
    _subLevel = Data().SubLevelChanged.Add([this](int) { Refresh(); });
    const std::string placement =
        isInGame ? BlessingsService::GetInGamePlacement(type) : "Blessing_" + definition->Id;
    // The popup may have been destroyed when the video ends.
    _rvButton->Initialize(std::make_shared<AdTransaction>(placement), [=, self = Ref(this)](bool isWatched) {
        if (!isWatched) return;
        // The blessing is looked up by its type and activated before the display is checked, so a
        // video that was watched to its end counts even if the popup is gone.
        GetBlessingsService()->ActivateBlessing(GetBlessingsService()->GetBlessingData(type));
        if (isInGame) GetGameplayAnalyticsService()->OnInGameBlessingRVWatched();
        if (!self) return;
        self->Refresh();
        self->_started->Play();
    });
    _price = _rvButton->onPurchaseChanged.Add([this](bool) { ShowPrice(); });
    // The event only tells of later changes, so the first state is shown by hand.
    ShowPrice();
    Refresh();
}

// A lesson can make the first ones free.
void BlessingsDisplay::ShowPrice() const {
    // The kind of transaction the button holds at the moment decides, not a flag that would have
    // to be kept in step.
    const bool isFree = std::dynamic_pointer_cast<FreeTransaction>(_rvButton->Transaction()) != nullptr;
    _watch->SetActive(!isFree);
    _priceText->SetActive(isFree);
}

void BlessingsDisplay::Refresh() {
    const auto service = GetBlessingsService();
    const BlessingData& data = Data();
    const bool isActive = data.IsActive();
    // An active blessing offers no video. The button returns with the Refresh that Update makes
    // once the blessing has ended.
    _rvButton->Owner()->SetActive(!isActive);
    _backgroundDisabled->SetActive(!isActive);
    _backgroundActive->SetActive(isActive);
    _descriptionBonus->SetText(Format("{0} <color=yellow>+{1}%</color>",
                                      service->GetBlessingDefinition(_blessingType)->GetLocalizedName(),
                                      service->GetBlessingIncreasePercentage(data)));
    // Levels are stored from 0 and shown from 1.
    _level->SetText(std::to_string(data.Level + 1));
    _fillBar->Owner()->SetActive(!service->IsMaxed(data));  // then the text that says so takes its place
    const int steps = service->Settings()->SubLevelsPerLevel;
    _fillBarText->SetText(Format("{0}/{1}", data.SubLevel(), steps));
    // Both sides are converted first, since whole numbers would give 0 until the level is full: 2
    // of 5 steps make 0.4.
    _fillBar->SetProgress(static_cast<float>(data.SubLevel()) / static_cast<float>(steps));
    RefreshTimer();
}

void BlessingsDisplay::RefreshTimer() {
    // Remembers what is on show, so that Update can tell when the blessing has started or ended
    // since.
    _isTimerRunning = Data().IsActive();
    // Being maxed is tested first, so its text replaces the remaining time even while a timer
    // runs.
    _timer->SetText(GetBlessingsService()->IsMaxed(Data()) ? Localization::GetTranslation("maxed")
                    : _isTimerRunning                      ? TimerExtension::Format(*Data().Timer)
                                                           : "");
}

void BlessingsDisplay::Update() {
    const bool isActive = Data().IsActive();
    // A start or an end changes the whole display. Otherwise only the text of the timer ages, and
    // every 30th frame is enough for it, about twice a second at 60 frames per second.
    if (isActive != _isTimerRunning)
        Refresh();
    else if (isActive && Clock::FrameCount() % 30 == 0)
        RefreshTimer();
}

std::string BlessingIAPController::IAPProductKey() const { return BlessingsService::UnlimitedProduct; }
bool BlessingIAPController::CanBePurchased() const {
    return !GrindleHelper::HasPurchasedProduct(IAPProductKey());
}
void BlessingIAPController::PurchaseCompleted() { Owner()->SetActive(false); }
void BlessingIAPController::InitializationCompleted(bool works) {
    IAPButtonController::InitializationCompleted(works);
    // A product that is already owned has nothing left to sell, so the offer hides as it does
    // after a purchase.
    if (!CanBePurchased()) Owner()->SetActive(false);
}

void BlessingsPopUp::OnEnabled() {
    // The answer is kept, so that OnDisabled releases exactly what was taken here, whatever the
    // phase is by then.
    _stopsRun = !GameStateManager::IsLobby(GamePhase::Current());
    if (_stopsRun) {
        BaseGameContext::BlockInputOnGrid(Token);
        WorldSettingsManager::Instance()->SetPause(true, Token);
    }
    _purchase = _blessingIAPController->OnPurchaseCompleted.Add([this] { Refresh(); });
    _blessingIAPController->Owner()->SetActive(!GetBlessingsService()->IsUnlimitedBlessingsEnabled());
    ShowHint();
    SetShown(_noAdsTags, GetFullScreenInterstitialService()->ShouldActivateNoAdsSign());
    // The position in the list is the blessing's type, so the list must have the order of the
    // enumeration.
    for (std::size_t i = 0; i < _blessingsDisplays.size(); ++i)
        _blessingsDisplays[i]->Initialize(static_cast<BlessingType>(i), _stopsRun);
}

void BlessingsPopUp::Refresh() {
    for (const auto& display : _blessingsDisplays) display->Refresh();
    ShowHint();
}

// Whoever has bought them sees their times run down all the same, and shouldn't fear for them.
void BlessingsPopUp::ShowHint() const {
    const auto service = GetBlessingsService();
    const bool areMaxed = std::ranges::all_of(GetData<BlessingsData>()->Blessings,
                                              [&](const auto& data) { return service->IsMaxed(*data); });
    // Owning the unlimited blessings outranks being maxed. Whichever text is chosen gets the
    // duration in minutes as its argument.
    const char* key = service->IsUnlimitedBlessingsEnabled() ? "l_blessingsRenewed"
                      : areMaxed                             ? "l_blessingsMaxed"
                                                             : "l_blessingsHint";
    _hint->SetText(Format(Localization::GetTranslation(key), service->Settings()->BoostDurationMinutes));
}

void BlessingsPopUp::OnDisabled() {
    _purchase = {};
    // Clears the flag while reading it, so that another call without an OnEnabled in between
    // releases nothing.
    if (!std::exchange(_stopsRun, false)) return;
    BaseGameContext::UnblockInputOnGrid(Token);
    // The settings may be gone by now, and then there is no pause to lift.
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(false, Token);
}

}  // namespace ombrik

/*
 * Runs a survey offer with a diamond reward: a popup asks, and a lobby widget can reopen it until
 * a saved end time. The service decides from the remote configuration and the player's progress
 * whether to ask, and passes the popup its button actions as view data. The first showing saves
 * the end time, going back brings up the widget, and filling in the form pays the reward and opens
 * the page. The popup and the widget share their state through the saved GameParams, so the
 * claimed flag closes all these ways at once.
 */
#include "lobby/notices/SurveyService.h"

#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(SurveyService, _remoteConfigService, _uiService, _itemService, _nakamaManager,
         _flyingCurrencyService)
DESCRIBE(SurveyPopUp, _diamondsText, _descriptionText, OnFillFormClicked)
DESCRIBE(SurveyWidgetOverlay, _timerText, _root, OnClicked)

namespace {

void ReportVisible(bool isVisible) {
    Grindle::TrackCustomEventWithContext("survey_popup", Json::Members{{"visible", isVisible}});
}

// Callers test the result, since the scene may hold no widget.
Ref<SurveyWidgetOverlay> Widget() { return Scenes::FindFirst<SurveyWidgetOverlay>(true); }

// The address comes from the remote configuration, so only web pages are allowed.
void OpenPage(const std::string& address) {
    if (address.starts_with("http://") || address.starts_with("https://")) Device::OpenAddress(address);
}

}  // namespace

// The service

Task<> SurveyService::PostInitializeAsync() {
    _remoteConfig = _remoteConfigService->GetRemoteConfiguration<SurveyPopUpRemoteConfig>();
    return Task<>::Completed();
}

// Level is counted from 0 and the configured mission from 1, hence the + 1. If the configuration
// says chapter 3, mission 5, a player in chapter 3 passes from Level 4 on, and one in chapter 4
// passes with any level.
bool SurveyService::IsEligible() const {
    if (!_remoteConfig || IsCurrencyClaimed()) return false;
    const auto params = _nakamaManager->GetData<GameParams>();
    const int chapter = params->Chapter();
    const int mission = _nakamaManager->GetData<GameVariables>()->Level + 1;
    return _remoteConfig->Chapter < chapter ||
           (_remoteConfig->Chapter == chapter && mission >= _remoteConfig->Mission);
}

bool SurveyService::IsPopUpAlreadyShown() const {
    return _nakamaManager->GetData<GameParams>()->SurveyPopUpShown;
}
bool SurveyService::IsCurrencyClaimed() const {
    return _nakamaManager->GetData<GameParams>()->SurveyFreeCurrencyClaimed;
}
// Negative once the end has passed, which the widget treats as closed.
TimeSpan SurveyService::RemainingTime() const {
    return _nakamaManager->GetData<GameParams>()->SurveyEndTime - Realtime::UtcNow();
}

// Ignoring the conditions skips the progress, claim and already-shown checks, but not IsEnabled,
// which also guarantees that _remoteConfig isn't null below.
void SurveyService::TryToShowPopUp(bool ignoreConditions) {
    if (!IsEnabled() || (!ignoreConditions && (!IsEligible() || IsPopUpAlreadyShown()))) return;
    auto data = std::make_shared<SurveyPopUp::SurveyPopUpViewData>();
    data->Diamonds = _remoteConfig->Diamonds;
    data->FillFormButtonAction = [] { GetSurveyService()->ApplySurveyRewards(); };
    data->OnBackButtonClicked = [] {
        const auto widget = Widget();
        if (!widget) return;
        // Activation comes first because Initialize may switch the widget off again if the survey
        // is closed. In the other order a closed widget would stay visible.
        widget->Owner()->SetActive(true);
        widget->Initialize();
    };
    _uiService->ShowPopUp<SurveyPopUp>(data, [] { GetSurveyService()->SetSurveyEndTime(); }).Forget();
}

void SurveyService::SetSurveyEndTime() {
    const auto params = _nakamaManager->GetData<GameParams>();
    // A default DateTime means that no end is set yet. Reopening the popup from the widget comes
    // here again, and this line keeps it from extending the time.
    if (params->SurveyEndTime != DateTime()) return;
    params->SurveyEndTime = Realtime::UtcNow() + TimeSpan::FromMilliseconds(_remoteConfig->DurationMs);
    params->SurveyPopUpShown = true;
    params->Save();
}

void SurveyService::ApplySurveyRewards() {
    constexpr int icons = 10;
    // Once the claimed flag is set, IsEligible is false, so a second click pays nothing.
    if (!IsEligible()) return;
    Grindle::TrackCustomEventWithContext("open_survey_form_clicked");
    const auto params = _nakamaManager->GetData<GameParams>();
    // The flag is set and saved before the reward is given, so a repeated call can't pay twice.
    params->SurveyFreeCurrencyClaimed = true;
    params->Save();
    if (const auto widget = Widget()) widget->Owner()->SetActive(false);
    _itemService->Reward().Claim(ItemNames::Diamonds, _remoteConfig->Diamonds, TransactionLocation::Freebies);
    // The page is opened by the callback handed to the burst, which carries its own copy of the
    // address.
    _flyingCurrencyService->BurstCurrency(icons, Vec2::Of(UIManager::ScreenCenter), ItemNames::Diamonds, {},
                                          [address = _remoteConfig->SurveyUrl] { OpenPage(address); });
}

Ref<SurveyService> GetSurveyService() { return BaseGameContext::Get<SurveyService>(); }

// The question

void SurveyPopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                       const Action& onShowCompleted) {
    // With view data of another type or none, the texts stay as they are and the popup is still
    // shown.
    if (const auto survey = std::dynamic_pointer_cast<SurveyPopUpViewData>(data)) {
        _descriptionText->SetText(Format(Localization::GetTranslation("l_survey_desc_2"), survey->Diamonds));
        _diamondsText->SetText(Format("+{0}", survey->Diamonds));
    }
    BasePopUp::Show(data, onShowStarted, onShowCompleted);
    ReportVisible(true);
}

void SurveyPopUp::OnBackButtonClicked() {
    ReportVisible(false);
    if (const auto data = GetViewDataImplementation<SurveyPopUpViewData>(); data && data->OnBackButtonClicked)
        data->OnBackButtonClicked();
    BasePopUp::OnBackButtonClicked();
}

void SurveyPopUp::OnFillFormClicked() {
    // Looked up before the popup is hidden, so the action below needs no lookup on a popup that is
    // going away.
    const auto data = GetViewDataImplementation<SurveyPopUpViewData>();
    GetUIService()->HidePopUp(Id());
    if (data && data->FillFormButtonAction) data->FillFormButtonAction();
}

// The way back

void SurveyWidgetOverlay::Initialize() {
    const auto survey = GetSurveyService();
    const bool isOpen = survey->IsEnabled() && survey->IsPopUpAlreadyShown() &&
                        !survey->IsCurrencyClaimed() && survey->RemainingTime() > TimeSpan();
    _root->SetActive(isOpen);
    if (!isOpen) return Owner()->SetActive(false);
    // Initialize runs on the first frame and again after each return from the popup. A running
    // timer is kept, so there is no second one with its own handler.
    if (_timer) return;
    const TimeSpan left = survey->RemainingTime();
    _timer = std::make_shared<Timer>(-1, TIMER_TAG, Realtime::UtcNow() + left, left, left);
    _timer->OnComplete.Add(this, &SurveyWidgetOverlay::TimerCompleted);
}

void SurveyWidgetOverlay::Update() {
    // The local copy keeps the timer alive: its Update may call TimerCompleted, which resets
    // _timer. Without the copy the timer could be destroyed inside its own Update, and the text
    // below would use a null pointer.
    const auto timer = _timer;
    if (!timer) return;
    timer->Update(Realtime::UtcNow());
    _timerText->SetText(TimerExtension::GetConciseDisplayString(*timer, Timer::Display::Short, 2));
}

void SurveyWidgetOverlay::TimerCompleted(Timer&) {
    _timer.reset();
    Owner()->SetActive(false);
}

// The popup has been shown by the time the widget is open, so the normal conditions would refuse
// it.
void SurveyWidgetOverlay::OnClicked() { GetSurveyService()->TryToShowPopUp(true); }

}  // namespace ombrik

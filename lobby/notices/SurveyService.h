#pragma once

#include <memory>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "framework/views/BaseView.h"
#include "items/config/RunSettings.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class FlyingCurrencyService;
class ItemService;
class NakamaManager;
class RemoteConfigService;
class Text;
class Timer;
class UIService;

// Asks the player once for an opinion, at a level that the remote configuration sets, and rewards him. For a
// while after that, a widget of the lobby opens the question again.
class SurveyService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(SurveyService, Service)

public:
    Task<> PostInitializeAsync() override;

    bool IsEnabled() const { return _remoteConfig && _remoteConfig->Enabled; }
    bool IsEligible() const;  // the level is reached, and the reward wasn't given yet
    bool IsPopUpAlreadyShown() const;
    bool IsCurrencyClaimed() const;
    TimeSpan RemainingTime() const;

    void TryToShowPopUp(bool ignoreConditions);
    void SetSurveyEndTime();    // called when it is shown for the first time
    void ApplySurveyRewards();  // also opens the survey's page

private:
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<UIService> _uiService;
    Inject<ItemService> _itemService;
    Inject<NakamaManager> _nakamaManager;
    Inject<FlyingCurrencyService> _flyingCurrencyService;
    Ref<SurveyPopUpRemoteConfig> _remoteConfig;
};

Ref<SurveyService> GetSurveyService();

// Offers diamonds to whoever fills in the form.
class SurveyPopUp : public BasePopUp {
    DESCRIBED_CLASS(SurveyPopUp, BasePopUp)

public:
    struct SurveyPopUpViewData : IViewData {
        Action OnBackButtonClicked;
        Action FillFormButtonAction;
        int Diamonds = 0;
    };

    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void OnBackButtonClicked() override;
    void OnFillFormClicked();

private:
    Ref<Text> _diamondsText;
    Ref<Text> _descriptionText;
};

// The widget that opens the survey again, with the time that is left for it.
class SurveyWidgetOverlay : public BaseOverlay {
    DESCRIBED_CLASS(SurveyWidgetOverlay, BaseOverlay)

public:
    static constexpr const char* TIMER_TAG = "SurveyTimer";

    void Initialize();
    void OnClicked();

    void OnFirstFrame() override { Initialize(); }
    void Update() override;

private:
    void TimerCompleted(Timer&);

    Ref<Text> _timerText;
    Ref<SceneObject> _root;
    std::shared_ptr<Timer> _timer;  // its own timer, which ends with the widget
};

}  // namespace ombrik

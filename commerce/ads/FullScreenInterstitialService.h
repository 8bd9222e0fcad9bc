#pragma once

#include <functional>
#include <string>

#include "commerce/ads/AdConfigs.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "platform/core/Announcement.h"
#include "platform/data/DateTime.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

class FullScreenInterstitialSaveData;
class NakamaManager;
class RemoteConfigService;
class UIService;

// Decides at certain moments of the game, the triggers, whether an advertisement covers the screen, and knows
// who has bought a product that ends them.
class FullScreenInterstitialService : public Service,
                                      public IPostInitialization,
                                      public IPurchaseListener,
                                      public IStoreListener {
    DESCRIBED_CLASS(FullScreenInterstitialService, Service)

public:
    static constexpr const char* NO_ADS_PRODUCT = "com.ombrik.noads";
    static constexpr const char* OFFER_WITHOUT_ADS = "com.ombrik.chained_offer.2";  // ends the ads, too

    struct Constants {
        static constexpr const char* TRIGGER_POST_STORE = "triggerPostStore";
        static constexpr const char* TRIGGER_PRE_STORE = "triggerPreStore";
        static constexpr const char* TRIGGER_END_MATCH = "triggerEndMatch";
        static constexpr const char* TRIGGER_EXIT_GAME = "triggerExitGame";
        static constexpr const char* TRIGGER_QUEST_CLAIM = "triggerQuestClaim";
        static constexpr const char* FS_TYPE_IN_GAME = "in_game";
        static constexpr const char* FS_TYPE_LOSS = "loss";
    };

    // `fightIndex` returns the number of the run's present fight, from 0.
    explicit FullScreenInterstitialService(std::function<int()> fightIndex = [] { return 0; })
        : _fightIndex(std::move(fightIndex)) {}
    Task<> PostInitializeAsync() override;

    // Ends when the ad is over, or if none has come after five seconds; with a popup before the ad, when that is shown.
    // Returns whether an ad was started; the callback gets whether it was seen. Input is blocked meanwhile.
    Task<bool> ShowInterstitialAsync(std::string triggerId, std::function<void(bool)> onCompleted = nullptr,
                                     bool evaluateExcludedWaves = false);
    Task<bool> ShowInterstitialWithTimeoutAsync(std::string triggerId, std::string fsType);

    // Whether products should say that they end the ads. Only for players who see some.
    bool ShouldActivateNoAdsSign() const;
    bool ActivateNoAdsSign() const { return ShouldActivateNoAdsSign(); }
    bool IsDisabled() const { return AreAdsOn(); }  // despite its name true while there are ads
    Announcement<> OnNoAdsPurchased;                // from now on the player sees none

    // Decides anew whether the player sees ads. Runs after each restart, too.
    void CheckData();
    void SetAdFree(bool isAdFree) { _isAdFree = isAdFree; }  // for developers
    bool IsAdFree() const { return _isAdFree; }
    double InstallAgeHours() {
        CalculateInstallAge();
        return _installAgeHours;
    }
    void OnRemoveAdsButtonClicked();  // buys the end of all ads, and shows a popup until the store answers

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo&) override {}
    void OnInitializationStateChanged(const IdentifiedIAPStatus&) override {}

private:
    bool AreAdsOn() const { return _remoteConfig && _remoteConfig->Enabled; }
    void CalculateInstallAge();
    FullScreenInterstitialContext Here();
    bool IsAllowed(const std::string& triggerId, bool evaluateExcludedWaves);
    bool ShouldShowPreFsPopUp();
    Ref<FullScreenInterstitialSaveData> Save() const;  // null while the account changes
    void CloseProcessingPopup();
    static void NotePurchase(const ProductReceivedInfo& product, bool succeeded);

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<UIService> _uiService;
    Inject<NakamaManager> _nakamaManager;
    Ref<FullScreenInterstitialRemoteConfig> _remoteConfig;
    std::function<int()> _fightIndex;
    double _installAgeHours = 0;
    bool _isAdFree = false;
    std::function<void()> _closeProcessingPopup;
};

Ref<FullScreenInterstitialService> GetFullScreenInterstitialService();

}  // namespace ombrik

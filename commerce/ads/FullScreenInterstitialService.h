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

// Decides whether an advertisement covers the screen at certain moments of the game, its triggers, and knows who has bought
// something that ends them.
class FullScreenInterstitialService : public Service,
                                      public IPostInitialization,
                                      public IPurchaseListener,
                                      public IStoreListener {
    DESCRIBED_CLASS(FullScreenInterstitialService, Service)

public:
    static constexpr const char* NO_ADS_PRODUCT = "com.ombrik.noads";

    struct Constants {
        static constexpr const char* TRIGGER_POST_STORE = "triggerPostStore";
        static constexpr const char* TRIGGER_PRE_STORE = "triggerPreStore";
        static constexpr const char* TRIGGER_END_MATCH = "triggerEndMatch";
        static constexpr const char* TRIGGER_EXIT_GAME = "triggerExitGame";
        static constexpr const char* TRIGGER_QUEST_CLAIM = "triggerQuestClaim";
        static constexpr const char* FS_TYPE_IN_GAME = "in_game";
        static constexpr const char* FS_TYPE_LOSS = "loss";
    };

    // `fightIndex` tells the fight of the run, from 0.
    explicit FullScreenInterstitialService(std::function<int()> fightIndex = [] { return 0; })
        : _fightIndex(std::move(fightIndex)) {}
    Task<> PostInitializeAsync() override;

    // Done when it is over, after five seconds at the latest; with a popup before it, when that is shown. The result tells
    // whether an ad was begun, the callback whether it was seen. Input is blocked meanwhile.
    Task<bool> ShowInterstitialAsync(std::string triggerId, std::function<void(bool)> onCompleted = nullptr,
                                     bool evaluateExcludedWaves = false);
    Task<bool> ShowInterstitialWithTimeoutAsync(std::string triggerId, std::string fsType);

    // Whether products tell that they end the ads: only to those who have seen one.
    bool ShouldActivateNoAdsSign() const;
    bool ActivateNoAdsSign() const { return ShouldActivateNoAdsSign(); }
    bool IsDisabled() const { return _remoteConfig && _remoteConfig->Enabled; }  // true: there are ads
    Announcement<> OnNoAdsPurchased;  // the player sees none any more

    // Looks anew who sees ads; after each restart, too.
    void CheckData();
    void SetAdFree(bool isAdFree) { _isAdFree = isAdFree; }  // for developers
    bool IsAdFree() const { return _isAdFree; }
    double InstallAgeHours() {
        CalculateInstallAge();
        return _installAgeHours;
    }
    void OnRemoveAdsButtonClicked();  // the store's answer is awaited; the button beside it buys

    bool OnPurchaseComplete(const ProductReceivedInfo& product) override;
    void OnPurchaseFailure(TeskerPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           const std::string& description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo&) override {}
    void OnInitializationStateChanged(const IdentifiedIAPStatus&) override {}

private:
    void CalculateInstallAge();
    FullScreenInterstitialContext Here();
    bool IsAllowed(const std::string& triggerId, bool evaluateExcludedWaves);
    bool ShouldShowPreFsPopUp();
    Ref<FullScreenInterstitialSaveData> Save() const;  // null while the account changes
    void CloseProcessingPopup();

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

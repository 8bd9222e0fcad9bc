#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "commerce/chains/ChainedOfferSave.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "liveops/SaveHandler.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class NakamaManager;
class OmbrikFeaturePopUp;
class TLDataBridge;
struct ProductReceivedInfo;

// Knows which live features run now, those of the offers and those of the game server. One that goes is ended, which pays
// what it still owes. It also gives what players pay for in chained offers.
class LiveOpsManager : public Service, public IUpdate, public IShutdown {
    DESCRIBED_CLASS(LiveOpsManager, Service)

public:
    LiveOpsManager();
    Task<> InitializeAsync() override;
    void Update(float deltaTime) override;
    Task<> ShutdownAsync() override;

    const Ref<TLDataBridge>& DataBridge() const { return _dataBridge; }
    void CompleteLiveFeature(const LiveFeatureDefinition& feature);
    void DisplayedPopup(const Ref<OmbrikFeaturePopUp>& popup) { OnLiveOpsPopupShown.Raise(popup); }

    // Where the player came from. The first one counts, until the popup takes it.
    void SetTrackingEventSource(std::string sourceType, std::string sourceValue);
    std::optional<std::pair<std::string, std::string>> ConsumeTrackingEventSource() {
        return std::exchange(_trackingSource, std::nullopt);
    }

    // For whoever has taken the price, in the same call: gives the step's goods and moves the player on. The last step
    // completes the chain.
    void GiveStep(const LiveFeatureDefinition& feature, const ChainStep& step);
    // Before the store is asked. Once it answers, in whichever life of the game, the step is given. False when the disk
    // doesn't take it.
    bool NoteStoreStep(const LiveFeatureDefinition& feature, const ChainStep& step);

    Announcement<> OnLiveFeatureUpdate;  // what is current has changed
    Announcement<Ref<OmbrikFeaturePopUp>> OnLiveOpsPopupShown;
    // Its goods are owned already.
    Announcement<LiveFeatureDefinition, ChainStep, std::vector<RewardData>> OnStepGiven;

private:
    struct Current {
        LiveFeatureDefinition Feature;
        bool IsListed;  // somebody named it; others end by their dates only
    };
    struct View {  // of all that can change the list
        int Client = -1;
        std::int64_t Minute = 0;
        std::vector<std::string> Instances;
        bool operator==(const View&) const = default;
    };

    void Follow(LiveFeatureDefinition feature);
    void CleanUp();
    void RefreshCurrentLiveFeatures();
    static std::vector<LiveFeatureDefinition> ActiveDefinitions();
    void OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded);

    Inject<NakamaManager> _nakamaManager;
    Ref<TLDataBridge> _dataBridge;
    std::vector<Current> _currentOffers;
    View _seen;
    bool _isCleanedUp = false;
    std::optional<std::pair<std::string, std::string>> _trackingSource;
};

Ref<LiveOpsManager> GetLiveOpsManager();  // null without a context

}  // namespace ombrik

#pragma once

#include <optional>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

#include "commerce/chains/ChainedOfferSave.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "liveops/SaveHandler.h"
#include "platform/core/Announcement.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class NakamaManager;
class OmbrikFeaturePopUp;
class TLDataBridge;
struct ProductReceivedInfo;

// Knows which live features are running, of the package's offers and of the game server. When one ends, it
// pays out what the player is still owed. It also gives what players pay for in chained offers.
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

    // For analytics: where the player came from. The first source is kept until the popup takes it.
    void SetTrackingEventSource(std::string sourceType, std::string sourceValue);
    std::optional<std::pair<std::string, std::string>> ConsumeTrackingEventSource() {
        return std::exchange(_trackingSource, std::nullopt);
    }

    // Call this in the same call that has taken the price: it gives the step's goods and moves the player on.
    // The last step completes the chain.
    void GiveStep(const LiveFeatureDefinition& feature, const ChainStep& step);
    // Call this before the store is asked. When the store answers, even after a restart of the game, the step
    // is given. False if saving fails.
    bool NoteStoreStep(const LiveFeatureDefinition& feature, const ChainStep& step);

    Announcement<> OnLiveFeatureUpdate;  // the list of running features has changed
    Announcement<Ref<OmbrikFeaturePopUp>> OnLiveOpsPopupShown;
    // The player owns the step's goods already.
    Announcement<LiveFeatureDefinition, ChainStep, std::vector<RewardData>> OnStepGiven;

private:
    struct Current {
        LiveFeatureDefinition Feature;
        bool IsListed;  // it was reported as running; others end only by their dates
    };
    struct View {  // everything that can change the list
        int Client = -1;
        std::int64_t Minute = 0;
        std::vector<std::string> Instances;
        bool operator==(const View&) const = default;
    };

    void Follow(LiveFeatureDefinition feature);
    void CleanUp();
    void RefreshCurrentLiveFeatures();
    std::vector<LiveFeatureDefinition> FindEnded(const std::unordered_set<std::string>& active,
                                                 bool knowsOffers);
    static std::vector<LiveFeatureDefinition> ActiveDefinitions();
    void OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded);
    void GiveLostStep(const ProductReceivedInfo& product);

    Inject<NakamaManager> _nakamaManager;
    Ref<TLDataBridge> _dataBridge;
    OrderedMap<std::string, Current> _currentOffers;  // by their keys
    View _seen;
    bool _isCleanedUp = false;
    std::optional<std::pair<std::string, std::string>> _trackingSource;
};

Ref<LiveOpsManager> GetLiveOpsManager();  // null without a context

}  // namespace ombrik

#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/core/Event.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class LiveFeatureSave;
struct FeatureInstance;
namespace Tesker {
class IFeature;
}

// One run of a live feature.
struct LiveFeatureDefinition {
    // For an offer. Each of its runs has its own end date, and therefore its own save.
    LiveFeatureDefinition(std::string id, DateTime endDate);
    explicit LiveFeatureDefinition(const Tesker::IFeature& feature);
    // For a feature of the game server. It has one save for each container.
    explicit LiveFeatureDefinition(const FeatureInstance& instance);
    // The offer that a key stands for. Empty for features of the game server and, with a logged error, for a broken key.
    static std::optional<LiveFeatureDefinition> FromKey(const std::string& key);
    bool operator==(const LiveFeatureDefinition& other) const { return DictionaryID == other.DictionaryID; }
    bool IsOver() const;

    std::string ID;
    std::string DictionaryID;  // the key of its save
    DateTime EndDate;          // in whole minutes
    std::optional<DateTime> StartDate;
};

// Keeps what players have reached in live features, see LiveOpsSave.
class SaveHandler {
public:
    // A new save reaches the disk with the next change. Null if there is a save of another class.
    template <class T>
    static std::shared_ptr<T> GetOrCreateOfferSave(const LiveFeatureDefinition& feature) {
        return std::dynamic_pointer_cast<T>(FindOrAdd(feature, [] { return std::make_shared<T>(); }));
    }
    template <class T>
    static std::shared_ptr<T> TryGetSave(const LiveFeatureDefinition& feature) {  // or null
        return std::dynamic_pointer_cast<T>(Find(feature));
    }
    // Whether there is a save of another class, perhaps one that only another version of the game knows. It stays as it is,
    // and the feature can't be played.
    template <class T>
    static bool HasOtherSave(const LiveFeatureDefinition& feature) {
        return HasSave(feature) && !TryGetSave<T>(feature);
    }
    // Changes the save and stores it. Logs an error if there is none.
    template <class T>
    static void UpdateLiveSave(const LiveFeatureDefinition& feature, const std::function<void(T&)>& mutator) {
        const auto save = TryGetSave<T>(feature);
        if (save && mutator) mutator(*save);
        StoreChange(feature, save != nullptr);
    }
    // For developers: deletes all saves of this class.
    template <class T>
    static void CHEATDeleteSave() {
        Delete([](const LiveFeatureSave& save) { return dynamic_cast<const T*>(&save) != nullptr; });
    }

    // Ends a run of a feature: grants and shows what the player is still owed. Nothing happens without a save, or too early.
    static void TerminateLiveFeature(const LiveFeatureDefinition& feature);
    // Ends all offers that are over.
    static void CleanupSave();

    // Raised when the save of a feature is used, so that somebody can wait for the feature's end.
    static Event<LiveFeatureDefinition>& OnLiveFeatureAdded();
    static Event<LiveFeatureDefinition>& OnLocalLiveFeatureTerminated();

private:
    using Save = std::shared_ptr<LiveFeatureSave>;
    static bool HasSave(const LiveFeatureDefinition& feature);
    static Save Find(const LiveFeatureDefinition& feature);
    static Save FindOrAdd(const LiveFeatureDefinition& feature, const std::function<Save()>& make);
    static void StoreChange(const LiveFeatureDefinition& feature, bool isThere);
    static void Delete(const std::function<bool(const LiveFeatureSave&)>& isMeant);
};

}  // namespace ombrik

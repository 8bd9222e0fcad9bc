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
    // An offer. Each of its runs has an end of its own, and so a save of its own.
    LiveFeatureDefinition(std::string id, DateTime endDate);
    explicit LiveFeatureDefinition(const Tesker::IFeature& feature);
    // What the game server runs has one save for its container.
    explicit LiveFeatureDefinition(const FeatureInstance& instance);
    // The offer that a key tells of. None for what the game server runs, and, with an error in the log, for a broken key.
    static std::optional<LiveFeatureDefinition> FromKey(const std::string& key);
    bool operator==(const LiveFeatureDefinition& other) const { return DictionaryID == other.DictionaryID; }

    std::string ID;
    std::string DictionaryID;  // the key of what the player has saved of it
    DateTime EndDate;          // in whole minutes
    std::optional<DateTime> StartDate;
};

// Keeps what players have reached in live features, see LiveOpsSave.
class SaveHandler {
public:
    // Begins one when there is none, which reaches the disk with the next change. Null for a save of another class.
    template <class T>
    static std::shared_ptr<T> GetOrCreateOfferSave(const LiveFeatureDefinition& feature) {
        return std::dynamic_pointer_cast<T>(FindOrAdd(feature, [] { return std::make_shared<T>(); }));
    }
    template <class T>
    static std::shared_ptr<T> TryGetSave(const LiveFeatureDefinition& feature) {  // or null
        return std::dynamic_pointer_cast<T>(Find(feature));
    }
    // Changes it and saves the record. Without a save an error is logged.
    template <class T>
    static void UpdateLiveSave(const LiveFeatureDefinition& feature, const std::function<void(T&)>& mutator) {
        const auto save = TryGetSave<T>(feature);
        if (save && mutator) mutator(*save);
        StoreChange(feature, save != nullptr);
    }
    // For developers: all of this class go.
    template <class T>
    static void CHEATDeleteSave() {
        Delete([](const LiveFeatureSave& save) { return dynamic_cast<const T*>(&save) != nullptr; });
    }

    // Ends a run: what it still owes is paid and shown. Nothing happens without a save, or while that can't end.
    static void TerminateLiveFeature(const LiveFeatureDefinition& feature);
    // Ends all offers whose time is over.
    static void CleanupSave();

    // Somebody uses the save of that feature, whose end has to be awaited from now on.
    static Event<LiveFeatureDefinition>& OnLiveFeatureAdded();
    static Event<LiveFeatureDefinition>& OnLocalLiveFeatureTerminated();

private:
    using Save = std::shared_ptr<LiveFeatureSave>;
    static Save Find(const LiveFeatureDefinition& feature);
    static Save FindOrAdd(const LiveFeatureDefinition& feature, const std::function<Save()>& make);
    static void StoreChange(const LiveFeatureDefinition& feature, bool isThere);
    static void Delete(const std::function<bool(const LiveFeatureSave&)>& isMeant);
};

}  // namespace ombrik

#pragma once

#include <functional>
#include <memory>
#include <string>

#include "common/names/OfferType.h"
#include "framework/sequences/SequenceItem.h"
#include "platform/core/Event.h"

namespace ombrik {

class ChapterSettings;
class FeatureLocker;

// The steps that a player sees one after the other when he returns to the lobby; see MainMenu.

// A step that ends when the popup that it has opened is closed.
class AWaitingSequenceItem : public SequenceItem, public std::enable_shared_from_this<AWaitingSequenceItem> {
public:
    using SequenceItem::SequenceItem;
    Task<> StartAsync() override;

protected:
    virtual void Begin() = 0;  // sets IsSequenceFinished if there is nothing to show
    // To be called when the popup closes. Harmless after the end of the sequence.
    std::function<void()> Finisher();
};

// Presents the chapter that the player has entered, only once.
class ZoneUnlockedPopUpSequenceItem : public AWaitingSequenceItem {
public:
    explicit ZoneUnlockedPopUpSequenceItem(std::string name);

protected:
    void Begin() override;

private:
    Ref<ChapterSettings> _chapterSettings;
};

// Announces newly unlocked bosses, except for the first one.
class BossUnlockedPopUpSequenceItem : public AWaitingSequenceItem {
public:
    using AWaitingSequenceItem::AWaitingSequenceItem;

protected:
    void Begin() override;
};

// Grants the rewards of finished chapters.
class ChapterRewardsPopUpSequenceItem : public AWaitingSequenceItem {
public:
    using AWaitingSequenceItem::AWaitingSequenceItem;

protected:
    void Begin() override;
};

// Grants the rewards of the last run, and lets them fly to their counters.
class AnimateRewardsSequenceItem : public SequenceItem {
public:
    using SequenceItem::SequenceItem;
    Task<> StartAsync() override;
};

// Opens a feature that is due.
class FeatureLockerSequenceItem : public AWaitingSequenceItem {
public:
    FeatureLockerSequenceItem(std::string name, Ref<FeatureLocker> feature,
                              Event<std::string>& onFeatureUnlock)
        : AWaitingSequenceItem(std::move(name)), _feature(feature), _onFeatureUnlock(onFeatureUnlock) {}
    Task<> StartAsync() override;

protected:
    void Begin() override;

private:
    Ref<FeatureLocker> _feature;
    Event<std::string>& _onFeatureUnlock;
};

// Shows an offer that opens by itself, if it may today: one after each start.
class OfferSequenceItem : public AWaitingSequenceItem {
public:
    OfferSequenceItem(std::string name, OfferType offerType)
        : AWaitingSequenceItem(std::move(name)), _offerType(offerType) {}

protected:
    void Begin() override;

private:
    OfferType _offerType;
};

class WaitForSecondsSequenceItem : public SequenceItem {
public:
    WaitForSecondsSequenceItem(std::string name, float seconds)
        : SequenceItem(std::move(name)), _secondsToWait(seconds) {}
    Task<> StartAsync() override;

private:
    float _secondsToWait;
};

class WaitBoolSequenceItem : public SequenceItem {
public:
    WaitBoolSequenceItem(std::string name, std::function<bool()> isWaiting)
        : SequenceItem(std::move(name)), _conditionToCheck(std::move(isWaiting)) {}
    Task<> StartAsync() override;

private:
    std::function<bool()> _conditionToCheck;  // the step lasts as long as this is true
};

class CallbackSequenceItem : public SequenceItem {
public:
    CallbackSequenceItem(std::string name, std::function<void()> callback)
        : SequenceItem(std::move(name)), _callback(std::move(callback)) {}
    Task<> StartAsync() override;

private:
    std::function<void()> _callback;
};

}  // namespace ombrik

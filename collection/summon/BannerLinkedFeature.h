#pragma once

#include <string>

#include "collection/summon/SummonResult.h"
#include "platform/core/Event.h"
#include "platform/data/Described.h"

namespace ombrik {

class BannerSO;
class ItemSO;
class Screen;

struct BannerLinkedFeatureMetadata {
    DESCRIBED_RECORD(BannerLinkedFeatureMetadata)
    std::string GetLocalizedTitle() const;

private:
    std::string _titleLocKey;
};

// Counts the summons of a banner and gives something when they reach a target. Surplus summons count for the next time.
class BannerLinkedFeature : public Described {
    DESCRIBED_CLASS(BannerLinkedFeature, Described)

public:
    int GetTargetAmount() const { return _targetAmount; }
    void SetTargetAmount(int amount) { _targetAmount = amount; }
    int GetSummonsAmount() const;
    float Progress() const {
        return static_cast<float>(GetSummonsAmount()) / static_cast<float>(_targetAmount);
    }
    bool IsCompleted() const { return GetSummonsAmount() >= _targetAmount; }
    void IncrementSummonsAmount(int amount);
    void ClaimReward();  // does nothing below the target
    void Reset() { OnClaimed.RemoveAll(); }

    BannerLinkedFeatureMetadata Metadata;
    Event<> OnClaimed;

protected:
    virtual void OnClaimReward() = 0;

private:
    std::string _id;  // features with the same id share their counter
    int _targetAmount = 1;
};

// Pity: after that many summons the player gets one from a better banner.
class AdditionalSummon : public BannerLinkedFeature {
    DESCRIBED_CLASS(AdditionalSummon, BannerLinkedFeature)

public:
    const Ref<BannerSO>& Banner() const { return _banner; }
    int RewardAmount() const { return _rewardAmount; }
    const Ref<Screen>& SummonScreen() const { return _summonScreen; }
    Event<const SummonResult&> OnRewardsClaimed;

protected:
    void OnClaimReward() override;

private:
    Ref<BannerSO> _banner;
    int _rewardAmount = 1;
    Ref<Screen> _summonScreen;
};

// After that many summons the player gets a token.
class BonusSummonToken : public BannerLinkedFeature {
    DESCRIBED_CLASS(BonusSummonToken, BannerLinkedFeature)

protected:
    void OnClaimReward() override;

private:
    Ref<ItemSO> _rewardToken;
    int _rewardAmount = 1;
};

}  // namespace ombrik

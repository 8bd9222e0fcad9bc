#pragma once

#include <memory>
#include <string>

#include "items/rewards/TransactionLocation.h"
#include "platform/core/Event.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;

// A button that gives something for a video. A skip ticket can be used instead of the video.
class RewardedADButtonController : public Component {
    DESCRIBED_CLASS(RewardedADButtonController, Component)

public:
    // With whether the reward was earned. A running video keeps this event alive, even if the button has gone.
    const std::shared_ptr<Event<bool>> OnRewardedADCompleted = std::make_shared<Event<bool>>();
    static inline Event<bool> StaticRewardedADCompleted;  // of any of these buttons

    void OnClick() { TryShowRewardedVideo(""); }
    // Analytics get the details.
    void TryShowRewardedVideo(const std::string& details);
    std::string ID() const { return (_idOverride.empty() ? id : _idOverride) + ModeSuffix(); }
    static std::string& ModeSuffix();  // appended to names of videos, so that analytics can tell modes apart
    void SetIdOverride(const std::string& idOverride) { _idOverride = idOverride; }
    int GetRVEngagement() const;
    void RestartButtonShownTracking();

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override;
    void OnDisabled() override { _shownReport.Kill(); }

private:
    std::string EngagementKey() const { return id + "_Engagement"; }
    void ShowAvailability(bool isAvailable);
    void SkipTicketsChanged(double change);

    Ref<Animator> anim;
    bool triggerAnalytics = true;
    std::string id;
    TransactionLocation transactionLocation{};
    std::string _idOverride;
    bool _isFree = false;
    Tween _shownReport;
};

}  // namespace ombrik

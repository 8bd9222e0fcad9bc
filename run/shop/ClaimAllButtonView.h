#pragma once

#include <functional>

#include "platform/core/Ref.h"

namespace ombrik {

class CurrencyTransactionButton;
class RewardedADButtonController;
class SceneObject;
struct ClaimAllOffer;

// The two buttons that sell all offered gears at once: one for a video, one for diamonds.
class ClaimAllButtonView {
public:
    ClaimAllButtonView() = default;
    ClaimAllButtonView(Ref<RewardedADButtonController> rewardedVideoButton,
                       Ref<CurrencyTransactionButton> diamondsButton)
        : _rewardedVideoButton(rewardedVideoButton), _diamondsButton(diamondsButton) {}

    void Initialize(const std::function<void(bool isPaid)>& onCompleted);
    void Show(const ClaimAllOffer& offer, bool canBePressed);
    void HideBoth();
    bool IsShowing(bool useDiamonds) const;
    void MarkSpent(bool useDiamonds, bool graysOutInsteadOfHiding);

private:
    Ref<SceneObject> ButtonFor(bool useDiamonds) const;  // null if this shop has none

    Ref<RewardedADButtonController> _rewardedVideoButton;
    Ref<CurrencyTransactionButton> _diamondsButton;
};

}  // namespace ombrik

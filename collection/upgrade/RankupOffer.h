#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class Gear;
class GearSerializer;
class GearView;
class PurchaseButton;
class Text;

// A gear now and at its next rank, and the price. It can only be bought when the gear has the last level of its rank.
class RankupOffer : public Component {
    DESCRIBED_CLASS(RankupOffer, Component)

public:
    // Only for a gear below the last rank. `onDone` runs when the player has seen the new rank.
    void Initialize(const std::shared_ptr<Gear>& gear, std::function<void()> onDone);
    // The gear after the next rank-up.
    static std::shared_ptr<GearSerializer> Evolved(const Gear& gear);

private:
    void OnPurchase(bool paid) const;

    Ref<GearView> _gearView, _gearViewEvolved;
    Ref<Text> _levelRequirementText;
    std::vector<Ref<SceneObject>> _activateOnCantRankup, _activateOnCanRankup;
    Ref<PurchaseButton> _purchaseRankup;
    std::shared_ptr<Gear> _gear;
    std::function<void()> _onDone;
};

}  // namespace ombrik

#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class Gear;
class GearView;

// Where a gear is fed, for whoever leads the player through it.
class ILevelupScreen {
public:
    virtual ~ILevelupScreen() = default;
    virtual const std::vector<std::shared_ptr<Gear>>& SelectedGears() const = 0;
    virtual const std::shared_ptr<Gear>& LevelingUpGear() const = 0;
    virtual std::vector<Ref<GearView>> GetViews() const = 0;  // the cards in sight, in order
    virtual bool IsPreviewMaxLevel() const = 0;
    // Calls `onComplete` when the card can be seen, or when there is nothing to scroll to any more: for a card that the list
    // doesn't show, and when another scroll takes over.
    virtual void ScrollToGear(const Ref<GearView>& card, std::function<void()> onComplete,
                              float seconds = 0.25f) = 0;
};

}  // namespace ombrik

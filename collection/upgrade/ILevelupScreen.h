#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class Gear;
class GearView;

// A place where gears are fed to another one, as tutorials see it.
class ILevelupScreen {
public:
    virtual ~ILevelupScreen() = default;
    virtual const std::vector<std::shared_ptr<Gear>>& SelectedGears() const = 0;
    virtual const std::shared_ptr<Gear>& LevelingUpGear() const = 0;
    virtual std::shared_ptr<Gear> LastOfItsKind() const = 0;  // see FeedSelection
    virtual std::vector<Ref<GearView>> GetViews() const = 0;  // the cards in sight, in order
    virtual bool IsPreviewMaxLevel() const = 0;
    // Calls `onComplete` when the card can be seen. Also at once for a card that isn't in the list, and when
    // another scroll takes over.
    virtual void ScrollToGear(const Ref<GearView>& card, std::function<void()> onComplete,
                              float seconds = 0.25f) = 0;
};

}  // namespace ombrik

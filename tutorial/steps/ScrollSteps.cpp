// Steps that scroll to something.
#include <algorithm>

#include "collection/deck/DeckScreen.h"
#include "commerce/IAPCanvasController.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/selectors/GearViewSelectors.h"
#include "tutorial/steps/UntilDone.h"

namespace ombrik::FTUE {

DESCRIBED_ENUM(ScrollMode, ToGear, ToTop, ToBottom)

class ScrollDeckToPosition : public ATutorialStep {
    DESCRIBED_CLASS(ScrollDeckToPosition, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto deck = DeckOrWarning();
        if (!deck) co_return;
        if (_scrollMode == ScrollMode::ToGear) {
            const auto gear = FindGear();
            // FindGear has already logged the reason. The step ends here at once, without the wait
            // at the end.
            if (!gear) co_return;
            co_await UntilDone([&](const auto& arrive) { deck->ScrollToGear(gear, arrive, false); });
        } else if (const auto scroll = deck->ScrollRect()) {
            // The normalized position runs from 0 at the bottom to 1 at the top, so the content's
            // length doesn't matter.
            co_await Tween::To(scroll, &ScrollRect::VerticalNormalizedPosition,
                               &ScrollRect::SetVerticalNormalizedPosition,
                               _scrollMode == ScrollMode::ToTop ? 1 : 0, _scrollDuration);
        }
        // Also reached if the deck has no ScrollRect, so the step takes this time even when
        // nothing moved.
        co_await wait::Seconds(_timeToWaitBeforeComplete);
    }

private:
    // The first gear of that kind. Null, with a warning, if there is none.
    std::shared_ptr<Gear> FindGear() const {
        const auto& gears = GetGearService()->Inventory();
        const auto found = std::ranges::find_if(gears, [&](const auto& gear) {
            // With `_excludeEquippedGears`, an equipped gear is passed over, and a later spare one
            // of the same kind is found instead.
            return gear->Id() == _itemName && !(_excludeEquippedGears && gear->IsEquipped);
        });
        if (found != gears.end()) return *found;
        Log::Warning(Format("Gear with ID '{0}' not found in inventory{1}.", NameOf(_itemName),
                            _excludeEquippedGears ? " (excluding equipped gears)" : ""));
        return nullptr;
    }

    ScrollMode _scrollMode{};
    ItemNames _itemName{};
    bool _excludeEquippedGears = true;
    // Applies to ToTop and ToBottom only; ScrollToGear isn't given a duration.
    float _scrollDuration = 0.5f;
    float _timeToWaitBeforeComplete = 0.5f;
};
DESCRIBE(ScrollDeckToPosition, _scrollMode, _itemName, _excludeEquippedGears, _scrollDuration,
         _timeToWaitBeforeComplete)

class ScrollDeckToVerticalPosition : public ATutorialStep {
    DESCRIBED_CLASS(ScrollDeckToVerticalPosition, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto deck = DeckOrWarning();
        if (!deck) co_return;
        // The step lasts until the deck calls `arrive`, so the next step finds the list in its new
        // position.
        co_await UntilDone([&](const auto& arrive) {
            deck->ScrollToVerticalNormalizedPosition(_verticalPosition, _duration, _ease, arrive);
        });
    }

private:
    float _verticalPosition = 0;  // 1 is the top
    float _duration = 0.4f;
    Ease _ease = Ease::InOutQuad;
};
DESCRIBE(ScrollDeckToVerticalPosition, _verticalPosition, _duration, _ease)

class ScrollShopToPosition : public ATutorialStep {
    DESCRIBED_CLASS(ScrollShopToPosition, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem>) override {
        const auto shop = GetMainMenuSubScreen<IAPCanvasController>();
        const auto target = TutorialTargetRegistry::Instance()->GetTarget(_targetID);
        // The shop may not be open, or the target may not be registered. The step then does
        // nothing but let one frame pass.
        if (!shop || !target) {
            co_await wait::NextFrame();
            co_return;
        }
        const Tween motion = shop->MoveToPosition(target);
        // A motion that isn't active is not awaited, as there is nothing left to wait for. If
        // `_waitForScrollCompletion` is false, the next step begins while the shop may still be
        // moving.
        if (_waitForScrollCompletion && motion.IsActive()) co_await motion;
    }

private:
    // ID in the registry of the object that the shop is moved to.
    std::string _targetID;
    bool _waitForScrollCompletion = true;
};
DESCRIBE(ScrollShopToPosition, _targetID, _waitForScrollCompletion)

}  // namespace ombrik::FTUE

/*
 * Follows the status events of one unit and keeps a displayer for each status that has a prefab
 * for its type. With two or more displayers, a coroutine moves the starting point on at each step,
 * and ShowFrom gives every layer bit to the first displayer from there that wants it. Init has to
 * run before the first status arrives, because it subscribes to the events and stores the view and
 * the offset that OnStatusAdded uses.
 */
#include "battlefield/statuses/StatusDisplayerContainer.h"

#include <algorithm>

#include "battlefield/stage/HealthBarController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopView.h"
#include "framework/BaseGameContext.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/WorldText.h"

namespace ombrik {

DESCRIBE(AStatusDisplayer, _feedback)
DESCRIBE(PossessionStatusDisplayer)
DESCRIBE(SlowStatusDisplayer)
DESCRIBE(InvulnerableStatusDisplayer, _secondsText)
DESCRIBE(StatusDisplayerForType, Type, DisplayerPrefab)
DESCRIBE(StatusDisplayerContainer, _statusEffectParent, _additionalOffset, _cyclingDuration,
         _displayerPrefabsPerTypes)

void InvulnerableStatusDisplayer::Init(const Status& status, TroopView& troopView) {
    _endTime = Clock::Time() + status.Duration;
    // Fills in the text at once instead of waiting for the next frame.
    Update();
    const auto bar = troopView.Troop()->HealthController->HealthBar();
    const auto anchor = bar ? bar->StatusAnchor() : nullptr;
    if (!anchor) {
        GetLogger().LogError("No health bar status anchor on " + troopView.Troop()->Name(), {});
        return;
    }
    Owner()->SetParent(anchor, false);
    Owner()->SetLocalPosition({});
}

void InvulnerableStatusDisplayer::Update() {
    // Rounded up, so 2.1 seconds left reads 3, and 0 appears only when the time is over. The lower
    // bound keeps a late frame from showing a negative number.
    _secondsText->SetText(Format("{0}", CeilToInt(std::max(_endTime - Clock::Time(), 0.0))));
}

void StatusDisplayerContainer::Init(TroopController& troop, TroopView& troopView, Vec3 topObjectsOffset) {
    _troopView = &troopView;
    _topObjectsOffset = topObjectsOffset;
    troop.OnStatusAdded.Add(this, &StatusDisplayerContainer::OnStatusAdded);
    troop.OnStatusRemoved.Add(this, &StatusDisplayerContainer::OnStatusRemoved);
}

Ref<AStatusDisplayer> StatusDisplayerContainer::PrefabFor(StatusType type) const {
    const auto found = std::ranges::find(_displayerPrefabsPerTypes, type, &StatusDisplayerForType::Type);
    return found == _displayerPrefabsPerTypes.end() ? nullptr : found->DisplayerPrefab;
}

void StatusDisplayerContainer::OnStatusAdded(Status& status) {
    // Compares addresses, not types: two different statuses of one type each get a displayer.
    if (std::ranges::find(_displayers, &status, &Display::Status) != _displayers.end()) {
        GetLogger().LogError(Format("Status is already being displayed {0}", NameOf(status.Type)), {});
        return;
    }
    const auto prefab = PrefabFor(status.Type);
    if (!prefab) {
        GetLogger().LogError(Format("No status displayer prefab mapped for status {0}", NameOf(status.Type)),
                             {});
        return;
    }
    const auto displayer = Instantiate(prefab, _statusEffectParent);
    displayer->Owner()->SetLocalPosition(
        {_topObjectsOffset.X + _additionalOffset.X, _topObjectsOffset.Y + _additionalOffset.Y, 0});
    // Comes after the position is set, since Init may move the displayer, as the invulnerable one
    // does when it goes to the health bar.
    displayer->Init(status, *_troopView);
    _displayers.push_back({&status, displayer});
    if (_displayers.size() > 1) RestartCycle();
}

void StatusDisplayerContainer::OnStatusRemoved(Status& status) {
    const auto found = std::ranges::find(_displayers, &status, &Display::Status);
    // A status that was refused in OnStatusAdded has no entry and ends here.
    if (found == _displayers.end()) return;
    Destroy(found->Displayer->Owner());
    _displayers.erase(found);
    // The loop in Cycle takes a remainder by the number of displayers, so it must not go on once
    // the list is empty.
    _cyclingCoroutine.Stop();
    if (_displayers.size() > 1) RestartCycle();
    // The cycle may have hidden the one that is left, and nothing else would show it again.
    if (_displayers.size() == 1) _displayers[0].Displayer->Show();
}

void StatusDisplayerContainer::RestartCycle() {
    _cyclingCoroutine.Stop();
    _cyclingCoroutine = StartRoutine(Cycle());
}

Routine StatusDisplayerContainer::Cycle() {
    // Starts with the newest, so a new icon is seen at once: three displayers give the starts 2,
    // 0, 1, 2 and so on. It only ends when it is stopped.
    for (std::size_t start = _displayers.size() - 1;; start = (start + 1) % _displayers.size()) {
        ShowFrom(start);
        co_await wait::Seconds(_cyclingDuration);
    }
}

// Shows each icon whose layers are free.
void StatusDisplayerContainer::ShowFrom(std::size_t start) {
    int taken = 0;
    for (std::size_t i = 0; i < _displayers.size(); ++i) {
        AStatusDisplayer& displayer = *_displayers[(start + i) % _displayers.size()].Displayer;
        // With the layers 1, 4, 1 and start 2, the last one takes bit 1, the first is hidden, and
        // the middle one takes bit 4.
        if ((taken & displayer.Layer()) != 0) {
            displayer.Hide();
        } else {
            taken |= displayer.Layer();
            displayer.Show();
        }
    }
}

}  // namespace ombrik
